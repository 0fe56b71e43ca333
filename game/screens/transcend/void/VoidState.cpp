#include "transcend/void/VoidState.h"

#include "kit/UiMotion.h"
#include "transcend/stage/TranscendStage.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using System = TranscendSystem;

} // namespace

double VoidState::Since(std::string_view id) const {
    constexpr double LongAgo = 99;
    const auto found = boughtAt.find(id);
    return found == boughtAt.end() ? LongAgo : now - found->second;
}

bool VoidState::Flashes(std::string_view id) const { return Since(id) < FlashSeconds && TranscendStage::Flash(); }

bool VoidState::IsNew(const Board::TrunkDef& node) const {
    return node.star > 0 && node.star <= newSegment && node.star >= (newSegmentFrom > 0 ? newSegmentFrom : newSegment);
}

double VoidState::SinceLit(const Board::TrunkDef& node) const { return rise.Started() && rise.Lights(node) ? now - rise.LightsAt(node) : Since(node.id); }

bool VoidState::ShownLit(const Board::TrunkDef& node) const {
    if (IsNew(node) && NewWait()) return false;
    if (rise.Lights(node)) return rise.Started() && now >= rise.LightsAt(node);
    return System::TrunkIsLit(node);
}

VoidState::NodeLook VoidState::LookOf(const Board::TrunkDef& node) const {
    if (ShownLit(node)) return NodeLook::Lit;
    if (node.star > 0 && IsNew(node)) return NodeLook::Next;
    const auto firstUnlitDepth = std::ranges::find_if(Board::Trunk, [this](const Board::TrunkDef& other) { return other.depth > 0 && !ShownLit(other); });
    const bool next = node.star > 0 ? node.star == System::TrunkLit() + 1 && !NewWait() : System::Gate() && &node == &*firstUnlitDepth;
    if (next) return System::DoorBlocks(&node) ? NodeLook::Blocked : NodeLook::Next;
    return node.depth > 0 && System::Gate() ? NodeLook::Open : NodeLook::Far;
}

int VoidState::Sway() const {
    constexpr double Period = 2.8;
    return UiMotion::Reduced() ? 0 : RoundToInt(std::sin(now * 2 * double(Pi) / Period));
}

} // namespace Marrowvane
