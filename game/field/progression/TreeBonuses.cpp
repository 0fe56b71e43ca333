/*
 * Turns what is owned in the skill tree and the void into the numbers of a run: chances,
 * multipliers, counts and prices. Purchases are folded by effect and target into one cache, first
 * the tree's nodes and then the void's gifts. The getters read it through Fresh, which rebuilds it
 * when it was marked dirty or the void's version has moved. Relics and boons are not in the cache
 * but are added at each call, so a change in them needs no rebuild. Most sums are in percent
 * points and are divided by 100 on the way out.
 */
#include "progression/TreeBonuses.h"

#include "cutlery/CutlerySpawner.h"
#include "input/TouchBrushes.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

using enum TreeEffect;

namespace {
// Turns percent points into a fraction between 0 and the cap: with a cap of 0.75, 30 points give
// 0.3 and 90 give 0.75.
float Fraction(float points, float cap) { return Clamp(points / 100, 0.f, cap); }
// A boon's bonus counts only where the tree gives something to raise.
float WithBonus(float points, float bonus) { return points > 0 ? points + bonus : points; }
}

// --- Sums ---

void TreeBonuses::Sums::Fold(TreeEffect effect, EffectTarget target, float value, int level) {
    // Clear must have run before, as it sets the columns that this index is built on. Each entry
    // goes into the total over all targets, and one with a target into its own column too. Column
    // 0 stands for no target and stays at its start value.
    const int e = int(effect);
    const auto at = std::size_t(e * columns + target.Index());
    if (IsProduct(effect)) {
        // Levels compound here, so 1.5 at level 2 gives 2.25. In a sum they add up, so 5 at level
        // 3 gives 15.
        const float factor = std::pow(value, float(level));
        productAll[e] *= factor;
        if (target.Index()) productBy[at] *= factor;
    } else {
        sumAll[e] += value * float(level);
        if (target.Index()) sumBy[at] += value * float(level);
    }
}

// The number of targets is measured anew, so the arrays grow with it. Products start at 1 and sums
// at 0, so that an effect nobody owns changes nothing. Flags and cutlery start open and stay so
// unless AddNodes closes them.
void TreeBonuses::Sums::Clear() {
    columns = EffectTarget::Count();
    roomWorth = 1;
    std::fill(std::begin(sumAll), std::end(sumAll), 0.f);
    std::fill(std::begin(productAll), std::end(productAll), 1.f);
    std::fill(std::begin(flags), std::end(flags), true);
    sumBy.assign(std::size_t(TreeEffectCount * columns), 0);
    productBy.assign(std::size_t(TreeEffectCount * columns), 1);
    cutleryOpen.assign(std::size_t(columns), 1);
}

void TreeBonuses::RebuildSums() const {
    // Marked as fresh before the work is done: the tree itself is handed out further down, and a
    // getter asked from there would otherwise start the rebuild again without end.
    sumsDirty = false;
    voidVersion = VoidPerks::Version;
    sums.Clear();
    AddNodes(sums);
    // Must follow AddNodes, because a gift that needs the tree counts only where the effect
    // already has a sum above zero.
    for (const VoidPerks::TreeGift& gift : VoidPerks::TreeGifts())
        if (!gift.needTree || sums.sumAll[int(gift.effect)] > 0) sums.Fold(gift.effect, {}, gift.value, gift.level);

    // With each key the field shows more pieces, and fewer of them are merged. What strikes one piece at a time, such as mines
    // and minions, then strikes a lighter one. All cutlery is worth as much more, so that no key costs strength.
    constexpr float FirstRoom = 75;  // pieces that are shown where merging usually begins
    const bool merges = sums.sumAll[int(CutleryMerge)] > 0;
    // Without merging the worth stays at the 1 that Clear has set.
    if (!merges) return;
    const int room = CutlerySpawner::BudgetByKeys(static_cast<const SkillTreeSystem&>(*this));
    // Room for 150 pieces gives 2 to the power of 0.6, about 1.52. Room for 75 or fewer gives 1,
    // so a small field is not punished.
    sums.roomWorth = std::pow(std::max(1.f, float(room) / FirstRoom), 0.6f);
}

float TreeBonuses::Total(TreeEffect effect, EffectTarget target) const {
    // A sum without a target must be read from the total, since column 0 is never filled and would
    // answer 0. Product makes the same choice by itself.
    return IsProduct(effect) ? Product(effect, target) : target.Index() ? Sum(effect, target) : Sum(effect);
}

// Without a relic system the getters go on with the tree alone.
float TreeBonuses::Relic(RelicStat stat) { return RelicSystem::Instance ? float(RelicSystem::Instance->Stat(stat)) : 0; }

// --- Features ---

bool TreeBonuses::GardenUnlocked() const { return HasFlag(GardenUnlock) || VoidPerks::FieldHand(); }
bool TreeBonuses::CircleNodeOwned() const { return VoidPerks::CircleFromStart || HasFlag(CursorCircleUnlock); }
bool TreeBonuses::CursorCircleUnlocked() const { return TouchBrushes::CircleAlways() || CircleNodeOwned(); }
// The effect is written in full because inside the class the bare name means this method.
bool TreeBonuses::GardenAutoHarvest() const { return Sum(TreeEffect::GardenAutoHarvest) > 0 || VoidPerks::FieldHand(); }

bool TreeBonuses::IsCutleryUnlocked(EffectTarget cutlery) const {
    const Sums& fresh = Fresh();
    // A target added after the last rebuild has no column yet and counts as unlocked.
    return cutlery.Index() >= fresh.columns || fresh.cutleryOpen[std::size_t(cutlery.Index())];
}

bool TreeBonuses::IsCutleryAutomated(EffectTarget cutlery) const {
    return Sum(CutleryAutoUnlock, cutlery) >= 1 || VoidPerks::ShopHand();
}

bool TreeBonuses::AnySpecialPurchased() const {
    // The totals include nodes with a target, so a special bought for a single piece of cutlery is
    // found too.
    for (TreeEffect effect : {TreeEffect::SpecialChance, CutleryShockwaveChance, CutleryGoldBurstChance, CutleryWeakpointChance,
                              CutleryHoneyPoolChance, CutleryMiniCutleryChance})
        if (Sum(effect) > 0) return true;
    return false;
}

// --- Prices, flights, the cursor ---

float TreeBonuses::CutleryCostMultiplier(EffectTarget cutlery) const { return std::max(0.5f, 1 - Sum(CutleryDiscount, cutlery) / 100); }
// The floor of a tenth keeps a flight from shrinking to nothing, or below, when the cuts pass 100
// points.
float TreeBonuses::FlightDurationMultiplier() const { return std::max(0.1f, 1 - Sum(FlightDurationCut) / 100); }

float TreeBonuses::ClickRadius() const {
    if (!CursorCircleUnlocked()) return 0;
    // Tree and relic points are added before they scale the radius; boon and void then multiply. A
    // base of 0.3 with 50 points and a void factor of 1.5 gives 0.3 * 1.5 * 1.5 = 0.675.
    return baseClickRadius * (1 + (Sum(CursorRadius) + Relic(RelicStat::CursorRadius)) / 100) * BoonSystem::CursorRadiusFactor * VoidPerks::CursorFactor;
}

// --- Crits ---

float TreeBonuses::CritChance() const { return Fraction(Sum(TreeEffect::CritChance) + Relic(RelicStat::CritChance), critChanceCap); }

float TreeBonuses::CritChanceFor(EffectTarget cutlery) const {
    const float points = Sum(TreeEffect::CritChance) + Sum(CutleryCritChance, cutlery);
    // The boon needs points from the tree, but the relic is added outside that test and counts
    // without them. The cap comes last and holds for all of it.
    return Fraction(WithBonus(points, BoonSystem::CritBonus) + Relic(RelicStat::CritChance), critChanceCap);
}

// Points add to the base instead of scaling it: 50 points on a base of 2 give 2.5. There is no
// cap.
float TreeBonuses::CritMultiplier() const { return critBaseMultiplier + (Sum(CritDamage) + Relic(RelicStat::CritDamage)) / 100; }
float TreeBonuses::CritMultiplierFor(EffectTarget cutlery) const { return CritMultiplier() + Sum(CutleryCritDamage, cutlery) / 100; }

float TreeBonuses::SuperCritChance() const {
    return Fraction(Sum(TreeEffect::SuperCritChance) + Relic(RelicStat::SuperCritChance), critChanceCap);
}

float TreeBonuses::SuperCritChanceFor(EffectTarget cutlery) const {
    return Fraction(Sum(TreeEffect::SuperCritChance) + Sum(CutlerySuperCritChance, cutlery) + Relic(RelicStat::SuperCritChance), critChanceCap);
}

float TreeBonuses::SuperCritMultiplier() const { return superCritBaseMultiplier + Sum(SuperCritDamage) / 100; }
float TreeBonuses::SuperCritMultiplierFor(EffectTarget cutlery) const { return SuperCritMultiplier() + Sum(CutlerySuperCritDamage, cutlery) / 100; }

// --- Automatic hops and shards ---

float TreeBonuses::AutoTriggerRate() const { return Fraction(Sum(AutoTrigger), autoTriggerCap); }
// The limit holds for what all cutlery does; a motor of its own comes on top.
float TreeBonuses::AutoTriggerRateFor(EffectTarget cutlery) const { return AutoTriggerRate() + std::max(0.f, Sum(CutleryAutoTrigger, cutlery)) / 100; }

float TreeBonuses::ProjectileChance() const { return Fraction(Sum(TreeEffect::ProjectileChance), projectileChanceCap); }

float TreeBonuses::ProjectileChanceFor(EffectTarget cutlery) const {
    const float points = Sum(TreeEffect::ProjectileChance) + Sum(CutleryProjectileChance, cutlery);
    // The boon is added before the cap, so it cannot lift the chance above it.
    return Fraction(WithBonus(points, BoonSystem::ProjectileBonus), projectileChanceCap);
}

float TreeBonuses::ProjectileDamageShare() const { return Sum(ProjectileDamage) / 100 + (ProjectileChance() > 0 ? 0.3f : 0); }

float TreeBonuses::ProjectileDamageShareFor(EffectTarget cutlery) const {
    // The first 0.3 comes with any chance for shards at all, here also one from the piece's own
    // nodes alone. With 20 points of damage the share is 0.5.
    return (ProjectileChanceFor(cutlery) > 0 ? 0.3f : 0) + (Sum(ProjectileDamage) + Sum(CutleryProjectileDamage, cutlery)) / 100;
}

int TreeBonuses::ProjectileDirections() const { return AddSat(projectileBaseDirections, Whole(ProjectileDirs)); }
int TreeBonuses::ProjectileDirectionsFor(EffectTarget c) const {
    // Rounded once, after both sums are added, so two halves make a whole direction. Pierce and
    // chain depth do the same.
    return AddSat(projectileBaseDirections, RoundToInt(Sum(ProjectileDirs) + Sum(CutleryProjectileDirs, c)));
}
int TreeBonuses::ProjectilePierce() const { return AddSat(1, Whole(TreeEffect::ProjectilePierce)); }
int TreeBonuses::ProjectilePierceFor(EffectTarget c) const {
    return AddSat(1, RoundToInt(Sum(TreeEffect::ProjectilePierce) + Sum(CutleryProjectilePierce, c)));
}
int TreeBonuses::ProjectileChainDepth() const { return AddSat(1, Whole(ProjectileChain)); }
int TreeBonuses::ProjectileChainDepthFor(EffectTarget c) const { return AddSat(1, RoundToInt(Sum(ProjectileChain) + Sum(CutleryProjectileChain, c))); }

// --- Specials ---

float TreeBonuses::SpecialChance(EffectTarget special) const { return Fraction(Sum(TreeEffect::SpecialChance, special), specialChanceCap); }

// The piece of cutlery is not looked at, so all pieces share one chance. The boon raises lightning
// only where it has a chance already, and stays under the cap.
float TreeBonuses::SpecialChanceFor(EffectTarget special, EffectTarget) const {
    // Kept between calls, so the name is looked up only once.
    static const EffectTarget lightning(SpecialKeys::Lightning);
    const float chance = SpecialChance(special);
    return special == lightning && chance > 0 ? std::min(specialChanceCap, chance + BoonSystem::LightningBonus / 100) : chance;
}

float TreeBonuses::LegacyTargeted(TreeEffect effect, EffectTarget cutlery) const { return Fraction(Sum(effect, cutlery), specialChanceCap); }

// The shared chance and the piece's own are capped each for itself and then added, so the result
// can pass the cap: 0.4 and 0.1 give 0.5.
float TreeBonuses::LandingChanceFor(TreeEffect effect, EffectTarget cutlery) const {
    static const EffectTarget shockwave(SpecialKeys::Shockwave), goldBurst(SpecialKeys::GoldBurst), miniCutlery(SpecialKeys::MiniCutlery);
    const float own = LegacyTargeted(effect, cutlery);
    switch (effect) {
        case CutleryShockwaveChance: return SpecialChanceFor(shockwave, cutlery) + own;
        case CutleryGoldBurstChance: return SpecialChanceFor(goldBurst, cutlery) + own;
        case CutleryMiniCutleryChance: return SpecialChanceFor(miniCutlery, cutlery) + own;
        default: return own;
    }
}

float TreeBonuses::SpecialFruitChance(EffectTarget special) const {
    static const EffectTarget all(SpecialKeys::FruitAll);
    const float chance = SpecialChance(special);
    // The chance for all fruit joins in only where this kind has a chance of its own.
    return chance <= 0 ? 0 : chance + SpecialChance(all);
}

float TreeBonuses::GoldenFruitChance() const {
    // The 0.04 is already a fraction and is there before anything is bought. With 6 points the
    // chance is 0.1.
    return Clamp01((Sum(TreeEffect::GoldenFruitChance) + Relic(RelicStat::GoldenFruitChance)) / 100 + 0.04f);
}

// --- Honey and garden ---

float TreeBonuses::HoneyZoneDurationMultiplier() const { return 1 + (Sum(HoneyZoneDuration) + Relic(RelicStat::HotTimePercent)) / 100; }
// Stays in percent points, unlike the chances above, and has no cap.
float TreeBonuses::HoneyZoneChancePercent() const { return Sum(HoneyZoneChance) + Relic(RelicStat::HotTimeChance); }

float TreeBonuses::SeedPowerMultiplier() const {
    // The void doubles the finished multiplier, not the points: 50 points give 1.5 * 2 = 3.
    return (1 + (Sum(SeedPower) + Relic(RelicStat::SeedPower)) / 100) * (VoidPerks::FieldHand() ? 2 : 1);
}

float TreeBonuses::GardenGrowMultiplier() const {
    return (1 + (Sum(GardenGrowSpeed) + Relic(RelicStat::GardenGrow)) / 100) * (VoidPerks::FieldHand() ? 2 : 1);
}

float TreeBonuses::GardenZoneBonusSeconds() const { return Sum(GardenZoneDuration) + Relic(RelicStat::GardenZoneSeconds); }

// --- Merging ---

int TreeBonuses::MergeGrade(int weight) {
    // Also keeps zero out of __builtin_clz, whose result is undefined there.
    if (weight <= 1) return 0;
    // The place of the highest set bit, that is the whole doublings in the weight: 8 gives 3, and
    // so does 15.
    const int extra = VoidPerks::MergeBreak, doublings = 31 - __builtin_clz(unsigned(weight));
    // Only the doublings stop at 4; the void's grades come on top. A weight of 64 with 2 extra has
    // grade 6.
    return std::max(0, std::min(doublings, 4) + extra);
}

double TreeBonuses::MergeStack(int weight) {
    if (weight < 2) return 1;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const double bonus = tree ? tree->CutleryMergeBonusPerGrade() : 0;
    // A weight of 8 at grade 3 with a bonus of 0.1 counts as 1.3 * 8 = 10.4. Without a tree it
    // counts as just its weight.
    return (bonus * MergeGrade(weight) + 1) * weight;
}

} // namespace Marrowvane
