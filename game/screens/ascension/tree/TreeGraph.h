#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

class SkillTreeSystem;
struct TreeNodeDef;

// How a node of the skill tree shows itself.
enum class TreeNodeState {
    Hidden,
    Adjacent,  // a goal that can't be bought yet
    Open,      // for sale, jam aside
    Maxed,
    Past,      // maxed, in a ring that the player has left behind
};

// What the tree's screen makes of the model: which nodes it shows, and how. Nodes are told by their place in the tree's list.
class TreeGraph {
public:
    static constexpr int DepthUnreachable = 99;

    void BuildMilestoneGraph(const std::vector<const TreeNodeDef*>& nodes);

    // After every change of the model: first this, then the states can be asked for …
    void Update(const SkillTreeSystem& tree);
    TreeNodeState StateOf(const TreeNodeDef& node, const SkillTreeSystem& tree) const;
    const TreeNodeDef* NextKey() const { return nextKey; }  // the player's next goal
    int Depth(int node) const { return depth[std::size_t(node)]; }  // layers of requirements that aren't met
    bool Folded(int tier) const { return tier >= 0 && tier < int(foldedTier.size()) && foldedTier[std::size_t(tier)]; }
    // … and with the states the passages: hidden nodes through which a shown chain runs.
    void ComputePassages(const std::vector<TreeNodeState>& states);
    bool IsPassage(int node) const { return passage[std::size_t(node)]; }

    const std::vector<int>& Order() const { return topoOrder; }  // each node after all that it needs

private:
    void ComputeFoldedTiers(const SkillTreeSystem& tree);
    void ComputeDepths(const SkillTreeSystem& tree);

    std::vector<const TreeNodeDef*> nodes;
    std::vector<int> topoOrder, depth;
    std::vector<char> foldedTier, passage;
    const TreeNodeDef* nextKey = nullptr;
};

} // namespace Marrowvane
