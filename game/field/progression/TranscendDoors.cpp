// What of the trunk is lit, and the doors beside it.

#include "persistence/PlayLog.h"
#include "progression/TranscendSystem.h"

namespace Marrowvane {

// A star node for each transcend, as far as no closed door stands in between. Older saves keep what they had before the doors.
int TranscendSystem::TrunkLit() {
    // With four transcends, no grant and the door before s3 still blocking, the answer is 2; a
    // trunkGrant of 3 skips that door and gives 4. Once the gate is broken, doors no longer hold
    // star nodes back.
    const int transcends = std::min(State.count, CountSegments);
    if (State.gate) return transcends;
    for (const TrunkDef& node : Trunk)
        if (node.star > State.trunkGrant && node.star <= transcends && DoorBlocks(&node)) return node.star - 1;
    return transcends;
}

bool TranscendSystem::NextTranscendLightsSegment() {
    // If fewer nodes are lit than there were transcends, a door already holds the trunk. The test
    // of the count also keeps the index below within the star nodes.
    if (State.gate || State.count >= CountSegments || TrunkLit() < State.count) return false;
    return !DoorBlocks(&Trunk[std::size_t(State.count)]);
}

bool TranscendSystem::TrunkIsLit(const TrunkDef& node) {
    if (node.star > 0) return TrunkLit() >= node.star;
    if (node.gate) return State.gate;
    // Turns the node's depth into its position: depth 150 is the third level, so it is lit from
    // depthLit 3 on.
    return DepthReached(node.depth) <= DepthLit();
}

bool TranscendSystem::TrunkLitId(std::string_view id) {
    const TrunkDef* node = TrunkById(id);
    return node && TrunkIsLit(*node);
}

// --- Depth ---

int TranscendSystem::DepthReached(int depth) { return int(std::upper_bound(DepthLevels.begin(), DepthLevels.end(), depth) - DepthLevels.begin()); }

// Lights depth nodes in order up to the best depth and stops at the first one whose door blocks.
// Starting from the present number means that lit nodes never go out here.
void TranscendSystem::LightDepth() {
    int lit = std::max(0, State.depthLit);
    while (lit < DepthReached(State.bestDepth) && !DoorBlocks(DepthNode(lit))) ++lit;
    State.depthLit = lit;
}

TranscendSystem::Vis TranscendSystem::GateNow() {
    if (State.gate) return Vis::Owned;
    if (TrunkLit() < CountSegments) return Vis::Hidden;
    return DoorBlocks(TrunkById("gate")) ? Vis::Locked : Vis::Open;
}

bool TranscendSystem::TryBreakGate() {
    if (!CanBreakGate()) return false;
    State.gate = true;
    State.depthLit = 0;
    --State.stars;
    // Needs the gate to be set and depthLit at 0 first; depths reached before the gate broke then
    // light at once.
    LightDepth();
    Rebake();
    Changed();
    return true;
}

// --- Doors ---

bool TranscendBoard::DoorDef::Open() const {
    using System = TranscendSystem;
    // All four demands must hold, and a field left at its default asks for nothing: c3 needs the
    // broken gate and two lit depth nodes, but no cleared door.
    return System::TrunkLit() >= needCount && (!needGate || System::Gate()) && System::ClearedCount() >= needCleared && System::DepthLit() >= needDepth;
}

bool TranscendSystem::IsCleared(std::string_view id) { return std::find(State.cleared.begin(), State.cleared.end(), id) != State.cleared.end(); }

bool TranscendSystem::PickNextDoor(std::string_view id) {
    const DoorDef* door = DoorById(id);
    if (!door || !door->Open() || IsCleared(id)) return false;
    // Picking the door that is already chosen takes the choice back.
    State.nextDoor = State.nextDoor == id ? std::string_view() : id;
    Changed();
    return true;
}

const TranscendSystem::DoorDef* TranscendSystem::ActiveDoor() { return State.doorGaveUp || State.activeDoor.empty() ? nullptr : DoorById(State.activeDoor); }

bool TranscendSystem::GiveUpDoor() {
    const DoorDef* door = ActiveDoor();
    // A homeward run can't be given up once its phase is above 0.
    if (!door || (Homeward() && State.homeward > 0)) return false;
    State.doorGaveUp = true;
    DoorGoalPending = false;
    PlayLog::RecordEvent("door.giveup." + std::string(door->id), float(State.cycleSeconds));
    Changed();
    return true;
}

const DoorRecord* TranscendSystem::RecordOf(std::string_view id) {
    for (const DoorRecord& record : State.doorRecords) if (record.id == id) return &record;
    return nullptr;
}

DoorRecord& TranscendSystem::EnsureRecord(std::string_view id) {
    // Adding a record can move the others in memory, so references and pointers from earlier calls
    // must not be kept across this one.
    for (DoorRecord& record : State.doorRecords) if (record.id == id) return record;
    return State.doorRecords.emplace_back(DoorRecord{std::string(id), 0, 0});
}

void TranscendSystem::SetHomeward(int phase, int seed, int pieces) {
    State.homeward = phase;
    State.homewardSeed = seed;
    State.homewardPieces = pieces;
    Changed();
}

} // namespace Marrowvane
