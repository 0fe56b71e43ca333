#pragma once

#include "Engine.h"
#include "persistence/IdLevelEntry.h"
#include "progression/SkillTreeDef.h"
#include "progression/TranscendSystem.h"

#include <map>
#include <vector>

namespace Marrowvane {

class AscensionSystem;
enum class RelicStat;

// The skill tree: which nodes are owned, which can be bought, and what all of it adds up to.
//
// Gameplay asks the getters in every frame (SkillTreeSums.cpp). They answer from sums that are made anew only after a purchase, a load or a
// change of the transcend board. Where a getter takes a target, pass a CutleryDef's `target`; a name works too, slower.
class SkillTreeSystem final : public Component {
public:
    static inline Ref<SkillTreeSystem> Instance;
    static constexpr std::string_view ForkId = "fork", UpperTarget = "upper";

    Ref<AscensionSystem> ascension;
    const SkillTreeDef* tree = nullptr;

    // Where the getters start, and where they end.
    float baseClickRadius = 0.3f, critBaseMultiplier = 2, superCritBaseMultiplier = 3;
    float critChanceCap = 0.75f, specialChanceCap = 0.4f, projectileChanceCap = 0.35f, autoTriggerCap = 0.35f;
    int projectileBaseDirections = 4;

    Event<> OnTreeChanged;
    static inline Event<const TreeNodeDef&, int> Purchased;  // the node and its new rank

    // Nodes and ranks.
    const std::vector<const TreeNodeDef*>& Nodes() const { return nodes; }
    const TreeNodeDef* Find(std::string_view id) const;
    int GetLevel(std::string_view id) const;
    int GetLevel(const TreeNodeDef& node) const { return ranks[std::size_t(node.index)]; }
    std::int64_t GetCost(const TreeNodeDef* node) const { return node ? node->CostForNextRank(GetLevel(*node)) : 0; }
    bool TryPurchase(std::string_view id);
    IdLevels SavedLevels() const;  // also of nodes that the tree no longer has
    void LoadLevels(const IdLevels& saved);

    // What can be bought, jam aside.
    bool IsUnlocked(const TreeNodeDef* node) const;
    bool RequiresPassed(const TreeNodeDef* node) const;
    bool RevealPending(const TreeNodeDef* node) const;
    const TreeNodeDef* NextKeyNode() const;  // the player's next goal
    const TreeNodeDef* NextKeyRaw() const;
    int KeysOwned() const;
    int AffordableNodeCount(std::int64_t jam) const;
    bool HasAffordableNode(std::int64_t jam) const;
    std::int64_t CheapestRootCost() const;
    std::int64_t JamSpent() const;  // on everything owned

    // Inside the doors that know only the fork, nodes about other cutlery are hidden and count as passed.
    static bool ForkDoorTree() { return TranscendSystem::ForkOnly() || TranscendSystem::OneBlade(); }
    static bool HiddenInForkDoor(const TreeNodeDef* node);
    // So are nodes about touches that were left behind, where no fingers play, and what the void has given for good.
    static bool HiddenNow(const TreeNodeDef* node);
    bool PassedHidden(const TreeNodeDef* node) const;

    // An option: a ring opens only when the key of the ring before is owned.
    static bool TierGateEnabled();
    void SetTierGate(bool on);
    float TierRingRadius(int tier) const;

    // Sums and products of everything owned, over all targets or for one.
    float Sum(TreeEffect effect) const { return Fresh().sumAll[int(effect)]; }
    float Sum(TreeEffect effect, EffectTarget target) const { return Fresh().SumFor(effect, target); }
    float Product(TreeEffect effect) const { return Fresh().productAll[int(effect)]; }
    float Product(TreeEffect effect, EffectTarget target) const { return target.Index() ? Fresh().ProductFor(effect, target) : Product(effect); }
    float Total(TreeEffect effect, EffectTarget target = {}) const;
    float ProductOf(TreeEffect effect, EffectTarget target = {}) const { return IsProduct(effect) ? Product(effect, target) : 1; }
    static constexpr bool IsProduct(TreeEffect effect) {
        using enum TreeEffect;
        return effect == CutleryGoldMult || effect == CutleryDamageMult || effect == GoldGainMult || effect == AllDamageMult
            || effect == FinalMult || effect == CrepeSlamPower;
    }
    void InvalidateSums() { sumsDirty = true; }
    static float Relic(RelicStat stat);
    // A feature is open when a node of its kind is owned, or when the tree has none.
    bool HasFlag(TreeEffect effect) const { return Fresh().flags[int(effect)]; }

    // Features.
    bool GardenUnlocked() const;
    bool GardenUnlockedCached() const { return gardenUnlocked; }
    bool CircleNodeOwned() const;
    bool CursorCircleUnlocked() const;
    bool HoneyZoneUnlocked() const { return HasFlag(TreeEffect::HoneyZoneUnlock); }
    bool FlipSwordUnlocked() const { return HasFlag(TreeEffect::FlipSwordUnlock); }
    bool CrepeUnlocked() const { return HasFlag(TreeEffect::CrepeDimensionUnlock); }
    bool IsCutleryUnlocked(EffectTarget cutlery) const;
    bool IsCutleryAutomated(EffectTarget cutlery) const;
    bool GimmickAppliesTo(TreeEffect, EffectTarget) const { return true; }
    bool CritUnlocked() const { return Sum(TreeEffect::CritChance) > 0; }
    bool MinionPlantsSeeds() const { return Sum(TreeEffect::MinionPlantsSeeds) >= 1; }
    bool InstantHarvestUnlocked() const { return Sum(TreeEffect::InstantHarvest) >= 1; }
    bool GoldenCutleryUnlocked() const { return GoldenPowerMultiplier() > 1; }
    bool CutleryMergeUnlocked() const { return Sum(TreeEffect::CutleryMerge) > 0; }
    bool GardenAutoHarvest() const;
    bool AnySpecialPurchased() const;

    // Gold, damage and prices.
    float GoldGainMultiplier() const { return GoldGainPercentFactor() * GoldGainMultNodes(); }
    float GoldGainPercentFactor() const { return 1 + Sum(TreeEffect::GoldGainPercent) / 100; }
    float GoldGainMultNodes() const { return Product(TreeEffect::GoldGainMult); }
    float DamageMultiplier() const { return AllDamagePercentFactor() * AllDamageMultNodes(); }
    float AllDamagePercentFactor() const { return 1 + Sum(TreeEffect::AllCutleryDamage) / 100; }
    float AllDamageMultNodes() const { return Product(TreeEffect::AllDamageMult); }
    float CutleryGoldMult(EffectTarget cutlery) const { return Product(TreeEffect::CutleryGoldMult, cutlery); }
    float CutleryDamageMult(EffectTarget cutlery) const { return Product(TreeEffect::CutleryDamageMult, cutlery); }
    float CutleryGoldPercent(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryGold, cutlery); }
    float CutleryDamagePercent(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryDamage, cutlery); }
    std::int64_t CutleryGoldFlat(EffectTarget cutlery) const { return RoundToLong(Sum(TreeEffect::CutleryGoldFlat, cutlery)); }
    double CutleryDamageFlat(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryDamageFlat, cutlery); }
    float CutleryCostMultiplier(EffectTarget cutlery) const;
    float FinalMultiplier() const { return Product(TreeEffect::FinalMult); }
    float GoldenPowerMultiplier() const { return 1 + Sum(TreeEffect::GoldenCutleryPower) / 100; }
    float FlightDurationMultiplier() const;
    float BaseClickRadius() const { return baseClickRadius; }
    float ClickRadius() const;

    // Hits and chances, as fractions of 1. Without a piece of cutlery they are what all pieces share, as the tree's
    // texts tell it; with one they are what its landings have: its own nodes and the boons count too.
    float CritChance() const;
    float CritChanceFor(EffectTarget cutlery) const;
    float CritMultiplier() const;
    float CritMultiplierFor(EffectTarget cutlery) const;
    float SuperCritChance() const;
    float SuperCritChanceFor(EffectTarget cutlery) const;
    float SuperCritMultiplier() const;
    float SuperCritMultiplierFor(EffectTarget cutlery) const;
    float AutoTriggerRate() const;  // hops a second for each standing piece
    float AutoTriggerRateFor(EffectTarget cutlery) const;
    float ProjectileChance() const;
    float ProjectileChanceFor(EffectTarget cutlery) const;
    float ProjectileDamageShare() const;
    float ProjectileDamageShareFor(EffectTarget cutlery) const;
    float SpecialChance(EffectTarget special) const;
    float SpecialChanceFor(EffectTarget special, EffectTarget cutlery) const;
    float LegacyTargeted(TreeEffect effect, EffectTarget cutlery) const;
    float LandingChanceFor(TreeEffect effect, EffectTarget cutlery) const;
    float SpecialFruitChance(EffectTarget special) const;
    float GoldenFruitChance() const;
    float GoldenJamChance() const { return Clamp01(Sum(TreeEffect::GoldenJamChance) / 100); }
    float TicketOnKillChance() const { return Clamp01(Sum(TreeEffect::TicketOnKill) / 100); }
    float TicketChance() const { return Sum(TreeEffect::TicketChance) / 100; }
    float CritChanceCap() const { return critChanceCap; }
    float SpecialChanceCap() const { return specialChanceCap; }
    float ProjectileChanceCap() const { return projectileChanceCap; }
    float AutoTriggerCap() const { return autoTriggerCap; }

    // What mines and minions have before anything is bought.
    static constexpr float FirstMineDamage = 36, FirstMinionRest = 8;  // times a landing's damage; seconds
    static constexpr int FirstMinionStamina = 3;

    // Counts.
    int StartingCutleryCount() const { return Whole(TreeEffect::StartingCutleryCount); }
    int MinionMaxCount() const { return Whole(TreeEffect::MinionMaxCount); }
    int MinionStamina() const { return AddSat(FirstMinionStamina, Whole(TreeEffect::MinionStamina)); }
    int MiniCutleryMax() const { return AddSat(12, Whole(TreeEffect::MiniCutleryCount)); }
    std::int64_t JamPotBonus() const { return RoundToLong(Sum(TreeEffect::JamPotBonus)); }
    std::int64_t KillJamFlat() const { return RoundToLong(Sum(TreeEffect::KillJamFlat)); }
    int JamJarBonus() const { return Whole(TreeEffect::JamJarSize); }
    int LightingStage() const { return Whole(TreeEffect::LightingStage); }
    int LightningChain() const { return AddSat(1, Whole(TreeEffect::LightningChain)); }
    int GardenFieldRank() const { return Clamp(Whole(TreeEffect::GardenPotCount), 0, 4); }
    int CutleryMaxCountBonus(EffectTarget cutlery) const { return RoundToInt(Sum(TreeEffect::CutleryMaxCount, cutlery)); }
    int ProjectileDirections() const;
    int ProjectileDirectionsFor(EffectTarget cutlery) const;
    int ProjectilePierce() const;
    int ProjectilePierceFor(EffectTarget cutlery) const;
    int ProjectileChainDepth() const;
    int ProjectileChainDepthFor(EffectTarget cutlery) const;

    // Minions and cursors.
    float MinionMoveSpeedMultiplier() const { return 1 + Sum(TreeEffect::MinionMoveSpeed) / 100; }
    float MinionAttackSpeedMultiplier() const { return 1 + Sum(TreeEffect::MinionAttackSpeed) / 100; }
    float MinionRestSeconds() const { return FirstMinionRest * RestLeft(TreeEffect::MinionRestCut); }
    float IdleCursorSpeedMultiplier() const { return 1 + Sum(TreeEffect::IdleCursorSpeed) / 100; }
    float IdleCursorRestMultiplier() const { return RestLeft(TreeEffect::IdleCursorRestCut); }

    // Honey time, flip sword, crepe dimension.
    float HoneyZoneGoldBonus() const { return Sum(TreeEffect::HoneyZoneGold) / 100; }
    float HoneyZoneDamageBonus() const { return Sum(TreeEffect::HoneyZoneDamage) / 100; }
    float HoneyZoneDurationMultiplier() const;
    float HoneyZoneChancePercent() const;
    float FlipSwordPowerMultiplier() const { return 1 + Sum(TreeEffect::FlipSwordPower) / 100; }
    float FlipSwordGainMultiplier() const { return 1 + Sum(TreeEffect::FlipSwordGain) / 100; }
    float FlipSwordReachMultiplier() const { return 1 + Sum(TreeEffect::FlipSwordReach) / 100; }
    float FlipSwordChancePercent() const { return Sum(TreeEffect::FlipSwordChance); }
    float CrepeGoldMultiplier() const { return 1 + Sum(TreeEffect::CrepeGold) / 100; }
    float CrepeDurationBonus() const { return Sum(TreeEffect::CrepeDuration); }  // seconds
    float CrepeChancePercent() const { return Sum(TreeEffect::CrepeChance); }
    float CrepeSlamMultiplier() const { return Product(TreeEffect::CrepeSlamPower); }

    // Specials and kills.
    float MineDamageMultiplier() const { return FirstMineDamage + Sum(TreeEffect::MineDamage); }
    float LightningDamageShare() const { return 0.4f + Sum(TreeEffect::LightningDamage) / 100; }
    float KillGoldSeconds() const { return Sum(TreeEffect::KillGoldSeconds); }

    // Garden.
    float SeedPowerMultiplier() const;
    float GardenGrowMultiplier() const;
    float GardenJamBonus() const { return Sum(TreeEffect::GardenJamBonus); }
    float GardenZoneBonusSeconds() const;
    float GardenBaseGoldFraction() const { return std::max(0.f, Sum(TreeEffect::GardenBaseGold)) / 100; }

    // Merging: a piece that stands for `weight` others has a grade, and counts for more than their sum.
    static int MergeGrade(int weight);
    static double MergeStack(int weight);
    float CutleryMergeBonusPerGrade() const { return Sum(TreeEffect::CutleryMerge) / 100; }

    void Created() override;
    static void ResetStatics();

private:
    // Everything owned, added up by kind and by target. Targets stand in columns of one flat array.
    struct Sums {
        float sumAll[TreeEffectCount], productAll[TreeEffectCount];
        bool flags[TreeEffectCount];
        int columns = 0;
        std::vector<float> sumBy, productBy;
        std::vector<char> cutleryOpen;  // by target
        float SumFor(TreeEffect e, EffectTarget t) const { return t.Index() < columns ? sumBy[std::size_t(int(e) * columns + t.Index())] : 0; }
        float ProductFor(TreeEffect e, EffectTarget t) const { return t.Index() < columns ? productBy[std::size_t(int(e) * columns + t.Index())] : 1; }
        void Fold(TreeEffect effect, EffectTarget target, float value, int level);
    };
    const Sums& Fresh() const {
        if (sumsDirty || boardVersion != TranscendSystem::BoardVersion) RebuildSums();
        return sums;
    }
    void RebuildSums() const;
    int Whole(TreeEffect effect) const { return RoundToInt(Sum(effect)); }
    float RestLeft(TreeEffect effect) const { return 1 - std::min(75.f, Sum(effect)) / 100; }

    bool Met(const NodeRequirement& requirement) const;
    void RefreshFlagCaches();

    std::vector<const TreeNodeDef*> nodes;
    std::vector<int> ranks;             // by the node's index
    std::map<std::string, int> strays;  // ranks of nodes that the tree no longer has
    std::vector<char> prereqOfOwned;    // by the node's index
    mutable std::vector<signed char> passed;  // answers of PassedHidden by index; −1 for not asked
    mutable const TreeNodeDef* nextKey = nullptr;
    mutable bool nextKeyDirty = true, nextKeyForkDoor = false;
    bool gardenUnlocked = false;

    mutable Sums sums;
    mutable bool sumsDirty = true;
    mutable int boardVersion = -1;
};

} // namespace Marrowvane
