#pragma once

#include "engine/core/LazyAsset.h"
#include "Engine.h"
#include "progression/EffectTarget.h"
#include "run/CachedText.h"

#include <string>
#include <vector>

namespace Engine {
class Clip;
class Sprite;
}

namespace Marrowvane {

// One tier of cutlery: what its pieces cost, what a landing is worth, how they fly and look.
struct CutleryDef {
    std::string id, displayName;
    int tier = 1;

    // How many may be owned, and what they cost.
    int baseMaxCount = 10, hardMaxCount = 30;
    std::int64_t countBaseCost = 10;
    float countCostGrowth = 1.5f;

    // Gold and damage of one landing.
    std::int64_t goldPerLandingBase = 1, goldPerLandingPerLevel = 1, goldUpgradeBaseCost = 15;
    float goldUpgradeCostGrowth = 1.6f;
    int goldUpgradeMaxLevel = 10;
    double damagePerLandingBase = 1, damagePerLandingPerLevel = 1;
    std::int64_t damageUpgradeBaseCost = 15;
    float damageUpgradeCostGrowth = 1.6f;
    int damageUpgradeMaxLevel = 10;

    // Ranks that multiply both.
    float goldMultPerRank = 1.5f;
    std::int64_t goldMultBaseCost = 300;
    float goldMultCostGrowth = 5;
    int goldMultMaxLevel = 20;
    float damageMultPerRank = 1.5f;
    std::int64_t damageMultBaseCost = 2000;
    float damageMultCostGrowth = 5;
    int damageMultMaxLevel = 20;

    // Quicker flights.
    float flightCutPerLevel = 4;  // percent
    std::int64_t flightUpgradeBaseCost = 2000;
    float flightUpgradeCostGrowth = 2.5f;
    int flightUpgradeMaxLevel = 15;

    // On the field. Lengths in world units, times in seconds.
    float visualScale = 1, flightDuration = 0.45f, minFlightDuration = 0.4f, maxBounceHeight = 1.2f, hopRange = 3.5f;
    float embedFraction = 0.15f;  // of its height, that sinks into the fruit
    float screenShakeAmount = 0;
    LazyAsset<Sprite> sprite, icon;
    LazyAsset<Clip> launchClip, landClip;

    EffectTarget target;  // its id, as the skill tree knows it

    const std::string& Name() const;
    std::int64_t GoldPerLanding(int upgradeLevel) const;
    double DamagePerLanding(int upgradeLevel) const { return damagePerLandingBase + damagePerLandingPerLevel * upgradeLevel; }
    double GoldMultiplier(int level) const { return level < 1 ? 1 : std::pow(double(goldMultPerRank), level); }
    double DamageMultiplier(int level) const { return level < 1 ? 1 : std::pow(double(damageMultPerRank), level); }
    float FlightMultiplier(int level) const { return std::max(0.1f, 1 - flightCutPerLevel * float(level) / 100); }
    int JumpSpeedPercent(int level) const { return RoundToInt(100 / FlightMultiplier(level) - 100); }

    // The highest rank whose price still fits into 64 bits.
    static int LongSafeRankCap(std::int64_t baseCost, float growth);
    // Puts wrong authored values right and names them in the log.
    void Validate();

    void Fields(auto& f) {
        f("id", id), f("displayName", displayName), f("tier", tier);
        f("baseMaxCount", baseMaxCount), f("hardMaxCount", hardMaxCount), f("countBaseCost", countBaseCost), f("countCostGrowth", countCostGrowth);
        f("goldPerLandingBase", goldPerLandingBase), f("goldPerLandingPerLevel", goldPerLandingPerLevel);
        f("goldUpgradeBaseCost", goldUpgradeBaseCost), f("goldUpgradeCostGrowth", goldUpgradeCostGrowth), f("goldUpgradeMaxLevel", goldUpgradeMaxLevel);
        f("damagePerLandingBase", damagePerLandingBase), f("damagePerLandingPerLevel", damagePerLandingPerLevel);
        f("damageUpgradeBaseCost", damageUpgradeBaseCost), f("damageUpgradeCostGrowth", damageUpgradeCostGrowth), f("damageUpgradeMaxLevel", damageUpgradeMaxLevel);
        f("goldMultPerRank", goldMultPerRank), f("goldMultBaseCost", goldMultBaseCost), f("goldMultCostGrowth", goldMultCostGrowth), f("goldMultMaxLevel", goldMultMaxLevel);
        f("damageMultPerRank", damageMultPerRank), f("damageMultBaseCost", damageMultBaseCost), f("damageMultCostGrowth", damageMultCostGrowth), f("damageMultMaxLevel", damageMultMaxLevel);
        f("flightCutPerLevel", flightCutPerLevel), f("flightUpgradeBaseCost", flightUpgradeBaseCost), f("flightUpgradeCostGrowth", flightUpgradeCostGrowth), f("flightUpgradeMaxLevel", flightUpgradeMaxLevel);
        f("visualScale", visualScale), f("flightDuration", flightDuration), f("minFlightDuration", minFlightDuration);
        f("maxBounceHeight", maxBounceHeight), f("hopRange", hopRange), f("embedFraction", embedFraction), f("screenShakeAmount", screenShakeAmount);
    }

private:
    CachedText name;
};

// The tiers, cheapest first. Their places in memory stay, so a tier may be kept by its address.
class CutleryTable {
public:
    std::vector<CutleryDef> tiers;
    LazyAsset<Sprite> flipSwordSprite;  // the blade of the flip sword

    // The game's own table, read once.
    static const CutleryTable& Shared();
    bool Read(std::string_view text);

    CutleryTable() = default;
    CutleryTable(const CutleryTable&) = delete;
    CutleryTable& operator=(const CutleryTable&) = delete;

    int Count() const { return int(tiers.size()); }
    const CutleryDef* Get(int index) const { return index >= 0 && index < Count() ? &tiers[std::size_t(index)] : nullptr; }
    const CutleryDef* Find(std::string_view id) const;
    int IndexOf(const CutleryDef* def) const;  // −1 when it is none of these
};

} // namespace Marrowvane
