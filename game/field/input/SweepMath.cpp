/*
 * Measures how near a pointer's path comes to points and rectangles. Most results are squared
 * distances, to be compared with a squared radius without taking a root. The path functions walk
 * neighbouring pairs of points and keep the least segment result. Rectangles rest on Clip, which
 * cuts the segment at one side after the other.
 */
#include "input/SweepMath.h"

namespace Marrowvane {

// A negative p means the segment enters across this side, a positive one that it leaves. From x =
// 0 to 10 with a left side at 4, p = -10 and q = -4, so r = 0.4 becomes the new t0.
bool SweepMath::Clip(float p, float q, float& t0, float& t1) {
    if (p == 0) return q >= 0;  // parallel to this side
    const float r = q / p;
    if (p < 0) {
        if (r > t1) return false;
        t0 = std::max(t0, r);
    } else {
        if (r < t0) return false;
        t1 = std::min(t1, r);
    }
    return true;
}

bool SweepMath::SegmentHitsRect(Vec2 a, Vec2 b, Vec2 min, Vec2 max) {
    const Vec2 d = b - a;
    float t0 = 0, t1 = 1;
    return Clip(-d.x, a.x - min.x, t0, t1) && Clip(d.x, max.x - a.x, t0, t1) && Clip(-d.y, a.y - min.y, t0, t1) && Clip(d.y, max.y - a.y, t0, t1);
}

float SweepMath::SegmentRectDistanceSq(Vec2 a, Vec2 b, Vec2 min, Vec2 max) {
    if (SegmentHitsRect(a, b, min, max)) return 0;
    // Without a crossing, the nearest pair includes an end of the segment or a corner of the
    // rectangle, so these six distances are enough.
    float least = std::min(PointRectDistanceSq(a, min, max), PointRectDistanceSq(b, min, max));
    for (Vec2 corner : {min, max, Vec2{min.x, max.y}, Vec2{max.x, min.y}}) least = std::min(least, PointSegmentDistanceSq(corner, a, b));
    return least;
}

float SweepMath::PolylinePointDistanceSq(std::span<const Vec2> path, Vec2 p) {
    if (path.size() == 1) return (p - path[0]).SqrLength();
    float least = NoDistance;
    for (std::size_t i = 1; i < path.size(); ++i) least = std::min(least, PointSegmentDistanceSq(p, path[i - 1], path[i]));
    return least;
}

float SweepMath::PolylineRectDistanceSq(std::span<const Vec2> path, Vec2 min, Vec2 max) {
    if (path.size() == 1) return PointRectDistanceSq(path[0], min, max);
    float least = NoDistance;
    for (std::size_t i = 1; i < path.size() && least > 0; ++i) least = std::min(least, SegmentRectDistanceSq(path[i - 1], path[i], min, max));
    return least;
}

Vec2 SweepMath::PolylineClosest(std::span<const Vec2> path, Vec2 p) {
    if (path.empty()) return p;
    // Stays the answer for a path of one point, as the loop needs two.
    Vec2 closest = path[0];
    float least = NoDistance;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const Vec2 point = ClosestOnSegment(p, path[i - 1], path[i]);
        const float distance = (p - point).SqrLength();
        if (distance < least) {
            least = distance;
            closest = point;
        }
    }
    return closest;
}

Rect SweepMath::Bounds(std::span<const Vec2> path, float grownBy) {
    if (path.empty()) return {};
    Vec2 min = path[0], max = path[0];
    for (Vec2 p : path) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    return Rect::FromEdges(min.x, min.y, max.x, max.y).Grown(grownBy);
}

} // namespace Marrowvane
