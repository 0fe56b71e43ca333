// Saves of every age come up to date, with what they are owed.

#include "engine/core/Records.h"
#include "persistence/SaveMigration.h"
#include "persistence/SaveSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Feeds texts of old saves to SaveSystem::Parse, which brings them to the current version, and
// compares the outcome. Migrated is the way in for each test; TextOf turns a whole save into text
// so that two of them can be compared at once. The first test covers renamed, merged and removed
// content with its refunds, the second the shift of level numbers, the third values at their
// limits and rows that make no sense.
std::string TextOf(const SaveData& data) {
    std::string text;
    WriteRecord(text, data);
    return text;
}

SaveData Migrated(std::string_view text) {
    int version = 0;
    std::string error;
    const auto data = SaveSystem::Parse(text, version, error);
    // A function that returns a value can't use ASSERT_TRUE. A text that doesn't parse is reported
    // here, and the test goes on with an empty save.
    EXPECT_TRUE(data) << error;
    return data.value_or(SaveData{});
}

TEST(SaveMigration, EveryAgeKeepsWhatItEarned) {
    struct Case {
        const char *what, *old, *now;  // of the new save only the fields that count
    };
    // In the first row forkCountLevel 4 becomes the count of "fork", goldPerForkLevel 3 its gold
    // and damage upgrades, and the 9 ascension points 9 jam. Nodes that no longer exist are paid
    // back: three levels of start_fruit lift the jam from 1 to 321.
    const Case cases[] = {
        {"two forks and no version", R"({"gold":120,"forkCountLevel":4,"goldPerForkLevel":3,"ascensionPoints":9,"fruitIndex":3,"treeLevels":[{"id":"branchB","level":2}]})",
         R"({"gold":120,"jam":9,"levelIndex":3,"highestLevelIndex":3,"bestLevelIndex":2,"upgradesUnlocked":true,"treeLevels":[],
             "cutleryCounts":[{"id":"fork","level":4},{"id":"gold_fork","level":0}],
             "runUpgrades":[{"id":"fork.gold","level":3},{"id":"gold_fork.gold","level":0},{"id":"fork.damage","level":3},{"id":"gold_fork.damage","level":0}]})"},
        {"removed garden nodes, a bulk of ten", R"({"version":3,"jam":1,"bulkMode":10,"treeLevels":[{"id":"garden_pot_3","level":9},{"id":"knife_unlock","level":1}]})",
         R"({"jam":256,"bulkMode":1,"treeLevels":[]})"},
        {"shurikens, and a relic that grew in a pot",
         R"({"version":6,"jam":10,"relicGauge":112.5,"podPot":0,"podRelicId":"x","gardenPlants":[{"slot":1,"kind":7},{"slot":2,"kind":1}],"autoBuyIds":["shuriken"],
             "cutleryCounts":[{"id":"shuriken","level":3},{"id":"fork","level":1}],"runUpgrades":[{"id":"shuriken.gold","level":2},{"id":"kunai.gold","level":5}],
             "treeLevels":[{"id":"fork_flat_gold_1","level":3},{"id":"unheard_of","level":1}],"pinnedNodeId":"unheard_of"})",
         R"({"jam":14,"relicTickets":3,"relicGauge":0,"podPot":-1,"podRelicId":"","gardenPlants":[{"slot":2,"kind":1}],"autoBuyIds":["kunai"],"treeLevels":[],"pinnedNodeId":"",
             "cutleryCounts":[{"id":"kunai","level":3},{"id":"fork","level":1}],"runUpgrades":[{"id":"kunai.gold","level":5}]})"},
        {"nodes that went one by one",
         R"({"version":12,"treeLevels":[{"id":"minion_speed_1","level":7},{"id":"gold_gain_1","level":3},{"id":"jam_pot_1","level":1},{"id":"fork_critchance","level":1},
             {"id":"lighting_1","level":2},{"id":"weak_unlock","level":1},{"id":"bolt_upper","level":4},{"id":"bolt_unlock","level":-2}]})",
         R"({"jam":1040750,"treeLevels":[]})"},
        {"relics that were pruned",
         R"({"version":21,"relics":[{"id":"sugar_cube","level":0},{"id":"map_piece","level":2},{"id":"kept","level":4}],"seenTips":["relic_map_piece","relic_kept"],
             "relicFirstAscension":[{"id":"map_piece","level":1}]})",
         R"({"relicTickets":2,"relics":[{"id":"kept","level":4}],"seenTips":["relic_kept"],"relicFirstAscension":[]})"},
        {"the crepe's stay", R"({"version":23,"jam":5,"pinnedNodeId":"crepe_interval_1","treeLevels":[{"id":"crepe_duration_1","level":3},{"id":"crepe_interval_1","level":1}]})",
         R"({"jam":200005,"pinnedNodeId":"crepe_interval_2","treeLevels":[{"id":"crepe_interval_2","level":1}]})"},
        {"the start fruit", R"({"version":25,"jam":1,"treeLevels":[{"id":"start_fruit","level":3}],"pinnedNodeId":"start_fruit"})", R"({"jam":321,"treeLevels":[],"pinnedNodeId":""})"},
        {"three transcends without a gate", R"({"version":26,"transcend":{"count":3,"bestDepth":300,"shop":[{"id":"star_s3","level":0}]}})",
         R"({"transcend":{"trunkGrant":3,"shop":[{"id":"star_s3","level":1}]}})"},
        {"the gate, and a depth of 160", R"({"version":26,"transcend":{"count":2,"gate":true,"bestDepth":160,"shop":[{"id":"star_s4","level":2}]}})",
         R"({"transcend":{"trunkGrant":2,"shop":[{"id":"star_s4","level":2},{"id":"star_s3","level":1},{"id":"star_s5","level":1},{"id":"star_d1","level":1},
             {"id":"star_d2","level":1},{"id":"star_d3","level":1}]}})"},
    };
    // One capture spans the whole table, so an error logged by any row fails the check after the
    // loop.
    Log::Capture log;
    for (const Case& c : cases) {
        const SaveData data = Migrated(c.old);
        // The expected save starts as a copy of the result, and the row's fields are read over it.
        // Fields that the row doesn't name therefore agree by themselves; a new field is checked
        // only once it is written into the row. This relies on ReadRecord leaving unnamed fields
        // as they are.
        SaveData expected = data;
        std::string error;
        ASSERT_TRUE(ReadRecord(c.now, expected, error)) << c.what << error;
        EXPECT_EQ(TextOf(data), TextOf(expected)) << c.what;
        EXPECT_EQ(data.version, SaveData::CurrentVersion);
    }
    EXPECT_EQ(log.Count(Log::Level::Error), 0);
}

TEST(SaveMigration, LevelsFindTheirPlaceInTheNewGroups) {
    struct Case {
        int old, played, killed;
        bool demo = false;
    };
    // The same number can mean different levels: 8 becomes 7 in a save of the full game but 9 in
    // one of the demo. The best level has a mapping of its own, so an old 3 stays level 3 while
    // the best level turns into 2.
    for (const Case& c : {Case{3, 3, 2}, {4, 3, 3}, {8, 7, 7}, {9, 9, 9}, {13, 14, 14}, {46, 49, 49}, {48, 51, 51}, {70, 73, 73}, {71, 74, 74}, {74, 77, 76}, {8, 9, 9, true}, {20, 25, 25, true}, {21, 26, 26, true}}) {
        Log::Capture log;
        // The flag is static and outlives this call, so it is put back right after the reading;
        // otherwise later saves would be taken for the demo's.
        SaveMigration::ReadingDemo = c.demo;
        // Doubled braces stand for single ones, and {0} puts the same old number into all three
        // level fields.
        const SaveData data = Migrated(fmt::format(R"({{"version":24,"levelCurrentHp":50,"levelIndex":{0},"highestLevelIndex":{0},"bestLevelIndex":{0}}})", c.old));
        SaveMigration::ReadingDemo = false;
        EXPECT_EQ(data.levelIndex, c.played) << c.old;
        EXPECT_EQ(data.highestLevelIndex, c.played) << c.old;
        EXPECT_EQ(data.bestLevelIndex, c.killed) << c.old;
        // Hit points belong to the level they were saved on. They stay 50 where the number didn't
        // move, as for 3, and become 0 where it did, as for 74, which is now 77.
        EXPECT_EQ(data.levelCurrentHp, c.played == c.old ? 50 : 0) << c.old;
    }
}

// Numbers at their limits, rows without a meaning: the rest of the save counts.
TEST(SaveMigration, ADamagedSaveLosesOnlyItsBadRows) {
    Log::Capture log;
    const std::string endless(100'000, 'x');
    const SaveData data = Migrated(
        R"({"version":5,"jam":9223372036854775807,"relicTickets":2147483647,"relicGauge":1e38,"podPot":1,"podRelicId":"x","levelIndex":-2147483648,"highestLevelIndex":2147483647,
            "treeLevels":[null,{"level":3},{"id":"fork_flat_gold_1","level":2147483647}],"relics":[{"id":"map_piece","level":2147483647},{"id":"sun_lamp","level":5}],
            "gardenPlants":[{"slot":120,"kind":1},{"slot":3,"kind":99},{"slot":4,"kind":1,"progress":0.5}],"specialQueue":[7,4,-1],"seenTips":["",null,"tip",")" + endless + R"("],
            "lineageId":")" + endless + R"(",
            "transcend":{"count":2147483647,"gate":true,"depthLit":2147483647}})");
    // The removed node is paid back on top of a jam that is already at its maximum. The sum has to
    // stop there; wrapping round would make it negative.
    EXPECT_EQ(data.jam, std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(data.relicTickets, std::numeric_limits<int>::max());
    EXPECT_EQ(data.levelIndex, 0);
    // Level numbers are shifted by the migration, so one at the limit of int must be brought down
    // instead of overflowing. The negative one is raised to 0.
    EXPECT_LT(data.highestLevelIndex, std::numeric_limits<int>::max());
    // Slot 120 and kind 99 cost their own rows; the sound plant in slot 4 survives between them.
    // The queue likewise keeps 4 out of 7, 4 and -1.
    ASSERT_EQ(data.gardenPlants.size(), 1u);
    EXPECT_EQ(data.gardenPlants[0].slot, 4);
    EXPECT_EQ(data.specialQueue, std::vector<int>{4});
    // The empty text, the null and the text of 100,000 characters are dropped. A lineage of that
    // length is emptied, not shortened.
    EXPECT_EQ(data.seenTips, std::vector<std::string>{"tip"});
    EXPECT_EQ(data.lineageId, "");
    // Enormous count and depthLit values must lead to a limited set of grants, not to a loop or a
    // list of their size.
    EXPECT_EQ(data.transcend.shop.size(), 11u);
}

} // namespace
} // namespace Marrowvane
