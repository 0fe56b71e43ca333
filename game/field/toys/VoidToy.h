#pragma once

#include "audio/AudioPool.h"
#include "run/RunRecord.h"
#include "toys/ToyRules.h"

namespace Marrowvane {

// A helper that was bought in the void and acts by itself on the field: it charges, waits until the scheduler sends it
// somewhere, acts, and charges again.
class VoidToy : public Component {
public:
    bool Ready() const { return owned() && !acting && Time::Now() >= readyAt; }
    bool Acting() const { return acting; }
    void ClearNow();  // who is interrupted charges anew

    void Created() override;
    void Update() override;

protected:
    VoidToy(bool (*owned)(), ToyRules::Charge charge) : owned(owned), charge(charge) {}

    virtual void Build() = 0;    // its pictures and sounds
    virtual void Step() = 0;     // in every frame, while the field is there for it
    virtual void TakeOff() = 0;  // all that it has on the field

    bool Begin();  // false where it may not act now
    void End();
    float Age() const { return float(Time::Now() - begunAt); }  // seconds since it began

    // A blow that is worth so many seconds of the player's damage. It doesn't count as such itself.
    static double Strike(Vec2 at, double seconds, RunRecord::Source source);
    static void ShowDamage(Vec2 at, double damage);
    static void JoltAround(Vec2 at, float radius, float strength);

    struct Loudness { float volume, pitch = 1; bool jitter = false, force = false; };
    static void Say(Clip* cue, AudioPool::Channel channel, Loudness loudness);

private:
    bool (*owned)();
    ToyRules::Charge charge;
    bool acting = false, present = false;
    double begunAt = 0, readyAt = 0;
};

} // namespace Marrowvane
