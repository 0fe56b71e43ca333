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
// the board of the void; what is owned there multiplies the next cycle and bends its rules. All of it lives in one record.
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
    static void Split(std::string_view id);  // times a moment, once in a cycle
    static bool SplitSeen(std::string_view id);  // in this cycle or the last
    static int FirstBossIndex(const LevelTable* table);
    static double DustForCycle(const LevelTable* table);  // what a transcend would pay now
    struct DustStep { int index; double sum; };  // a boss, and the dust of a cycle that ends with it
    static double DustSteps(const LevelTable* table, int cycleBest, bool first, std::vector<DustStep>* into = nullptr);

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
    static void Leave();                                  // begins the next one
    static inline bool ResumeVoidPending = false;         // the game was closed in the void

    // The nodes of the skill tree that a cycle bought, in order, one entry a rank.
    static void RecordPurchase(std::string_view id);
    static const std::vector<std::string>& LastPath() { return State.lastPath; }
    static std::string LastBoughtId() { return State.path.empty() ? std::string() : State.path.back(); }

    // The trunk (TranscendDoors.cpp).
    static int TrunkLit();  // star nodes, 0 to 5
    static int DepthLit() { return State.gate ? Clamp(State.depthLit, 0, int(DepthLevels.size())) : 0; }
    static int LitSegments() { return TrunkLit() + DepthLit(); }
    static bool TrunkIsLit(const TrunkDef& node);
    static bool TrunkLitId(std::string_view id);
    static bool DoorBlocks(const TrunkDef* node) { return node && !node->door.empty() && !IsCleared(node->door); }
    static bool NextTranscendLightsSegment();
    static int DepthReached(int depth);
    enum class Vis { Hidden, Locked, Open, Owned };  // of the gate and of branches
    static bool Gate() { return State.gate; }
    static Vis GateNow();
    static bool CanBreakGate() { return GateNow() == Vis::Open && State.stars > 0; }
    static bool TryBreakGate();

    // Doors. One is picked in the void and played in the next cycle, by its own rules.
    static bool IsCleared(std::string_view id);
    static int ClearedCount() { return int(State.cleared.size()); }
    static bool PickNextDoor(std::string_view id);  // the picked one again: none
    static const std::string& NextDoorId() { return State.nextDoor; }
    static const DoorDef* ActiveDoor();
    static bool InAnyDoor() { return ActiveDoor() != nullptr; }
    static bool InDoor(std::string_view id) { return !State.doorGaveUp && State.activeDoor == id; }
    static bool DoorLocksTranscend() { return InAnyDoor(); }
    static bool GiveUpDoor();
    static const DoorRecord* RecordOf(std::string_view id);
    static inline bool DoorGoalPending = false;      // reached: the next commit clears the door
    static inline bool DoorAnnouncePending = false;  // it has just been entered

    // Their rules. They hold until the void is left, for the scene that is still seen.
    static bool ForkOnly() { return RuleDoor(ForkDoor); }
    static bool BossOnly() { return RuleDoor(BossDoor); }
    static bool OneBlade() { return RuleDoor(BladeDoor); }
    static bool Homeward() { return InDoor(HomewardDoor); }

    // How far the way home has come: 0, 1 at the seed, 2 on the return.
    static int HomewardPhase() { return State.homeward; }
    static int HomewardSeed() { return State.homewardSeed; }
    static int HomewardPieces() { return State.homewardPieces; }
    static void SetHomeward(int phase, int seed, int pieces);
    static void ClearHomeward() { State.homeward = 0, State.homewardSeed = -1, State.homewardPieces = 0; }
    static void MarkHomewardCleared() { DoorGoalPending = DoorGoalPending || Homeward(); }

    // Spending (TranscendShop.cpp): stars on branches, dust in the shop.
    static bool Owns(std::string_view id);
    static Vis BranchVis(const BranchDef& branch);
    static bool CanBuy(const BranchDef& branch) { return branch.door.empty() && BranchVis(branch) == Vis::Open && State.stars > 0; }
    static bool TryBuy(const BranchDef& branch);
    static int ShopLevel(std::string_view id);
    static double ShopCost(const ShopDef& item);
    static bool ShopMaxed(const ShopDef& item) { return item.MaxLevel() > 0 && ShopLevel(item.id) >= item.MaxLevel(); }
    static bool CanBuyShop(const ShopDef& item);
    static bool TryBuyShop(const ShopDef& item);
    static bool AnyShopAffordable();
    static const ShopDef* StarGuideCandidate();  // the first star that a new player could buy

    // What is owned, worked out after every change.
    static inline double GoldLayer = 1, DamageLayer = 1;  // on every landing
    static inline double TrunkMultiplier = 1, StarMultiplier = 1;  // parts of them
    static inline float FlightFactor = 1, CursorFactor = 1;
    static inline bool CircleFromStart = false;
    static inline int MergeBreak = 0;  // grades that merging gains
    struct BoardEffect { TreeEffect effect; std::string_view target; float value; int level; bool needTree; };
    static const std::vector<BoardEffect>& Board() { return board; }  // what it adds to the skill tree
    static inline int BoardVersion = 0;
    static double TrunkMultiplierAt(int segments) { return segments < 1 ? 1 : 5.0 * segments; }
    static double WeightMultiplier() { return ShopLevel("weight") > 0 ? 1 + 0.3 * State.count : 1; }
    static double NextCycleMultiplier();
    static double StarMultiplierThrough(const ShopDef* star);  // of all up to this one

    // Perks.
    static std::int64_t StartJam() { return TrunkLitId(FourthStar) ? 30000 : TrunkLitId(ThirdStar) ? 3000 : 0; }
    static bool KeepRelics() { return TrunkLitId(ThirdStar); }
    static int TicketMultiplier() { return (TrunkLitId(FirstStar) ? 2 : 1) * (TrunkLitId(FifthStar) ? 2 : 1); }
    static bool RoyalBoons() { return Owns("royal"); }
    static int UpgradeCapBonus() { return 3 * LitSegments() + 10 * ShopLevel("upcap"); }
    static int MultCapBonus() { return 2 * LitSegments() + 5 * ShopLevel("cap"); }
    static double HoneyFinal() { return 1 + 0.5 * ShopLevel("honey"); }
    static float RackMult() { return Owns("rack") ? 2 : IsCleared(ForkDoor) ? 1.5f : 1; }
    static double KingBossFactor() { return IsCleared(BossDoor) ? 2 : 1; }
    static bool ShopHand() { return Owns("shopHand"); }
    static bool ConsumeShopHandArm();  // true once, when the shop may begin to buy by itself
    static bool FieldHand() { return Owns("fieldHand"); }
    static bool RiftOwned() { return Owns("rift"); }
    static bool ForkOwned() { return Owns("fork"); }
    static bool GrabOwned() { return Owns("grab"); }
    static bool MagnetOwned() { return Owns("magnet"); }

    // The skill tree may buy the last cycle's path again: at a press, by itself, and in the middle of a run.
    static bool RetraceUnlocked() { return State.count > 0; }
    static bool AutoTreeUnlocked() { return State.count > 1; }
    static bool AutoTree() { return AutoTreeUnlocked() && State.autoTree; }
    static void SetAutoTree(bool on);
    static bool FlowingTree() { return IsCleared(BladeDoor) && AutoTree(); }
    static bool MidRunTree() { return FlowingTree(); }

    static void ResetStatics();

private:
    static bool RuleDoor(std::string_view id) { return sceneRules ? *sceneRules == id : InDoor(id); }
    static DoorRecord& EnsureRecord(std::string_view id);
    static void LightDepth();
    static void Rebake();
    static double StarProduct(const ShopDef* last);

    static inline std::optional<std::string> sceneRules;  // the door that ended with the scene; empty: none
    static inline std::vector<BoardEffect> board;
};

} // namespace Marrowvane
