// What the game's own tables must hold, because other systems and saves rely on it.

#include "tests/run/SmallRun.h"

#include "progression/BoonCatalog.h"
#include "run/SpecialKeys.h"
#include "text/Loc.h"

#include <set>

namespace Marrowvane {
namespace {

TEST(Tables, TheRoad) {
    // The capture has to stand before the call to Shared(), since errors logged before it exists
    // would not be counted.
    Log::Capture log;
    const LevelTable& table = LevelTable::Shared();
    ASSERT_EQ(log.Count(Log::Level::Error), 0);
    ASSERT_EQ(table.Count(), 74);
    // One counter for each of sixteen groups. at() throws on a group index outside 0 to 15, so a
    // bad index ends the test instead of writing past the vector.
    std::vector<int> groups(16);
    for (int i = 0; i < table.Count(); ++i) {
        const LevelDef& level = *table.Get(i);
        ++groups.at(std::size_t(level.groupIndex));
        // A level closes its group when the next one starts another group or when there is no next
        // one. The count is compared first, so IsGroupStart is not asked about an index past the
        // end.
        const bool last = i + 1 == table.Count() || table.IsGroupStart(i + 1);
        // A boss stands at the end of a group and nowhere else. Group 10 is the exception and has
        // none.
        EXPECT_EQ(level.isBoss, last && level.groupIndex != 10) << i;
        // The bracket is 1 for a level inside a group and 0 for level 0 or a group start. A level
        // is so compared with its predecessor in the group, and a group start with itself, which
        // keeps one surface through the whole group.
        EXPECT_EQ(level.surface, table.Get(i - (i && !table.IsGroupStart(i)))->surface) << i;
        // Health rises strictly along the road, across group borders too.
        EXPECT_TRUE(i == 0 || level.maxHp > table.Get(i - 1)->maxHp) << i;
    }
    // These add up to the 74 levels above, so moving a level from one group to another changes two
    // numbers here.
    EXPECT_EQ(groups, (std::vector<int>{4, 6, 5, 6, 5, 5, 4, 5, 4, 5, 3, 4, 4, 4, 5, 5}));
    // Searching from -1 takes level 0 in as well. The first group has four levels, so the boss
    // found is the one at index 3.
    EXPECT_EQ(table.Get(table.NextBossAfter(-1))->fruit->id, "watermelon");
    EXPECT_EQ(table.Surfaces().size(), std::size_t(SurfaceStyleCount));
    for (const char* id : {"tanghulu", "jelly", "glass", "soda", "gilded", "knit", "stained", "wax", "nacre", "popit", "frozen", "pixel", "stone", "crystal", "cosmic"})
        EXPECT_NE(table.FindSurface(id), nullptr) << id;
    for (const char* id : {"strawberry", "grape", "orange", "kiwi", "pomegranate", "apple", "watermelon", "pineapple", "banana", "coconut", "dragonfruit", "durian"})
        EXPECT_NE(table.FindFruit(id), nullptr) << id;
}

TEST(Tables, TheCutlery) {
    Log::Capture log;
    const CutleryTable& table = CutleryTable::Shared();
    // Stricter than for the road: a mere warning fails here too.
    EXPECT_TRUE(log.lines.empty());
    std::string ids;
    for (int i = 0; i < table.Count(); ++i) {
        const CutleryDef& def = *table.Get(i);
        ids += def.id + " ";
        // Tiers count from 1 while the index counts from 0.
        EXPECT_EQ(def.tier, i + 1);
        // More than five times the damage of the tier before; exactly five times is too little.
        // The test for 0 keeps Get from being asked for index -1.
        EXPECT_TRUE(i == 0 || def.damagePerLandingBase > 5 * table.Get(i - 1)->damagePerLandingBase) << def.id;
    }
    // One string checks the ids, their order and their number together. Each id brings its own
    // space, hence the one at the end.
    EXPECT_EQ(ids, "fork spatula knife kunai machete chainsaw trident ");
}

TEST(Tables, TheTree) {
    using enum TreeEffect;
    Log::Capture log;
    const SkillTreeDef& tree = SkillTreeDef::Shared();
    EXPECT_TRUE(log.lines.empty());
    EXPECT_GE(tree.nodes.size(), 60u);

    std::set<TreeEffect> kinds;
    std::set<std::string> opened, targets;
    std::set<int> keyTiers;
    std::set<std::pair<float, float>> places;
    // A node's target may be empty, a cutlery id or a special key. Any other text, such as a
    // misspelt id, fails in the loop below.
    for (const CutleryDef& def : CutleryTable::Shared().tiers) targets.insert(def.id);
    targets.insert(SpecialKeys::All.begin(), SpecialKeys::All.end());
    for (const TreeNodeDef& node : tree.nodes) {
        kinds.insert(node.effect);
        if (node.effect == CutleryUnlock) opened.insert(node.effectTarget);
        if (node.isKey) keyTiers.insert(node.tier);
        EXPECT_TRUE(node.effectTarget.empty() || targets.contains(node.effectTarget)) << node.id;
        // insert reports false when the place is taken, so two nodes with identical coordinates
        // fail. Nodes that merely overlap are not noticed.
        EXPECT_TRUE(places.insert({node.canvasPos.x, node.canvasPos.y}).second) << node.id;
        // A requirement has to lie on a lower tier. As tiers fall with every step back, no chain
        // of requirements can come round to its own start.
        for (const NodeRequirement& need : node.requirements) EXPECT_LT(need.node->tier, node.tier) << node.id;
    }
    // Six of the seven cutlery tiers have a node that opens them. The set counts distinct targets,
    // so two nodes for the same tier count once.
    EXPECT_EQ(opened.size(), 6u);
    EXPECT_GE(keyTiers.size(), 6u);
    for (TreeEffect feature : {CursorCircleUnlock, HoneyZoneUnlock, GardenUnlock, FlipSwordUnlock, CrepeDimensionUnlock, TranscendUnlock})
        EXPECT_TRUE(kinds.contains(feature)) << Enum::Name(feature);
    // These effects exist in the enum, but a node that carries one fails here.
    for (TreeEffect unread : {MinionRadius, CursorLinger, GoldenCutleryUnlock, ProjectileCutleryUnlock, MiniCutleryCutleryUnlock, GardenStartFruits})
        EXPECT_FALSE(kinds.contains(unread)) << Enum::Name(unread);
}

// What a table names only in Korean is Korean in every language.
TEST(Tables, HaveAnEnglishNameForEverything) {
    // The check sits in the lambda and doesn't stop the loops, so one pass names every missing
    // key, written out in full as in "data.cutlery.fork".
    const auto has = [](const std::string& key) { EXPECT_TRUE(Loc::Has("data." + key)) << key; };
    for (const TreeNodeDef& node : SkillTreeDef::Shared().nodes) has("node." + node.id + ".name"), has("node." + node.id + ".desc");
    for (const BoonDef& boon : BoonCatalog::Shared().boons) has("boon." + boon.id + ".name"), has("boon." + boon.id + ".desc");
    for (const CutleryDef& tier : CutleryTable::Shared().tiers) has("cutlery." + tier.id);
    for (const FruitDef& fruit : LevelTable::Shared().Fruits()) has("fruit." + fruit.id);
    for (const SurfaceDef& surface : LevelTable::Shared().Surfaces()) has("surface." + surface.id);
}

// No rank is bought for nothing: everything together stays within what the getters let through.
TEST(Tables, TheWholeTreeStaysWithinItsLimits) {
    const RunSystems run = RunSystems::Create();
    SkillTreeSystem& tree = *run.tree;
    IdLevels all;
    // Levels are loaded as from a save rather than bought, so neither jam nor the order of
    // requirements matters.
    for (const TreeNodeDef* node : tree.Nodes()) all.push_back({node->id, node->maxLevel});
    tree.LoadLevels(all);
    struct Case { TreeEffect effect; float most; } cases[] = {
        {TreeEffect::CritChance, 75}, {TreeEffect::SuperCritChance, 75}, {TreeEffect::ProjectileChance, 35}, {TreeEffect::AutoTrigger, 35},
        {TreeEffect::FlightDurationCut, 90}, {TreeEffect::MinionRestCut, 75}, {TreeEffect::IdleCursorRestCut, 75}, {TreeEffect::GardenPotCount, 4}};
    for (const Case& c : cases) EXPECT_LE(tree.Sum(c.effect), c.most) << Enum::Name(c.effect);
    // Special chances are summed per key, so each key has its own limit of 40 and they don't share
    // one.
    for (std::string_view special : SpecialKeys::All) EXPECT_LE(tree.Sum(TreeEffect::SpecialChance, special), 40) << special;
    for (const CutleryDef& def : CutleryTable::Shared().tiers) {
        EXPECT_LE(tree.Sum(TreeEffect::CutleryDiscount, def.target), 50) << def.id;
        // The base count and the tree's bonus have to fit under the hard cap together.
        EXPECT_LE(def.baseMaxCount + tree.CutleryMaxCountBonus(def.target), def.hardMaxCount) << def.id;
    }
}

} // namespace
} // namespace Marrowvane
