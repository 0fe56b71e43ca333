/*
 * Looks up pictures of five by five texels, written as strings, for branches and for doors. Both
 * lookups hand out views of constant tables, so nothing is copied and the rows stay valid.
 */
#include "transcend/void/VoidGlyphs.h"

#include "Engine.h"

namespace Marrowvane {
namespace {

using Picture = std::array<std::string_view, 5>;

struct BranchPicture {
    TranscendBoard::Glyph glyph;
    Picture rows;
};
using enum TranscendBoard::Glyph;
// Of uses the glyph's value as the index here, unchecked, so the rows have to follow the order of
// the enum. None has five empty rows.
constexpr BranchPicture Branches[] = {
    {None, {}},
    {Gem, {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."}},
    {Rain, {"#.#.#", ".....", ".#.#.", ".....", "#.#.#"}},
    {Arrow, {"..#..", ".###.", "#.#.#", "..#..", "..#.."}},
    {Crown, {"#.#.#", "#####", "#####", ".....", "#####"}},
    {Rack, {"#.#.#", "#.#.#", "#####", "#.#.#", "#.#.#"}},
    {M5, {"#####", "#...#", "#.#.#", "#...#", "#####"}},
    {M6, {"..#..", "..#..", "#####", "..#..", "..#.."}},
    {Jar, {".###.", "#...#", "#####", "#####", ".###."}},
    {Hand, {".#.#.", ".#.#.", "#####", "#####", ".###."}},
    {Sprout, {"#...#", ".#.#.", "..#..", "..#..", ".###."}},
    {Rift, {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."}},
    {Dot, {".....", ".###.", ".###.", ".###.", "....."}},
    {Gem2, {"..#..", ".###.", "#####", ".###.", "..#.."}},
    {Ring, {".###.", "#...#", "#...#", "#...#", ".###."}},
    {Magnet, {"#...#", "#...#", "#...#", "##.##", ".###."}},
    {Grab, {"#.#.#", ".###.", "..#..", ".###.", "#.#.#"}},
    {Fork, {"#.#.#", "#.#.#", "#####", "..#..", "..#.."}},
};
static_assert(Enum::InOrder(Branches, &BranchPicture::glyph), "a glyph without its row, or in another's place");

} // namespace

VoidGlyphs::Rows VoidGlyphs::Of(const TranscendBoard::BranchDef& branch) { return Branches[int(branch.picture)].rows; }

VoidGlyphs::Rows VoidGlyphs::Numeral(const TranscendBoard::DoorDef& door) {
    static constexpr Picture Numerals[] = {
        {"..#..", "..#..", "..#..", "..#..", "..#.."},
        {".#.#.", ".#.#.", ".#.#.", ".#.#.", ".#.#."},
        {"#.#.#", "#.#.#", "#.#.#", "#.#.#", "#.#.#"},
        {"#.#.#", "#.#.#", "#.#.#", "#..#.", "#..#."},
    };
    // The door's place in Doors picks the picture, found by subtracting addresses: `door` has to
    // be the element itself, not a copy. The third door gives index 2 and so three strokes.
    return Numerals[&door - TranscendBoard::Doors.data()];
}

} // namespace Marrowvane
