#pragma once
#include "Engine.h"

#include <vector>

namespace Marrowvane {

class LevelTable;
struct FruitDef;
struct LevelDef;
struct SurfaceDef;

// One lap of the road as layers of earth: levels in groups that share a surface. A depth of 3.5 is halfway down level 3.
struct DepthTable {
    struct Group {
        int first = 0, last = 0;  // levels
        const SurfaceDef* surface = nullptr;
        const FruitDef* lastFruit = nullptr;
        bool hasBoss = false;
        int Count() const { return last - first + 1; }
    };
    std::vector<const LevelDef*> levels;
    std::vector<Group> groups;
    std::vector<int> groupOf;  // by level

    void Build(const LevelTable& table);
    int Count() const { return int(levels.size()); }
    int GroupAt(int level) const { return groupOf[std::size_t(Clamp(level, 0, Count() - 1))]; }
    bool IsBoss(int level) const;
};

// Where each group and each level begins, in texel rows from the top of the drawer. The group in focus is wide, its
// neighbours are narrow, all others are strips.
struct DepthRows {
    std::vector<float> groups, levels;  // each with one more for the end of the last

    static DepthRows Of(const DepthTable& table, int focus);
    static void Blend(const DepthRows& from, const DepthRows& to, float t, DepthRows& result);
    float At(float depth) const;
    float Top(int group) const { return groups[std::size_t(group)]; }
    float Bottom(int group) const { return groups[std::size_t(group) + 1]; }
    bool Wide(const DepthTable& table, int group) const { return Bottom(group) - Top(group) >= 5 * float(table.groups[std::size_t(group)].Count()); }
};

} // namespace Marrowvane
