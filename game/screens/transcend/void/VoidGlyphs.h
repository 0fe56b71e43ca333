#pragma once

#include "progression/TranscendBoard.h"

#include <array>
#include <span>
#include <string_view>

namespace Marrowvane {

// The smallest pictures of the void, as rows of '#'.
struct VoidGlyphs {
    using Rows = std::span<const std::string_view>;
    static constexpr std::array<std::string_view, 7> Dust{"...#...", "...#...", "..###..", "#######", "..###..", "...#...", "...#..."};
    static Rows Of(const TranscendBoard::BranchDef& branch);  // what it brings
    static Rows Numeral(const TranscendBoard::DoorDef& door);
};

} // namespace Marrowvane
