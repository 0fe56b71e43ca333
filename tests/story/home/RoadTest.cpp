/*
 * Checks the rules of the way home and of the credits as plain calculations, with no scene and no
 * running clock. HomewardRoad::Stops picks the levels where the way back halts, and
 * HomewardRoad::Leaving how many pieces go at a stop. CreditsFastForward decides from times and
 * fingers whether the credits run faster. Only the stops need the small level table that the Road
 * fixture reads.
 */
#include "run/LevelTable.h"
#include "story/ending/CreditsFastForward.h"
#include "story/homeward/HomewardRoad.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Four groups: raw 0 to 2 with its boss at 1, jelly 3 and 4 without one, soda 5 to 7 with its boss at 6, wax 8.
struct Road : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(levels.Read(R"({"fruit": [{"id": "grape"}]})", R"({"surfaces": [{"id": "raw"}, {"id": "jelly"}, {"id": "soda"}, {"id": "wax"}]})",
                                R"({"levels": [
            {"group": 0, "fruit": "grape", "surface": "raw", "hp": 1, "jam": 1}, {"group": 0, "fruit": "grape", "surface": "raw", "hp": 1, "jam": 1, "boss": true},
            {"group": 0, "fruit": "grape", "surface": "raw", "hp": 1, "jam": 1}, {"group": 1, "fruit": "grape", "surface": "jelly", "hp": 1, "jam": 1},
            {"group": 1, "fruit": "grape", "surface": "jelly", "hp": 1, "jam": 1}, {"group": 2, "fruit": "grape", "surface": "soda", "hp": 1, "jam": 1},
            {"group": 2, "fruit": "grape", "surface": "soda", "hp": 1, "jam": 1, "boss": true}, {"group": 2, "fruit": "grape", "surface": "soda", "hp": 1, "jam": 1},
            {"group": 3, "fruit": "grape", "surface": "wax", "hp": 1, "jam": 1}]})"));
    }
    LevelTable levels;
};

// The start is a stop itself, then comes the boss of each lower group, or its last level if it has
// no boss. From 8 that gives 6 for soda, 4 for jelly and 1 for raw. Level 1 ends the road, so from
// 2 there are two stops in the same group, and from 0, which lies below it, there is none.
TEST_F(Road, StopsOnceInEachGroupDownToTheFirstBoss) {
    const struct { int from; std::vector<int> stops; } cases[] = {
        {40, {40, 8, 6, 4, 1}},  // from a later lap
        {8, {8, 6, 4, 1}},
        {5, {5, 4, 1}},
        {2, {2, 1}},
        {1, {1}},
        {0, {}},
    };
    for (const auto& [from, stops] : cases) EXPECT_EQ(HomewardRoad::Stops(&levels, from), stops) << "from " << from;
    EXPECT_TRUE(HomewardRoad::Stops(nullptr, 5).empty());
}

TEST(Farewell, EverybodyHasLeftAtTheLastStop) {
    std::vector<int> leaving;
    // Of 10 pieces 4 leave, then 3 of 6, 1 of 3, 1 of 2 and the last one. Nobody is left over, and
    // no stop goes without a farewell.
    for (int queued = 10, stops = 5; stops > 0; --stops) {
        leaving.push_back(HomewardRoad::Leaving(queued, stops));
        queued -= leaving.back();
    }
    EXPECT_EQ(leaving, (std::vector{4, 3, 1, 1, 1}));
    EXPECT_EQ(HomewardRoad::Leaving(0, 3), 0);
    EXPECT_EQ(HomewardRoad::Leaving(2, 9), 1);  // also with more stops than pieces
}

TEST(CreditsFastForward, TheFirstFreshFingerHeldLongEnoughDrivesIt) {
    CreditsFastForward fast;
    // Finger 1 is down already, so it never counts. Finger 2 comes at 1 and drives at 1.41. At 2
    // the third takes over, and though it has been down since 1.5, its time starts only then: it
    // doesn't drive at 2.3 but does at 2.41. The object remembers all this, so the steps must run
    // in order.
    fast.Arm(std::vector{1});
    const struct { double now; std::vector<int> down; bool runs; } steps[] = {
        {0, {1}, false},
        {1, {1, 2}, false},      // the first was there before, the second has just come
        {1.41, {1, 2}, true},
        {1.5, {1, 2, 3}, true},
        {2, {3}, false},         // whoever takes over is held as long
        {2.3, {3}, false},
        {2.41, {3}, true},
        {3, {}, false},
    };
    for (const auto& [now, down, runs] : steps) EXPECT_EQ(fast.Step(now, down), runs) << "at " << now;
}

} // namespace
} // namespace Marrowvane
