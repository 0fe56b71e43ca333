#pragma once

#include "Engine.h"

#include <span>

namespace Marrowvane {

// Distances between the paths of a pointer and the things it may touch. Rectangles are closed: their edge belongs to them.
struct SweepMath {
    static constexpr float NoDistance = std::numeric_limits<float>::max();

    static Vec2 ClosestOnSegment(Vec2 p, Vec2 a, Vec2 b) {
        const Vec2 d = b - a;
        const float length = d.SqrLength();
        return length > 0 ? a + d * Clamp01(Dot(p - a, d) / length) : a;
    }
    static float PointSegmentDistanceSq(Vec2 p, Vec2 a, Vec2 b) { return (p - ClosestOnSegment(p, a, b)).SqrLength(); }
    static constexpr float PointRectDistanceSq(Vec2 p, Vec2 min, Vec2 max) {
        return (p - Vec2{Clamp(p.x, min.x, max.x), Clamp(p.y, min.y, max.y)}).SqrLength();
    }

    // Cuts the part t0…t1 of a segment at one side of a rectangle; false when nothing is left.
    static bool Clip(float p, float q, float& t0, float& t1);
    static bool SegmentHitsRect(Vec2 a, Vec2 b, Vec2 min, Vec2 max);
    static float SegmentRectDistanceSq(Vec2 a, Vec2 b, Vec2 min, Vec2 max);

    // The same for a path of several points. An empty path is at no distance from anything.
    static float PolylinePointDistanceSq(std::span<const Vec2> path, Vec2 p);
    static float PolylineRectDistanceSq(std::span<const Vec2> path, Vec2 min, Vec2 max);
    static Vec2 PolylineClosest(std::span<const Vec2> path, Vec2 p);  // p itself for an empty path
    static Rect Bounds(std::span<const Vec2> path, float grownBy);

    // A path, and the box around all that it may touch.
    struct Way {
        std::span<const Vec2> path;
        Rect reach;
        Way() = default;
        Way(std::span<const Vec2> path, float radius) : path(path), reach(Bounds(path, radius)) {}
    };
};

} // namespace Marrowvane
