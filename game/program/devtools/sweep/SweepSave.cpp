// The save of somebody who has all there is.

#include "devtools/sweep/Sweep.h"

#include "engine/core/Frame.h"
#include "companion/TutorialKeys.h"
#include "garden/FruitKind.h"
#include "persistence/SaveData.h"
#include "progression/BoonCatalog.h"
#include "progression/RelicCatalog.h"
#include "progression/SkillTreeDef.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "run/CutleryTable.h"
#include "run/EconomyManager.h"
#include "run/LevelTable.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {
namespace {

// Builds a save with the tree at its top levels, all relics and boons, and numbers made mostly of
// eights. Sweep::Everything builds it on the first call and hands out the same object afterwards.
// Build takes the board from WholeBoard, lets live run systems buy the cutlery upgrades and reads
// the result back, then writes the other fields directly. The live systems get the board, the tree
// and the gold before the purchases, and a frame restart stands on either side of the work.
TranscendSave WholeBoard() {
    TranscendSave board;
    board.count = 99;
    board.gate = true;
    board.stars = 88;
    board.dust = 8.88e12;
    for (const auto& branch : TranscendBoard::Branches)
        if (branch.door.empty()) board.owned.emplace_back(branch.id);
    // An item whose MaxLevel isn't above zero is stored at 88; one with a top of 5 is stored at 5.
    for (const auto& item : VoidPerks::Shop) board.shop.push_back({std::string(item.id), item.MaxLevel() > 0 ? item.MaxLevel() : 88});
    board.bestDepth = board.lastDepth = board.cycleBest = TranscendBoard::HomewardLevel;
    board.depthLit = int(TranscendBoard::DepthLevels.size());
    board.cycleSeconds = board.lastCycleSeconds = board.prevCycleSeconds = 88 * 3600;
    for (const auto& door : TranscendBoard::Doors) {
        board.cleared.emplace_back(door.id);
        board.doorRecords.push_back({std::string(door.id), 88, 8888});
    }
    board.starGuideDone = board.shopHandArmed = true;
    board.autoTree = false;
    return board;
}

SaveData Build() {
    SaveData save;
    save.version = SaveData::CurrentVersion;
    save.lineageId = "sweep";
    save.transcend = WholeBoard();

    const RunSystems run = RunSystems::Create();
    TranscendSystem::Import(save.transcend);
    for (const TreeNodeDef* node : run.tree->Nodes()) save.treeLevels.push_back({node->id, node->maxLevel});
    run.tree->LoadLevels(save.treeLevels);
    run.economy->LoadGold(1e250);
    // Asks each track for its top level or for 88, whichever is lower: a top of 50 asks for 50,
    // one of 200 for 88. The save then gets what the system holds.
    for (const CutleryDef& tier : run.upgrades->Table()->tiers)
        for (const auto track : {UpgradeSystem::Track::Count, UpgradeSystem::Track::Gold, UpgradeSystem::Track::Damage,
                                 UpgradeSystem::Track::GoldMult, UpgradeSystem::Track::DamageMult, UpgradeSystem::Track::Flight})
            run.upgrades->TryPurchase(track, &tier, std::min(run.upgrades->MaxLevel(track, &tier), 88));
    save.cutleryCounts = run.upgrades->SaveCounts();
    save.runUpgrades = run.upgrades->SaveUpgrades();

    // The 1e250 above pays for the purchases only; this is the gold that the save carries.
    save.gold = 8.88e88;
    save.jam = 888'888'888'888;
    save.levelIndex = save.bestLevelIndex = save.highestLevelIndex = 187;
    save.totalAscensions = 888;
    save.totalPlaytimeSeconds = 888 * 3600;
    save.upgradesUnlocked = save.endingSeen = true;
    for (const RelicDef& relic : RelicCatalog::Shared().relics) {
        save.relics.push_back({relic.id, relic.cap > 0 ? relic.cap : 88});
        save.relicFirstAscension.push_back({relic.id, 88});
    }
    save.relicTickets = 8888;
    save.relicDraws = 88888;
    for (const BoonDef& boon : BoonCatalog::Shared().boons) save.boons.push_back({boon.id, 8});
    for (const auto& key : TutorialKeys::Taught) save.seenTips.emplace_back(key);
    for (const auto& feature : TutorialKeys::Features) save.seenTips.emplace_back(feature.key);
    save.seenTips.emplace_back(TutorialKeys::Version);
    for (const char* key : {"harvestTip", "ticketTip", "firstGolden", "firstTicket", "fruit_sugarfruit", "fruit_frostfruit",
                            "fruit_honeyfruit", "fruit_fizzyfruit", "fruit_bumperfruit"})
        save.seenTips.emplace_back(key);
    // Kinds repeat every 8 plants and columns every 5, so among 40 each kind comes once in each
    // column. Plant 39 is a Ticket at 0.1 + 0.8 = 0.9 and, with 39 / 5 cut to 7, at 0.06 + 0.84 =
    // 0.9.
    for (int i = 0; i < 40; ++i) {
        const FruitKind kinds[] = {FruitKind::Normal, FruitKind::Golden, FruitKind::Sugar, FruitKind::Frost, FruitKind::Honey,
                                   FruitKind::Fizzy, FruitKind::Bumper, FruitKind::Ticket};
        save.gardenPlants.push_back({i, int(kinds[i % 8]), 0.5f, {}, 0.1f + 0.2f * float(i % 5), 0.06f + 0.12f * float(i / 5)});
    }
    return save;
}

} // namespace

const SaveData& Sweep::Everything() {
    static const SaveData save = [] {
        Frame::Restart();
        SaveData built = Build();
        Frame::Restart();
        return built;
    }();
    return save;
}

} // namespace Marrowvane
