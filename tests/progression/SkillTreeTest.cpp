/*
 * Checks the skill tree from purchase to effect: ranks are bought with jam between runs, saved by
 * id, brought back within their limits and read through getters with bases and bounds. The fixture
 * tests work on the tree of a small run. Two of them point the system at a definition of their own
 * and call Created so that it is taken in. They must put the fixture's tree back before they end,
 * because their definition is a local variable. The reader of the definition and the walker that
 * replays an earlier buying order are tested without a run.
 */
#include "tests/run/SmallRun.h"

#include "progression/RetraceWalker.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

// Goes through one shopping trip with 46 jam. The four purchases cost 45 together, so the 1 left
// at the end shows that refused attempts took nothing.
TEST_F(SmallRun, NodesAreBoughtBetweenRuns) {
    SkillTreeSystem& nodes = *run.tree;
    std::string order;
    // Both listeners write into one string, which fixes their order as well: the tree has changed
    // before the purchase is announced.
    nodes.OnTreeChanged.Add(&nodes, [&] { order += "changed "; });
    SkillTreeSystem::Purchased.Add(&nodes, [&](const TreeNodeDef& node, int rank) { order += node.id + std::to_string(rank) + " "; });
    run.ascension->GrantJam(46);
    EXPECT_FALSE(nodes.TryPurchase("gold"));  // not during a run
    run.ascension->Ascend();
    EXPECT_EQ(nodes.AffordableNodeCount(46), 1);
    EXPECT_EQ(nodes.CheapestRootCost(), 5);
    EXPECT_TRUE(nodes.TryPurchase("gold"));
    // The knife needs gold at rank 2 and is refused at rank 1. An unknown id is refused like any
    // other purchase that cannot be made.
    EXPECT_FALSE(nodes.TryPurchase("knife") || nodes.TryPurchase("nothing"));
    EXPECT_TRUE(nodes.TryPurchase("gold"));
    EXPECT_FLOAT_EQ(nodes.GoldGainMultiplier(), 2);
    EXPECT_FALSE(run.upgrades->IsUnlocked(Knife()));
    EXPECT_TRUE(nodes.TryPurchase("knife"));
    EXPECT_TRUE(run.upgrades->IsUnlocked(Knife()));
    EXPECT_TRUE(nodes.TryPurchase("gold"));  // the last price holds on
    EXPECT_FALSE(nodes.TryPurchase("gold") || nodes.TryPurchase("knife"));
    EXPECT_EQ(run.ascension->Jam(), 1);
    EXPECT_EQ(order, "changed gold1 changed gold2 changed knife1 changed gold3 ");

    nodes.ascension = nullptr;
    EXPECT_FALSE(nodes.TryPurchase("auto"));  // nobody pays
    run.ascension->EnterGame();
}

// Rank 9 is cut to the maximum of 3, and a negative rank is dropped. The rank of a node this tree
// does not have is kept and saved again, so it is not lost to the player.
TEST_F(SmallRun, SavedRanksComeBackWithinTheirLimits) {
    run.tree->LoadLevels({{"gold", 9}, {"auto", -2}, {"removed", 2}});
    EXPECT_EQ(run.tree->GetLevel("gold"), 3);
    EXPECT_EQ(run.tree->SavedLevels(), (IdLevels{{"gold", 3}, {"removed", 2}}));

    // What an owned node stood on stays open, whatever its own requirements say now.
    run.tree->LoadLevels({{"knife", 1}});
    EXPECT_TRUE(run.tree->IsUnlocked(run.tree->Find("knife")));
    EXPECT_TRUE(run.tree->IsUnlocked(run.tree->Find("gold")));
    EXPECT_FALSE(run.tree->IsUnlocked(run.tree->Find("auto")));
}

// The next key is the one of the lowest tier, wherever it stands in the file: "near" of tier 2
// comes before "far" of tier 3. If a key waits for another node, that node is named in its place.
TEST_F(SmallRun, KeysAndRings) {
    SkillTreeDef rings;
    ASSERT_TRUE(rings.Read(R"({"tierRingRadius": [0, 100], "nodes": [
        {"id": "far", "key": true, "tier": 3, "after": "hint", "cost": [1], "effect": "GardenUnlock"},
        {"id": "near", "key": true, "tier": 2, "cost": [1], "effect": "HoneyZoneUnlock"},
        {"id": "side", "tier": 3, "cost": [1], "effect": "CritChance", "value": 1},
        {"id": "hint", "tier": 1, "cost": [1], "effect": "CritChance", "value": 1}]})"));
    SkillTreeSystem& nodes = *run.tree;
    // Changing the pointer is not enough; Created makes the system take in the new tree.
    nodes.tree = &rings;
    nodes.Created();
    const auto key = [&] { return nodes.NextKeyNode() ? nodes.NextKeyNode()->id : "none"; };
    EXPECT_EQ(key(), "near");
    EXPECT_TRUE(nodes.IsUnlocked(nodes.Find("side")));
    // The gate closes tier 3 until the key of tier 2 is owned. "side" has no requirements of its
    // own, so it shows the effect of the gate alone.
    nodes.SetTierGate(true);
    EXPECT_FALSE(nodes.IsUnlocked(nodes.Find("side")));
    nodes.LoadLevels({{"near", 1}});
    EXPECT_TRUE(nodes.IsUnlocked(nodes.Find("side")));
    EXPECT_EQ(key(), "hint");  // what the next key waits for
    EXPECT_FALSE(nodes.IsUnlocked(nodes.Find("far")));
    EXPECT_EQ(nodes.KeysOwned(), 1);
    // An unlock without a node in the tree counts as given, or nobody could ever reach it. The
    // garden has a node here and stays shut until that is owned.
    EXPECT_TRUE(nodes.HoneyZoneUnlocked() && nodes.CrepeUnlocked());  // owned, and not in this tree at all
    EXPECT_FALSE(nodes.GardenUnlocked());
    nodes.LoadLevels({{"near", 1}, {"hint", 1}, {"far", 1}});
    EXPECT_EQ(key(), "none");
    EXPECT_EQ(nodes.TierRingRadius(1), 100);
    // A tier beyond the list has radius 0 instead of reading past its end.
    EXPECT_EQ(nodes.TierRingRadius(7), 0);
    // rings dies with this test, so the system must not keep pointing at it.
    nodes.tree = &tree;
    nodes.Created();
}

// First the values with nothing owned, then a tree whose numbers go far beyond what is allowed, so
// that each getter shows its bound.
TEST_F(SmallRun, GettersHaveBasesAndLimits) {
    SkillTreeSystem& t = *run.tree;
    EXPECT_EQ(t.GoldGainMultiplier(), 1);
    EXPECT_EQ(t.CritChance(), 0);
    EXPECT_EQ(t.MiniCutleryMax(), 12);
    EXPECT_EQ(t.MinionStamina(), 3);
    EXPECT_EQ(t.MinionRestSeconds(), 8);
    EXPECT_EQ(t.ProjectileDirections(), 4);
    EXPECT_FLOAT_EQ(t.GoldenFruitChance(), 0.04f);
    EXPECT_EQ(t.MineDamageMultiplier(), 36);

    SkillTreeDef rich;
    // The id is made of effect and target, which keeps the two SpecialChance rows apart.
    const auto node = [](const char* effect, const char* target, double value, int ranks) {
        return fmt::format(R"({{"id": "{0}{1}", "cost": [0], "effect": "{0}", "target": "{1}", "value": {2}, "max": {3}}})", effect, target, value, ranks);
    };
    ASSERT_TRUE(rich.Read(fmt::format(R"({{"nodes": [{}]}})", fmt::join(std::vector<std::string>{
        node("CutleryGoldMult", "fork", 1.5, 3), node("CutleryDiscount", "fork", 80, 1), node("FlightDurationCut", "", 95, 1), node("MinionRestCut", "", 90, 1),
        node("CritChance", "", 60, 2), node("SpecialChance", "fruitall", 2, 1), node("SpecialChance", "mine", 90, 1), node("StartingCutleryCount", "", 2.5, 1),
        node("MiniCutleryCount", "", 3.5, 1), node("CutleryMerge", "", 10, 1)}, ","))));
    t.tree = &rich;
    t.Created();
    IdLevels all;
    for (const TreeNodeDef& n : rich.nodes) all.push_back({n.id, n.maxLevel});
    t.LoadLevels(all);
    // Ranks multiply: 1.5 three times is 3.375. The fork's factor leaves the knife at 1.
    EXPECT_FLOAT_EQ(t.CutleryGoldMult("fork"), 3.375f);
    EXPECT_EQ(t.CutleryGoldMult("knife"), 1);
    EXPECT_FLOAT_EQ(t.Product(TreeEffect::CutleryGoldMult), 3.375f);
    // Each value would pass its bound: a discount of 80% stops at half the price, and a flight cut
    // of 95% at a tenth. A rest of 8 seconds less 90% would be 0.8 and stops at 2, and twice 60%
    // crit chance stops at 0.75.
    EXPECT_FLOAT_EQ(t.CutleryCostMultiplier("fork"), 0.5f);
    EXPECT_FLOAT_EQ(t.FlightDurationMultiplier(), 0.1f);
    EXPECT_FLOAT_EQ(t.MinionRestSeconds(), 2);
    EXPECT_FLOAT_EQ(t.CritChanceFor("fork"), 0.75f);
    EXPECT_FLOAT_EQ(t.SpecialChance("mine"), 0.4f);
    EXPECT_EQ(t.SpecialFruitChance("sugarfruit"), 0);
    // Fractions end as whole pieces: 2.5 counts as 2, while 12 + 3.5 counts as 16.
    EXPECT_EQ(t.StartingCutleryCount(), 2);
    EXPECT_EQ(t.MiniCutleryMax(), 16);

    // The grade adds a tenth each to the weight: 5 at grade 2 gives 5 × 1.2 = 6, and 1000 at grade
    // 4 gives 1400. A weight of 0 still counts as 1.
    struct Case { int weight, grade; double stack; } cases[] = {{0, 0, 1}, {1, 0, 1}, {2, 1, 2.2}, {5, 2, 6}, {8, 3, 10.4}, {1000, 4, 1400}};
    for (const Case& c : cases) {
        EXPECT_EQ(SkillTreeSystem::MergeGrade(c.weight), c.grade);
        EXPECT_NEAR(SkillTreeSystem::MergeStack(c.weight), c.stack, 1e-4);
    }
    t.tree = &tree;
    t.Created();
}

// Eight rows, of which the first "a" and "f" remain. Leaving a row out carries on: "b" has an
// unknown effect, so "d", which needs it, goes too, and then "e", which needs "d". That makes six
// errors.
TEST(SkillTree, BadRowsAreNamedAndLeftOut) {
    Log::Capture log;
    SkillTreeDef tree;
    ASSERT_TRUE(tree.Read(R"({"nodes": [
        {"id": "a", "cost": [1], "effect": "CritChance"}, {"id": "a", "cost": [1], "effect": "CritChance"}, {"id": "", "effect": "CritChance"},
        {"id": "b", "cost": [1], "effect": "CritChanse"}, {"id": "c", "cost": [-1], "effect": "CritChance"},
        {"id": "d", "cost": [1], "effect": "CritChance", "needs": [{"node": "b"}]}, {"id": "e", "cost": [1], "effect": "CritChance", "needs": [{"node": "d"}]},
        {"id": "f", "effect": "CritChance", "needs": [{"node": "a"}]}]})"));
    ASSERT_EQ(tree.nodes.size(), 2u);
    // Requirements are pointers, so they must lead to the node in its final place in the list,
    // after the bad rows are gone.
    EXPECT_EQ(tree.nodes[1].requirements[0].node, &tree.nodes[0]);
    EXPECT_EQ(log.Count(Log::Level::Error), 6);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);  // "f" costs nothing
}

// Replays a path in which each mention of an id stands for one more rank. A node that cannot be
// bought yet is passed over and not forgotten: "b" is skipped while closed and comes last once it
// opens. The empty entry is ignored.
TEST(Retrace, ReplaysThePathAsFarAsItCan) {
    std::map<std::string, int> owned;
    bool closed = true;
    const auto levelOf = [&](const std::string& id) { return owned[id]; };
    const auto usable = [&](const std::string& id) { return id != "b" || !closed; };
    const auto always = [](const std::string&) { return true; };
    RetraceWalker walker({"a", "b", "a", "", "c"});
    std::string bought;
    const auto step = [&] {
        const std::string* next = walker.Next(levelOf, usable, always);
        if (next) bought += *next, ++owned[*next];
    };
    // Four steps for three purchases: the last one finds only the closed "b" and gets null.
    for (int i = 0; i < 4; ++i) step();
    EXPECT_EQ(bought, "aac");
    closed = false;
    for (int i = 0; i < 2; ++i) step();
    EXPECT_EQ(bought, "aacb");
    EXPECT_TRUE(walker.Done());
    EXPECT_TRUE(RetraceWalker({}).Done());
}

} // namespace
} // namespace Marrowvane
