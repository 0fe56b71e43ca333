/*
 * Works out which nodes of the skill tree are shown and in what state. The requirements are sorted
 * once so that each node comes after what it needs; that order then serves forwards for the depths
 * and backwards for the passages. After a change of the model, Update must run before StateOf,
 * which reads the goal, folds and depths it stores, and ComputePassages comes last because it
 * needs the finished states.
 */
#include "ascension/tree/TreeGraph.h"

#include "progression/SkillTreeSystem.h"

namespace Marrowvane {

// Each node's index must be its place in this list, since all the tables here are addressed by it.
void TreeGraph::BuildMilestoneGraph(const std::vector<const TreeNodeDef*>& list) {
    nodes = list;
    depth.assign(nodes.size(), 0);
    passage.assign(nodes.size(), 0);
    topoOrder.clear();

    std::vector<std::vector<int>> children(nodes.size());
    std::vector<int> awaited(nodes.size());
    for (const TreeNodeDef* node : nodes)
        for (const NodeRequirement& need : node->requirements) {
            ++awaited[std::size_t(node->index)];
            children[std::size_t(need.node->index)].push_back(node->index);
        }
    for (const TreeNodeDef* node : nodes)
        if (awaited[std::size_t(node->index)] == 0) topoOrder.push_back(node->index);
    // The order is also the queue: it grows while the loop runs, which is why the loop counts
    // positions instead of holding iterators.
    for (std::size_t next = 0; next < topoOrder.size(); ++next)
        for (int child : children[std::size_t(topoOrder[next])])
            if (--awaited[std::size_t(child)] == 0) topoOrder.push_back(child);

    const std::size_t left = nodes.size() - topoOrder.size();
    if (left == 0) return;
    Log::Warning("[SkillTreeWindow] 선행 순환 — 마일스톤 뎁스를 위상 순서로 못 셌다 ({}노드). json의 requires를 확인할 것.", left);
    // Nodes caught in a cycle are still appended, so that they get a depth and a passage mark,
    // though their order among each other means nothing.
    for (const TreeNodeDef* node : nodes)
        if (awaited[std::size_t(node->index)] > 0) topoOrder.push_back(node->index);
}

void TreeGraph::Update(const SkillTreeSystem& tree) {
    nextKey = tree.NextKeyNode();
    ComputeFoldedTiers(tree);
    ComputeDepths(tree);
}

// A tier folds away once it is complete and lies below the next goal.
void TreeGraph::ComputeFoldedTiers(const SkillTreeSystem& tree) {
    int highest = 0;
    for (const TreeNodeDef* node : nodes) highest = std::max(highest, node->tier);
    // The order of the values matters: the maximum below lets one unfinished node outweigh any
    // number of complete ones.
    enum : char { Empty, Complete, Unfinished };
    foldedTier.assign(std::size_t(highest) + 1, Empty);
    for (const TreeNodeDef* node : nodes) {
        if (SkillTreeSystem::HiddenNow(node) || node->tier < 0) continue;
        char& tier = foldedTier[std::size_t(node->tier)];
        tier = std::max(tier, tree.GetLevel(*node) < node->maxLevel ? char(Unfinished) : char(Complete));
    }
    for (int tier = 0; tier <= highest; ++tier) {
        char& folded = foldedTier[std::size_t(tier)];
        // The mark turns into a yes or no here. Empty tiers don't fold, and with no goal left all
        // complete ones do.
        folded = folded == Complete && (!nextKey || tier < nextKey->tier);
    }
}

void TreeGraph::ComputeDepths(const SkillTreeSystem& tree) {
    for (int index : topoOrder) {
        int deepest = 0;
        // An unmet need adds one layer to the depth already found for it: in an unbought chain of
        // three, the depths are 0, 1 and 2. A required level of 0 counts as 1.
        for (const NodeRequirement& need : nodes[std::size_t(index)]->requirements)
            if (tree.GetLevel(*need.node) < std::max(1, need.level))
                deepest = std::max(deepest, std::min(depth[std::size_t(need.node->index)] + 1, DepthUnreachable));
        depth[std::size_t(index)] = deepest;
    }
}

TreeNodeState TreeGraph::StateOf(const TreeNodeDef& node, const SkillTreeSystem& tree) const {
    constexpr int milestoneSight = 2;
    if (SkillTreeSystem::HiddenNow(&node)) return TreeNodeState::Hidden;
    if (tree.GetLevel(node) >= node.maxLevel) return Folded(node.tier) ? TreeNodeState::Past : TreeNodeState::Maxed;
    if (tree.IsUnlocked(&node)) return TreeNodeState::Open;
    // A pending reveal comes before the goal check, so it hides even the next goal.
    if (tree.RevealPending(&node)) return TreeNodeState::Hidden;
    if (&node == nextKey || (node.isMilestone && Depth(node.index) < milestoneSight)) return TreeNodeState::Adjacent;
    return TreeNodeState::Hidden;
}

void TreeGraph::ComputePassages(const std::vector<TreeNodeState>& states) {
    passage.assign(nodes.size(), 0);
    // From the leaves to the roots, so that the marks run through whole chains of hidden nodes.
    for (auto index = topoOrder.rbegin(); index != topoOrder.rend(); ++index) {
        const TreeNodeDef* node = nodes[std::size_t(*index)];
        // A node held back by HiddenNow passes the mark on only if it was marked itself; any other
        // node does so if it is shown.
        if (SkillTreeSystem::HiddenNow(node) ? !IsPassage(*index) : states[std::size_t(*index)] == TreeNodeState::Hidden) continue;
        for (const NodeRequirement& need : node->requirements)
            if (SkillTreeSystem::HiddenNow(need.node)) passage[std::size_t(need.node->index)] = 1;
    }
}

} // namespace Marrowvane
