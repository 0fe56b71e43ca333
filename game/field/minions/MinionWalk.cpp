/*
 * Moves a minion one step towards its goal and bends the way around a capsule-shaped clearing.
 * Step goes straight while the feet are far from it; nearer, Steer gives a direction and Step
 * follows it smoothly. Each minion needs a MinionWalk of its own, since side and heading carry
 * over from step to step.
 */
#include "minions/MinionWalk.h"

#include "bonus/CrepeDimension.h"

namespace Marrowvane {

Clearing Clearing::Now() {
    Clearing clearing;
    clearing.on = CrepeDimension::ClearingCapsule(clearing.a, clearing.b, clearing.radius);
    return clearing;
}

Vec2 Clearing::Closest(Vec2 at) const {
    const Vec2 way = b - a;
    return way.SqrLength() > 0 ? a + way * Clamp01(Dot(at - a, way) / way.SqrLength()) : a;
}

Vec2 MinionWalk::Step(Vec2 from, Vec2 goal, float feet, float length, const Clearing& clearing) {
    const Vec2 way = goal - from, stand = from + Vec2{0, feet};
    // Twice the margin, so heading starts out as the plain way before Steer begins to bend it.
    if (!clearing.Within(stand, 2 * Margin) || way.SqrLength() <= Margin * Margin) {
        steering = false;
        side = 0;
        return way.Length() <= length ? goal : from + way.Normalized() * length;
    }
    const Vec2 wanted = Steer(stand, way.Normalized(), clearing);
    if (!steering) heading = wanted;
    steering = true;
    // At a delta of 0.1 this closes 1 - e^-0.7, about half of the gap; the exponential keeps the
    // turn alike at any frame rate.
    heading += (wanted - heading) * (1 - std::exp(-7 * Time::Delta()));
    const float strength = heading.Length();
    return strength > 0.0001f ? from + heading / strength * (length * std::min(1.f, strength)) : from;
}

Vec2 MinionWalk::Steer(Vec2 feet, Vec2 wanted, const Clearing& clearing) {
    const Vec2 closest = clearing.Closest(feet);
    const float distance = Distance(feet, closest);
    if (distance > clearing.radius + Margin) {
        side = 0;
        return wanted;
    }
    const Vec2 out = distance > 0.0001f ? (feet - closest) / distance : Vec2{0, 1};
    // The push outward starts at 0.35 on the rim and is full about 0.11 deep, at 0.65 of
    // InsideRamp.
    if (distance < clearing.radius) return wanted + (out - wanted) * Clamp01((clearing.radius - distance) / InsideRamp + 0.35f);
    if (Dot(wanted, out) >= 0) {
        side = 0;
        return wanted;
    }
    // Takes the tangent that the way already leans to; dead on, the cross product is 0 and gives
    // 1.
    if (!side) side = wanted.y * out.x - wanted.x * out.y < 0 ? -1 : 1;
    // What leads inward is taken away, and more and more of the way runs along the rim.
    const float near = Clamp01((clearing.radius + Margin - distance) / Margin);
    const Vec2 outward = wanted - out * (near * Dot(wanted, out));
    const Vec2 along = Vec2{-out.y, out.x} * float(side);
    return Lerp(outward, along, 0.85f * near);
}

} // namespace Marrowvane
