// What the owned ranks add up to, and the getters that turn sums into the numbers of the run.

#include "progression/SkillTreeSystem.h"

#include "input/TouchBrushes.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

using enum TreeEffect;

namespace {
// Turns percent points into a fraction from 0 to cap: with a cap of 0.6, 25 points give 0.25 and
// 90 give 0.6.
float Fraction(float points, float cap) { return Clamp(points / 100, 0.f, cap); }
// A boon's bonus counts only where the tree gives something to raise.
float WithBonus(float points, float bonus) { return points > 0 ? points + bonus : points; }
}

// --- Sums ---

void SkillTreeSystem::Sums::Fold(TreeEffect effect, EffectTarget target, float value, int level) {
    const int e = int(effect);
    // One row per effect, one column per target: with 12 columns, effect 3 and target 5 meet at
    // 41. Nothing is checked here, so callers must keep the target below columns.
    const auto at = std::size_t(e * columns + target.Index());
    if (IsProduct(effect)) {
        // Ranks of a product compound: 1.1 at level 2 gives 1.21, while a summed 5 at level 3
        // gives 15. A targeted value goes into the overall figure as well as its own column.
        const float factor = std::pow(value, float(level));
        productAll[e] *= factor;
        if (target.Index()) productBy[at] *= factor;
    } else {
        sumAll[e] += value * float(level);
        if (target.Index()) sumBy[at] += value * float(level);
    }
}

void SkillTreeSystem::RebuildSums() const {
    sumsDirty = false;
    // The board's effects are folded in below, so its version is kept beside the dirty mark.
    boardVersion = TranscendSystem::BoardVersion;
    sums.columns = EffectTarget::Count();
    std::fill(std::begin(sums.sumAll), std::end(sums.sumAll), 0.f);
    std::fill(std::begin(sums.productAll), std::end(sums.productAll), 1.f);
    // Open is the default, so a feature that no node carries is never closed by the loops below.
    std::fill(std::begin(sums.flags), std::end(sums.flags), true);
    sums.sumBy.assign(std::size_t(TreeEffectCount * sums.columns), 0);
    sums.productBy.assign(std::size_t(TreeEffectCount * sums.columns), 1);
    sums.cutleryOpen.assign(std::size_t(sums.columns), 1);

    // A feature, or a tier of cutlery, is closed as long as the nodes that open it are all unowned.
    for (const TreeNodeDef* node : nodes) {
        sums.flags[int(node->effect)] = false;
        if (node->effect == CutleryUnlock) sums.cutleryOpen[std::size_t(node->target.Index())] = 0;
    }
    // A second pass, because several nodes may open the same feature. In a single loop, an unowned
    // node could shut what an owned one before it had opened.
    for (const TreeNodeDef* node : nodes) {
        const int level = GetLevel(*node);
        if (level <= 0) continue;
        sums.flags[int(node->effect)] = true;
        if (node->effect == CutleryUnlock) sums.cutleryOpen[std::size_t(node->target.Index())] = 1;
        sums.Fold(node->effect, node->target, node->valuePerLevel, level);
    }
    for (const TranscendSystem::BoardEffect& extra : TranscendSystem::Board()) {
        const int e = int(extra.effect);
        // The range is checked before the number indexes sumAll. An extra with needTree counts
        // only where the sum is already positive, so the board must come after the nodes.
        if (e < 0 || e >= TreeEffectCount || (extra.needTree && !(sums.sumAll[e] > 0))) continue;
        const EffectTarget target(extra.target);
        // A target beyond the columns counted above would be written outside its row.
        if (target.Index() < sums.columns) sums.Fold(extra.effect, target, extra.value, extra.level);
    }
}

float SkillTreeSystem::Total(TreeEffect effect, EffectTarget target) const {
    return IsProduct(effect) ? Product(effect, target) : target.Index() ? Sum(effect, target) : Sum(effect);
}

// Relics count as 0 while there is no RelicSystem, so the getters need no check of their own.
float SkillTreeSystem::Relic(RelicStat stat) { return RelicSystem::Instance ? float(RelicSystem::Instance->Stat(stat)) : 0; }

// --- Features ---

bool SkillTreeSystem::GardenUnlocked() const { return HasFlag(GardenUnlock) || TranscendSystem::FieldHand(); }
bool SkillTreeSystem::CircleNodeOwned() const { return TranscendSystem::CircleFromStart || HasFlag(CursorCircleUnlock); }
bool SkillTreeSystem::CursorCircleUnlocked() const { return TouchBrushes::CircleAlways() || CircleNodeOwned(); }
// The enum is spelled out because inside the class the bare name means the method.
bool SkillTreeSystem::GardenAutoHarvest() const { return Sum(TreeEffect::GardenAutoHarvest) > 0 || TranscendSystem::FieldHand(); }

bool SkillTreeSystem::IsCutleryUnlocked(EffectTarget cutlery) const {
    const Sums& fresh = Fresh();
    // An index past the counted columns has no entry and counts as open, like cutlery that no node
    // unlocks.
    return cutlery.Index() >= fresh.columns || fresh.cutleryOpen[std::size_t(cutlery.Index())];
}

bool SkillTreeSystem::IsCutleryAutomated(EffectTarget cutlery) const {
    return Sum(CutleryAutoUnlock, cutlery) >= 1 || TranscendSystem::ShopHand();
}

bool SkillTreeSystem::AnySpecialPurchased() const {
    for (TreeEffect effect : {TreeEffect::SpecialChance, CutleryShockwaveChance, CutleryGoldBurstChance, CutleryWeakpointChance,
                              CutleryHoneyPoolChance, CutleryMiniCutleryChance})
        if (Sum(effect) > 0) return true;
    return false;
}

// --- Prices, flights, the cursor ---

float SkillTreeSystem::CutleryCostMultiplier(EffectTarget cutlery) const { return std::max(0.5f, 1 - Sum(CutleryDiscount, cutlery) / 100); }
// Held at a tenth or more: 30 points give 0.7, 95 give 0.1.
float SkillTreeSystem::FlightDurationMultiplier() const { return std::max(0.1f, 1 - Sum(FlightDurationCut) / 100); }

float SkillTreeSystem::ClickRadius() const {
    if (!CursorCircleUnlocked()) return 0;
    // Tree and relic points are added first, then the factors multiply: 20 and 10 points with a
    // boon factor of 1.5 give the base times 1.3 times 1.5.
    return baseClickRadius * (1 + (Sum(CursorRadius) + Relic(RelicStat::CursorRadius)) / 100) * BoonSystem::CursorRadiusFactor * TranscendSystem::CursorFactor;
}

// --- Crits ---

float SkillTreeSystem::CritChance() const { return Fraction(Sum(TreeEffect::CritChance) + Relic(RelicStat::CritChance), critChanceCap); }

float SkillTreeSystem::CritChanceFor(EffectTarget cutlery) const {
    const float points = Sum(TreeEffect::CritChance) + Sum(CutleryCritChance, cutlery);
    // The bonus is joined to the tree's points before the relics come in, so relics alone don't
    // wake it. With a bonus of 10, 0 tree and 5 relic points stay 5, while 3 and 5 make 18.
    return Fraction(WithBonus(points, BoonSystem::CritBonus) + Relic(RelicStat::CritChance), critChanceCap);
}

// Points are added to the base, not multiplied with it: 50 raise the multiplier by 0.5.
float SkillTreeSystem::CritMultiplier() const { return critBaseMultiplier + (Sum(CritDamage) + Relic(RelicStat::CritDamage)) / 100; }
float SkillTreeSystem::CritMultiplierFor(EffectTarget cutlery) const { return CritMultiplier() + Sum(CutleryCritDamage, cutlery) / 100; }

float SkillTreeSystem::SuperCritChance() const {
    return Fraction(Sum(TreeEffect::SuperCritChance) + Relic(RelicStat::SuperCritChance), critChanceCap);
}

float SkillTreeSystem::SuperCritChanceFor(EffectTarget cutlery) const {
    return Fraction(Sum(TreeEffect::SuperCritChance) + Sum(CutlerySuperCritChance, cutlery) + Relic(RelicStat::SuperCritChance), critChanceCap);
}

float SkillTreeSystem::SuperCritMultiplier() const { return superCritBaseMultiplier + Sum(SuperCritDamage) / 100; }
float SkillTreeSystem::SuperCritMultiplierFor(EffectTarget cutlery) const { return SuperCritMultiplier() + Sum(CutlerySuperCritDamage, cutlery) / 100; }

// --- Automatic hops and shards ---

float SkillTreeSystem::AutoTriggerRate() const { return Fraction(Sum(AutoTrigger), autoTriggerCap); }
// The limit holds for what all cutlery does; a motor of its own comes on top.
float SkillTreeSystem::AutoTriggerRateFor(EffectTarget cutlery) const { return AutoTriggerRate() + std::max(0.f, Sum(CutleryAutoTrigger, cutlery)) / 100; }

float SkillTreeSystem::ProjectileChance() const { return Fraction(Sum(TreeEffect::ProjectileChance), projectileChanceCap); }

float SkillTreeSystem::ProjectileChanceFor(EffectTarget cutlery) const {
    const float points = Sum(TreeEffect::ProjectileChance) + Sum(CutleryProjectileChance, cutlery);
    return Fraction(WithBonus(points, BoonSystem::ProjectileBonus), projectileChanceCap);
}

// Having a chance at all brings a share of 0.3; 40 points on top make 0.7.
float SkillTreeSystem::ProjectileDamageShare() const { return Sum(ProjectileDamage) / 100 + (ProjectileChance() > 0 ? 0.3f : 0); }

float SkillTreeSystem::ProjectileDamageShareFor(EffectTarget cutlery) const {
    // Asks for this cutlery's own chance, so a targeted node can bring the 0.3 where the general
    // chance is 0.
    return (ProjectileChanceFor(cutlery) > 0 ? 0.3f : 0) + (Sum(ProjectileDamage) + Sum(CutleryProjectileDamage, cutlery)) / 100;
}

int SkillTreeSystem::ProjectileDirections() const { return AddSat(projectileBaseDirections, Whole(ProjectileDirs)); }
// Both sums are joined before rounding: 0.4 and 0.4 make 1, but rounded apart they would make 0.
int SkillTreeSystem::ProjectileDirectionsFor(EffectTarget c) const { return AddSat(projectileBaseDirections, RoundToInt(Sum(ProjectileDirs) + Sum(CutleryProjectileDirs, c))); }
int SkillTreeSystem::ProjectilePierce() const { return AddSat(1, Whole(TreeEffect::ProjectilePierce)); }
int SkillTreeSystem::ProjectilePierceFor(EffectTarget c) const { return AddSat(1, RoundToInt(Sum(TreeEffect::ProjectilePierce) + Sum(CutleryProjectilePierce, c))); }
int SkillTreeSystem::ProjectileChainDepth() const { return AddSat(1, Whole(ProjectileChain)); }
int SkillTreeSystem::ProjectileChainDepthFor(EffectTarget c) const { return AddSat(1, RoundToInt(Sum(ProjectileChain) + Sum(CutleryProjectileChain, c))); }

// --- Specials ---

float SkillTreeSystem::SpecialChance(EffectTarget special) const { return Fraction(Sum(TreeEffect::SpecialChance, special), specialChanceCap); }

float SkillTreeSystem::SpecialChanceFor(EffectTarget special, EffectTarget) const {
    static const EffectTarget lightning(SpecialKeys::Lightning);
    const float chance = SpecialChance(special);
    // The boon raises only a chance that is already there, and the cap is applied again: 0.1 with
    // a bonus of 5 becomes 0.15, if the cap allows.
    return special == lightning && chance > 0 ? std::min(specialChanceCap, chance + BoonSystem::LightningBonus / 100) : chance;
}

float SkillTreeSystem::LegacyTargeted(TreeEffect effect, EffectTarget cutlery) const { return Fraction(Sum(effect, cutlery), specialChanceCap); }

float SkillTreeSystem::LandingChanceFor(TreeEffect effect, EffectTarget cutlery) const {
    static const EffectTarget shockwave(SpecialKeys::Shockwave), goldBurst(SpecialKeys::GoldBurst), miniCutlery(SpecialKeys::MiniCutlery);
    // The targeted part is capped by itself and added to the shared one, so the total may pass
    // specialChanceCap.
    const float own = LegacyTargeted(effect, cutlery);
    switch (effect) {
        case CutleryShockwaveChance: return SpecialChanceFor(shockwave, cutlery) + own;
        case CutleryGoldBurstChance: return SpecialChanceFor(goldBurst, cutlery) + own;
        case CutleryMiniCutleryChance: return SpecialChanceFor(miniCutlery, cutlery) + own;
        default: return own;
    }
}

float SkillTreeSystem::SpecialFruitChance(EffectTarget special) const {
    static const EffectTarget all(SpecialKeys::FruitAll);
    const float chance = SpecialChance(special);
    // The chance for all fruits only adds to a special that has its own: 0.1 and 0.05 make 0.15,
    // but 0 stays 0.
    return chance <= 0 ? 0 : chance + SpecialChance(all);
}

float SkillTreeSystem::GoldenFruitChance() const {
    // Without points the chance is 0.04; 6 points make it 0.1.
    return Clamp01((Sum(TreeEffect::GoldenFruitChance) + Relic(RelicStat::GoldenFruitChance)) / 100 + 0.04f);
}

// --- Honey and garden ---

float SkillTreeSystem::HoneyZoneDurationMultiplier() const { return 1 + (Sum(HoneyZoneDuration) + Relic(RelicStat::HotTimePercent)) / 100; }
// Answers in points, not as a fraction: 5 means 5 percent.
float SkillTreeSystem::HoneyZoneChancePercent() const { return Sum(HoneyZoneChance) + Relic(RelicStat::HotTimeChance); }

float SkillTreeSystem::SeedPowerMultiplier() const {
    // The doubling takes in the whole multiplier: 50 points give 1.5, and 3 with FieldHand().
    return (1 + (Sum(SeedPower) + Relic(RelicStat::SeedPower)) / 100) * (TranscendSystem::FieldHand() ? 2 : 1);
}

float SkillTreeSystem::GardenGrowMultiplier() const {
    return (1 + (Sum(GardenGrowSpeed) + Relic(RelicStat::GardenGrow)) / 100) * (TranscendSystem::FieldHand() ? 2 : 1);
}

float SkillTreeSystem::GardenZoneBonusSeconds() const { return Sum(GardenZoneDuration) + Relic(RelicStat::GardenZoneSeconds); }

// --- Merging ---

int SkillTreeSystem::MergeGrade(int weight) {
    // Also keeps 0 away from __builtin_clz, whose result is undefined for it.
    if (weight <= 1) return 0;
    const int extra = TranscendSystem::MergeBreak, doublings = 31 - __builtin_clz(unsigned(weight));
    // The doublings are the place of the highest set bit: 3 for 8, and 5 for 40, which is held to
    // 4. The extra comes after that limit, so an extra of 1 makes them 4 and 5.
    return std::max(0, std::min(doublings, 4) + extra);
}

double SkillTreeSystem::MergeStack(int weight) {
    if (weight < 2) return 1;
    const SkillTreeSystem* tree = Instance;
    const double bonus = tree ? tree->CutleryMergeBonusPerGrade() : 0;
    // With a bonus of 0.25 and no extra, weight 8 has grade 3 and gives (0.25 * 3 + 1) * 8 = 14.
    // Without a tree the weight itself remains.
    return (bonus * MergeGrade(weight) + 1) * weight;
}

} // namespace Marrowvane
