#pragma once

#include "Engine.h"
#include "landing/FizzWave.h"
#include "landing/GardenZones.h"
#include "landing/LightningBolts.h"
#include "landing/Mines.h"
#include "landing/SpecialRules.h"

namespace Marrowvane {

class CutleryInstance;
struct CutleryDef;

// What the skill tree adds to landings by chance: shockwaves, bursts of gold, mines, lightning, small cutlery. Only what the
// player's own hand made hop starts those that make other pieces hop.
class LandingSpecials final : public Component, public SpecialRules {
public:
    static inline Ref<LandingSpecials> Instance;

    float shockwaveImpactIntensity = 0.85f, shockwaveShake = 0.08f, mineShake = 0.14f, mineShakeSeconds = 0.22f;

    // What a spot makes of a landing's gold and damage.
    void SampleSpot(Vec2 at, double& goldFactor, double& damageFactor, bool withZones);
    bool IsStarSpot(Vec2 at, float pad) const;  // within this far of a spot that makes landings worth more
    void OnLanding(const CutleryDef& by, Vec2 at, double gold, double damage, bool manual, int weight);
    float GardenZoneSeconds() const { return zones.Seconds(); }  // how long such a spot of the garden lasts
    void ClearNow();

    // From the garden: patches that make landings worth more, and the wave of a fizzy fruit.
    GardenZones zones;
    FizzWave fizz;

    void Created() override;
    void Update() override;
    void LateUpdate() override { hopsThisFrame = 0; }

private:
    bool MayHop() const;
    bool Hop(CutleryInstance& piece);
    int HopAround(Vec2 at, float radius, int most);

    void FireShockwave(Vec2 at);
    void FireGoldBurst(const CutleryDef& by, Vec2 at, double gold);
    void LayMine(Vec2 at);
    void Detonate(Vec2 mine, double damage);
    void FireLightning(Vec2 from, double damage);
    CutleryInstance* NextForLightning(Vec2 from, std::span<const Ref<CutleryInstance>> struck) const;
    void LendMinis(const CutleryDef& by, Vec2 at, float chance, int weight);

    Mines mines;
    LightningBolts bolts;
    int hopsThisFrame = 0;
    double lastShockShake = Time::LongAgo, lastMineShake = Time::LongAgo;
};

} // namespace Marrowvane
