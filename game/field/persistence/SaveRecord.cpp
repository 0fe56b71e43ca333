// What a save holds: the live game, or the cycle that begins after a transcend.

#include "bonus/CrepeDimension.h"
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

// A part still marked waiting is written from `held`, not from its system, so a save made in that
// time puts back what was held. Only the Part slice of `held` is copied. With nothing waiting and
// no Instance, `into` keeps its defaults.
template <class System, class Part> void SaveSystem::Collect(const LatePart& part, SaveData& into) const {
    if (part.waiting) static_cast<Part&>(into) = held;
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
    // The two ids name the highest level for the slot list, which is shown without loading the
    // game. A negative index is read as level 0, and without a table, surface or fruit the id
    // stays empty.
    if (const LevelTable* table = fruit->Table())
        if (const LevelDef* reached = table->Get(std::max(0, highestLevelIndex))) {
            if (reached->surface) data.reachSurfaceId = reached->surface->id;
            if (reached->fruit) data.reachFruitId = reached->fruit->id;
        }
    return data;
}

SaveData SaveSystem::Record() const {
    SaveData data = LastingRecord();
    // What has been earned and is still on its way is the player's already.
    data.gold = economy->Gold() + (PickupSystem::Instance ? PickupSystem::Instance->GoldInFlight() : 0);
    data.levelIndex = fruit->LevelIndex();
    data.levelCurrentHp = CrepeDimension::AfterTheSlam(fruit->ProgressHp());
    data.jam = JamMath::Add(ascension->Jam(), ascension->JamInFlight());
    data.ascensionAwaitingReentry = ascension->AwaitingReentry();
    data.totalAscensions = ascension->TotalAscensions();
    data.pinnedNodeId = pinnedNodeId;
    if (autoBuyer) {
        data.autoBuyIds = autoBuyer->BuyOnIds();
        data.autoUpgradeIds = autoBuyer->UpgradeOnIds();
    }
    // Each part decides for itself, so one may still come from `held` while the next is exported
    // live.
    Collect<RelicSystem, SavedRelics>(relicPart, data);
    Collect<Garden, SavedGarden>(gardenPart, data);
    Collect<BoonSystem, SavedBoons>(boonPart, data);
    data.cutleryCounts = upgrades->SaveCounts();
    data.runUpgrades = upgrades->SaveUpgrades();
    data.treeLevels = skillTree->SavedLevels();
    return data;
}

// Starts from the lasting fields alone: gold, level, garden, boons, cutlery, run upgrades and tree
// levels aren't set here and so begin at their defaults.
SaveData SaveSystem::NextCycleRecord() const {
    SaveData data = LastingRecord();
    data.jam = VoidPerks::StartJam();
    data.ascensionAwaitingReentry = true;
    if (autoBuyer && VoidPerks::ShopHand()) autoBuyer->AppendAllIds(data.autoBuyIds, data.autoUpgradeIds);

    // Collected apart, because first ascensions and seen tips carry over even when the relics
    // themselves don't.
    SaveData relics;
    Collect<RelicSystem, SavedRelics>(relicPart, relics);
    // This copy has to come before the two moves below, which empty fields of `relics`.
    if (VoidPerks::KeepRelics()) static_cast<SavedRelics&>(data) = relics;
    data.relicFirstAscension = std::move(relics.relicFirstAscension);
    data.seenTips = std::move(relics.seenTips);
    return data;
}

} // namespace Marrowvane
