#pragma once

#include "Engine.h"
#include "bonus/BonusRules.h"
#include "bonus/FlipArt.h"
#include "bonus/FlipBlade.h"
#include "bonus/FlipLabel.h"
#include "bonus/FlipTrail.h"

namespace Marrowvane {

// The flip sword. Now and then a great sword falls into the fruit and waits. A touch throws it; touched again in the air it
// flips, each time farther and for more. Where it comes down it strikes like many sweeps over the whole field, and damage
// that a kill leaves over carries it on to the next fruit.
//
// How it looks is the matter of its blade, its trail and its label; what a strike does stands in FlipStrike.cpp.
class FlipSword final : public Component {
public:
    static inline Ref<FlipSword> Instance;
    enum class Phase { Dormant, Summon, Ready, Flight, Landed, Carry, Fade };
    static bool OnField() { return Instance && Instance->phase != Phase::Dormant; }

    static inline Event<int> Struck;  // it hit the field, after so many flips
    static inline Event<> Missed;     // nobody touched it

    static inline Fresh<bool> DebugAlwaysUnlocked{false};
    static bool Unlocked();
    Phase CurrentPhase() const { return phase; }
    const FlipScore& Score() const { return score; }
    Vec2 BladeCentre() const { return blade.Centre(); }

    // A boon asks for it: it comes at the next chance. Saves keep the question.
    void RequestSummon() { boonSummonQueued = boonSummonQueued || Unlocked(); }
    bool BoonRequestQueued() const { return boonSummonQueued; }
    void RestoreBoonRequest(bool queued) { boonSummonQueued = queued && Unlocked(); }

    void ClearNow();
    void SummonNow();  // for developers
    void DebugFlip();  // … one step on

    void Created() override;
    void Update() override;
    void LateUpdate() override { trail.Step(); }

private:
    // The phases.
    void StepDormant();
    void StepSummon();
    void StepReady();
    void StepFlight();
    void StepLanded();
    void StepCarry();
    void StepFade();
    void StepLabel();
    void Enter(Phase next);
    float Progress(float seconds) const;  // of the phase, 0 to 1

    void Summon();
    void Plant();
    void Launch();
    void Throw(const FlipArc& next);
    void Travel(float t);
    bool WindowOpen(float t) const;
    void Flip();
    void Hide();

    // The hand.
    bool Touched() const;

    // A strike.
    void Impact();
    void CarryImpact();
    void Land();
    void PayOut(double gold, double damage, bool first);
    void Shatter(Vec2 at, bool first);
    void CarryOn(Vec2 at, double damage, double boonFactor);

    Phase phase = Phase::Dormant;
    double phaseStart = 0, waitingSince = 0;
    bool boonSummonQueued = false;

    FlipArc arc;
    FlipScore score;
    bool windowOpen = false;
    Vec2 lastHitPoint;     // where the hand was that threw it
    float heatPulse = 0;
    double carryDamage = 0;
    int carriesDone = 0;

    FlipArt art;
    FlipBlade blade;
    FlipTrail trail;
    FlipLabel label;
};

} // namespace Marrowvane
