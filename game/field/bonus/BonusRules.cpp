/*
 * Works out what the bonuses are worth at this moment, from the base numbers in the rule structs
 * and what the skill tree, boons and void perks add. Nothing is cached, so each call reads the
 * present state. Without a skill tree, its part falls back to a neutral value: 0 where it is
 * added, 1 where it multiplies.
 */
#include "bonus/BonusRules.h"

#include "bonus/CrepeSlamMath.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/EconomyManager.h"

namespace Marrowvane {
namespace {

// What the skill tree gives, or the value without one.
float Given(float (TreeBonuses::*getter)() const, float without) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree ? (tree->*getter)() : without;
}

// More percent means more often, so it divides the wait: between 33 and 60 a draw of 0.5 gives
// 46.5 seconds, and with 50 percent more 31.
float WaitBetween(Vec2 interval, float draw, float morePercent) { return LerpUnclamped(interval.x, interval.y, draw) / (1 + morePercent / 100); }

} // namespace

// --- Honey time ---

float HoneyRules::WaitSeconds(float draw) const { return WaitBetween(spawnIntervalSeconds, draw, Given(&TreeBonuses::HoneyZoneChancePercent, 0)); }
// The boon's seconds are added after the tree's multiplier, so they are not stretched by it.
float HoneyRules::EffectiveDuration() const { return durationSeconds * Given(&TreeBonuses::HoneyZoneDurationMultiplier, 1) + BoonSystem::HoneyExtraSeconds; }
double HoneyRules::EffectiveGoldMultiplier() const { return (goldMultiplier + double(Given(&TreeBonuses::HoneyZoneGoldBonus, 0))) * VoidPerks::HoneyFinal(); }
double HoneyRules::EffectiveDamageMultiplier() const { return (damageMultiplier + double(Given(&TreeBonuses::HoneyZoneDamageBonus, 0))) * VoidPerks::HoneyFinal(); }

// --- The flip sword ---

float FlipRules::ChanceASecond() {
    // One over the mean time beyond the shortest wait: 1 / (80 - 45), about 0.029 a second; 100
    // percent more doubles it.
    return (1 + (Given(&TreeBonuses::FlipSwordChancePercent, 0) + BoonSystem::FlipChancePercent) / 100) / (MeanWait - MinWait);
}
// `seconds` is the time this one draw stands for, so the chance hardly depends on the frame rate.
// No number is drawn before MinWait, and from MaxWait on it is certain.
bool FlipRules::Comes(float waited, float seconds) {
    return waited >= MinWait && (waited >= MaxWait || Random::Value() < ChanceASecond() * seconds);
}
FlipScore FlipRules::NewScore() {
    FlipScore score;
    score.step *= double(Given(&TreeBonuses::FlipSwordGainMultiplier, 1));
    return score;
}
double FlipRules::Power(const FlipScore& score) { return score.multiplier * FieldSweeps * double(Given(&TreeBonuses::FlipSwordPowerMultiplier, 1)); }
float FlipRules::Reach(float bladeHeight) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const float reach = bladeHeight * 0.34f * (tree ? tree->FlipSwordReachMultiplier() : 1);
    return tree && tree->CursorCircleUnlocked() ? reach + 0.4f * tree->ClickRadius() : reach;
}

// --- The crepe dimension ---

float CrepeRules::WaitSeconds(float draw) const {
    return WaitBetween(spawnIntervalSeconds, draw, Given(&TreeBonuses::CrepeChancePercent, 0) + BoonSystem::CrepeChancePercent);
}
float CrepeRules::StaySeconds() const { return durationSeconds + Given(&TreeBonuses::CrepeDurationBonus, 0); }
double CrepeRules::GoldOfLayer(double landingGoldASecond) const {
    const double gold = landingGoldASecond * double(goldSecondsPerLayer) * double(Given(&TreeBonuses::CrepeGoldMultiplier, 1));
    // Less than one whole gold counts as none.
    return gold < 1 ? 0 : EconomyManager::ToGold(gold);
}
double CrepeRules::Slam(double weight, double damageRate, double fruitMaxHp) const {
    return CrepeSlamMath::Slam(weight, damageRate, fruitMaxHp, double(layerFirstSeconds), double(layerGrowth)) * double(Given(&TreeBonuses::CrepeSlamMultiplier, 1));
}

} // namespace Marrowvane
