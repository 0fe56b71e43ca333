#pragma once
#include "persistence/IdLevelEntry.h"

#include <string>
#include <vector>

namespace Marrowvane {

// When something first happened in a cycle.
struct SplitEntry {
    std::string id;  // "boss1", "end", "honey" or "garden"
    double t = 0;    // cycle seconds
    void Fields(auto& f) { f("id", id), f("t", t); }
};

// What was reached behind a door.
struct DoorRecord {
    std::string id;
    int best = 0;      // the deepest level, counted from 1
    double clear = 0;  // the best time in seconds; 0: never cleared
    void Fields(auto& f) { f("id", id), f("best", best), f("clear", clear); }
};

// All that the transcend layer keeps. The live record is the one that is saved.
struct TranscendSave {
    int count = 0;
    bool gate = false;
    int stars = 0;
    double dust = 0;
    std::vector<std::string> owned;
    IdLevels shop;
    int bestDepth = 0, depthLit = -1, lastDepth = 0, cycleBest = -1;
    double cycleSeconds = 0, lastCycleSeconds = 0, prevCycleSeconds = 0;
    bool inVoid = false;
    int gainStars = 0;
    double gainDust = 0;
    std::vector<SplitEntry> splits, prevSplits;
    std::vector<std::string> path, lastPath;  // skill-tree nodes in the order of their purchase
    bool autoTree = true, shopHandArmed = false;
    std::string nextDoor, activeDoor;
    bool doorGaveUp = false;
    std::vector<std::string> cleared;
    std::vector<DoorRecord> doorRecords;
    int homeward = 0, homewardSeed = -1, homewardPieces = 0;
    bool starGuideDone = false;
    int trunkGrant = 0;  // star nodes that light without their doors

    void Fields(auto& f) {
        f("count", count), f("gate", gate), f("stars", stars), f("dust", dust), f("owned", owned), f("shop", shop);
        f("bestDepth", bestDepth), f("depthLit", depthLit), f("lastDepth", lastDepth), f("cycleBest", cycleBest);
        f("cycleSeconds", cycleSeconds), f("lastCycleSeconds", lastCycleSeconds), f("prevCycleSeconds", prevCycleSeconds);
        f("inVoid", inVoid), f("gainStars", gainStars), f("gainDust", gainDust), f("splits", splits), f("prevSplits", prevSplits);
        f("path", path), f("lastPath", lastPath), f("autoTree", autoTree), f("shopHandArmed", shopHandArmed);
        f("nextDoor", nextDoor), f("activeDoor", activeDoor), f("doorGaveUp", doorGaveUp), f("cleared", cleared);
        f("doorRecords", doorRecords), f("homeward", homeward), f("homewardSeed", homewardSeed), f("homewardPieces", homewardPieces);
        f("starGuideDone", starGuideDone), f("trunkGrant", trunkGrant);
    }
};

} // namespace Marrowvane
