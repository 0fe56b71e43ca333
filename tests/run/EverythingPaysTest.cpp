// Whatever is sold or given can be felt: on a desktop and on a phone, for who owns nothing else and for who owns everything.
// What only hurts or pays more counts by what it adds to the whole damage or gold of a tool.

#include "engine/core/Frame.h"
#include "ascension/tree/TreeEffectText.h"
#include "bonus/BonusRules.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "input/TouchBrushes.h"
#include "landing/LandingResolver.h"
#include "landing/ProjectileFx.h"
#include "landing/SpecialRules.h"
#include "minions/MinionStrength.h"
#include "persistence/SaveData.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/LevelController.h"
#include "run/RunSystems.h"
#include "run/SpecialKeys.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Track = UpgradeSystem::Track;
// About a full field: the share of landings that the player's hand brings about, the mines that it finds, the pieces around a
// landing, and how often a piece hops otherwise than by itself, a second.
constexpr double ByHand = 0.3, MinesFound = 0.3, Neighbours = 10, OtherHops = 0.5;
constexpr int RoadRings = 11;
constexpr double Felt = 0.01, WellFelt = 0.03, AtAll = 1e-4;  // the least change of some number: by one rank, by all ranks of a node, by the last drop

// Every check describes two owners who differ in one thing, sends both through Rules and weighs
// the two lists of numbers with Change. The parameter chooses the form of the game: true boots the
// touch controls before the run is created, false leaves the desktop.
class EverythingPays : public testing::TestWithParam<bool> {
protected:
    void SetUp() override {
        Frame::Restart();
        if (GetParam()) TouchBrushes::Boot();
        run = RunSystems::Create();
        relics = run.level->GetNode().Add<RelicSystem>();
        garden = run.level->GetNode().Add<Garden>();
        boons = run.level->GetNode().Add<BoonSystem>();
        for (const TreeNodeDef* node : run.tree->Nodes()) allNodes.push_back({node->id, node->maxLevel});
        // A cap of zero names no last rank, so 20 ranks stand for owning all of such a relic,
        // while a cap of 5 stays 5. The items bought with dust are treated the same way below.
        for (const RelicDef& def : relics->Defs()) allRelics.push_back({def.id, def.cap > 0 ? def.cap : 20});
        for (const TranscendSystem::BranchDef& branch : TranscendSystem::Branches) allBranches.emplace_back(branch.id);
        for (const VoidPerks::Item& item : VoidPerks::Shop) allDust.push_back({std::string(item.id), item.MaxLevel() > 0 ? item.MaxLevel() : 20});
    }
    void TearDown() override {
        // Rules imports into TranscendSystem itself and not into this run, so that state outlives
        // the fixture and has to be cleared before the next test.
        TranscendSystem::ResetStatics();
        Frame::Restart();
    }

    // What somebody owns.
    struct Owned { IdLevels nodes, relics, boons, dust, shop; std::vector<std::string> branches; };
    // Boons and shop levels stay empty here; the tests that are about them add them on top of this
    // owner.
    Owned Everything() const { return {allNodes, allRelics, {}, allDust, {}, allBranches}; }
    Owned Only(std::string_view node) const {
        Owned owned;
        AddWithNeeds(*run.tree->Find(node), 1, owned.nodes);
        return owned;
    }
    // Who has bought all that the tree shows up to a ring.
    Owned UpTo(const TreeNodeDef& last) const {
        Owned owned;
        // The node itself is in the list at its highest rank. Callers that compare its ranks
        // overwrite that entry with Set.
        for (const TreeNodeDef* node : run.tree->Nodes())
            if (node->tier <= last.tier && (last.tier > RoadRings || node->tier <= RoadRings) && node->effect != TreeEffect::TranscendUnlock) owned.nodes.push_back({node->id, node->maxLevel});
        return owned;
    }
    // Who has found every part of the game, and nothing more of it.
    Owned EveryPart() const {
        Owned owned;
        // These ids are looked up without a check for null, so a node that is renamed in the tree
        // has to be renamed here too.
        for (const char* id : {"crit", "super_crit", "minions", "honey", "shards", "mine", "lightning", "minicutlery", "flip", "crepe", "garden", "kill_gold",
                               "sugarfruit", "frostfruit", "circle", "cut_spatula", "golden_jam"})
            AddWithNeeds(*run.tree->Find(id), 1, owned.nodes);
        return owned;
    }
    // Walks down the requirements until nothing more is needed, so they must not form a circle. A
    // node that is reached twice keeps the higher level: if one path needs it at 3 and another at
    // 1, it stays at 3. A requirement of level 0 still counts as one rank.
    void AddWithNeeds(const TreeNodeDef& node, int level, IdLevels& into) const {
        Set(into, node.id, std::max(level, Get(into, node.id)));
        for (const NodeRequirement& need : node.requirements) AddWithNeeds(*need.node, std::max(1, need.level), into);
        if (!node.revealAfter.empty()) AddWithNeeds(*run.tree->Find(node.revealAfter), 1, into);
    }
    static int Get(const IdLevels& list, std::string_view id) {
        const auto at = std::ranges::find(list, id, &IdLevelEntry::id);
        return at == list.end() ? 0 : at->level;
    }
    // Keeps one entry for each id. Level 0 is written as an entry and not removed, which is how a
    // test takes a node away from an owner who already has it.
    static void Set(IdLevels& list, std::string_view id, int level) {
        const auto at = std::ranges::find(list, id, &IdLevelEntry::id);
        if (at == list.end()) list.push_back({std::string(id), level});
        else at->level = level;
    }

    // All that the rules compute for such an owner. What only works together with something else counts only then.
    std::vector<double> Rules(const Owned& owned) {
        // One run serves all owners in turn, so everything an owner can have is loaded each time,
        // the empty lists included. Tests also call Rules just to put the run into an owner's
        // state. The three values of the layer's progress are the same for everybody and therefore
        // never cause a difference.
        TranscendSave layer;
        layer.count = 5, layer.gate = true, layer.depthLit = 8;
        layer.owned = owned.branches, layer.shop = owned.dust;
        TranscendSystem::Import(layer);
        run.tree->LoadLevels(owned.nodes);
        run.upgrades->LoadLevels({}, owned.shop);
        SaveData save;
        save.relics = owned.relics, save.boons = owned.boons;
        relics->Import(save), boons->Import(save);
        garden->Update();

        // The Say methods append to this member, and the caller gets a copy. That is why Expect
        // can hold on to the first list while the second is computed.
        said.clear();
        for (const CutleryDef& tier : run.upgrades->Table()->tiers) SayCutlery(tier);
        SayField(), SayGarden(), SayVoid();
        return said;
    }

    // Turns everything into double, so a bool becomes 0 or 1 and switching it on counts as a full
    // change. Change compares by position, so the order of the calls must be the same for every
    // owner.
    void Say(const auto&... values) { (said.push_back(double(values)), ...); }
    void SayCutlery(const CutleryDef& def) {
        const SkillTreeSystem& tree = *run.tree;
        const EffectTarget id = def.target;
        // A locked tier says one number and an open one says several, so unlocking it changes the
        // length of the list and counts as something new.
        if (!run.upgrades->IsUnlocked(&def)) return Say(0);
        const auto chance = [&](std::string_view special) { return double(tree.SpecialChanceFor(special, id)); };
        const double shards = double(tree.ProjectileChanceFor(id) * tree.ProjectileDamageShareFor(id)) * ProjectileFx::Worth(tree, id);
        const SpecialRules specials;
        const int bolts = SpecialRules::MostBolts();
        // Mines and lightning are expected values for one landing. With a chance of 0.1 and a mine
        // damage of 5 the mines come to 0.3 * 0.1 * 5 = 0.15, and the share of landings made by
        // hand turns that into 0.045 of the whole damage below.
        const double mines = MinesFound * chance(SpecialKeys::Mine) * SpecialRules::MineDamage(1);
        const double lightning = chance(SpecialKeys::Lightning) * SpecialRules::LightningDamage(1, bolts);
        // Landings by hand make other pieces hop. Four shockwave targets at a chance of 0.25
        // without lightning give 1 + 0.3 * 1 = 1.3, which raises the 0.5 other hops a second to
        // 0.65 in the rate below.
        const double bumped = 1 + ByHand * (specials.shockwaveMaxTargets * chance(SpecialKeys::Shockwave) + bolts * chance(SpecialKeys::Lightning));
        Say(LandingResolver::SpotlessGold(&def) * (1 + chance(SpecialKeys::GoldBurst) * Neighbours * specials.goldBurstShare));
        // Crits, shards, mines and lightning are folded into one product instead of being said one
        // by one. A chance that doubles from a tiny value would otherwise look like a large gain
        // although the damage hardly moves.
        Say(LandingResolver::SpotlessDamage(&def) * CritOdds::Of(def).Mean() * (1 + shards + ByHand * (mines + lightning)));
        Say((OtherHops * bumped + double(tree.AutoTriggerRateFor(id))) / double(CutleryInstance::FlightSeconds(def)));
        Say(run.upgrades->MaxCountLevel(&def), run.upgrades->Cost(Track::Count, &def, 1), tree.IsCutleryAutomated(id));
        for (Track track : UpgradeSystem::UpgradeTracks) Say(run.upgrades->MaxLevel(track, &def));
    }
    void SayField() {
        const SkillTreeSystem& tree = *run.tree;
        Say(tree.SpecialChance(SpecialKeys::Lightning), tree.SpecialChance(SpecialKeys::MiniCutlery), CutlerySpawner::MiniPoolTarget(), tree.StartingCutleryCount(), SkillTreeSystem::MergeStack(64));
        const MinionStrength minion;
        if (tree.MinionMaxCount() > 0) Say(tree.MinionMaxCount(), minion.MoveSpeed(), minion.AttackSpeed(), minion.Stamina(), minion.RestSeconds());
        Say(tree.ClickRadius(), tree.LightingStage());
        if (TouchBrushes::Redesign()) Say(TouchBrushes::CircleAlways() && tree.CircleNodeOwned(), tree.IdleCursorSpeedMultiplier(), tree.IdleCursorRestMultiplier());
        const HoneyRules honey;
        // Honey, flip and crepe each say five numbers. The leading 1, 2 and 3 tell the blocks
        // apart, since an owner with one of them in place of another would have a list of the same
        // length.
        if (tree.HoneyZoneUnlocked()) Say(1, honey.EffectiveGoldMultiplier(), honey.EffectiveDamageMultiplier(), honey.EffectiveDuration(), honey.WaitSeconds(0));
        if (tree.FlipSwordUnlocked()) Say(2, FlipRules::Power({}), FlipRules::NewScore().step, FlipRules::Reach(1), FlipRules::ChanceASecond());
        const CrepeRules crepe;
        if (tree.CrepeUnlocked()) Say(3, crepe.GoldOfLayer(1000), crepe.StaySeconds(), crepe.WaitSeconds(0), crepe.Slam(1, 1, 1));
        // The jam is taken at an early and at a late fruit. Change looks for the largest
        // difference, so a bonus has to be felt at only one of the two.
        for (int fruit : {0, 80}) Say(run.level->Table()->KillJam(fruit, 0, tree.JamPotBonus(), tree.KillJamFlat()));
        // The chance is said as a factor on the jam. Going from 0.10 to 0.11 moves it from 1.20 to
        // 1.22, about 1.6 percent, where the bare chance would claim 9 percent.
        Say(1 + 2 * tree.GoldenJamChance(), tree.JamJarBonus(), tree.KillGoldSeconds());
        Say(BoonSystem::BossDamageMult, BoonSystem::ExecuteMult, BoonSystem::FrenzyMult, BoonSystem::CrackedFraction, BoonSystem::EffectBoost, SkillTreeSystem::Relic(RelicStat::JamPercent));
        if (tree.KillGoldSeconds() > 0) Say(BoonSystem::KillGoldFactor);
    }
    void SayGarden() {
        const SkillTreeSystem& tree = *run.tree;
        if (!tree.GardenUnlocked()) return;
        Say(garden->Capacity(), garden->CycleSeconds(), garden->SeedDropChance(), garden->SeedPitySeconds(), garden->TicketChance(), tree.GoldenFruitChance());
        Say(tree.GardenJamBonus(), tree.GardenAutoHarvest(), Garden::HarvestFactor(double(tree.GardenBaseGoldFraction())), tree.InstantHarvestUnlocked(), tree.TicketOnKillChance());
        if (tree.MinionMaxCount() > 0) Say(tree.MinionPlantsSeeds());
        for (RelicStat stat : {RelicStat::HarvestShare, RelicStat::GoldenFruitMultiplier, RelicStat::KillSeedExtra, RelicStat::ChainHarvest, RelicStat::TicketDouble, RelicStat::PityCut, RelicStat::HighRarityChance})
            Say(SkillTreeSystem::Relic(stat));
        // What concerns the zones is said only if at least one special fruit can grow. Without
        // such a fruit a relic for zones changes nothing here.
        bool special = false;
        for (std::string_view fruit : SpecialKeys::GardenFruits) Say(tree.SpecialFruitChance(fruit)), special = special || tree.SpecialFruitChance(fruit) > 0;
        if (special) Say(ZoneRules().Seconds(), SkillTreeSystem::Relic(RelicStat::SpecialFruitChance), SkillTreeSystem::Relic(RelicStat::DoubleSpecial),
                         SkillTreeSystem::Relic(RelicStat::GardenZoneSize), SkillTreeSystem::Relic(RelicStat::ExtraZone));
    }
    void SayVoid() {
        Say(VoidPerks::RiftOwned(), VoidPerks::ForkOwned(), VoidPerks::GrabOwned(), VoidPerks::MagnetOwned(), VoidPerks::RoyalBoons(), VoidPerks::ShopHand(), VoidPerks::FieldHand(), VoidPerks::MergeBreak);
    }

    // The largest share by which one of these numbers changes. A number more or less is something new.
    static double Change(const std::vector<double>& before, const std::vector<double>& after) {
        // Lists of different length can't be compared by position, so they count as the greatest
        // change.
        if (before.size() != after.size()) return 1;
        double most = 0;
        // The difference is divided by the larger of the two values, so a loss counts as much as a
        // gain and a step from 0 to anything is 1. From 100 to 101 is 1/101, just short of Felt.
        // Equal values are skipped, which also avoids dividing 0 by 0.
        for (std::size_t i = 0; i < before.size(); ++i)
            if (before[i] != after[i]) most = std::max(most, std::abs(after[i] - before[i]) / std::max(std::abs(before[i]), std::abs(after[i])));
        return most;
    }
    void Expect(double least, const Owned& without, const Owned& with, std::string_view what) {
        const std::vector<double> before = Rules(without);
        EXPECT_GE(Change(before, Rules(with)), least) << what << (GetParam() ? ", by touch" : ", on a desktop");
    }

    // A rank that can be bought names two different amounts.
    void ExpectDifference(const TreeNodeDef& node, int rank) {
        // The text has the form of a label with the old amount, an arrow and the new amount. The
        // label stands only on the left, so the two sides are compared by their ends: "Damage +5%
        // → +5%" fails, "+5% → +6%" passes. Hard spaces are made plain first, so that they can't
        // hide that two amounts are equal. A line without an arrow has nothing to compare.
        const std::string line = TreeEffectText::EffectDelta(node, rank), space = "\u00A0";
        const std::size_t arrow = line.find("→");
        if (arrow == line.npos) return;
        const auto trimmed = [&](std::string part) {
            for (std::size_t at; (at = part.find(space)) != part.npos;) part.replace(at, space.size(), " ");
            part.erase(0, part.find_first_not_of(' '));
            return part.substr(0, part.find_last_not_of(' ') + 1);
        };
        EXPECT_FALSE(trimmed(line.substr(0, arrow)).ends_with(trimmed(line.substr(arrow + std::string_view("→").size())))) << node.id << ": " << line;
    }

    RunSystems run{};
    RelicSystem* relics;
    Garden* garden;
    BoonSystem* boons;
    IdLevels allNodes, allRelics, allDust;
    std::vector<std::string> allBranches;
    std::vector<double> said;
};

TEST_P(EverythingPays, InTheTree) {
    // Some nodes can't be seen on a desktop, others no more once the void gives the same.
    const auto sold = [&](const TreeNodeDef& node, const Owned& owned) {
        // Called for its side effect: whether a node is hidden depends on what is loaded at that
        // moment.
        Rules(owned);
        return !SkillTreeSystem::HiddenNow(&node);
    };
    const auto check = [&](double least, const TreeNodeDef& node, const Owned& base, int from, int to, std::string_view where) {
        Owned with = base, without = base;
        Set(with.nodes, node.id, to), Set(without.nodes, node.id, from);
        // The text is asked for while the run holds the lower rank, as the player sees it before
        // buying.
        Rules(without);
        ExpectDifference(node, from);
        Expect(least, without, with, fmt::format("{} from rank {} to {} {}", node.id, from, to, where));
    };
    for (const TreeNodeDef* node : run.tree->Nodes()) {
        if (node->effect == TreeEffect::TranscendUnlock || !sold(*node, Only(node->id))) continue;
        // Asked before the checks, because each of them loads other owners into the run.
        const bool late = sold(*node, Everything());
        check(Felt, *node, Only(node->id), 0, 1, "alone");
        check(WellFelt, *node, UpTo(*node), 0, node->maxLevel, "in its ring");
        for (int rank = 1; rank <= node->maxLevel; ++rank) {
            // The base already holds all ranks, but check sets the node on both sides. For rank 3
            // of 5 it compares 2 with 3.
            check(Felt, *node, UpTo(*node), rank - 1, rank, "in its ring");
            if (late) check(AtAll, *node, Everything(), rank - 1, rank, "on top of everything");
        }
    }
}

TEST_P(EverythingPays, InTheShop) {
    for (const CutleryDef& def : run.upgrades->Table()->tiers)
        for (const Owned& base : {Only(def.tier > 1 ? "cut_" + def.id : "first_bite"), Everything()})
            for (Track track : UpgradeSystem::UpgradeTracks) {
                Owned with = base, without = base;
                // The highest level of a track is read from the run, so the owner has to be loaded
                // before it is asked for. Only the last step is tested, for example 9 against 10.
                Rules(base);
                const int last = run.upgrades->MaxLevel(track, &def);
                const std::string id = def.id + std::string(UpgradeSystem::TrackSuffix(track));
                Set(with.shop, id, last), Set(without.shop, id, last - 1);
                Expect(Felt / 2, without, with, fmt::format("level {} of {}", last, id));
            }
}

TEST_P(EverythingPays, AmongRelicsAndBoonsAndInTheVoid) {
    for (const Owned& base : {EveryPart(), Everything()}) {
        const std::string who = base.relics.empty() ? " alone" : " on top of everything";
        // The list is given as a pointer to a member, so that relics, dust and boons share the
        // same comparison of one level with the level below it.
        const auto last = [&](IdLevels Owned::*list, const std::string& id, int level, double least) {
            Owned with = base, without = base;
            Set(with.*list, id, level), Set(without.*list, id, level - 1);
            Expect(least, without, with, id + who);
        };
        // EveryPart owns no relics, which is how the two owners are told apart here. Beside
        // everything else a single step may shrink to a ten-thousandth.
        const double least = base.relics.empty() ? Felt : AtAll;
        if (base.relics.empty())
            for (const IdLevelEntry& relic : allRelics) {
                Owned with = base;
                with.relics = {relic};
                Expect(WellFelt, base, with, "all of " + relic.id);
            }
        for (const IdLevelEntry& relic : allRelics) last(&Owned::relics, relic.id, base.relics.empty() ? 1 : relic.level, AtAll);
        for (const IdLevelEntry& item : allDust) last(&Owned::dust, item.id, base.relics.empty() ? 1 : item.level, least);
        for (const TranscendSystem::BranchDef& branch : TranscendSystem::Branches) {
            if (!branch.door.empty()) continue;
            Owned without = base;
            // Branches that require this one are taken away along with it, so that they are not
            // owned without what they need. Only the branch itself comes back, and the difference
            // is its own.
            std::erase_if(without.branches, [&](const std::string& id) { return id == branch.id || TranscendSystem::BranchById(id)->req == branch.id; });
            Owned with = without;
            with.branches.emplace_back(branch.id);
            Expect(least, without, with, std::string(branch.id) + who);
        }
        for (const BoonDef& card : boons->Defs()) {
            using enum BoonEffect;
            const bool atOnce = card.effect == SupplyCrate || card.effect == LegionCall || card.effect == SuperMinion || card.effect == DoublePick || card.effect == TicketBundle;
            // Neither kind can be seen by comparing the rules right after loading: some cards give
            // their gift at once, others grow only while time passes.
            const bool grows = card.effect == AgingDamage || card.effect == AgingGold || card.effect == StallDamage;
            if (!atOnce && !grows) last(&Owned::boons, card.id, 1, least);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Forms, EverythingPays, testing::Bool());

// Merging begins soon after it is bought: whoever owns the tree up to a ring can buy more cutlery than the field shows.
TEST(EverythingSold, MoreCutleryThanTheFieldShowsFromMergingOn) {
    const RunSystems run = RunSystems::Create();
    const int merging = run.tree->Find("merge")->tier;
    for (int ring = merging; ring <= 11; ++ring) {
        IdLevels owned;
        for (const TreeNodeDef* node : run.tree->Nodes())
            if (node->tier <= ring && node->effect != TreeEffect::TranscendUnlock) owned.push_back({node->id, node->maxLevel});
        run.tree->LoadLevels(owned);
        // One piece is there from the start. Only open tiers add their highest count, and the sum
        // must exceed what the field shows: equal would leave nothing to merge.
        int most = 1 + run.tree->StartingCutleryCount();
        for (const CutleryDef& def : run.upgrades->Table()->tiers)
            if (run.upgrades->IsUnlocked(&def)) most += run.upgrades->MaxCountLevel(&def);
        EXPECT_GT(most, CutlerySpawner::DisplayBudgetFull()) << "ring " << ring;
    }
}

// A key lets the field show more pieces, so that fewer of them are merged. Neither what hits the whole field, such as sweeps,
// nor what hits one piece at a time, such as mines, may lose much of its strength.
TEST(EverythingSold, NoKeyCostsStrength) {
    const RunSystems run = RunSystems::Create();
    struct Worth { double field, piece; };
    const auto worth = [&](const TreeNodeDef& key, bool bought) {
        IdLevels nodes;
        // All lower rings count in full. From the key's own ring come the ordinary nodes and
        // merge, but no other key, so that the two results differ by this key alone.
        for (const TreeNodeDef* node : run.tree->Nodes())
            if (node == &key ? bought : node->tier < key.tier || (node->tier == key.tier && (!node->isKey || node->id == "merge")))
                nodes.push_back({node->id, node->maxLevel});
        run.tree->LoadLevels(nodes);
        std::vector<int> owned, shown;
        for (const CutleryDef& def : run.upgrades->Table()->tiers) owned.push_back(run.upgrades->IsUnlocked(&def) ? run.upgrades->MaxCountLevel(&def) : 0);
        owned[0] += 1 + run.tree->StartingCutleryCount();
        CutlerySpawner::Allocate(CutlerySpawner::DisplayBudgetFull(), owned, shown);
        double sum = 0, pieces = 0;
        // Spreads the owned pieces of a tier as evenly as possible over those shown: 11 owned on 4
        // shown gives three stacks of 3 and one of 2. A tier that shows none never enters the
        // inner loop, so nothing is divided by zero.
        for (std::size_t tier = 0; tier < owned.size(); ++tier)
            for (int piece = 0; piece < shown[tier]; ++piece, ++pieces) sum += SkillTreeSystem::MergeStack(owned[tier] / shown[tier] + (piece < owned[tier] % shown[tier]));
        sum *= double(run.tree->DamageMultiplier());
        return Worth{sum, sum / pieces};
    };
    for (const char* id : {"honey", "garden", "flip", "crepe"}) {
        const TreeNodeDef& key = *run.tree->Find(id);
        const Worth before = worth(key, false), after = worth(key, true);
        EXPECT_GE(after.field / before.field, 1) << id;
        // A key may spread the strength over more pieces, but a single one may lose at most a
        // fifth. If 100 on 10 pieces becomes 130 on 15, each falls from 10 to 8.7, which is still
        // enough.
        EXPECT_GE(after.piece / before.piece, 0.8) << id;
    }
}

} // namespace
} // namespace Marrowvane
