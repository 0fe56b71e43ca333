#pragma once

#include "engine/core/LazyAsset.h"
#include "Engine.h"
#include "progression/EffectTarget.h"
#include "progression/TreeEffect.h"
#include "run/CachedText.h"

#include <string>
#include <vector>

namespace Engine { class Sprite; }

namespace Marrowvane {

struct TreeNodeDef;

enum class TreeBranch { Legion, Hand, Minion, Burst, Table, Kitchen };

struct NodeRequirement {
    const TreeNodeDef* node = nullptr;
    int level = 1;
};

// One node of the skill tree: what it needs, costs and does.
struct TreeNodeDef {
    std::string id, displayName, description;
    int index = 0;  // its place in the tree's list

    // How the window draws it.
    TreeBranch branch = TreeBranch::Legion;
    LazyAsset<Sprite> icon, badge;
    bool isBig = false, isMilestone = false;
    Vec2 canvasPos;  // y grows downwards
    std::vector<int> visualThresholds;

    // When it can be bought.
    bool isKey = false;  // a goal on the way: the next system of the game
    int tier = 0;
    std::string trunk;        // a transcend node that must be lit
    std::string revealAfter;  // a node that must be owned before this one shows
    std::vector<NodeRequirement> requirements;
    int maxLevel = 1;
    std::vector<std::int64_t> costPerRank;  // the last price holds for all further ranks

    // What a rank does.
    TreeEffect effect = TreeEffect::GoldGainPercent;
    std::string effectTarget, effectLabel, effectUnit;
    float valuePerLevel = 0;
    EffectTarget target;  // effectTarget as a number

    const std::string& Name() const;
    const std::string& Desc() const;
    const std::string& EffectName() const;
    bool IsVisualRank(int rank) const;
    std::int64_t CostForNextRank(int currentLevel) const;

private:
    CachedText name, desc, effectName;
};

// The whole tree as authored.
class SkillTreeDef {
public:
    std::vector<TreeNodeDef> nodes;
    std::vector<float> tierRingRadius;

    // The game's own tree, read once. Rows that break a rule are named in the log and left out.
    static const SkillTreeDef& Shared();
    bool Read(std::string_view text);

    SkillTreeDef() = default;
    SkillTreeDef(const SkillTreeDef&) = delete;
    SkillTreeDef& operator=(const SkillTreeDef&) = delete;
};

} // namespace Marrowvane
