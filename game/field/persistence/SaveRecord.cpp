// What a save holds: the live game, or the cycle that begins after a transcend.

#include "garden/Garden.h"
#include "persistence/SaveSystem.h"
#include "pickups/PickupSystem.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/JamMath.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

void CopyGardenPart(const SaveData& from, SaveData& to) {
    to.specialDrought = from.specialDrought;
    to.specialQueue = from.specialQueue;
    to.gardenPlants = from.gardenPlants;
    to.gardenSeedReserve = from.gardenSeedReserve;
    to.gardenBestGps = from.gardenBestGps;
    to.gardenAutoHarvestOff = from.gardenAutoHarvestOff;
    to.gardenEncourageCount = from.gardenEncourageCount;
    to.gardenEncouragePending = from.gardenEncouragePending;
}

namespace {

void CopyRelicPart(const SaveData& from, SaveData& to) {
    to.relics = from.relics;
    to.relicFirstAscension = from.relicFirstAscension;
    to.relicTickets = from.relicTickets;
    to.relicDraws = from.relicDraws;
    to.relicSinceLegend = from.relicSinceLegend;
    to.relicSinceMythic = from.relicSinceMythic;
    to.relicGauge = from.relicGauge;
    to.podPot = from.podPot;
    to.podProgress = from.podProgress;
    to.podRelicId = from.podRelicId;
    to.podRarity = from.podRarity;
    to.podMask = from.podMask;
    to.seenTips = from.seenTips;
}
void CopyBoonPart(const SaveData& from, SaveData& to) {
    to.boons = from.boons;
    to.boonAges = from.boonAges;
    to.boonOffer = from.boonOffer;
    to.boonOfferTaken = from.boonOfferTaken;
    to.boonOfferPicksLeft = from.boonOfferPicksLeft;
    to.boonPending = from.boonPending;
    to.boonDouble = from.boonDouble;
    to.boonNowQueued = from.boonNowQueued;
    to.boonCutlery = from.boonCutlery;
}

} // namespace

template <class System, class Copy> void SaveSystem::Collect(const LatePart& part, SaveData& into, Copy copy) const {
    if (part.waiting) copy(held, into);
    else if (System::Instance) System::Instance->Export(into);
}

// What no reset takes away.
SaveData SaveSystem::LastingRecord() const {
    SaveData data;
    data.version = SaveData::CurrentVersion;
    data.bestLevelIndex = fruit->BestLevelIndex();
    data.highestLevelIndex = highestLevelIndex;
    data.totalPlaytimeSeconds = playtimeSeconds;
    data.bulkMode = bulkMode;
    data.endingSeen = endingSeen;
    data.upgradesUnlocked = upgradesUnlocked;
    data.lastSavedUtcTicks = Time::UtcTicks();
    data.lineageId = lineageId;
    data.transcend = TranscendSystem::State;
    if (const LevelTable* table = fruit->Table())
        if (const LevelDef* reached = table->Get(std::max(0, highestLevelIndex))) {
            if (reached->surface) data.reachSurfaceId = reached->surface->id;
            if (reached->fruit) data.reachFruitId = reached->fruit->id;
        }
    return data;
}

SaveData SaveSystem::Record() const {
    SaveData data = LastingRecord();
    // What has been earned and still flies to its counter is the player's already.
    data.gold = economy->Gold() + (PickupSystem::Instance ? PickupSystem::Instance->GoldInFlight() : 0);
    data.levelIndex = fruit->LevelIndex();
    data.levelCurrentHp = fruit->ProgressHp();
    data.jam = JamMath::Add(ascension->Jam(), ascension->JamInFlight());
    data.ascensionAwaitingReentry = ascension->AwaitingReentry();
    data.totalAscensions = ascension->TotalAscensions();
    data.pinnedNodeId = pinnedNodeId;
    if (autoBuyer) {
        data.autoBuyIds = autoBuyer->BuyOnIds();
        data.autoUpgradeIds = autoBuyer->UpgradeOnIds();
    }
    Collect<RelicSystem>(relicPart, data, CopyRelicPart);
    Collect<Garden>(gardenPart, data, CopyGardenPart);
    Collect<BoonSystem>(boonPart, data, CopyBoonPart);
    data.cutleryCounts = upgrades->SaveCounts();
    data.runUpgrades = upgrades->SaveUpgrades();
    data.treeLevels = skillTree->SavedLevels();
    return data;
}

SaveData SaveSystem::NextCycleRecord() const {
    SaveData data = LastingRecord();
    data.jam = VoidPerks::StartJam();
    data.ascensionAwaitingReentry = true;
    if (autoBuyer && VoidPerks::ShopHand()) autoBuyer->AppendAllIds(data.autoBuyIds, data.autoUpgradeIds);

    SaveData relics;
    Collect<RelicSystem>(relicPart, relics, CopyRelicPart);
    if (VoidPerks::KeepRelics()) CopyRelicPart(relics, data);
    data.relicFirstAscension = std::move(relics.relicFirstAscension);
    data.seenTips = std::move(relics.seenTips);
    return data;
}

} // namespace Marrowvane
