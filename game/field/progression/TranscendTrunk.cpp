// What of the trunk is lit.

#include "progression/TranscendSystem.h"

#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"

namespace Marrowvane {

// No node means nothing in the way, so callers may pass a failed lookup.
bool TranscendSystem::DoorBlocks(const TrunkDef* node) { return node && !node->door.empty() && !VoidDoors::IsCleared(node->door); }

// A star node for each transcend, as far as no closed door stands in between. Older saves keep what they had before the doors.
int TranscendSystem::TrunkLit() {
    const int transcends = std::min(State.count, CountSegments);
    if (State.gate) return transcends;
    // The first blocked node ends the count, which needs the star nodes in rising order. With
    // three transcends, no grant and a closed door at star 2, one node is lit.
    for (const TrunkDef& node : Trunk)
        if (node.star > State.trunkGrant && node.star <= transcends && DoorBlocks(&node)) return node.star - 1;
    return transcends;
}

bool TranscendSystem::NextTranscendLightsSegment() {
    // Fewer lit nodes than transcends means that a door already holds one back, and a further
    // transcend would light nothing.
    if (State.gate || State.count >= CountSegments || TrunkLit() < State.count) return false;
    // The star nodes stand first in Trunk, so index `count` is the node of the next transcend.
    return !DoorBlocks(&Trunk[std::size_t(State.count)]);
}

bool TranscendSystem::TrunkIsLit(const TrunkDef& node) {
    if (node.star > 0) return TrunkLit() >= node.star;
    if (node.gate) return State.gate;
    // A depth node's place is the number of levels up to its own depth. With levels at 10, 20 and
    // 30, the node at 20 needs two lit.
    return DepthReached(node.depth) <= DepthLit();
}

bool TranscendSystem::TrunkLitId(std::string_view id) {
    const TrunkDef* node = TrunkById(id);
    return node && TrunkIsLit(*node);
}

// --- Depth ---

int TranscendSystem::DepthReached(int depth) { return int(std::upper_bound(DepthLevels.begin(), DepthLevels.end(), depth) - DepthLevels.begin()); }

// Goes on from what is lit and takes nothing back. It stops at the first closed door, and deeper
// nodes wait behind it.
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
    // LightDepth counts on from this number, so it must be zeroed first. Depth that was reached
    // before the gate broke then lights up at once.
    State.depthLit = 0;
    --State.stars;
    LightDepth();
    VoidPerks::Refresh();
    Changed();
    return true;
}

} // namespace Marrowvane
