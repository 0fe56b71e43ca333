#pragma once

#include "game/Engine.h"
#include "game/progression/TranscendSave.h"
#include "game/progression/TreeEffect.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class LevelTable;

// The second reset layer: stars, dust, doors. So far nobody transcends; these are the questions that the run asks.
struct TranscendSystem {
    static inline Event<> Changed;
    static inline TranscendSave State;  // the live record; a save holds this very one
    static void Import(TranscendSave record) {
        State = std::move(record);
        Changed();
    }

    // Baked factors.
    static inline double GoldLayer = 1, DamageLayer = 1;
    static inline float FlightFactor = 1, CursorFactor = 1;
    static inline bool CircleFromStart = false;
    static inline int MergeBreak = 0;

    // What the board adds to the skill tree.
    struct BoardEffect { TreeEffect Effect; std::string Target; float Value; int Level; bool NeedTree; };
    static std::span<const BoardEffect> Board() { return {}; }
    static inline int BoardVersion = 0;

    // Rules of the door that is being played.
    static bool InAnyDoor() { return false; }
    static bool ForkOnly() { return false; }
    static bool BossOnly() { return false; }
    static bool OneBlade() { return false; }
    static bool InDoor(std::string_view) { return false; }

    // Perks.
    static int Count() { return State.count; }  // transcends made
    static bool RoyalBoons() { return false; }
    static int TicketMultiplier() { return 1; }
    static std::int64_t StartJam() { return 0; }  // of each cycle
    static bool KeepRelics() { return false; }
    static bool ConsumeShopHandArm() { return false; }  // true once, when the shop's hand is new
    static int UpgradeCapBonus() { return 0; }
    static int MultCapBonus() { return 0; }
    static float RackMult() { return 1; }
    static double KingBossFactor() { return 1; }
    static bool ShopHand() { return false; }
    static bool FieldHand() { return false; }
    static bool MidRunTree() { return false; }
    static bool TrunkLitId(std::string_view) { return false; }

    // What was reached.
    static int BestDepth() { return State.bestDepth; }
    static bool Gate() { return State.gate; }
    static bool IsCleared(std::string_view door) { return std::find(State.cleared.begin(), State.cleared.end(), door) != State.cleared.end(); }
    static bool SplitSeen(std::string_view) { return false; }
    static int FirstBossIndex(const LevelTable*) { return -1; }

    // What the next transcend would bring.
    static bool DoorLocksTranscend() { return InAnyDoor(); }
    static double DustForCycle(const LevelTable*) { return 0; }
    static double DustShown(double dust) { return std::floor(dust + 1e-9); }
    static bool NextTranscendLightsSegment() { return false; }
    static int TrunkLit() { return 0; }  // segments, at most 5
    static double TrunkMultiplierAt(int segments) { return segments < 1 ? 1 : 5.0 * segments; }

    // The nodes bought in this cycle, in order, one entry a rank.
    static inline std::vector<std::string> Path;
    static void RecordPurchase(std::string_view id) { Path.emplace_back(id); }
    static std::string LastBoughtId() { return Path.empty() ? std::string() : Path.back(); }

    // Buying the last cycle's path again.
    static const std::vector<std::string>& LastPath() { return State.lastPath; }
    static bool RetraceUnlocked() { return Count() > 0; }
    static bool AutoTreeUnlocked() { return Count() > 1; }
    static bool AutoTree() { return AutoTreeUnlocked() && State.autoTree; }  // … begins by itself
    static void SetAutoTree(bool on) {
        if (std::exchange(State.autoTree, on) != on) Changed();
    }
    static bool FlowingTree() { return false; }  // … goes on in the middle of a run
    static bool Homeward() { return false; }     // on the way home nothing is bought

    static void ResetStatics() {
        Path.clear();
        State = {};
    }
};

} // namespace Marrowvane
