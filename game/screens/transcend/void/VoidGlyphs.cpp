#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {
namespace {

using Picture = std::array<std::string_view, 5>;

// In the order of TranscendBoard::Glyph.
constexpr Picture Branches[] = {
    {},
    {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."},  // Gem
    {"#.#.#", ".....", ".#.#.", ".....", "#.#.#"},  // Rain
    {"..#..", ".###.", "#.#.#", "..#..", "..#.."},  // Arrow
    {"#.#.#", "#####", "#####", ".....", "#####"},  // Crown
    {"#.#.#", "#.#.#", "#####", "#.#.#", "#.#.#"},  // Rack
    {"#####", "#...#", "#.#.#", "#...#", "#####"},  // M5
    {"..#..", "..#..", "#####", "..#..", "..#.."},  // M6
    {".###.", "#...#", "#####", "#####", ".###."},  // Jar
    {".#.#.", ".#.#.", "#####", "#####", ".###."},  // Hand
    {"#...#", ".#.#.", "..#..", "..#..", ".###."},  // Sprout
    {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."},  // Rift
    {".....", ".###.", ".###.", ".###.", "....."},  // Dot
    {"..#..", ".###.", "#####", ".###.", "..#.."},  // Gem2
    {".###.", "#...#", "#...#", "#...#", ".###."},  // Ring
    {"#...#", "#...#", "#...#", "##.##", ".###."},  // Magnet
    {"#.#.#", ".###.", "..#..", ".###.", "#.#.#"},  // Grab
    {"#.#.#", "#.#.#", "#####", "..#..", "..#.."},  // Fork
};

} // namespace

VoidGlyphs::Rows VoidGlyphs::Of(const TranscendBoard::BranchDef& branch) { return Branches[int(branch.picture)]; }

VoidGlyphs::Rows VoidGlyphs::Numeral(const TranscendBoard::DoorDef& door) {
    static constexpr Picture Numerals[] = {
        {"..#..", "..#..", "..#..", "..#..", "..#.."},
        {".#.#.", ".#.#.", ".#.#.", ".#.#.", ".#.#."},
        {"#.#.#", "#.#.#", "#.#.#", "#.#.#", "#.#.#"},
        {"#.#.#", "#.#.#", "#.#.#", "#..#.", "#..#."},
    };
    return Numerals[&door - TranscendBoard::Doors.data()];
}

} // namespace Marrowvane
