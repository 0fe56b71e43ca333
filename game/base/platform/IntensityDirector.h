#pragma once

#include "Engine.h"

namespace Marrowvane {

// Measures how busy play is, from 0 (calm) to 1 (a storm of landings). Its component stands in the game scene and also
// counts hitstops down.
class IntensityDirector final : public Component {
public:
    float heatMinLps = 2, heatMaxLps = 150;  // landings a second at density 0 and 1
    float tau = 0.35f;                       // how slowly the rate follows, in seconds
    void Fields(auto& f) { f("heatMinLps", heatMinLps); f("heatMaxLps", heatMaxLps); f("tau", tau); }

    static float Density() { return density; }
    static float LandingsPerSecond() { return landingsPerSecond; }
    static double SecondsSinceKill() { return Time::Real() - lastKillTime; }
    static void ReportLanding() { ++pendingLandings; }
    static void ReportKill() { lastKillTime = Time::Real(); }
    static void ResetStatics();

    void Created() override;
    void Update() override;

private:
    static inline float density = 0, landingsPerSecond = 0;
    static inline int pendingLandings = 0;
    static inline double lastKillTime = Time::LongAgo;
};

} // namespace Marrowvane
