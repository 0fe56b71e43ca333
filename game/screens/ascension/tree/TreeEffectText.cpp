/*
 * Puts into words what a skill tree node gives, mostly as a value now beside the value after one
 * more rank. EffectDelta goes from the most particular telling to the most general: the touch
 * ring, the transcend line, an extra effect for one tier, a live value of the running game, then
 * locked or unlocked, and last the amount the whole tree adds up to. A helper that can't tell a
 * node returns nothing, and the next way is tried. The running systems are reached through their
 * Instance pointers, which are tested here before use. EffectLine tells a single rank without the
 * tree's total.
 */
#include "ascension/tree/TreeEffectText.h"

#include "engine/core/Text.h"
#include "bonus/CrepeDimension.h"
#include "bonus/HotTime.h"
#include "garden/Garden.h"
#include "input/TouchBrushes.h"
#include "landing/LandingSpecials.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/LevelController.h"
#include "run/SpecialKeys.h"
#include "run/UpgradeSystem.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

#include <algorithm>
#include <optional>

namespace Marrowvane {

namespace {

using enum TreeEffect;

// Both texts are finished, unit and sign included, so Delta only has to set them side by side.
struct Values { std::string now, next; };

std::string Times(double x) { return "×" + NumberFormat::Plain(x); }
// Takes a share, not a percentage: 0.125 becomes the number 12.5 before the percent sign is put to
// it.
std::string Percent01(double share) { return NumberFormat::Percent(Text::Number(share * 100, "0.##")); }
std::string Seconds(double seconds) { return Loc::F("tree.unit.sec", Text::Number(seconds, "0.#")); }

Values Counted(int now, float step) { return {std::to_string(now), std::to_string(AddSat(now, RoundToInt(double(step))))}; }
Values Counted(std::string_view unit, int now, float step) { return {Loc::F(unit, now), Loc::F(unit, AddSat(now, RoundToInt(double(step))))}; }
Values Chance(double now, double step, double cap = 1) { return {Percent01(now), Percent01(std::min(cap, now + step))}; }
Values Factor(double now, double next) { return {Times(now), Times(next)}; }

// --- Values ---

bool IsFlag(const TreeNodeDef& node) { return node.effectUnit == "flag"; }
bool IsMultiplier(const TreeNodeDef& node) { return node.effectUnit == "multiplier"; }
bool IsGardenFruit(std::string_view key) {
    return std::find(SpecialKeys::GardenFruits.begin(), SpecialKeys::GardenFruits.end(), key) != SpecialKeys::GardenFruits.end();
}
// Where fingers always have their ring, the node that opens it makes it larger.
bool MobileCircleSize(const TreeNodeDef& node) { return node.effect == CursorCircleUnlock && TouchBrushes::CircleAlways(); }
std::string MobileCirclePercent() { return "+" + NumberFormat::Percent(TouchBrushes::CircleNodeRingPercent()); }

// The sign follows from the kind of effect, not from the number. The four kinds that cut something
// down get a minus before their amount.
std::string Sign(const TreeNodeDef& node) {
    return node.effect == CutleryDiscount || node.effect == FlightDurationCut || node.effect == MinionRestCut || node.effect == IdleCursorRestCut ? "-" : "+";
}

// The number comes with its sign already on it, so that the sign ends up inside the unit's text. A
// unit not named here leaves the number bare.
std::string WithUnit(const TreeNodeDef& node, const std::string& number) {
    if (node.effectUnit == "percent") return NumberFormat::Percent(number);
    if (node.effectUnit == "seconds") return Loc::F("tree.unit.sec", number);
    if (IsMultiplier(node)) return Loc::F("tree.unit.mult", number);
    return number;
}

// A jam pot's value is told as a percentage of one divisor-th: with a divisor of 8, a value of 1
// gives 12.5. The same 8 stands in while there is no level table. A divisor of zero or less
// returns the value as it is, which avoids dividing by zero.
double JamPotPercent(double value) {
    const LevelTable* levels = LevelController::Instance ? LevelController::Instance->levels : nullptr;
    const double divisor = levels ? double(levels->jamPotDivisor) : 8;
    return divisor > 0 ? value * 100 / divisor : value;
}

// What the whole tree would give of this kind, if the node had so many ranks.
double Together(const TreeNodeDef& node, int level) {
    // Ranks count as owned only if the tree knows this very definition under its id. For any other
    // definition owned stays 0, and all the asked ranks come on top of the total.
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const int owned = tree && tree->Find(node.id) == &node ? tree->GetLevel(node) : 0;
    const bool product = SkillTreeSystem::IsProduct(node.effect);
    // The neutral start is 1 for kinds that multiply and 0 for kinds that add, so without a tree
    // the result is what the node's own ranks give.
    const double step = double(node.valuePerLevel), nothing = product ? 1 : 0;
    const double now = tree ? double(tree->Total(node.effect, node.target)) : nothing;
    // The total already holds the owned ranks, so only the difference is applied. A sum of 30 with
    // a step of 5, 2 ranks owned and 3 asked gives 35; a product of 3 with a step of 1.5 and one
    // rank more gives 4.5.
    return product ? now * std::pow(step, level - owned) : now + step * (level - owned);
}

std::string JamPotAmount(double percent) { return "+" + NumberFormat::Percent(Text::Number(percent, "0.#")); }

// --- Lines ---

std::string Line(const std::string& label, std::string values) {
    // Outside Korean the spaces in the values become no-break spaces, so that a number isn't
    // parted from its unit at a line's end. The search goes on two bytes later because the new
    // character takes two bytes in UTF-8. The label keeps its ordinary spaces.
    if (!Loc::IsKorean())
        for (std::size_t at = values.find(' '); at != std::string::npos; at = values.find(' ', at + 2)) values.replace(at, 1, "\u00A0");
    return Loc::F("tree.fx.line", label, values);
}

// At the last rank only the current value is told, and whatever stands in next is ignored.
std::string Delta(const std::string& label, const Values& values, bool maxed) {
    return Line(label, maxed ? Loc::F("tree.fx.values_max", values.now) : Loc::F("tree.fx.values", values.now, values.next));
}

std::string Label(const TreeNodeDef& node) { return TreeEffectText::EffectLabel(node, TreeEffectText::TargetName(node.effectTarget)); }

// --- Live values ---

std::optional<Values> SpecialValues(const TreeNodeDef& node, const SkillTreeSystem& tree) {
    // A key without a label of its own gives no live values, which sends EffectDelta on to its
    // more general tellings.
    if (TreeEffectText::SpecialLabel(node.effectTarget).empty()) return {};
    const float sum = tree.SpecialChance(node.target);
    // The sum and the cap are shares, while the node's value is in percentage points: a sum of 0.1
    // and a value of 5 give 0.15, if the cap allows it.
    float now = sum, next = std::min(tree.SpecialChanceCap(), sum + node.valuePerLevel / 100);
    if (node.effectTarget == SpecialKeys::SeedDrop && Garden::Instance) {
        now = Garden::Instance->SeedDropChance();
        // What the garden's chance has beyond the tree's sum is carried over to the next value,
        // after the cap. With a sum of 0.04, a garden chance of 0.06 and a value of 1, the next
        // value is 0.05 + 0.02 = 0.07.
        next += now - sum;
    } else if (IsGardenFruit(node.effectTarget)) {
        now = tree.SpecialFruitChance(node.target);
        // The next value was built from this fruit's own sum, so the chance shared by all fruits
        // has to be added here, again after the cap.
        next += tree.SpecialChance(SpecialKeys::FruitAll);
    }
    return Values{Percent01(double(now)), Percent01(double(next))};
}

std::optional<Values> CutleryValues(const TreeNodeDef& node, const SkillTreeSystem& tree) {
    const UpgradeSystem* shop = UpgradeSystem::Instance;
    const CutleryDef* tier = shop && shop->Table() ? shop->Table()->Find(node.effectTarget) : nullptr;
    // Without a shop, its table or a tier of that name there is nothing live to tell, and the node
    // is described by its own kind of amount instead.
    if (!tier) return {};
    // The rank's step is scaled first and rounded afterwards in Counted: a step of 2 at a RackMult
    // of 1.5 adds 3.
    if (node.effect == CutleryMaxCount) return Counted(shop->MaxCountLevel(tier), node.valuePerLevel * VoidPerks::RackMult());
    // Gold and damage are the tier's base plus the tree's flat bonus, with no multiplier applied.
    // One rank therefore adds exactly the node's value: a base of 10 with a bonus of 5 and a value
    // of 2 goes from 15 to 17.
    const double now = node.effect == CutleryGoldFlat ? double(tier->goldPerLandingBase) + double(tree.CutleryGoldFlat(node.target))
                                                      : tier->damagePerLandingBase + tree.CutleryDamageFlat(node.target);
    return Values{NumberFormat::Short(now), NumberFormat::Short(now + double(node.valuePerLevel))};
}

// What the game uses now and after one more rank; none for kinds that are told by their own amount.
std::optional<Values> LiveValues(const TreeNodeDef& node, const SkillTreeSystem& tree) {
    const float step = node.valuePerLevel;
    // Chances and most factors keep their step in percentage points, so they use this hundredth.
    // Counts, seconds, mine damage and the multiplying kinds take the raw step; mixing the two up
    // makes a text wrong by a factor of 100.
    const double part = double(step) / 100;
    const float own = tree.Sum(node.effect, node.target) / 100;  // of one tier of cutlery, beside what all have
    const auto chance = [&](float now, float cap = 1) { return Chance(double(now), part, double(cap)); };
    // These factors grow by addition: ×1.5 with a value of 25 becomes ×1.75.
    const auto factor = [&](float now) { return Factor(double(now), double(now) + part); };
    switch (node.effect) {
        case CutleryMaxCount: case CutleryGoldFlat: case CutleryDamageFlat: return CutleryValues(node, tree);
        case SpecialChance: return SpecialValues(node, tree);

        case MinionMaxCount: return Counted(tree.MinionMaxCount(), step);
        case MinionStamina: return Counted("tree.unit.hits", tree.MinionStamina(), step);
        case ProjectileDirs: return Counted(tree.ProjectileDirections(), step);
        case ProjectilePierce: return Counted("tree.unit.pieces", tree.ProjectilePierce(), step);
        case LightningChain: return Counted("tree.unit.pieces", tree.LightningChain(), step);
        case MiniCutleryCount: return Counted(tree.MiniCutleryMax(), step);
        case CutleryProjectileDirs: return Counted(tree.ProjectileDirectionsFor(node.target), step);
        case ProjectileChain: return Counted(tree.ProjectileChainDepth(), step);
        case CutleryProjectileChain: return Counted(tree.ProjectileChainDepthFor(node.target), step);
        case CutleryProjectilePierce: return Counted("tree.unit.pieces", tree.ProjectilePierceFor(node.target), step);

        case CritChance: return chance(tree.CritChance(), tree.CritChanceCap());
        case SuperCritChance: return chance(tree.SuperCritChance(), tree.CritChanceCap());
        // The tier's own share comes on top of the general chance, and the cap is applied to the
        // current value here because the sum is made on the spot.
        case CutleryCritChance: return chance(std::min(tree.CritChanceCap(), tree.CritChance() + own), tree.CritChanceCap());
        case CutlerySuperCritChance: return chance(tree.SuperCritChanceFor(node.target), tree.CritChanceCap());
        // The largest float serves as no cap at all, so this rate can be told as more than 100
        // percent.
        case CutleryAutoTrigger: return chance(tree.AutoTriggerRateFor(node.target), std::numeric_limits<float>::max());
        case CutleryProjectileChance: return chance(std::min(tree.ProjectileChanceCap(), tree.ProjectileChance() + own), tree.ProjectileChanceCap());
        case CutleryProjectileDamage: return chance(tree.ProjectileDamageShareFor(node.target), std::numeric_limits<float>::max());
        case ProjectileChance: return chance(tree.ProjectileChance(), tree.ProjectileChanceCap());
        case AutoTrigger: return chance(tree.AutoTriggerRate(), tree.AutoTriggerCap());
        case GoldenFruitChance: return chance(tree.GoldenFruitChance());
        case GoldenJamChance: return chance(tree.GoldenJamChance());
        case TicketOnKill: return chance(tree.TicketOnKillChance());
        case ProjectileDamage: return chance(tree.ProjectileDamageShare(), std::numeric_limits<float>::max());
        case LightningDamage: return chance(tree.LightningDamageShare(), std::numeric_limits<float>::max());
        case TicketChance:
            if (!Garden::Instance) return {};
            return chance(Garden::Instance->TicketChance(), std::numeric_limits<float>::max());

        case CritDamage: return factor(tree.CritMultiplier());
        case SuperCritDamage: return factor(tree.SuperCritMultiplier());
        case CutleryCritDamage: return factor(tree.CritMultiplierFor(node.target));
        case CutlerySuperCritDamage: return factor(tree.SuperCritMultiplierFor(node.target));
        case GoldenCutleryPower: return factor(tree.GoldenPowerMultiplier());
        // Here the step is added whole, not as a hundredth: ×2 with a step of 0.5 becomes ×2.5.
        case MineDamage: return Factor(double(tree.MineDamageMultiplier()), double(tree.MineDamageMultiplier() + step));
        case CutleryGoldMult: case CutleryDamageMult: case GoldGainMult: case AllDamageMult: case FinalMult: {
            const double now = double(tree.ProductOf(node.effect, node.target));
            // These kinds multiply from rank to rank: ×3 with a step of 1.5 becomes ×4.5.
            return Factor(now, now * double(step));
        }

        // The first node opens merging, the others raise what a grade is worth.
        case CutleryMerge: {
            // As long as merging is locked there is no value to show, and EffectDelta falls
            // through to its text about unlocking.
            if (!tree.CutleryMergeUnlocked()) return {};
            const double now = double(tree.CutleryMergeBonusPerGrade());
            return Values{"+" + Percent01(now), "+" + Percent01(now + part)};
        }
        // The bonus is kept in percent and has to become a share first: 20 with a value of 10 is
        // told as 20 and 30 percent.
        case GardenJamBonus: return chance(tree.GardenJamBonus() / 100);
        case KillGoldSeconds: return Values{Seconds(double(tree.KillGoldSeconds())), Seconds(double(tree.KillGoldSeconds() + step))};
        case HoneyZoneGold: case HoneyZoneDamage: {
            const HotTime* honey = HotTime::Instance;
            if (!honey) return {};
            const double now = node.effect == HoneyZoneGold ? honey->EffectiveGoldMultiplier() : honey->EffectiveDamageMultiplier();
            // The current multiplier is the effective one, so the rank's part must be scaled by
            // HoneyFinal to match: ×3 with a value of 50 and a HoneyFinal of 2 becomes ×4.
            return Factor(now, now + part * VoidPerks::HoneyFinal());
        }
        case GardenPotCount: {
            const Garden* garden = Garden::Instance;
            if (!garden) return {};
            return Counted(garden->Capacity(), step * Garden::CapacityPerRank);
        }
        case GardenBaseGold: {
            const double now = double(tree.GardenBaseGoldFraction());
            // The rank adds to the fraction, not to the factor, so both sides go through
            // HarvestFactor after the addition.
            return Factor(Garden::HarvestFactor(now), Garden::HarvestFactor(now + part));
        }

        case GardenZoneDuration: {
            if (!LandingSpecials::Instance) return {};
            const double now = double(LandingSpecials::Instance->GardenZoneSeconds());
            return Values{Seconds(now), Seconds(now + double(step))};
        }
        case CrepeDuration: {
            if (!CrepeDimension::Instance) return {};
            const double now = double(CrepeDimension::Instance->StaySeconds());
            return Values{Seconds(now), Seconds(now + double(step))};
        }
        // Kinds without a case here are told by EffectDelta's later branches; a new effect works
        // without an entry but shows no live value.
        default: return {};
    }
}

// A tier that gets an extra effect: the chance with which it has it.
struct Extra { std::string_view term; float chance; };
std::optional<Extra> ExtraOf(TreeEffect effect, const SkillTreeSystem& tree) {
    switch (effect) {
        case ProjectileCutleryUnlock: return Extra{"tree.term.shards", tree.ProjectileChance()};
        case ShockwaveCutleryUnlock: return Extra{"tree.term.shockwave", tree.SpecialChance(SpecialKeys::Shockwave)};
        case GoldBurstCutleryUnlock: return Extra{"tree.term.gold_burst", tree.SpecialChance(SpecialKeys::GoldBurst)};
        case AutoTriggerCutleryUnlock: return Extra{"tree.term.auto_launch", tree.AutoTriggerRate()};
        case MineCutleryUnlock: return Extra{"tree.term.mine", tree.SpecialChance(SpecialKeys::Mine)};
        case LightningCutleryUnlock: return Extra{"tree.term.zap", tree.SpecialChance(SpecialKeys::Lightning)};
        case MiniCutleryCutleryUnlock: return Extra{"tree.term.mini_cutlery", tree.SpecialChance(SpecialKeys::MiniCutlery)};
        default: return {};
    }
}

std::string ExtraLine(const TreeNodeDef& node, const Extra& extra, const SkillTreeSystem& tree, bool maxed) {
    const std::string label = Loc::F("tree.fx.target_label", TreeEffectText::TargetName(node.effectTarget), Loc::T(extra.term));
    // Whether the tier has the effect is asked by effect and target, not by this node's rank. With
    // a chance of 0.12, a tier that lacks it goes from 0 to 12 percent.
    const std::string full = Percent01(double(extra.chance)), now = tree.GimmickAppliesTo(node.effect, node.target) ? full : Percent01(0);
    return maxed ? Line(label, Loc::F("tree.fx.values_active", now)) : Delta(label, {now, full}, false);
}

std::string TranscendLine() {
    const LevelTable* levels = LevelController::Instance ? LevelController::Instance->levels : nullptr;
    const std::string dust = NumberFormat::Short(TranscendSystem::DustShown(TranscendSystem::DustForCycle(levels)));
    // The trunk is mentioned only if the next transcend lights a segment, and its multiplier is
    // then the one for one segment more than now.
    if (!TranscendSystem::NextTranscendLightsSegment()) return Loc::F("tree.fx.transcend", 1, dust);
    return Loc::F("tree.fx.transcend_trunk", 1, dust, NumberFormat::Short(VoidPerks::TrunkMultiplierAt(TranscendSystem::TrunkLit() + 1)));
}

// Told by what the whole tree amounts to.
std::string Amount(const TreeNodeDef& node, int level, int next, bool maxed) {
    // At the last rank EffectDelta passes the same rank twice, so both amounts are equal and Delta
    // shows just the first.
    const double now = Together(node, level), then = Together(node, next);
    const std::string label = Label(node);
    if (IsMultiplier(node)) return Delta(label, Factor(now, then), maxed);
    if (node.effect == JamPotBonus) {
        // Zero is written without a plus sign, here as in the last line of this function.
        const std::string before = now == 0 ? NumberFormat::Percent(0) : JamPotAmount(JamPotPercent(now));
        return Delta(Loc::T("tree.fx.jam_per_clear"), {before, JamPotAmount(JamPotPercent(then))}, maxed);
    }
    const auto amount = [&](double value) { return WithUnit(node, Sign(node) + NumberFormat::Plain(value)); };
    return Delta(label, {now == 0 ? WithUnit(node, "0") : amount(now), amount(then)}, maxed);
}

} // namespace

std::string TreeEffectText::EffectDelta(const TreeNodeDef& node, int level) {
    const bool maxed = level >= node.maxLevel;
    const auto door = [](bool open) { return Loc::T(open ? "tree.fx.unlocked" : "tree.fx.buy_to_unlock"); };
    // This has to come before the other branches, which would describe the node by its original
    // effect. Every rank from the first shows the same percentage; only rank 0 starts from "0".
    if (MobileCircleSize(node)) return Delta(Loc::T("data.effect.CursorRadius"), {level < 1 ? "0" : MobileCirclePercent(), MobileCirclePercent()}, maxed);
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance) {
        if (node.effect == TranscendUnlock) return TranscendLine();
        if (const auto extra = ExtraOf(node.effect, *tree)) return ExtraLine(node, *extra, *tree, maxed);
        if (const auto live = LiveValues(node, *tree)) return Delta(Label(node), *live, maxed);
    }
    // A flag counts as open at its last rank. Merging arrives here when the tree gave no live
    // value for it.
    if (IsFlag(node) || node.effect == CutleryMerge) return door(maxed);
    return Amount(node, level, std::min(level + 1, node.maxLevel), maxed);
}

std::string TreeEffectText::EffectLine(const TreeNodeDef& node) {
    if (MobileCircleSize(node)) return Loc::F("tree.line.per_rank", Loc::T("data.effect.CursorRadius"), MobileCirclePercent());
    const std::string label = Label(node), step = NumberFormat::Plain(double(node.valuePerLevel));
    // Merging is told as something to unlock even though its ranks carry a value.
    if (IsFlag(node) || node.effect == CutleryMerge) return Loc::F("tree.line.unlock", label);
    if (IsMultiplier(node)) return Loc::F("tree.line.mult", label, step);
    if (node.effect == JamPotBonus) {
        return Loc::F("tree.line.per_rank", Loc::T("tree.fx.jam_per_clear"), JamPotAmount(JamPotPercent(double(node.valuePerLevel))));
    }
    return Loc::F("tree.line.per_rank", label, WithUnit(node, Sign(node) + step));
}

std::string TreeEffectText::EffectLabel(const TreeNodeDef& node, std::string_view target) {
    std::string label = node.effect == SpecialChance ? SpecialLabel(node.effectTarget) : std::string();
    // The name is looked for in three places: the special's label, the node's own effect name, and
    // the name of the enum value, so the label isn't left blank for want of a text.
    if (label.empty()) label = node.EffectName().empty() ? std::string(Enum::Name(node.effect)) : node.EffectName();
    return target.empty() ? label : Loc::F("tree.fx.target_label", target, label);
}

std::string TreeEffectText::TargetName(std::string_view target) {
    // This target stands for a group and not for a tier, so it is answered before the table is
    // searched. An empty or unknown key gives an empty name, which EffectLabel takes as no target.
    if (target == SkillTreeSystem::UpperTarget) return Loc::T("tree.fx.upper_cutlery");
    const CutleryTable* table = !target.empty() && UpgradeSystem::Instance ? UpgradeSystem::Instance->Table() : nullptr;
    const CutleryDef* tier = table ? table->Find(target) : nullptr;
    return tier ? tier->Name() : std::string();
}

std::string TreeEffectText::SpecialLabel(std::string_view key) {
    using namespace SpecialKeys;
    // The list also decides what counts as a special: a key missing here gets no live values from
    // SpecialValues and is labelled by its effect's name.
    static constexpr std::pair<std::string_view, std::string_view> labels[] = {
        {HoneyFruit, "tree.special.honey_fruit"}, {FrostFruit, "tree.special.frost_fruit"}, {SeedDrop, "tree.special.seed_drop"},
        {Shockwave, "tree.special.shockwave"}, {GoldBurst, "tree.special.gold_burst"}, {BumperFruit, "tree.special.bumper_fruit"},
        {MiniCutlery, "tree.special.mini_cutlery"}, {Mine, "tree.special.mine"}, {FruitAll, "tree.special.fruit_all"},
        {SugarFruit, "tree.special.sugar_fruit"}, {Lightning, "tree.special.zap"}, {FizzyFruit, "tree.special.fizzy_fruit"}};
    for (const auto& [special, label] : labels)
        if (special == key) return Loc::T(label);
    return {};
}

} // namespace Marrowvane
