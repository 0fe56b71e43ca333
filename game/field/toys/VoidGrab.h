#pragma once

#include "toys/VoidToy.h"
#include "toys/VoidToyView.h"

#include <vector>

namespace Marrowvane {

class CutleryInstance;

// A hand from the void that nobody sees. It lifts the cutlery around it, whirls it about, and pounds it into the fruit: four
// times, each time harder.
class VoidGrab final : public VoidToy {
public:
    static inline Ref<VoidGrab> Instance;
    VoidGrab();

    bool TryVisit(Vec2 target);
    void AddSlamDamage(double damage);  // of a thrown piece that landed: the pound's number shows them all

    void Created() override {
        Instance = this;
        VoidToy::Created();
    }

private:
    enum class Phase { Gather, Windup, Falling };

    void Build() override;
    void Step() override;
    void TakeOff() override;
    void Enter(Phase next);
    void Grab();
    void Orbit();
    void Pound();
    void FinishPound();
    void DrawCore();
    void DrawShadow(float orbit);

    std::vector<Ref<CutleryInstance>> held;
    Phase phase = Phase::Gather;
    double phaseSince = 0;
    Vec2 centre;
    float spin = 0;          // radians
    int pounds = 0;          // finished in this visit
    double slamDamage = 0;   // of the current pound
    int falling = 0;         // thrown pieces that haven't landed
    VoidToyView core, shadow;
    int drawnRadius = 0;
    Ref<Clip> startCue, liftCue, throwCue, slamCue;
    double liftCueAt = Time::LongAgo;
};

} // namespace Marrowvane
