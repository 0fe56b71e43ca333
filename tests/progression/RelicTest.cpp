// Relics: how they are drawn, what they add up to, how they are kept, and what the game's own catalogue holds.

#include "persistence/SaveData.h"
#include "progression/RelicSystem.h"
#include "text/Loc.h"

#include <gtest/gtest.h>

#include <set>

namespace Marrowvane {
namespace {

using enum RelicRarity;

// Gives each test a fresh RelicSystem on a node of its own. After Use the system points into the
// member catalog, which is sound because TearDown destroys the node before the fixture's members
// go.
class RelicTest : public testing::Test {
protected:
    void SetUp() override { relics = Node::Create("Relics")->Add<RelicSystem>(); }
    void TearDown() override { DestroyNow(&relics->GetNode()); }
    // A catalogue of the test's own.
    void Use(std::string_view rows) {
        // The doubled braces are literal ones for fmt; the single pair near the end takes the
        // rows. A row without "no" or "cap" relies on what the reader fills in.
        ASSERT_TRUE(catalog.Read(fmt::format(R"({{"rarities": [{{"key": "common", "weight": 1, "color": "#FFF"}}], "relics": [{}]}})", rows)));
        relics->catalog = &catalog;
        // The system was already created in SetUp with another catalogue, so it has to set itself
        // up once more for this one.
        relics->Created();
    }
    RelicCatalog catalog;
    RelicSystem* relics;
};

// Draws 60000 relics in rounds of 500 and measures the longest wait for each high rarity. The
// waits are counted here, apart from the system's own counters, so the two can disagree.
TEST_F(RelicTest, OddsAndPityHoldOverManyDraws) {
    relics->AddTickets(60000);
    int count[RelicRarityCount] = {}, sinceLegend = 0, sinceMythic = 0, longestLegend = 0, longestMythic = 0;
    while (relics->CanPull(1)) {
        for (const RelicGrant& grant : relics->Pull(500)) {
            ++count[int(grant.def->rarity)];
            // Counts draws since the last legendary or better, so a mythic ends this wait too. The
            // assignment inside max updates the counter and the record in one step.
            longestLegend = std::max(longestLegend, sinceLegend = grant.def->rarity >= Legendary ? 0 : sinceLegend + 1);
            longestMythic = std::max(longestMythic, sinceMythic = grant.def->rarity == Mythic ? 0 : sinceMythic + 1);
        }
    }
    // Relics that shorten the wait are drawn along the way, so the limit moves during the test.
    // With a pity of 25 and a final cut of 3, the longest wait must lie between 21 and 24.
    const int legendary = relics->catalog->legendaryPity, mythic = relics->catalog->mythicPity, cut = int(relics->Stat(RelicStat::PityCut));
    EXPECT_TRUE(longestLegend < legendary && longestLegend >= legendary - 1 - cut) << longestLegend;
    EXPECT_TRUE(longestMythic < mythic && longestMythic >= mythic - 1 - cut) << longestMythic;
    // The lower rarities are compared with each other, not with the total. Pity takes draws away
    // from all of them alike, which changes their shares but not their ratio: 52 to 30 is about
    // 1.73.
    EXPECT_NEAR(double(count[int(Common)]) / count[int(Rare)], 52 / 30., 0.1);
    EXPECT_NEAR(double(count[int(Rare)]) / count[int(Epic)], 30 / 13., 0.15);
    EXPECT_NEAR(double(count[int(Legendary)] + count[int(Mythic)]) / 60000, 0.08, 0.02);
    EXPECT_EQ(relics->TotalOwned(), 60000);
    EXPECT_EQ(relics->DistinctOwned(), int(relics->Defs().size()));
    for (std::size_t i = 0; i < relics->Defs().size(); ++i) {
        const RelicDef& def = relics->Defs()[i];
        // With this many draws each limited relic fills up and must stop exactly at its cap, while
        // the total above shows that no draw was lost.
        if (def.cap > 0) { EXPECT_EQ(relics->Stacks(int(i)), def.cap) << def.id; }
    }
}

// Each case is a saved state whose next draw is bound to a range. The very first draw is exactly
// rare, and a counter one short of its pity must pay out now. Counters at the largest int must do
// so as well, without running over.
TEST_F(RelicTest, WhatIsCertainComes) {
    const int legendary = relics->LegendaryPity(), mythic = relics->MythicPity();
    struct Case { int draws, sinceLegend, sinceMythic; RelicRarity lowest, highest; } cases[] = {
        {0, 0, 0, Rare, Rare}, {5, legendary - 1, 30, Legendary, Mythic}, {5, 3, mythic - 1, Mythic, Mythic}, {5, 2147483647, 2147483647, Mythic, Mythic}};
    // Drawing is random, so a single lucky result would prove little; each case is repeated 50
    // times.
    for (const Case& c : cases)
        for (int i = 0; i < 50; ++i) {
            SaveData save;
            // One ticket, though three draws are asked for below: the pull gives what the tickets
            // allow, and at(0) is that one relic.
            save.relicTickets = 1, save.relicDraws = c.draws, save.relicSinceLegend = c.sinceLegend, save.relicSinceMythic = c.sinceMythic;
            relics->Import(save);
            const RelicRarity drawn = relics->Pull(3).at(0).def->rarity;
            EXPECT_TRUE(drawn >= c.lowest && drawn <= c.highest) << c.draws << " " << c.sinceLegend << " " << c.sinceMythic;
        }
    // Relics that shorten the wait never end it.
    Use(R"({"id": "cut", "rarity": "common", "stat": "PityCut", "perStack": 1})");
    // Each stack takes one draw off both waits until a floor is reached, 2 for legendary and 3 for
    // mythic. With 30 stacks, 25 - 30 stops at 2 while 70 - 30 gives 40; with 69, 70 - 69 would be
    // 1 and stops at 3.
    struct Cut { int stacks, legendary, mythic; } cuts[] = {{0, 25, 70}, {3, 22, 67}, {30, 2, 40}, {69, 2, 3}, {2147483647, 2, 3}};
    for (const Cut& c : cuts) {
        SaveData save;
        save.relics = {{"cut", c.stacks}};
        relics->Import(save);
        EXPECT_EQ(relics->LegendaryPity(), c.legendary);
        EXPECT_EQ(relics->MythicPity(), c.mythic);
    }
}

// Two relics with room for one each, and five tickets. Two are spent, three come back, and one
// error is logged for the draws that found nothing.
TEST_F(RelicTest, TicketsThatFindNothingComeBack) {
    Use(R"({"id": "a", "rarity": "common", "stat": "GoldPercent", "perStack": 5, "cap": 1}, {"id": "b", "no": 1, "rarity": "rare", "stat": "GoldPercent", "perStack": 5, "cap": 1})");
    std::string heard;
    relics->OnChanged.Add(relics, [&] { heard += "changed "; });
    relics->OnPulled.Add(relics, [&](const std::vector<RelicGrant>& pulled) { heard += "pulled" + std::to_string(pulled.size()) + " "; });
    // A pull without tickets and a negative gift both change nothing and must stay silent, or
    // listeners would refresh for no reason.
    EXPECT_TRUE(relics->Pull(1).empty());
    EXPECT_EQ(relics->AddTickets(-3), 0);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(relics->AddTickets(5), 5);
    Log::Capture log;
    const std::vector<RelicGrant>& pulled = relics->Pull(9);
    ASSERT_EQ(pulled.size(), 2u);
    EXPECT_TRUE(pulled[0].first && pulled[0].isNew && !pulled[1].first && pulled[1].isNew);
    EXPECT_EQ(relics->Tickets(), 3);
    EXPECT_EQ(log.Count(Log::Level::Error), 1);
    // One change from the tickets and one from the pull. The pull reports its change before it
    // hands over the relics, so a listener to OnPulled already finds the new state.
    EXPECT_EQ(heard, "changed changed pulled2 ");
    // Three tickets are held, so only 2147483644 more fit below the largest int. The return value
    // is what was really added.
    EXPECT_EQ(relics->AddTickets(2147483647), 2147483644);
}

TEST_F(RelicTest, StacksAddUpAndComeBack) {
    Use(R"({"id": "gold", "no": 2, "rarity": "common", "stat": "GoldPercent", "perStack": 2, "cap": 5},
           {"id": "pot", "no": 1, "rarity": "mythic", "stat": "EternalPot", "perStack": 1})");
    SaveData save;
    // Nine stacks above a cap of 5, an id this catalogue lacks, an empty id, and a second row for
    // gold with a negative count. Only 9 and 2 count towards the total of 11.
    save.relics = {{"gold", 9}, {"pot", 2}, {"gone", 4}, {"", 3}, {"gold", -1}};
    save.relicFirstAscension = {{"pot", 7}, {"gone", 1}};
    save.relicTickets = -5, save.relicDraws = 3;
    save.seenTips = {"b", "a", "", "b"};
    Log::Capture log;
    relics->Import(save);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
    // The cap limits the effect, not the count: 5 stacks of 2 give 10, though 9 are owned.
    EXPECT_EQ(relics->Stat(RelicStat::GoldPercent), 10);
    EXPECT_EQ(relics->TotalOwned(), 11);
    // 10% from gold and 14% from each of two pots: 1 + 0.10 + 0.28. Damage gets 5.6% from each
    // pot, 1 + 0.112.
    EXPECT_NEAR(RelicSystem::GoldLayer, 1.38, 1e-9);
    EXPECT_NEAR(RelicSystem::DamageLayer, 1.112, 1e-6);
    EXPECT_EQ(relics->Tickets(), 0);
    EXPECT_EQ(relics->FirstAscensionOf("pot"), 7);

    int changes = 0;
    relics->OnChanged.Add(relics, [&] { ++changes; });
    EXPECT_TRUE(relics->SeenTip("a"));
    // A tip already seen and an empty one are ignored; only "c" is news, hence a single change.
    relics->MarkTip("a"), relics->MarkTip(""), relics->MarkTip("c");
    EXPECT_EQ(changes, 1);

    // The snapshot brings the relics back after the clearing, which leaves the seen tips alone.
    const RelicSystem::Snapshot before = relics->Capture();
    relics->DebugClear();
    EXPECT_EQ(relics->TotalOwned(), 0);
    EXPECT_TRUE(relics->SeenTip("a"));
    relics->Restore(before);

    SaveData again;
    relics->Export(again);
    // Known relics come in the order of "no", not of the catalogue's rows, and unknown ones
    // follow. The full 9 and the unknown "gone" are written back, so loading and saving loses
    // neither.
    EXPECT_EQ(again.relics, (IdLevels{{"pot", 2}, {"gold", 9}, {"gone", 4}}));
    EXPECT_EQ(again.relicFirstAscension, save.relicFirstAscension);
    EXPECT_EQ(again.seenTips, (std::vector<std::string>{"b", "a", "c"}));
    EXPECT_EQ(again.relicDraws, 3);
    DestroyNow(relics);
    // The layer is static and outlives the system, so it has to return to 1 when the system goes.
    EXPECT_EQ(RelicSystem::GoldLayer, 1);
    // TearDown asks relics for its node, so there must be a living system again.
    relics = Node::Create("Relics")->Add<RelicSystem>();
}

// With no stack the text tells what each one would give, and with several it shows the sum: 2.5 ×
// 4 = 10. Above the cap the owned count stays visible while the value stops, as in × 3 = +2%. The
// short form leaves the sum out.
TEST_F(RelicTest, TellsWhatItDoes) {
    Loc::SetLanguage("en");
    Use(R"({"id": "free", "rarity": "common", "stat": "GoldPercent", "perStack": 2.5}, {"id": "two", "no": 1, "rarity": "common", "stat": "CritChance", "perStack": 1, "cap": 2},
           {"id": "pot", "no": 2, "rarity": "mythic", "stat": "EternalPot", "perStack": 1}, {"id": "share", "no": 3, "rarity": "common", "stat": "HarvestShare", "perStack": 0.003})");
    struct Case { const char *id; int stacks; const char *text, *brief; } cases[] = {
        {"free", 0, "Gold +2.5% each", "Gold +2.5% each"}, {"free", 1, "Gold +2.5%", "Gold +2.5%"}, {"free", 4, "Gold +2.5% × 4 = +10%", "Gold +10%"},
        {"two", 3, "Crit chance +1% × 3 = +2% · full", "Crit chance +2% · full"}, {"pot", 1, "Gold +14%, damage +5.6%", "Gold +14%, damage +5.6%"},
        {"share", 1, "Harvest gold +5%", "Harvest gold +5%"}};
    for (const Case& c : cases) {
        EXPECT_EQ(relics->EffectText(relics->Get(c.id), c.stacks), c.text);
        EXPECT_EQ(relics->ShortEffectText(relics->Get(c.id), c.stacks), c.brief);
    }
    EXPECT_EQ(relics->EffectText(nullptr, 1) + relics->PerStackValue(relics->Get("pot")), "");
    EXPECT_EQ(RelicSystem::RarityName(Epic), "Epic");
}

// Bad rows cost only themselves: Read still succeeds, and two of the seven relics remain. Negative
// numbers are brought to 0, as the weight of epic shows.
TEST(RelicCatalog, LeavesBadRowsOut) {
    Log::Capture log;
    RelicCatalog catalog;
    EXPECT_TRUE(catalog.Read(R"({"rarities": [{"key": "Rare", "weight": 3}, {"key": "epic", "weight": -3}, {"key": "mythic", "weight": 2, "color": "#00FF00"}], "firstRelicRarity": "best", "relics": [
        {"id": "a", "rarity": "none", "stat": "GoldPercent", "perStack": 1}, {"id": "a", "no": 2, "rarity": "rare", "stat": "GoldPercent", "perStack": 1},
        {"id": "a", "rarity": "rare", "stat": "CritChance", "perStack": 1}, {"id": "b", "rarity": "rare", "stat": "3", "perStack": 1}, {"id": "b", "rarity": "rare", "stat": "goldPercent", "perStack": 1},
        {"rarity": "rare", "stat": "GoldPercent"}, {"id": "c", "no": 2, "rarity": "rare", "stat": "GoldPercent", "cap": -2}]})"));
    EXPECT_EQ(log.Count(Log::Level::Error), 11);
    ASSERT_EQ(catalog.relics.size(), 2u);
    EXPECT_EQ(catalog.relics[0].stat, RelicStat::GoldPercent);
    EXPECT_EQ(catalog.relics[1].cap, 0);
    EXPECT_EQ(catalog.rarities[int(Epic)].weight, 0);
    EXPECT_EQ(catalog.rarities[int(Mythic)].color, Color(0, 1, 0));
    // Text that breaks off midway fails the read as a whole, and nothing of the earlier catalogue
    // may be left behind.
    EXPECT_FALSE(catalog.Read("{\"relics\": ["));
    EXPECT_TRUE(catalog.relics.empty());
}

TEST(RelicCatalog, TheGamesOwn) {
    // Capturing starts before the catalogue is asked for, since its first use may be what loads
    // it.
    Log::Capture log;
    const RelicCatalog& catalog = RelicCatalog::Shared();
    EXPECT_TRUE(log.lines.empty());
    const std::set<std::string> shapes{"dice", "blade", "leaf", "seed", "coin", "cube", "drop", "star", "pot", "ticket"};
    std::set<RelicStat> stats;
    std::set<RelicRarity> endless;
    for (const RelicDef& def : catalog.relics) {
        stats.insert(def.stat);
        // A cap of 0 means no limit.
        if (def.cap == 0) endless.insert(def.rarity);
        EXPECT_TRUE(shapes.contains(def.icon)) << def.id;
        EXPECT_TRUE(Loc::Has("data.relic." + def.id + ".name") && Loc::Has("data.relic." + def.id + ".flavor")) << def.id;
    }
    // Sets count each value once, so equal sizes mean that no stat is without a relic.
    EXPECT_EQ(stats.size(), std::size_t(RelicStatCount));
    EXPECT_EQ(endless.size(), std::size_t(RelicRarityCount));  // a full collection still has something to draw
}

} // namespace
} // namespace Marrowvane
