// A save may come from anywhere: a shared folder, another player, a damaged disk. What no game could have written is left
// out, and what remains is held to numbers that every rule can bear.

#include "Engine.h"
#include "garden/FruitKind.h"
#include "persistence/SaveData.h"

namespace Marrowvane {

namespace {

constexpr std::size_t LongestList = 10'000;
constexpr int HighestLevel = 1'000'000'000;

void Shorten(auto& list) {
    if (list.size() > LongestList) list.resize(LongestList);
}
void KeepNamed(auto& list) {
    std::erase_if(list, [](const auto& row) { return row.id.empty(); });
    Shorten(list);
}
void KeepNamed(std::vector<std::string>& ids) {
    std::erase_if(ids, [](const std::string& id) { return id.empty(); });
    Shorten(ids);
}

bool Grows(const GardenPlantSave& plant) {
    return plant.slot >= 0 && plant.slot < GardenSlots && IsFruitKind(plant.kind) && std::isfinite(plant.progress) && std::isfinite(plant.x)
        && std::isfinite(plant.y);
}

} // namespace

void KeepInBounds(SaveData& data) {
    for (IdLevels* levels : {&data.cutleryCounts, &data.runUpgrades, &data.treeLevels, &data.relics, &data.relicFirstAscension, &data.boons,
                             &data.boonCutlery, &data.transcend.shop})
        KeepNamed(*levels);
    for (auto* ids : {&data.autoBuyIds, &data.autoUpgradeIds, &data.upgradesSeen, &data.seenTips, &data.transcend.owned, &data.transcend.path,
                      &data.transcend.lastPath, &data.transcend.cleared})
        KeepNamed(*ids);
    KeepNamed(data.boonAges);
    KeepNamed(data.transcend.splits);
    KeepNamed(data.transcend.prevSplits);
    KeepNamed(data.transcend.doorRecords);
    Shorten(data.boonOffer);  // its places count
    Shorten(data.boonOfferTaken);

    std::erase_if(data.gardenPlants, [](const GardenPlantSave& plant) { return !Grows(plant); });
    Shorten(data.gardenPlants);
    std::erase_if(data.specialQueue, [](int kind) { return !IsFruitKind(kind); });
    Shorten(data.specialQueue);

    data.levelIndex = Clamp(data.levelIndex, 0, HighestLevel);
    data.highestLevelIndex = Clamp(data.highestLevelIndex, 0, HighestLevel);
    data.bestLevelIndex = Clamp(data.bestLevelIndex, -1, HighestLevel);
    data.totalAscensions = std::max(0, data.totalAscensions);
    data.totalPlaytimeSeconds = std::max(0.0, data.totalPlaytimeSeconds);
}

} // namespace Marrowvane
