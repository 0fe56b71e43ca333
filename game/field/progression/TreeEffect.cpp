/*
 * Translates between skill-tree effects and their text names, in both directions. One table holds
 * the names in the order of the enum, so the numeric value of an effect is also its index: NameOf
 * reads the table at that index, and TreeEffectNamed searches it and turns the index it finds back
 * into an effect. Input that the table doesn't cover gives an empty result either way.
 */
#include "progression/TreeEffect.h"

namespace Marrowvane {

namespace {
constexpr std::string_view Names[] = {
    "GoldGainPercent", "CutleryGold", "CutleryDamage", "AllCutleryDamage", "CursorRadius", "StartingCutleryCount",
    "MinionMaxCount", "JamPotBonus", "CutleryUnlock", "CutleryMaxCount", "CutleryGoldFlat", "CutleryDamageFlat",
    "CutleryDiscount", "CutleryAutoUnlock", "FlightDurationCut", "CursorCircleUnlock", "CritChance", "CritDamage",
    "SpecialChance", "MinionMoveSpeed", "MinionRadius", "ProjectileChance", "ProjectileDirs", "ProjectileChain",
    "ProjectileDamage", "ProjectilePierce", "HoneyZoneUnlock", "HoneyZoneGold", "HoneyZoneDamage",
    "HoneyZoneDuration", "HoneyZoneChance", "GardenUnlock", "GardenPotCount", "SeedPower", "GardenGrowSpeed",
    "GoldenFruitChance", "GardenJamBonus", "InstantHarvest", "AutoTrigger", "CursorLinger", "GoldenCutleryUnlock",
    "GoldenCutleryPower", "SuperCritChance", "SuperCritDamage", "LightingStage", "JamJarSize", "GoldenJamChance",
    "MinionPlantsSeeds", "TicketChance", "GardenZoneDuration", "CutleryGoldMult", "CutleryDamageMult", "GoldGainMult",
    "AllDamageMult", "FlipSwordUnlock", "FlipSwordPower", "FlipSwordGain", "FlipSwordReach", "FlipSwordChance",
    "CutleryCritChance", "CutleryCritDamage", "CutlerySuperCritChance", "CutlerySuperCritDamage",
    "CutleryAutoTrigger", "CutleryProjectileChance", "CutleryProjectileDamage", "CutleryProjectileDirs",
    "CutleryProjectilePierce", "CutleryProjectileChain", "CutleryShockwaveChance", "CutleryGoldBurstChance",
    "CutleryWeakpointChance", "CutleryHoneyPoolChance", "CutleryMiniCutleryChance", "KillGoldSeconds",
    "MinionStamina", "MinionRestCut", "MinionAttackSpeed", "KillJamFlat", "ProjectileCutleryUnlock",
    "ShockwaveCutleryUnlock", "GoldBurstCutleryUnlock", "AutoTriggerCutleryUnlock", "MineCutleryUnlock",
    "LightningCutleryUnlock", "MiniCutleryCutleryUnlock", "MineDamage", "LightningChain", "LightningDamage",
    "CrepeDimensionUnlock", "CrepeGold", "CrepeDuration", "CrepeChance", "MiniCutleryCount", "CutleryMerge",
    "GardenStartFruits", "GardenBaseGold", "GardenAutoHarvest", "TicketOnKill", "FinalMult", "TranscendUnlock",
    "CrepeSlamPower", "IdleCursorSpeed", "IdleCursorRestCut",
};
// This catches a name that was added or left out, but not two that were swapped; a swap would give
// both effects the wrong text.
static_assert(std::size(Names) == TreeEffectCount);
}

std::string_view NameOf(TreeEffect effect) {
    // A cast number can lie outside the enum, so both ends are checked: -1 gives an empty view, 0
    // gives "GoldGainPercent".
    const int at = int(effect);
    return at >= 0 && at < TreeEffectCount ? Names[at] : std::string_view();
}

std::optional<TreeEffect> TreeEffectNamed(std::string_view name) {
    // The match is exact, letter case included. "CutleryGold" stops at index 1 and becomes
    // TreeEffect(1); an empty name matches no entry.
    for (int i = 0; i < TreeEffectCount; ++i) if (Names[i] == name) return TreeEffect(i);
    return {};
}

} // namespace Marrowvane
