/*
 * Checks the distances and closest points that SweepMath finds between a path and a rectangle or a
 * point, with cases small enough to work out by hand.
 */
#include "input/SweepMath.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

constexpr Vec2 Min{0, 0}, Max{2, 1};  // the rectangle of every case

TEST(Sweeps, PathsFindRectangles) {
    using Path = std::vector<Vec2>;
    // A distance of -1 stands for NoDistance, which an empty path gives. Past the corner, the line
    // x + y = 4 misses (2, 1) by 1 / √2, which is the root of 0.5. The path without length must do
    // without dividing by it.
    struct Case { const char* what; Path path; float distance; } cases[] = {
        {"nothing", {}, -1},
        {"a point inside", {{1, 0.5f}}, 0},
        {"a point beside", {{4, 0.5f}}, 2},
        {"through it, ends outside", {{-1, 0.5f}, {3, 0.6f}}, 0},
        {"along a side", {{-1, 1}, {3, 1}}, 0},
        {"touches a corner", {{1, 2}, {3, 0}}, 0},
        {"past a corner", {{1, 3}, {4, 0}}, std::sqrt(0.5f)},
        {"above it", {{-5, 3}, {5, 3}}, 2},
        {"no length, outside", {{3, 2}, {3, 2}}, std::sqrt(2.f)},
        {"only the last part", {{9, 9}, {9, 3}, {1, 3}, {1, 0.5f}}, 0},
    };
    for (const Case& c : cases) {
        const float squared = SweepMath::PolylineRectDistanceSq(c.path, Min, Max);
        if (c.distance < 0) EXPECT_EQ(squared, SweepMath::NoDistance) << c.what;
        else EXPECT_NEAR(std::sqrt(squared), c.distance, 1e-5f) << c.what;
    }
}

TEST(Sweeps, TheClosestPointOfAPath) {
    const Vec2 path[] = {{0, 0}, {2, 0}, {2, 2}};
    EXPECT_EQ(SweepMath::PolylineClosest(path, {1, -1}), Vec2(1, 0));
    EXPECT_EQ(SweepMath::PolylineClosest(path, {3, 1}), Vec2(2, 1));
    // A single point is its own closest, and an empty path gives back the point that was asked
    // about.
    EXPECT_EQ(SweepMath::PolylineClosest(std::span(path).first(1), {3, 1}), Vec2(0, 0));
    EXPECT_EQ(SweepMath::PolylineClosest({}, {3, 1}), Vec2(3, 1));
    EXPECT_EQ(SweepMath::PolylinePointDistanceSq(path, {1, -1}), 1);
}

} // namespace
} // namespace Marrowvane
