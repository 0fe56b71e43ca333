// Whatever is sold or given changes what a rule computes: on a desktop and on a phone, for who owns nothing else and for who
// owns everything.

#include "engine/core/Frame.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "input/TouchBrushes.h"
#include "landing/LandingResolver.h"
#include "persistence/SaveData.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/LevelController.h"
#include "run/RunSystems.h"
#include "run/SpecialKeys.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Track = UpgradeSystem::Track;
constexpr int MostBolts = 4, MostPierced = 4;  // at once, on the field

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
        for (const RelicDef& def : relics->Defs()) allRelics.push_back({def.id, def.cap > 0 ? def.cap : 20});
        for (const TranscendSystem::BranchDef& branch : TranscendSystem::Branches) allBranches.emplace_back(branch.id);
        for (const TranscendSystem::ShopDef& item : TranscendSystem::Shop) allDust.push_back({std::string(item.id), item.MaxLevel() > 0 ? item.MaxLevel() : 20});
    }
    void TearDown() override {
        TranscendSystem::ResetStatics();
        Frame::Restart();
    }

    // What somebody owns.
    struct Owned { IdLevels nodes, relics, boons, dust, shop; std::vector<std::string> branches; };
    Owned Everything() const { return {allNodes, allRelics, {}, allDust, {}, allBranches}; }
    Owned Only(std::string_view node) const {
        Owned owned;
        AddWithNeeds(*run.tree->Find(node), 1, owned.nodes);
        return owned;
    }
    // Who has found every part of the game, and nothing more of it.
    Owned EveryPart() const {
        Owned owned;
        for (const char* id : {"crit", "super_crit", "minions", "honey", "shards", "mine", "lightning", "minicutlery", "flip", "crepe", "garden", "kill_gold",
                               "sugarfruit", "frostfruit", "circle", "cut_spatula", "golden_jam"})
            AddWithNeeds(*run.tree->Find(id), 1, owned.nodes);
        return owned;
    }
    void AddWithNeeds(const TreeNodeDef& node, int level, IdLevels& into) const {
        Set(into, node.id, std::max(level, Get(into, node.id)));
        for (const NodeRequirement& need : node.requirements) AddWithNeeds(*need.node, std::max(1, need.level), into);
        if (!node.revealAfter.empty()) AddWithNeeds(*run.tree->Find(node.revealAfter), 1, into);
    }
    static int Get(const IdLevels& list, std::string_view id) {
        const auto at = std::ranges::find(list, id, &IdLevelEntry::id);
        return at == list.end() ? 0 : at->level;
    }
    static void Set(IdLevels& list, std::string_view id, int level) {
        const auto at = std::ranges::find(list, id, &IdLevelEntry::id);
        if (at == list.end()) list.push_back({std::string(id), level});
        else at->level = level;
    }

    // All that the rules compute for such an owner. What only works together with something else counts only then.
    std::vector<double> Rules(const Owned& owned) {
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

        said.clear();
        for (const CutleryDef& tier : run.upgrades->Table()->tiers) SayCutlery(tier);
        SayField(), SayGarden(), SayVoid();
        return said;
    }

    void Say(const auto&... values) { (said.push_back(double(values)), ...); }
    void SayCutlery(const CutleryDef& def) {
        const SkillTreeSystem& tree = *run.tree;
        const EffectTarget id = def.target;
        if (!run.upgrades->IsUnlocked(&def)) return Say(0);
        const double pit = 1 + tree.SuperCritChanceFor(id) * (tree.SuperCritMultiplierFor(id) - 1);
        const double hit = 1 + tree.CritChanceFor(id) * (tree.CritMultiplierFor(id) * BoonSystem::CritDamageFactor * pit - 1);
        Say(LandingResolver::SpotlessGold(&def), LandingResolver::SpotlessDamage(&def) * hit, CutleryInstance::FlightSeconds(def), tree.AutoTriggerRateFor(id));
        Say(run.upgrades->MaxCountLevel(&def), run.upgrades->Cost(Track::Count, &def, 1), tree.IsCutleryAutomated(id));
        for (Track track : UpgradeSystem::UpgradeTracks) Say(run.upgrades->MaxLevel(track, &def));
        if (const float chance = tree.ProjectileChanceFor(id); chance > 0)
            Say(chance, tree.ProjectileDamageShareFor(id), tree.ProjectileDirectionsFor(id), std::min(tree.ProjectilePierceFor(id), MostPierced),
                std::min(tree.ProjectileChainDepthFor(id), LandingResolver::MaxChainDepth));
    }
    void SayField() {
        const SkillTreeSystem& tree = *run.tree;
        const EffectTarget fork = run.upgrades->Table()->Get(0)->target;
        for (std::string_view special : {SpecialKeys::Shockwave, SpecialKeys::GoldBurst, SpecialKeys::Mine, SpecialKeys::Lightning, SpecialKeys::MiniCutlery})
            Say(tree.SpecialChanceFor(special, fork));
        if (tree.SpecialChance(SpecialKeys::Mine) > 0) Say(tree.MineDamageMultiplier() * BoonSystem::MineDamageFactor);
        if (tree.SpecialChance(SpecialKeys::Lightning) > 0)
            Say(tree.LightningDamageShare() * BoonSystem::LightningShareFactor, std::min(tree.LightningChain(), MostBolts));
        Say(CutlerySpawner::MiniPoolTarget(), tree.StartingCutleryCount(), SkillTreeSystem::MergeStack(64));
        if (tree.MinionMaxCount() > 0)
            Say(tree.MinionMaxCount(), tree.MinionMoveSpeedMultiplier(), tree.MinionAttackSpeedMultiplier(), tree.MinionStamina(), tree.MinionRestSeconds() * BoonSystem::MinionRestFactor);
        Say(tree.ClickRadius(), tree.LightingStage());
        if (TouchBrushes::Redesign()) Say(TouchBrushes::CircleAlways() && tree.CircleNodeOwned(), tree.IdleCursorSpeedMultiplier(), tree.IdleCursorRestMultiplier());
        if (tree.HoneyZoneUnlocked())
            Say(1, tree.HoneyZoneGoldBonus(), tree.HoneyZoneDamageBonus(), tree.HoneyZoneDurationMultiplier(), tree.HoneyZoneChancePercent(), TranscendSystem::HoneyFinal(), BoonSystem::HoneyExtraSeconds);
        if (tree.FlipSwordUnlocked())
            Say(2, tree.FlipSwordPowerMultiplier(), tree.FlipSwordGainMultiplier(), tree.FlipSwordReachMultiplier(), tree.FlipSwordChancePercent(), BoonSystem::FlipChancePercent);
        if (tree.CrepeUnlocked())
            Say(3, tree.CrepeGoldMultiplier(), tree.CrepeDurationBonus(), tree.CrepeChancePercent(), tree.CrepeSlamMultiplier(), BoonSystem::CrepeChancePercent);
        Say(run.level->Table()->KillJam(80, 0, tree.JamPotBonus(), tree.KillJamFlat()), tree.GoldenJamChance(), tree.JamJarBonus(), tree.KillGoldSeconds());
        Say(BoonSystem::BossDamageMult, BoonSystem::ExecuteMult, BoonSystem::FrenzyMult, BoonSystem::CrackedFraction, BoonSystem::EffectBoost, SkillTreeSystem::Relic(RelicStat::JamPercent));
        if (tree.KillGoldSeconds() > 0) Say(BoonSystem::KillGoldFactor);
    }
    void SayGarden() {
        const SkillTreeSystem& tree = *run.tree;
        if (!tree.GardenUnlocked()) return;
        Say(garden->Capacity(), garden->CycleSeconds(), garden->SeedDropChance(), garden->SeedPitySeconds(), garden->TicketChance(), tree.GoldenFruitChance());
        Say(tree.GardenJamBonus(), tree.GardenAutoHarvest(), tree.GardenBaseGoldFraction(), tree.InstantHarvestUnlocked(), tree.TicketOnKillChance());
        if (tree.MinionMaxCount() > 0) Say(tree.MinionPlantsSeeds());
        for (RelicStat stat : {RelicStat::HarvestShare, RelicStat::GoldenFruitMultiplier, RelicStat::KillSeedExtra, RelicStat::ChainHarvest, RelicStat::TicketDouble, RelicStat::PityCut, RelicStat::HighRarityChance})
            Say(SkillTreeSystem::Relic(stat));
        bool special = false;
        for (std::string_view fruit : SpecialKeys::GardenFruits) Say(tree.SpecialFruitChance(fruit)), special = special || tree.SpecialFruitChance(fruit) > 0;
        if (special) Say(tree.GardenZoneBonusSeconds(), SkillTreeSystem::Relic(RelicStat::SpecialFruitChance), SkillTreeSystem::Relic(RelicStat::DoubleSpecial),
                         SkillTreeSystem::Relic(RelicStat::GardenZoneSize), SkillTreeSystem::Relic(RelicStat::ExtraZone));
    }
    void SayVoid() {
        using T = TranscendSystem;
        Say(T::RiftOwned(), T::ForkOwned(), T::GrabOwned(), T::MagnetOwned(), T::RoyalBoons(), T::ShopHand(), T::FieldHand(), T::MergeBreak);
    }

    void Expect(bool changes, const Owned& without, const Owned& with, std::string_view what) {
        EXPECT_EQ(Rules(without) != Rules(with), changes) << what << (GetParam() ? ", by touch" : ", on a desktop");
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
    for (const TreeNodeDef* node : run.tree->Nodes()) {
        if (node->effect == TreeEffect::TranscendUnlock || SkillTreeSystem::HiddenNow(node)) continue;
        Owned with = Only(node->id), without = with;
        Set(without.nodes, node->id, 0);
        Expect(true, without, with, node->id + " alone");
        for (int rank = 1; rank <= node->maxLevel; ++rank) {
            with = without = Everything();
            Set(with.nodes, node->id, rank), Set(without.nodes, node->id, rank - 1);
            Expect(true, without, with, fmt::format("rank {} of {}", rank, node->id));
        }
    }
}

TEST_P(EverythingPays, InTheShop) {
    for (const CutleryDef& def : run.upgrades->Table()->tiers)
        for (const Owned& base : {Only(def.tier > 1 ? "cut_" + def.id : "first_bite"), Everything()})
            for (Track track : UpgradeSystem::UpgradeTracks) {
                Owned with = base, without = base;
                Rules(base);
                const int last = run.upgrades->MaxLevel(track, &def);
                const std::string id = def.id + std::string(UpgradeSystem::TrackSuffix(track));
                Set(with.shop, id, last), Set(without.shop, id, last - 1);
                Expect(true, without, with, fmt::format("level {} of {}", last, id));
            }
}

TEST_P(EverythingPays, AmongRelicsAndBoonsAndInTheVoid) {
    for (const Owned& base : {EveryPart(), Everything()}) {
        const std::string who = base.relics.empty() ? " alone" : " on top of everything";
        const auto last = [&](IdLevels Owned::*list, const std::string& id, int level) {
            Owned with = base, without = base;
            Set(with.*list, id, level), Set(without.*list, id, level - 1);
            Expect(true, without, with, id + who);
        };
        for (const IdLevelEntry& relic : allRelics) last(&Owned::relics, relic.id, base.relics.empty() ? 1 : relic.level);
        for (const IdLevelEntry& item : allDust) last(&Owned::dust, item.id, base.relics.empty() ? 1 : item.level);
        for (const TranscendSystem::BranchDef& branch : TranscendSystem::Branches) {
            if (!branch.door.empty()) continue;
            Owned without = base;
            std::erase_if(without.branches, [&](const std::string& id) { return id == branch.id || TranscendSystem::BranchById(id)->req == branch.id; });
            Owned with = without;
            with.branches.emplace_back(branch.id);
            Expect(true, without, with, std::string(branch.id) + who);
        }
        for (const BoonDef& card : boons->Defs()) {
            using enum BoonEffect;
            const bool atOnce = card.effect == SupplyCrate || card.effect == LegionCall || card.effect == SuperMinion || card.effect == DoublePick || card.effect == TicketBundle;
            const bool grows = card.effect == AgingDamage || card.effect == AgingGold || card.effect == StallDamage;
            if (!atOnce && !grows) last(&Owned::boons, card.id, 1);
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
        int most = 1 + run.tree->StartingCutleryCount();
        for (const CutleryDef& def : run.upgrades->Table()->tiers)
            if (run.upgrades->IsUnlocked(&def)) most += run.upgrades->MaxCountLevel(&def);
        EXPECT_GT(most, CutlerySpawner::DisplayBudgetFull()) << "ring " << ring;
    }
}

} // namespace
} // namespace Marrowvane
