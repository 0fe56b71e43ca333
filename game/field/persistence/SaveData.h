#pragma once
#include "persistence/IdLevelEntry.h"
#include "progression/TranscendSave.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Marrowvane {

struct GardenPlantSave {
    int slot = 0, kind = 0;  // 0 to 119; a FruitKind
    float progress = 0;      // 0 to 1
    std::string fruitId;
    float x = 0, y = 0;      // its place on the shelf, each 0 to 1
    void Fields(auto& f) { f("slot", slot), f("kind", kind), f("progress", progress), f("fruitId", fruitId), f("x", x), f("y", y); }
};

struct BoonAgeSave {
    std::string id;
    float age = 0;  // seconds of game time
    void Fields(auto& f) { f("id", id), f("age", age); }
};

// What one system keeps is copied whole, wherever a save passes it on.
struct SavedRelics {
    IdLevels relics, relicFirstAscension;
    int relicTickets = 0, relicDraws = 0, relicSinceLegend = 0, relicSinceMythic = 0;
    float relicGauge = 0;  // older, as are the next five
    int podPot = -1;
    float podProgress = 0;
    std::string podRelicId;
    int podRarity = 0, podMask = 0;
    std::vector<std::string> seenTips;
};

struct SavedGarden {
    int specialDrought = 0;
    std::vector<int> specialQueue;
    std::vector<GardenPlantSave> gardenPlants;
    int gardenSeedReserve = 0, gardenEncourageCount = 0, gardenEncouragePending = 0;
    bool gardenAutoHarvestOff = false;
    double gardenBestGps = 0;
};

struct SavedBoons {
    IdLevels boons;
    std::vector<BoonAgeSave> boonAges;
    std::vector<std::string> boonOffer;
    std::vector<int> boonOfferTaken;
    int boonOfferPicksLeft = 0, boonPending = 0;
    bool boonDouble = false;
    int boonNowQueued = 0;
    IdLevels boonCutlery;
};

// One save: all that a slot keeps from one play to the next. `Fields` gives the order in the text.
// Those marked "older" are only read, to bring saves of earlier versions up to date.
struct SaveData : SavedRelics, SavedGarden, SavedBoons {
    static constexpr int CurrentVersion = 27;
    // In bytes. What is longer was written by no game: a save with everything in it has some 50,000, and a name some 30.
    static constexpr std::size_t LongestText = 1'000'000, LongestName = 64;

    int version = 0;
    double gold = 0;
    int levelIndex = 0;
    double levelCurrentHp = 0;  // not above 0: a whole fruit
    IdLevels cutleryCounts, runUpgrades;
    std::int64_t jam = 0;
    bool ascensionAwaitingReentry = false;
    IdLevels treeLevels;
    int bestLevelIndex = -1, totalAscensions = 0;  // the last level whose fruit fell; −1: none
    double totalPlaytimeSeconds = 0;
    int highestLevelIndex = 0;  // the last one that was reached
    int bulkMode = 1;           // 1, 5, or 0 for as many as the gold pays
    std::vector<std::string> autoBuyIds, autoUpgradeIds;
    std::string pinnedNodeId;
    bool endingSeen = false, upgradesUnlocked = false;
    std::vector<std::string> upgradesSeen;  // older
    std::int64_t lastSavedUtcTicks = 0;
    std::string reachSurfaceId, reachFruitId;
    std::string lineageId;  // of this line of progress
    TranscendSave transcend;

    void Fields(auto& f) {
        f("version", version), f("gold", gold), f("levelIndex", levelIndex), f("levelCurrentHp", levelCurrentHp);
        f("cutleryCounts", cutleryCounts), f("runUpgrades", runUpgrades), f("jam", jam);
        f("ascensionAwaitingReentry", ascensionAwaitingReentry), f("treeLevels", treeLevels), f("bestLevelIndex", bestLevelIndex);
        f("totalAscensions", totalAscensions), f("totalPlaytimeSeconds", totalPlaytimeSeconds);
        f("highestLevelIndex", highestLevelIndex), f("bulkMode", bulkMode), f("autoBuyIds", autoBuyIds);
        f("autoUpgradeIds", autoUpgradeIds), f("pinnedNodeId", pinnedNodeId), f("endingSeen", endingSeen);
        f("upgradesUnlocked", upgradesUnlocked), f("upgradesSeen", upgradesSeen);
        f("relics", relics), f("relicFirstAscension", relicFirstAscension), f("relicTickets", relicTickets), f("relicDraws", relicDraws);
        f("relicSinceLegend", relicSinceLegend), f("relicSinceMythic", relicSinceMythic), f("relicGauge", relicGauge);
        f("podPot", podPot), f("podProgress", podProgress), f("podRelicId", podRelicId), f("podRarity", podRarity), f("podMask", podMask);
        f("seenTips", seenTips), f("specialDrought", specialDrought), f("specialQueue", specialQueue), f("gardenPlants", gardenPlants);
        f("gardenSeedReserve", gardenSeedReserve), f("lastSavedUtcTicks", lastSavedUtcTicks), f("reachSurfaceId", reachSurfaceId);
        f("reachFruitId", reachFruitId), f("lineageId", lineageId), f("gardenEncourageCount", gardenEncourageCount);
        f("gardenEncouragePending", gardenEncouragePending), f("gardenAutoHarvestOff", gardenAutoHarvestOff), f("gardenBestGps", gardenBestGps);
        f("boons", boons), f("boonAges", boonAges), f("boonOffer", boonOffer), f("boonOfferTaken", boonOfferTaken);
        f("boonOfferPicksLeft", boonOfferPicksLeft), f("boonPending", boonPending), f("boonDouble", boonDouble);
        f("boonNowQueued", boonNowQueued), f("boonCutlery", boonCutlery), f("transcend", transcend);
    }
};

void KeepInBounds(SaveData& data);  // drops rows that no game could have written

} // namespace Marrowvane
