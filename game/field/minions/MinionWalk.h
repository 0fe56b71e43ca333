#pragma once

#include "Engine.h"

namespace Marrowvane {

// The place around the crepe portal that minions keep out of: all that is nearer than its radius to the line from a to b.
struct Clearing {
    bool on = false;
    Vec2 a, b;
    float radius = 0;

    static Clearing Now();
    Vec2 Closest(Vec2 at) const;
    float DistanceTo(Vec2 at) const { return Distance(at, Closest(at)); }
    bool Within(Vec2 at, float pad) const { return on && DistanceTo(at) < radius + pad; }
};

// How a minion walks: straight to its goal, and around the clearing when that lies in its way.
class MinionWalk {
public:
    static constexpr float Margin = 11 / 27.f;       // the band around the clearing in which it steers
    static constexpr float InsideRamp = 1 / 6.f;     // so deep inside it turns fully outward
    static constexpr float PickPad = 1 / 9.f, DropPad = 2 / 27.f;  // nothing so near is chosen, nothing so near is kept

    // Where a step leads. The feet stand by this much above (below 0: under) its position.
    Vec2 Step(Vec2 from, Vec2 goal, float feet, float length, const Clearing& clearing);
    Vec2 Steer(Vec2 feet, Vec2 wanted, const Clearing& clearing);

private:
    int side = 0;        // on which it passes the clearing: −1 or 1, kept until it is past
    Vec2 heading;        // follows the steering smoothly
    bool steering = false;
};

} // namespace Marrowvane
