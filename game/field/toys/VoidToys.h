#pragma once

#include "Engine.h"

#include <optional>

namespace Marrowvane {

class VoidToy;

// Sends the toys of the void onto the field. The giant fork and the hand go where the most cutlery stands, one after the other,
// and wait for a quiet moment, though not forever; the magnet goes wherever a patch that makes landings worth more has just
// opened. The rift comes by itself.
class VoidToys final : public Component {
public:
    static inline Ref<VoidToys> Instance;

    static bool FieldLive();  // the fruit of the run lies there, and not something else
    static bool FieldOff();   // nothing may act now
    static bool FieldBusy();  // another event has the field
    static void ClearAllNow();

    struct Spot {
        Vec2 at;
        int pieces = 0;  // that stand there
    };
    static std::optional<Spot> DenseSpot();
    static std::optional<Vec2> FreshZone();

    // The field is seen from a slant: a circle on it looks this much lower than wide.
    static constexpr float Flat = 0.55f;
    static float GroundDistance(Vec2 a, Vec2 b) { return Vec2{a.x - b.x, (a.y - b.y) / Flat}.Length(); }
    static Vec2 OnGround(Vec2 circle) { return {circle.x, circle.y * Flat}; }
    // The nearest place on the field that keeps away from its edges.
    struct Margins { float side = 0, bottom = 0, top = 0; };
    static Vec2 IntoField(Vec2 at, Margins margins);

    void Created() override;
    void Update() override;

private:
    void Reset();
    void PlaceMagnet() const;
    bool SendFork();
    void SendHand();

    // Since when a toy is ready and waits.
    struct Wait {
        std::optional<double> since;
        void Step(const VoidToy* toy);
        bool May(bool busy) const;
    };
    Wait fork, hand;
    double lastSent = 0, handRetryAt = 0;
};

} // namespace Marrowvane
