#pragma once

#include "Engine.h"
#include "progression/TranscendBoard.h"
#include "progression/TranscendSave.h"

#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class LevelTable;

// The second reset layer. A cycle is all that happens between two transcends. Its end pays stars and dust, which are spent on
// the board of the void; what is owned there multiplies the next cycle and bends its rules (VoidPerks.h, VoidDoors.h).
struct TranscendSystem : TranscendBoard {
    static inline Event<> Changed;
    static inline TranscendSave State;  // the live record; a save holds this very one
    static void Import(TranscendSave record);

    static int Count() { return State.count; }  // transcends made
    static int Stars() { return State.stars; }
    static double Dust() { return State.dust; }
    static double DustShown(double dust) { return std::floor(dust + 1e-9); }
    static int BestDepth() { return State.bestDepth; }
    static int LastDepth() { return State.lastDepth; }

    // A cycle (TranscendCycle.cpp).
    static void TickCycle(float realSeconds);
    static void OnProgressKill(int index, bool boss, bool final, const LevelTable* table);
    static int FirstBossIndex(const LevelTable* table);
    static double DustForCycle(const LevelTable* table);  // what a transcend would pay now
    struct DustStep { int index; double sum; };  // a boss, and the dust of a cycle that ends with it
    static double DustSteps(const LevelTable* table, int cycleBest, bool first, std::vector<DustStep>* into = nullptr);

    // Moments that are timed, once in a cycle.
    static constexpr std::string_view SplitFirstBoss = "boss1", SplitHoney = "honey", SplitGarden = "garden", SplitTableEnd = "end";
    static void Split(std::string_view id);
    static bool SplitSeen(std::string_view id);  // in this cycle or the last

    // Its end, and the next one's beginning.
    struct CommitResult {
        int starsGained = 0;
        double dustGained = 0, cycleSeconds = 0;
        int newSegment = 0, newSegmentFrom = 0;  // star nodes that lit up; 0 for none
        int depthFrom = 0, depthTo = 0;          // depth nodes lit before and now
        int recordDepth = 0, prevRecordDepth = 0, prevBestDepth = 0;
        std::string doorCleared;
        bool firstClear = false, firstTranscend = false;
    };
    static CommitResult Commit(const LevelTable* table);  // ends the cycle and enters the void
    static void Leave();
    static inline bool ResumeVoidPending = false;         // the game was closed in the void

    // The trunk (TranscendTrunk.cpp): nodes that light up with transcends, and behind the gate with depth.
    static int TrunkLit();  // star nodes, 0 to 5
    static int DepthLit() { return State.gate ? Clamp(State.depthLit, 0, int(DepthLevels.size())) : 0; }
    static int LitSegments() { return TrunkLit() + DepthLit(); }
    static bool TrunkIsLit(const TrunkDef& node);
    static bool TrunkLitId(std::string_view id);
    static bool DoorBlocks(const TrunkDef* node);
    static bool NextTranscendLightsSegment();
    static int DepthReached(int depth);
    static bool Gate() { return State.gate; }
    static Vis GateNow();
    static bool CanBreakGate() { return GateNow() == Vis::Open && State.stars > 0; }
    static bool TryBreakGate();

    // The nodes of the skill tree that a cycle bought, in order, one entry a rank. The tree may buy the last cycle's path again:
    // at a press, by itself, and in the middle of a run.
    static void RecordPurchase(std::string_view id);
    static const std::vector<std::string>& LastPath() { return State.lastPath; }
    static std::string LastBoughtId() { return State.path.empty() ? std::string() : State.path.back(); }
    static bool RetraceUnlocked() { return State.count > 0; }
    static bool AutoTreeUnlocked() { return State.count > 1; }
    static bool AutoTree() { return AutoTreeUnlocked() && State.autoTree; }
    static void SetAutoTree(bool on);
    static bool FlowingTree();

    static void ResetStatics();

private:
    static void LightDepth();
};

} // namespace Marrowvane
