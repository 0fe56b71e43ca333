/*
 * Paints the one texture that flying numbers are drawn from, and tells where each glyph and badge
 * lies on it. Paint fills a new texture from patterns held as text: PaintGlyph adds an outline to
 * a letter, PaintBadge colours the two badges. Uv and BadgeUv find their rectangles through the
 * same CellOf and BadgeX that the painters use, so a change of layout there moves both together.
 * Patterns are written from the top down while texel rows count from the bottom up, which is why
 * both painters turn y over.
 */
#include "effects/NumberGlyphs.h"

#include <array>

namespace Marrowvane {
namespace {

// The 30 glyphs, eight to a row, fill four rows of 10 texels, and the lowest 10 of the 50 are left
// for the badges. A 33rd glyph would land on them.
constexpr int Columns = 8, Width = Columns * NumberGlyphs::CellWidth, Height = 50, GlyphWidth = 5, GlyphHeight = 7;
constexpr int BadgeX[] = {0, 12};  // in the lowest rows
constexpr Color32 Lit{255, 255, 255}, Outline{38, 8, 8};

// In the order of Charset, each with seven rows of five characters. A list that is too short still
// compiles, but PaintGlyph would then read past the end of an empty view.
constexpr std::array<std::string_view, NumberGlyphs::Charset.size()> Glyphs{
    ".###.#...##..###.#.###..##...#.###.", "..#...##....#....#....#....#...###.", ".###.#...#....#...#...#...#...#####",
    "#####...#...##.....#....##...#.###.", "...#...##..#.#.#..#.#####...#....#.", "######....####.....#....##...#.###.",
    "..##..#...#....####.#...##...#.###.", "#####....#...#...#...#....#....#...", ".###.#...##...#.###.#...##...#.###.",
    ".###.#...##...#.####....#...#..##..", "..........................##...##..", "...............#####...............",
    "#...##..#.#.#..##...#.#..#..#.#...#", "#...###.###.#.##.#.##...##...##...#", "####.#...##...#####.#...##...#####.",
    "#####..#....#....#....#....#....#..", ".###.#...##...##...##.#.##..#..##.#", "...........###.....#.#####...#.####",
    "..#........##....#....#....#...###.", "..........#...#.#.#...#...#.#.#...#", ".#####....#.....###.....#....#####.",
    "..........####.#...#####.#....#....", ".......#....#..#####..#....#.......", ".###.#...##...##...##...##...#.###.",
    "...........###.#....#....#...#.###.", "#...###..##.#.##..###...##...##...#", "...........###.#...##...##...#.###.",
    "####.#...##...##...##...##...#####.", "#...##...##...##...##...##...#.###.", "...........###.#...#######.....###.",
};

// A knife that bites; letters pick from the palette.
constexpr std::array<std::string_view, 10> Badge{
    "..........", "..aabccde.", "...ab#fge.", "..ha#iffd.", "...#iii#c.", "..#jki#bb.", ".#ljj#aaa.", ".#ml#.h.a.", "#n##......", ".#........",
};
constexpr std::array<Color32, 14> Crit{{
    {235, 77, 32}, {245, 96, 53}, {251, 156, 92}, {255, 185, 103}, {255, 224, 124}, {205, 235, 234}, {225, 249, 249},
    {230, 66, 19}, {173, 213, 211}, {116, 190, 187}, {150, 207, 204}, {255, 172, 57}, {225, 106, 25}, {197, 87, 12},
}};
constexpr std::array<Color32, 14> SuperCrit{{
    {211, 55, 225}, {228, 91, 240}, {249, 111, 216}, {255, 133, 202}, {255, 143, 172}, {205, 235, 234}, {225, 249, 249},
    {194, 20, 207}, {173, 213, 211}, {116, 190, 187}, {150, 207, 204}, {255, 172, 57}, {225, 106, 25}, {197, 87, 12},
}};

struct Cell { int x, y; };
// Glyph 10, the point, is in column 2 of the second row from the top: x = 16, y = 50 - 20 = 30.
Cell CellOf(int glyph) { return {glyph % Columns * NumberGlyphs::CellWidth, Height - (glyph / Columns + 1) * NumberGlyphs::CellHeight}; }
Rect Share(int x, int y, int width, int height) { return {float(x) / Width, float(y) / Height, float(width) / Width, float(height) / Height}; }

void PaintGlyph(Texture& texture, int glyph) {
    const Cell cell = CellOf(glyph);
    const std::string_view rows = Glyphs[std::size_t(glyph)];
    // Places outside the pattern count as unlit, so the loops below may ask beyond its edges.
    const auto lit = [&](int x, int y) { return x >= 0 && y >= 0 && x < GlyphWidth && y < GlyphHeight && rows[std::size_t(y * GlyphWidth + x)] == '#'; };
    for (int y = -1; y <= GlyphHeight; ++y)
        for (int x = -1; x <= GlyphWidth; ++x) {
            bool beside = false;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) beside |= lit(x + dx, y + dy);
            // Pattern rows -1 to 7 go to cell.y + 8 down to cell.y, columns -1 to 5 to cell.x up
            // to cell.x + 6. The cell's top row and last column stay unpainted.
            if (beside) texture.Pixels()[std::size_t((cell.y + 7 - y) * Width + cell.x + 1 + x)] = lit(x, y) ? Lit : Outline;
        }
}

void PaintBadge(Texture& texture, bool superCrit) {
    for (int y = 0; y < NumberGlyphs::BadgeSize; ++y)
        for (int x = 0; x < NumberGlyphs::BadgeSize; ++x) {
            // Both badges share one pattern, except for a single texel in the second row that is d
            // instead of c.
            const char code = superCrit && y == 1 ? "..aabcdde."[x] : Badge[std::size_t(y)][std::size_t(x)];
            if (code == '.') continue;
            const std::size_t at = std::size_t((NumberGlyphs::BadgeSize - 1 - y) * Width + BadgeX[superCrit] + x);
            // The distance from a is the place in the palette: f takes entry 5. A letter after n
            // would be past its 14 entries.
            texture.Pixels()[at] = code == '#' ? Color32(0, 0, 0) : (superCrit ? SuperCrit : Crit)[std::size_t(code - 'a')];
        }
}

} // namespace

Texture* NumberGlyphs::Paint() {
    Texture* texture = Texture::Create(Width, Height);
    texture->name = "NumberGlyphs";
    for (int glyph = 0; glyph < int(Glyphs.size()); ++glyph) PaintGlyph(*texture, glyph);
    for (const bool superCrit : {false, true}) PaintBadge(*texture, superCrit);
    texture->Apply(true);
    return texture;
}

Rect NumberGlyphs::Uv(int glyph) {
    const Cell cell = CellOf(glyph);
    return Share(cell.x, cell.y, CellWidth, CellHeight);
}

Rect NumberGlyphs::BadgeUv(bool superCrit) { return Share(BadgeX[superCrit], 0, BadgeSize, BadgeSize); }

} // namespace Marrowvane
