/*
 * Holds the fixed tables of the void's board and finds entries in them by id or by depth position.
 * The tables refer to each other by id strings, so a renamed id has to be changed wherever it is
 * used. Lookups return pointers into these constant arrays, which stay valid for the whole run, or
 * null.
 */
#include "progression/TranscendBoard.h"

namespace Marrowvane {

// The order is relied on: the five star nodes must come first, as Trunk[count] is taken for the
// next one, and the depth nodes must rise in step with DepthLevels.
constinit const std::array<TranscendBoard::TrunkDef, 14> TranscendBoard::Trunk{{
    {.id = "s1", .star = 1, .hasSub = true},
    {.id = "s2", .star = 2, .hasSub = true},
    {.id = "s3", .star = 3, .hasSub = true, .door = "c1"},
    {.id = "s4", .star = 4},
    {.id = "s5", .star = 5},
    {.id = "gate", .gate = true, .door = "c2"},
    {.id = "d1", .depth = 100},
    {.id = "d2", .depth = 125},
    {.id = "d3", .depth = 150, .door = "c3"},
    {.id = "d4", .depth = 175},
    {.id = "d5", .depth = 200},
    {.id = "d6", .depth = 225},
    {.id = "d7", .depth = 250},
    {.id = "d8", .depth = 275},
}};

// The third value may name a trunk node, a door or another branch: merge2 hangs on s4 but asks for
// merge1, which hangs on s2.
constinit const std::array<TranscendBoard::BranchDef, 15> TranscendBoard::Branches{{
    {"rift", "s1", "s1", -1, false, Glyph::Rift, {}},
    {"hand", "s1", "s1", 1, false, Glyph::Ring, {}},
    {"hand2", "s1", "hand", 2, false, Glyph::Arrow, {}},
    {"royal", "s2", "s2", -1, false, Glyph::Crown, {}},
    {"c1", "s2", "s2", 1, false, Glyph::None, "c1"},
    {"rack", "s2", "c1", 2, false, Glyph::Rack, {}},
    {"merge1", "s2", "rack", 3, false, Glyph::M5, {}},
    {"merge2", "s4", "merge1", 3, true, Glyph::M6, {}},
    {"magnet", "s3", "s3", -1, false, Glyph::Magnet, {}},
    {"shopHand", "s3", "s3", 1, false, Glyph::Hand, {}},
    {"fieldHand", "s3", "shopHand", 2, false, Glyph::Sprout, {}},
    {"c2", "s4", "s4", -1, false, Glyph::None, "c2"},
    {"grab", "s4", "s4", 1, false, Glyph::Grab, {}},
    {"fork", "gate", "gate", -1, false, Glyph::Fork, {}},
    {"c3", "gate", "gate", 1, false, Glyph::None, "c3"},
}};

constinit const std::array<TranscendBoard::DoorDef, 4> TranscendBoard::Doors{{
    {.id = "c1", .roman = "I", .goalLevel = 40, .needCount = 2},
    {.id = "c2", .roman = "II", .goalLevel = 114, .needCount = 4},
    {.id = "c3", .roman = "III", .goalLevel = 56, .needGate = true, .needDepth = 2},
    {.id = "c4", .roman = "IV", .needCleared = 3, .needDepth = 8},
}};

const TranscendBoard::TrunkDef* TranscendBoard::TrunkById(std::string_view id) { return Find(Trunk, id); }
const TranscendBoard::BranchDef* TranscendBoard::BranchById(std::string_view id) { return Find(Branches, id); }
const TranscendBoard::DoorDef* TranscendBoard::DoorById(std::string_view id) { return Find(Doors, id); }

// Only depth nodes use up the index, so 0 skips the first six entries and gives d1, while 8 or a
// negative index gives null.
const TranscendBoard::TrunkDef* TranscendBoard::DepthNode(int index) {
    for (const TrunkDef& node : Trunk) if (node.depth > 0 && index-- == 0) return &node;
    return nullptr;
}

} // namespace Marrowvane
