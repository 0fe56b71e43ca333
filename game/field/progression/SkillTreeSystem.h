#pragma once

#include "Engine.h"
#include "persistence/IdLevelEntry.h"
#include "progression/SkillTreeDef.h"
#include "progression/TreeBonuses.h"

#include <map>
#include <vector>

namespace Marrowvane {

class AscensionSystem;

// The skill tree: which nodes are owned, and which can be bought. What they give is asked by the getters of TreeBonuses.h.
class SkillTreeSystem final : public Component, public TreeBonuses {
public:
    static inline Ref<SkillTreeSystem> Instance;
    static constexpr std::string_view ForkId = "fork", UpperTarget = "upper";

    Ref<AscensionSystem> ascension;
    const SkillTreeDef* tree = nullptr;

    Event<> OnTreeChanged;
    static inline Event<const TreeNodeDef&, int> Purchased;  // the node and its new rank

    // Nodes and ranks.
    const std::vector<const TreeNodeDef*>& Nodes() const { return nodes; }
    const TreeNodeDef* Find(std::string_view id) const;
    int GetLevel(std::string_view id) const;
    int GetLevel(const TreeNodeDef& node) const { return ranks[std::size_t(node.index)]; }
    std::int64_t GetCost(const TreeNodeDef* node) const { return node ? node->CostForNextRank(GetLevel(*node)) : 0; }
    bool TryPurchase(std::string_view id);
    IdLevels SavedLevels() const;  // also of nodes that the tree no longer has
    void LoadLevels(const IdLevels& saved);

    // What can be bought, jam aside.
    bool IsUnlocked(const TreeNodeDef* node) const;
    bool RequiresPassed(const TreeNodeDef* node) const;
    bool RevealPending(const TreeNodeDef* node) const;
    const TreeNodeDef* NextKeyNode() const;  // the player's next goal
    const TreeNodeDef* NextKeyRaw() const;
    int KeysOwned() const;
    int AffordableNodeCount(std::int64_t jam) const;
    bool HasAffordableNode(std::int64_t jam) const;
    std::int64_t CheapestRootCost() const;
    std::int64_t JamSpent() const;  // on everything owned

    // Inside the doors that know only the fork, nodes about other cutlery are hidden and count as passed.
    static bool ForkDoorTree();
    static bool HiddenInForkDoor(const TreeNodeDef* node);
    // So are nodes about touches that were left behind, where no fingers play, and what the void has given for good.
    static bool HiddenNow(const TreeNodeDef* node);
    bool PassedHidden(const TreeNodeDef* node) const;

    // An option: a ring opens only when the key of the ring before is owned.
    static bool TierGateEnabled();
    void SetTierGate(bool on);
    float TierRingRadius(int tier) const;

    bool GardenUnlockedCached() const { return gardenUnlocked; }  // as of the last purchase or load

    void Created() override;
    static void ResetStatics();

private:
    void AddNodes(Sums& into) const override;
    bool Met(const NodeRequirement& requirement) const;
    void RefreshFlagCaches();

    std::vector<const TreeNodeDef*> nodes;
    std::vector<int> ranks;             // by the node's index
    std::map<std::string, int> strays;  // ranks of nodes that the tree no longer has
    std::vector<char> prereqOfOwned;    // by the node's index
    mutable std::vector<signed char> passed;  // answers of PassedHidden by index; −1 for not asked
    mutable const TreeNodeDef* nextKey = nullptr;
    mutable bool nextKeyDirty = true, nextKeyForkDoor = false;
    bool gardenUnlocked = false;
};

} // namespace Marrowvane
