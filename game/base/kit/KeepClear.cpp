/*
 * Answers with the first reserved area that a rectangle overlaps, in the order in which they were
 * enabled, not with the nearest one.
 */
#include "kit/KeepClear.h"

#include "engine/core/Node.h"

namespace Marrowvane {

Rect KeepClear::Area() const {
    const Rect own = GetNode().WorldRect();
    // The margins are in the node's own units, the rectangle in the world's.
    const float scale = std::abs(GetNode().WorldScale().y);
    return Rect::FromEdges(own.Left(), own.Bottom() - below * scale, own.Right(), own.Top() + above * scale);
}

std::optional<Rect> KeepClear::Under(const Rect& place, Where where, bool vitalOnly) {
    for (const KeepClear* each : all) {
        if (each->where != where || (vitalOnly && !each->vital)) continue;
        if (const Rect area = each->Area(); area.Overlaps(place)) return area;
    }
    return std::nullopt;
}

} // namespace Marrowvane
