/*
 * Turns the list of levels into groups of earth and computes the texel row where each group and
 * level begins. DepthTable::Build comes first; DepthRows::Of then lays out the rows for one
 * focused group, Blend mixes two such layouts, and At converts a depth into a row.
 */
#include "hud/DepthTable.h"

#include "run/LevelTable.h"

namespace Marrowvane {

namespace {
constexpr float SkyRows = 4, LastRow = 118, LevelRows = 8, BossRows = 11, NearRows = 8, FarRows = 4;
}

// Build appends, so it expects an empty table. Only neighbouring levels with the same index join a
// group, and each level overwrites the group's fruit and boss mark, so the last one decides them.
void DepthTable::Build(const LevelTable& table) {
    for (int i = 0; i < table.Count(); ++i) {
        const LevelDef* level = table.Get(i);
        if (i == 0 || levels.back()->groupIndex != level->groupIndex) groups.push_back({i, i, level->surface});
        levels.push_back(level);
        groupOf.push_back(int(groups.size()) - 1);
        Group& group = groups.back();
        group.last = i;
        group.lastFruit = level->fruit;
        group.hasBoss = level->isBoss;
    }
}

// Levels beyond the lap wrap round, unlike in GroupAt, which clamps: with 20 levels, 25 is asked
// as 5. The table must not be empty.
bool DepthTable::IsBoss(int level) const { return levels[std::size_t(Mod(level, Count()))]->isBoss; }

DepthRows DepthRows::Of(const DepthTable& table, int focus) {
    DepthRows rows;
    float y = SkyRows;
    for (int g = 0; g < int(table.groups.size()); ++g) {
        const DepthTable::Group& group = table.groups[std::size_t(g)];
        // A group out of focus shares a fixed height among its levels: four levels in a neighbour
        // get 8 / 4 = 2 rows each.
        const float even = (std::abs(g - focus) == 1 ? NearRows : FarRows) / float(group.Count());
        rows.groups.push_back(y);
        for (int level = group.first; level <= group.last; ++level) {
            rows.levels.push_back(y);
            y += g != focus ? even : table.IsBoss(level) ? BossRows : LevelRows;
        }
    }
    rows.groups.push_back(y);
    rows.levels.push_back(y);
    // Too long a road is squeezed evenly below the sky. If it ended at row 232, all distances from
    // row 4 would be halved, and row 104 would become 54. A short road is not stretched.
    if (y > LastRow)
        for (std::vector<float>* list : {&rows.groups, &rows.levels})
            for (float& row : *list) row = SkyRows + (row - SkyRows) * (LastRow - SkyRows) / (y - SkyRows);
    return rows;
}

// Both layouts must come from the same table, as the lengths of the target's lists drive the
// loops.
void DepthRows::Blend(const DepthRows& from, const DepthRows& to, float t, DepthRows& result) {
    result = to;
    for (std::size_t i = 0; i < to.groups.size(); ++i) result.groups[i] = Lerp(from.groups[i], to.groups[i], t);
    for (std::size_t i = 0; i < to.levels.size(); ++i) result.levels[i] = Lerp(from.levels[i], to.levels[i], t);
}

// Depths outside the road stay at its first or last row, since both ends of the blend are then the
// same entry.
float DepthRows::At(float depth) const {
    const int level = FloorToInt(depth), last = int(levels.size()) - 1;
    const float top = levels[std::size_t(Clamp(level, 0, last))], bottom = levels[std::size_t(Clamp(level + 1, 0, last))];
    return Lerp(top, bottom, depth - float(level));
}

} // namespace Marrowvane
