#pragma once

#include "kit/TexelBuffer.h"

#include <optional>
#include <vector>

namespace Marrowvane {

class LevelTable;

// A cycle as a drill core: a column for each lap of the level table, in it a stratum for each level, and a fork that drills
// down through them.
class SettleCore {
public:
    SettleCore(const LevelTable& table, int depth, int previousBest, bool solid);  // solid: only bosses were fought

    // How far it is. Moments are those of the clock.
    float clock = 0, drilled = 0;  // seconds, levels
    std::optional<float> drillEnd, crossedAt;
    bool folding = false;
    int paid = -1;  // the last level whose boss was paid

    void CentreOn(int x) { left = RoundToInt(float(x) - float(Width()) / 2); }
    void Draw(TexelBuffer& to);

    int Columns() const { return columns; }
    int ColumnWidth() const { return width; }
    static constexpr int Top = 52, Height = 248;
    TexelPoint Entry() const { return {left + width / 2, Top - 1}; }  // above the first column
    TexelPoint BesideLevel(int level) const { return {ColumnX(level / lap) + width + 1, LevelBottom(level)}; }
    TexelPoint ReachStart() const { return {ColumnX(columns - 1) + width + 1, ForkAt(float(depth)).row}; }
    int ReachEnd() const { return ColumnX(columns - 1) + width + 12; }

private:
    struct Place { int column, row; };
    Place ForkAt(float level) const;
    int Width() const { return columns * width + (columns - 1) * gap; }
    int ColumnX(int column) const { return left + column * (width + gap); }
    int LevelTop(int level) const;
    int LevelBottom(int level) const;
    int GroupOf(int level) const;
    bool IsBoss(int level) const;

    void DrawColumn(TexelBuffer& to, int column, int bottom);
    void DrawLevel(TexelBuffer& to, int level, int x, int bottom);
    void DrawWalls(TexelBuffer& to, int column) const;
    void DrawPreviousBest(TexelBuffer& to, int lastShown) const;
    void DrawFork(TexelBuffer& to, Place at) const;

    const LevelTable& table;
    int lap, depth, previousBest;
    bool solid;
    int columns, width, gap, left = 0;
    std::vector<float> revealedAt;  // each level; −1 before
};

} // namespace Marrowvane
