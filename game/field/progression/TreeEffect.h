/*
 * Gives each kind of skill-tree bonus a number and counts how many there are. The values start at
 * 0 and have no gaps, so code can loop from 0 to TreeEffectCount and use an effect as an array
 * index, as the name table in TreeEffect.cpp does.
 */
#pragma once

#include "engine/core/Enum.h"

namespace Marrowvane {

// What a rank of a skill-tree node does. Tables and text keys use these names.
enum class TreeEffect {
    // The order is shared with that name table: whoever adds, removes or moves an entry here must
    // do the same there. An entry put in the middle also shifts the number of each one after it,
    // so a stored number would then mean another effect, while a stored name still finds its own.
    GoldGainPercent, CutleryGold, CutleryDamage, AllCutleryDamage, CursorRadius, StartingCutleryCount, MinionMaxCount,
    JamPotBonus, CutleryUnlock, CutleryMaxCount, CutleryGoldFlat, CutleryDamageFlat, CutleryDiscount, CutleryAutoUnlock,
    FlightDurationCut, CursorCircleUnlock, CritChance, CritDamage, SpecialChance, MinionMoveSpeed, MinionRadius,
    ProjectileChance, ProjectileDirs, ProjectileChain, ProjectileDamage, ProjectilePierce, HoneyZoneUnlock, HoneyZoneGold,
    HoneyZoneDamage, HoneyZoneDuration, HoneyZoneChance, GardenUnlock, GardenPotCount, SeedPower, GardenGrowSpeed,
    GoldenFruitChance, GardenJamBonus, InstantHarvest, AutoTrigger, CursorLinger, GoldenCutleryUnlock, GoldenCutleryPower,
    SuperCritChance, SuperCritDamage, LightingStage, JamJarSize, GoldenJamChance, MinionPlantsSeeds, TicketChance,
    GardenZoneDuration, CutleryGoldMult, CutleryDamageMult, GoldGainMult, AllDamageMult, FlipSwordUnlock, FlipSwordPower,
    FlipSwordGain, FlipSwordReach, FlipSwordChance, CutleryCritChance, CutleryCritDamage, CutlerySuperCritChance,
    CutlerySuperCritDamage, CutleryAutoTrigger, CutleryProjectileChance, CutleryProjectileDamage, CutleryProjectileDirs,
    CutleryProjectilePierce, CutleryProjectileChain, CutleryShockwaveChance, CutleryGoldBurstChance, CutleryWeakpointChance,
    CutleryHoneyPoolChance, CutleryMiniCutleryChance, KillGoldSeconds, MinionStamina, MinionRestCut, MinionAttackSpeed,
    KillJamFlat, ProjectileCutleryUnlock, ShockwaveCutleryUnlock, GoldBurstCutleryUnlock, AutoTriggerCutleryUnlock,
    MineCutleryUnlock, LightningCutleryUnlock, MiniCutleryCutleryUnlock, MineDamage, LightningChain, LightningDamage,
    CrepeDimensionUnlock, CrepeGold, CrepeDuration, CrepeChance, MiniCutleryCount, CutleryMerge, GardenStartFruits,
    GardenBaseGold, GardenAutoHarvest, TicketOnKill, FinalMult, TranscendUnlock, CrepeSlamPower, IdleCursorSpeed,
    IdleCursorRestCut,
};
// Derived from the enum, so it follows a new entry by itself.
constexpr int TreeEffectCount = Engine::Enum::Count<TreeEffect>();

} // namespace Marrowvane
