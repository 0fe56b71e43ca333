#pragma once

#include "Engine.h"
#include "progression/EffectTarget.h"
#include "progression/TreeEffect.h"
#include "progression/VoidPerks.h"

#include <vector>

namespace Marrowvane {

enum class RelicStat;

// What the skill tree gives, as the numbers of the run: the other half of SkillTreeSystem, which knows what is owned.
//
// Gameplay asks these getters in every frame. They answer from sums that are made anew only after a purchase, a load or a
// change in the void. Where a getter takes a target, pass a CutleryDef's `target`; a name works too, slower.
class TreeBonuses {
public:
    // Where the getters start, and where they end.
    float baseClickRadius = 0.3f, critBaseMultiplier = 2, superCritBaseMultiplier = 3;
    float critChanceCap = 0.75f, specialChanceCap = 0.4f, projectileChanceCap = 0.35f, autoTriggerCap = 0.35f;
    int projectileBaseDirections = 4;

    // --- Sums and products of everything owned, over all targets or for one ---

    float Sum(TreeEffect effect) const { return Fresh().sumAll[int(effect)]; }
    float Sum(TreeEffect effect, EffectTarget target) const { return Fresh().SumFor(effect, target); }
    float Product(TreeEffect effect) const { return Fresh().productAll[int(effect)]; }
    float Product(TreeEffect effect, EffectTarget target) const { return target.Index() ? Fresh().ProductFor(effect, target) : Product(effect); }
    float ProductOf(TreeEffect effect, EffectTarget target = {}) const { return IsProduct(effect) ? Product(effect, target) : 1; }
    float Total(TreeEffect effect, EffectTarget target = {}) const;
    static constexpr bool IsProduct(TreeEffect effect) {
        using enum TreeEffect;
        return effect == CutleryGoldMult || effect == CutleryDamageMult || effect == GoldGainMult || effect == AllDamageMult
            || effect == FinalMult || effect == CrepeSlamPower;
    }
    static float Relic(RelicStat stat);

    // --- What is open ---

    // A feature is open when a node of its kind is owned, or when the tree has none.
    bool HasFlag(TreeEffect effect) const { return Fresh().flags[int(effect)]; }
    bool GardenUnlocked() const;
    bool CircleNodeOwned() const;
    bool CursorCircleUnlocked() const;
    bool HoneyZoneUnlocked() const { return HasFlag(TreeEffect::HoneyZoneUnlock); }
    bool FlipSwordUnlocked() const { return HasFlag(TreeEffect::FlipSwordUnlock); }
    bool CrepeUnlocked() const { return HasFlag(TreeEffect::CrepeDimensionUnlock); }
    bool CritUnlocked() const { return Sum(TreeEffect::CritChance) > 0; }
    bool AnySpecialPurchased() const;
    bool GoldenCutleryUnlocked() const { return GoldenPowerMultiplier() > 1; }
    bool CutleryMergeUnlocked() const { return Sum(TreeEffect::CutleryMerge) > 0; }
    bool IsCutleryUnlocked(EffectTarget cutlery) const;
    bool IsCutleryAutomated(EffectTarget cutlery) const;  // the shop buys it by itself
    bool GimmickAppliesTo(TreeEffect, EffectTarget) const { return true; }

    // --- The cutlery ---

    // Gold, damage and price.
    float GoldGainMultiplier() const { return GoldGainPercentFactor() * GoldGainMultNodes(); }
    float GoldGainPercentFactor() const { return 1 + Sum(TreeEffect::GoldGainPercent) / 100; }
    float GoldGainMultNodes() const { return Product(TreeEffect::GoldGainMult) * Fresh().roomWorth; }
    float DamageMultiplier() const { return AllDamagePercentFactor() * AllDamageMultNodes(); }
    float AllDamagePercentFactor() const { return 1 + Sum(TreeEffect::AllCutleryDamage) / 100; }
    float AllDamageMultNodes() const { return Product(TreeEffect::AllDamageMult) * Fresh().roomWorth; }
    float CutleryGoldMult(EffectTarget cutlery) const { return Product(TreeEffect::CutleryGoldMult, cutlery); }
    float CutleryDamageMult(EffectTarget cutlery) const { return Product(TreeEffect::CutleryDamageMult, cutlery); }
    float CutleryGoldPercent(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryGold, cutlery); }
    float CutleryDamagePercent(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryDamage, cutlery); }
    std::int64_t CutleryGoldFlat(EffectTarget cutlery) const { return RoundToLong(Sum(TreeEffect::CutleryGoldFlat, cutlery)); }
    double CutleryDamageFlat(EffectTarget cutlery) const { return Sum(TreeEffect::CutleryDamageFlat, cutlery); }
    float FinalMultiplier() const { return Product(TreeEffect::FinalMult); }
    float GoldenPowerMultiplier() const { return 1 + Sum(TreeEffect::GoldenCutleryPower) / 100; }
    float CutleryCostMultiplier(EffectTarget cutlery) const;

    // How much of it there is, and how it moves.
    int StartingCutleryCount() const { return Whole(TreeEffect::StartingCutleryCount); }
    int CutleryMaxCountBonus(EffectTarget cutlery) const { return RoundToInt(Sum(TreeEffect::CutleryMaxCount, cutlery)); }
    int MiniCutleryMax() const { return AddSat(12, Whole(TreeEffect::MiniCutleryCount)); }
    float FlightDurationMultiplier() const;

    // Merging: a piece that stands for `weight` others has a grade, and counts for more than their sum.
    static int MergeGrade(int weight);
    static double MergeStack(int weight);
    float CutleryMergeBonusPerGrade() const { return Sum(TreeEffect::CutleryMerge) / 100; }

    // --- Chances of a landing, as fractions of 1 ---

    // Without a piece of cutlery they are what all pieces share, as the tree's texts tell it; with one they are what its
    // landings have: its own nodes and the boons count too.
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

    // Shards.
    float ProjectileChance() const;
    float ProjectileChanceFor(EffectTarget cutlery) const;
    float ProjectileDamageShare() const;
    float ProjectileDamageShareFor(EffectTarget cutlery) const;
    int ProjectileDirections() const;
    int ProjectileDirectionsFor(EffectTarget cutlery) const;
    int ProjectilePierce() const;
    int ProjectilePierceFor(EffectTarget cutlery) const;
    int ProjectileChainDepth() const;
    int ProjectileChainDepthFor(EffectTarget cutlery) const;

    // Specials: mines, lightning and their like.
    float SpecialChance(EffectTarget special) const;
    float SpecialChanceFor(EffectTarget special, EffectTarget cutlery) const;
    float LegacyTargeted(TreeEffect effect, EffectTarget cutlery) const;
    float LandingChanceFor(TreeEffect effect, EffectTarget cutlery) const;
    static constexpr float FirstMineDamage = 36;  // times a landing's, before anything is bought
    float MineDamageMultiplier() const { return FirstMineDamage + Sum(TreeEffect::MineDamage); }
    float LightningDamageShare() const { return 0.4f + Sum(TreeEffect::LightningDamage) / 100; }
    int LightningChain() const { return AddSat(1, Whole(TreeEffect::LightningChain)); }

    float CritChanceCap() const { return critChanceCap; }
    float SpecialChanceCap() const { return specialChanceCap; }
    float ProjectileChanceCap() const { return projectileChanceCap; }
    float AutoTriggerCap() const { return autoTriggerCap; }

    // --- Minions and cursors ---

    static constexpr float FirstMinionRest = 8;  // seconds, before anything is bought
    static constexpr int FirstMinionStamina = 3;
    int MinionMaxCount() const { return Whole(TreeEffect::MinionMaxCount); }
    int MinionStamina() const { return AddSat(FirstMinionStamina, Whole(TreeEffect::MinionStamina)); }
    float MinionMoveSpeedMultiplier() const { return 1 + Sum(TreeEffect::MinionMoveSpeed) / 100; }
    float MinionAttackSpeedMultiplier() const { return 1 + Sum(TreeEffect::MinionAttackSpeed) / 100; }
    float MinionRestSeconds() const { return FirstMinionRest * RestLeft(TreeEffect::MinionRestCut); }
    bool MinionPlantsSeeds() const { return Sum(TreeEffect::MinionPlantsSeeds) >= 1; }

    float BaseClickRadius() const { return baseClickRadius; }
    float ClickRadius() const;
    float IdleCursorSpeedMultiplier() const { return 1 + Sum(TreeEffect::IdleCursorSpeed) / 100; }
    float IdleCursorRestMultiplier() const { return RestLeft(TreeEffect::IdleCursorRestCut); }

    // --- Honey time, flip sword, crepe dimension ---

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

    // --- Kills and jam ---

    float KillGoldSeconds() const { return Sum(TreeEffect::KillGoldSeconds); }
    std::int64_t KillJamFlat() const { return RoundToLong(Sum(TreeEffect::KillJamFlat)); }
    std::int64_t JamPotBonus() const { return RoundToLong(Sum(TreeEffect::JamPotBonus)); }
    int JamJarBonus() const { return Whole(TreeEffect::JamJarSize); }
    float GoldenJamChance() const { return Clamp01(Sum(TreeEffect::GoldenJamChance) / 100); }
    float TicketOnKillChance() const { return Clamp01(Sum(TreeEffect::TicketOnKill) / 100); }
    int LightingStage() const { return Whole(TreeEffect::LightingStage); }

    // --- The garden ---

    float SeedPowerMultiplier() const;
    float GardenGrowMultiplier() const;
    int GardenFieldRank() const { return Clamp(Whole(TreeEffect::GardenPotCount), 0, 4); }
    float GardenJamBonus() const { return Sum(TreeEffect::GardenJamBonus); }
    float GardenZoneBonusSeconds() const;
    float GardenBaseGoldFraction() const { return std::max(0.f, Sum(TreeEffect::GardenBaseGold)) / 100; }
    bool GardenAutoHarvest() const;
    bool InstantHarvestUnlocked() const { return Sum(TreeEffect::InstantHarvest) >= 1; }
    float GoldenFruitChance() const;
    float SpecialFruitChance(EffectTarget special) const;
    float TicketChance() const { return Sum(TreeEffect::TicketChance) / 100; }

    void InvalidateSums() { sumsDirty = true; }

protected:
    ~TreeBonuses() = default;

    // Everything owned, added up by kind and by target. Targets stand in columns of one flat array.
    struct Sums {
        float sumAll[TreeEffectCount], productAll[TreeEffectCount];
        bool flags[TreeEffectCount];
        int columns = 0;
        float roomWorth = 1;  // of all cutlery, by how much of it the field shows
        std::vector<float> sumBy, productBy;
        std::vector<char> cutleryOpen;  // by target
        float SumFor(TreeEffect e, EffectTarget t) const { return t.Index() < columns ? sumBy[std::size_t(int(e) * columns + t.Index())] : 0; }
        float ProductFor(TreeEffect e, EffectTarget t) const { return t.Index() < columns ? productBy[std::size_t(int(e) * columns + t.Index())] : 1; }
        void Clear();
        void Fold(TreeEffect effect, EffectTarget target, float value, int level);
    };
    virtual void AddNodes(Sums& into) const = 0;  // what the owned ones give, and which features they open

private:
    const Sums& Fresh() const {
        if (sumsDirty || voidVersion != VoidPerks::Version) RebuildSums();
        return sums;
    }
    void RebuildSums() const;
    int Whole(TreeEffect effect) const { return RoundToInt(Sum(effect)); }
    float RestLeft(TreeEffect effect) const { return 1 - std::min(75.f, Sum(effect)) / 100; }

    mutable Sums sums;
    mutable bool sumsDirty = true;
    mutable int voidVersion = -1;
};

} // namespace Marrowvane
