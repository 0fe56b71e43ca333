/*
 * Checks the level table: hp and jam along three levels that repeat without end, the ceilings they
 * stop at, and which bad rows are dropped when it is read.
 */
#include "tests/run/SmallRun.h"

namespace Marrowvane {
namespace {

constexpr auto MostJam = std::numeric_limits<std::int64_t>::max();

TEST_F(SmallRun, TheRoadBeginsAgainHarder) {
    // The first lap grows × 4 a level; later laps grow by the root of that, × 2, from 1.3 times
    // the last hp of the lap before: 1600 × 1.3 × 4 ends the second, and another × 1.3 starts the
    // third.
    struct Case { int index; double hp; } cases[] = {
        {-5, 100}, {0, 100}, {2, 1600},
        {3, 1600 * 1.3}, {4, 1600 * 1.3 * 2}, {5, 1600 * 1.3 * 4},             // the first lap's shape, by its root
        {6, 1600 * 1.3 * 1.3 * 4}, {1'000'000, std::exp(690)},                 // on top of the lap before; never infinite
    };
    for (const Case& c : cases) EXPECT_NEAR(levels.RawMaxHpAt(c.index) / c.hp, 1, 1e-6) << c.index;

    // The late road is eased and comes back to its full height without a jump.
    EXPECT_EQ(levels.MaxHpAt(199), levels.RawMaxHpAt(199));
    EXPECT_LT(levels.MaxHpAt(274), levels.RawMaxHpAt(274));
    EXPECT_NEAR(std::log(levels.MaxHpAt(275) / levels.MaxHpAt(274)), 0, 3);
    EXPECT_EQ(levels.MaxHpAt(349), levels.RawMaxHpAt(349));

    // Far behind it each level is steeper than the one before.
    levels.deepGrowth = 0.1f;
    // Index 352 lies three levels behind 349, and their exponents 0.1, 0.2 and 0.3 add up to a
    // factor of about 1.82.
    EXPECT_NEAR(levels.MaxHpAt(352) / levels.RawMaxHpAt(352), std::exp(0.1 + 0.2 + 0.3), 1e-4);
    EXPECT_NEAR(levels.MaxHpAt(100'000) / std::exp(690), 1, 1e-6);

    EXPECT_EQ(levels.NextBossAfter(-1), 1);
    EXPECT_EQ(levels.NextBossAfter(1), 4);
    EXPECT_TRUE(levels.IsFinal(2));
    EXPECT_FALSE(levels.IsFinal(5));
    EXPECT_TRUE(levels.IsGroupStart(2));
    EXPECT_TRUE(levels.IsGroupStart(3));
    EXPECT_FALSE(levels.IsGroupStart(1));
}

TEST_F(SmallRun, JamOfKillsAndWalls) {
    // A repeated kill pays a quarter, 2.5 of 10 and 7.5 of 30. Sums that would pass the largest
    // 64-bit number stop there instead of turning negative.
    struct Case { int index, best; std::int64_t pot, flat, jam; } cases[] = {
        {0, -1, 0, 0, 10}, {0, 0, 0, 0, 2}, {2, 2, 0, 0, 8},  // 2.5 and 7.5 go to the even neighbour
        {0, -1, 4, 3, 18}, {0, -1, MostJam, 0, MostJam}, {1'000'000, -1, 0, 0, MostJam},
    };
    for (const Case& c : cases) EXPECT_EQ(levels.KillJam(c.index, c.best, c.pot, c.flat), c.jam) << c.index << " " << c.best;
    EXPECT_EQ(levels.WallJam(1, -1, 0, 0, 100, 400), 8);  // 20 × 0.5 × 3/4 = 7.5
    EXPECT_EQ(levels.WallJam(1, -1, 0, 0, 400, 400), 0);
    EXPECT_EQ(LevelTable::WithJamPercent(10, 25), 12);
    EXPECT_EQ(LevelTable::WithJamPercent(MostJam, 1e300), MostJam);
}

TEST(LevelTable, BadRowsAreNamedAndLeftOut) {
    Log::Capture log;
    LevelTable table;
    ASSERT_TRUE(table.Read(R"({"fruit": [{"id": "grape"}, {"id": "grape"}, {"id": ""}]})",
                           R"({"surfaces": [{"id": "raw"}, {"id": "odd", "style": 19}]})",
                           R"({"levels": [{"fruit": "grape", "surface": "raw"}, {"fruit": "plum", "surface": "raw"}, {"fruit": "grape", "surface": "odd"},
                               {"fruit": "grape", "surface": "raw", "hp": 0}, {"fruit": "grape", "surface": "raw", "jam": -1}]})"));
    EXPECT_EQ(table.Fruits().size(), 1u);
    EXPECT_EQ(table.Surfaces().size(), 1u);
    EXPECT_EQ(table.Count(), 1);
    // Two fruits, one surface and four levels: a repeated and an empty id, a style of 19, an
    // unknown fruit, a surface that was itself dropped, an hp of 0 and a negative jam.
    EXPECT_EQ(log.Count(Log::Level::Error), 7);
    EXPECT_FALSE(table.Read("{", "{}", "{}"));
    EXPECT_EQ(table.Get(0), nullptr);
    EXPECT_EQ(table.MaxHpAt(3), 1);
}

} // namespace
} // namespace Marrowvane
