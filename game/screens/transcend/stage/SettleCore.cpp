/*
 * Draws the levels of a run as columns of patterned strata, drilled from the top down. The
 * constructor settles the layout from the depth; after that the caller moves the public figures,
 * such as clock, drilled and drillEnd, and Draw turns them into texels. ForkAt maps progress in
 * levels to a column and a row, and that place decides how much of a column shows. Drawing changes
 * state: when a level is first drawn, its moment is kept in revealedAt, from which its flash
 * fades.
 */
#include "transcend/stage/SettleCore.h"

#include "engine/core/Ease.h"
#include "run/LevelTable.h"
#include "transcend/stage/TranscendStage.h"

namespace Marrowvane {
namespace {

constexpr float FreshSeconds = 0.35f, LineSeconds = 0.15f;

// What the strata are made of, by the level's group. Two of them are specks without an order.
constexpr int Patterns = 16, Sand = 13, Dust = 15;
// Looked up by group number, so the order counts. The two empty ones must stay in place; StrataAt
// answers for them before it would take a remainder by zero rows.
const std::vector<std::string_view> Strata[Patterns] = {
    {"......", "..#...", "......", ".....#", "......", "#....."},
    {"#...", ".#..", "..#.", "...#"},
    {"......", ".##...", "#..#..", ".##...", "......", "....#."},
    {"#...#", ".#.#.", "..#..", ".#.#.", "#...#"},
    {"#.....", "......", "...#..", "......"},
    {"######", "......", "......"},
    {"#...#.", ".#.#..", "..#...", "......"},
    {"######", "#.....", "#.....", "#....."},
    {"##....", "..##..", "....##"},
    {"######", "#.....", "######", "...#.."},
    {"##..", "##..", "....", "...."},
    {".#...", "###..", ".#...", ".....", "....."},
    {"##..", "##..", "..##", "..##"},
    {},
    {"..#...", ".#.#..", "#...#.", ".#.#..", "..#...", "......"},
    {},
};

bool StrataAt(int group, int x, int y) {
    if (group == Dust) return TT::H2(x + 91, y + 17) < 0.035f;
    if (group == Sand) return TT::H2(3 * x + 7, 5 * y + 1) < 0.28f;
    // Repeats by the canvas position, not the level's, so neighbouring levels of one group join
    // without a seam.
    const std::vector<std::string_view>& rows = Strata[group];
    const std::string_view row = rows[std::size_t(Mod(y, int(rows.size())))];
    return row[std::size_t(Mod(x, int(row.size())))] == '#';
}

constexpr std::string_view Fork[] = {"..#..", "..#..", "..#..", "..#..", ".###.", "#####", "#.#.#", "#.#.#", "#.#.#"};

} // namespace

// The members are set in the order of the header, as columns needs lap, and width and gap need
// columns. Rounded up, 120 levels in laps of 50 make 3 columns, 24 wide and 8 apart.
SettleCore::SettleCore(const LevelTable& levels, int reached, int best, bool onlyBosses)
    : table(levels), lap(std::max(1, levels.Count())), depth(reached), previousBest(best), solid(onlyBosses),
      columns(std::max(1, (reached + lap - 1) / lap)), width(columns < 5 ? 24 : columns < 9 ? 16 : 8), gap(columns < 9 ? 8 : 4),
      revealedAt(std::size_t(reached), -1.f) {}

// Rounded from the top of the column each time, so errors don't add up: with 50 levels a lap,
// level 10 begins at 52 + round(49.6) = 102.
int SettleCore::LevelTop(int level) const { return Top + RoundToInt(double(level % lap) * Height / lap); }
// Shares its edge with the next level's top. The last of a lap can't, since LevelTop wraps there
// to the top of the next column.
int SettleCore::LevelBottom(int level) const { return (level + 1) % lap == 0 ? Top + Height : LevelTop(level + 1); }

int SettleCore::GroupOf(int level) const {
    const LevelDef* def = table.Get(level % lap);
    return def ? Mod(def->groupIndex, Patterns) : 0;
}

bool SettleCore::IsBoss(int level) const {
    const LevelDef* def = table.Get(level % lap);
    return def && def->isBoss;
}

// At the full depth the fork rests on the bottom of the last level. Without the cap, 50 levels of
// a 50-level lap would send it to a second column that doesn't exist.
SettleCore::Place SettleCore::ForkAt(float at) const {
    const float q = Clamp(at, 0.f, float(depth));
    const int level = std::min(depth - 1, int(q)), top = LevelTop(level);
    const float within = q >= float(depth) ? 1 : q - float(level);
    return {level / lap, top + RoundToInt(within * float(LevelBottom(level) - top))};
}

void SettleCore::Draw(TexelBuffer& to) {
    const Place fork = ForkAt(drilled);
    const bool whole = drillEnd || folding;
    // The frame widens with the fork until the drill ends or the folding begins; then all columns
    // count.
    const int last = whole ? columns - 1 : std::min(columns - 1, fork.column);
    const int frameWidth = ColumnX(last) + width - left + 8;
    to.Rect(left - 4, Top - 4, frameWidth, Height + 8, TT::Ink);
    to.Box(left - 4, Top - 4, frameWidth, Height + 8, TT::Deep, true);
    for (int column = 0; column <= last; ++column) {
        DrawColumn(to, column, column < fork.column ? Top + Height : fork.row);
        DrawWalls(to, column);
    }
    DrawPreviousBest(to, last);
    if (drillEnd) {
        const Vec2 start = ReachStart();
        const float grown = Ease::OutCubic(Clamp01((clock - *drillEnd) / LineSeconds));
        to.Line(start, {start.x + (float(ReachEnd()) - start.x) * grown, start.y}, TT::Paper);
    }
    if (!folding) DrawFork(to, fork);
}

void SettleCore::DrawColumn(TexelBuffer& to, int column, int bottom) {
    for (int level = column * lap; level < std::min(depth, (column + 1) * lap) && LevelTop(level) < bottom; ++level) {
        DrawLevel(to, level, ColumnX(column), bottom);
    }
}

// New strata flash and settle; bosses stay bright.
void SettleCore::DrawLevel(TexelBuffer& to, int level, int x, int bottom) {
    float& revealed = revealedAt[std::size_t(level)];
    if (revealed < 0) revealed = clock;
    const bool boss = IsBoss(level), shaft = boss || !solid;
    // Falls from 1 to 0 in 0.35 s. Compared with BayAt for each texel, it turns the stratum from
    // Mid to Deep bit by bit.
    const float fresh = boss ? 1 : 1 - Clamp01((clock - revealed) / FreshSeconds);
    const int group = GroupOf(level), hole = std::min(width - 4, 6), holeX = x + (width - hole) / 2, end = std::min(LevelBottom(level), bottom);
    for (int y = LevelTop(level); y < end; ++y) {
        for (int px = x + 1; px < x + width - 1; ++px) {
            if (shaft && px >= holeX && px < holeX + hole) continue;
            if (StrataAt(group, px, y)) to.Plot(px, y, TT::BayAt(px, y) < fresh ? TT::Mid : TT::Deep);
        }
        if (!shaft) continue;
        to.Plot(holeX - 1, y, TT::Deep);
        to.Plot(holeX + hole, y, TT::Deep);
    }
    // The floor waits until the fork is through the level.
    if (end < LevelBottom(level)) return;
    if (boss) to.Rect(x, end - 1, width, 1, level > paid ? TT::Paper : TT::Mid);
    else if (GroupOf(level + 1) != group) to.Rect(x + 1, end - 1, width - 2, 1, TT::Deep);
}

void SettleCore::DrawWalls(TexelBuffer& to, int column) const {
    const int x = ColumnX(column);
    to.Rect(x, Top, 1, Height, TT::Deep);
    to.Rect(x + width - 1, Top, 1, Height, TT::Deep);
    to.Rect(x, Top - 1, width, 1, column == 0 ? TT::Mid : TT::Deep);
    to.Rect(x, Top + Height, width, 1, TT::Deep);
    // Links the middle of the column before to the middle of this one.
    if (column > 0) to.Rect(x - gap - width / 2, Top - 2, width + gap, 1, TT::Deep);
    // What the last lap didn't reach.
    if (column < columns - 1 || !drillEnd || depth % lap == 0) return;
    for (int y = LevelTop(depth); y < Top + Height; ++y)
        for (int px = x + 1; px < x + width - 1; ++px)
            if ((px + y) % 4 == 0) to.Plot(px, y, TT::Deep);
}

void SettleCore::DrawPreviousBest(TexelBuffer& to, int lastShown) const {
    // The best is a count, so its last level is one less; nothing shows until the column of that
    // level does.
    if (previousBest <= 0 || (previousBest - 1) / lap > lastShown) return;
    const int x = ColumnX((previousBest - 1) / lap), y = LevelBottom(previousBest - 1) - 1;
    const bool crossed = crossedAt.has_value();
    to.Line({float(x - 3), float(y)}, {float(x + width + 2), float(y)}, crossed ? TT::Paper : TT::Mid, true);
    if (crossed) TranscendStage::Pop(to, x + width / 2, y, 3, double(clock - *crossedAt));
}

void SettleCore::DrawFork(TexelBuffer& to, Place at) const {
    const int x = ColumnX(at.column) + width / 2, y = at.row - int(std::size(Fork)) / 2;
    // Four shifted copies in Ink give the fork an edge against the strata; they must come before
    // the Paper one.
    for (int dx : {-1, 1}) to.Glyph(Fork, x + dx, y, TT::Ink);
    for (int dy : {-1, 1}) to.Glyph(Fork, x, y + dy, TT::Ink);
    to.Glyph(Fork, x, y, TT::Paper);
}

} // namespace Marrowvane
