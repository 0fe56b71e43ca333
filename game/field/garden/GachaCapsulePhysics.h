#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

// Equal balls that tumble in a box: they fall, push each other apart, roll, and fall asleep when all is still. The same calls
// always give the same motion. Lengths are the caller's; y grows upwards.
class GachaCapsulePhysics {
public:
    // Throws when the box can't hold them.
    GachaCapsulePhysics(int count, Rect chamber, float radius);

    int Count() const { return int(balls.size()); }
    float Radius() const { return radius; }
    Vec2 Position(int index) const { return balls[std::size_t(index)].position; }
    Vec2 Velocity(int index) const { return balls[std::size_t(index)].velocity; }
    float Angle(int index) const { return balls[std::size_t(index)].angle; }  // degrees, 0 to 360
    bool Sleeping() const { return sleeping; }

    void Kick(float direction);  // −1 to 1: to which side, and how hard
    void Step(float seconds);
    void Settle();               // until they rest

private:
    struct Ball {
        Vec2 position, velocity, before;  // where it was a tick ago
        float angle = 0, spin = 0;
    };
    float Chance();
    void Tick();
    void Separate(bool bounce);
    void Meet(Ball& a, Ball& b, bool bounce) const;
    void KeepInside(Ball& ball, bool bounce) const;
    void Sleep();

    std::vector<Ball> balls;
    Rect centres;  // where a ball's centre may be
    float radius;
    std::uint32_t seed = 0x5A17C9E3;
    double due = 0;  // seconds that weren't played yet
    int quietTicks = 0;
    bool sleeping = false;
};

} // namespace Marrowvane
