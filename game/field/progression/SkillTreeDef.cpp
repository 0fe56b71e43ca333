/*
 * Builds the skill tree from its data table and answers questions about single nodes. Read()
 * parses the text into plain rows, drops the faulty ones, then those whose requirements are gone,
 * and only then makes nodes and links them by pointer. These pointers lead into the nodes list
 * itself, so it must not grow or be reordered afterwards. Names and descriptions are looked up
 * through Loc and cached under its version.
 */
#include "progression/SkillTreeDef.h"

#include "engine/core/Records.h"
#include "text/Loc.h"

#include <algorithm>
#include <unordered_map>

namespace Marrowvane {

const std::string& TreeNodeDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.node." + id + ".name", displayName); });
}

const std::string& TreeNodeDef::Desc() const {
    return desc.Get(Loc::Version(), [&] { return Loc::D("data.node." + id + ".desc", description); });
}

const std::string& TreeNodeDef::EffectName() const {
    return effectName.Get(Loc::Version(), [&] {
        const std::string key = "data.effect." + std::string(Enum::Name(effect));
        // The label from the table serves only when Loc has no text for the effect.
        return Loc::Has(key) ? Loc::T(key) : effectLabel;
    });
}

bool TreeNodeDef::IsVisualRank(int rank) const {
    return std::find(visualThresholds.begin(), visualThresholds.end(), rank) != visualThresholds.end();
}

std::int64_t TreeNodeDef::CostForNextRank(int currentLevel) const {
    // With prices 10, 20 and 50, level 1 asks 20 and level 7 still asks 50. No prices at all means
    // free.
    return costPerRank.empty() ? 0 : costPerRank[std::size_t(Clamp(currentLevel, 0, int(costPerRank.size()) - 1))];
}

// --- Reading ---

namespace {

struct RequirementRow {
    std::string node;
    int level = 1;
    void Fields(auto& f) { f("node", node), f("level", level); }
};

struct NodeRow {
    std::string id, name, desc, icon, badge, trunk, after, effect, target, label, unit;
    int branch = 0, tier = 0, max = 1;
    float x = 0, y = 0, value = 0;
    bool big = false, key = false, milestone = false;
    std::vector<RequirementRow> needs;
    std::vector<std::int64_t> cost;
    std::vector<int> visual;

    void Fields(auto& f) {
        f("id", id), f("branch", branch), f("tier", tier), f("x", x), f("y", y), f("key", key), f("big", big), f("milestone", milestone);
        f("needs", needs), f("after", after), f("trunk", trunk), f("max", max), f("cost", cost);
        f("effect", effect), f("target", target), f("value", value), f("unit", unit), f("label", label);
        f("icon", icon), f("badge", badge), f("visual", visual), f("name", name), f("desc", desc);
    }
};

struct TreeFile {
    std::vector<float> tierRingRadius;
    std::vector<NodeRow> nodes;
    void Fields(auto& f) { f("tierRingRadius", tierRingRadius), f("nodes", nodes); }
};

// Leaves index and requirements alone: they depend on which rows remain, so Read() fills them in.
TreeNodeDef NodeOf(const NodeRow& row, TreeEffect effect) {
    TreeNodeDef node;
    node.id = row.id;
    node.displayName = row.name;
    node.description = row.desc;
    node.branch = TreeBranch(row.branch);
    if (!row.icon.empty()) node.icon = LazyAsset<Sprite>("Art/Tree/" + row.icon);
    if (!row.badge.empty()) node.badge = LazyAsset<Sprite>("Art/Tree/" + row.badge);
    node.isBig = row.big;
    node.isMilestone = row.milestone;
    node.canvasPos = {row.x, row.y};
    node.visualThresholds = row.visual;
    node.isKey = row.key;
    node.tier = row.tier;
    node.trunk = row.trunk;
    node.revealAfter = row.after;
    node.maxLevel = row.max;
    node.costPerRank = row.cost;
    node.effect = effect;
    node.effectTarget = row.target;
    node.target = EffectTarget(row.target);
    node.effectLabel = row.label;
    node.effectUnit = row.unit;
    node.valuePerLevel = row.value;
    return node;
}

// What is wrong with a row by itself, or nothing.
std::string FaultOf(const NodeRow& row, const std::unordered_map<std::string, int>& seen) {
    if (row.id.empty()) return "id가 비었다";
    // Only rows accepted so far are in seen, so the first of two equal ids stays.
    if (seen.contains(row.id)) return "id가 겹친다";
    // Read() later dereferences the same parse without a check and relies on this test.
    if (!Enum::Parse<TreeEffect>(row.effect)) return fmt::format("effect '{}'을 모른다", row.effect);
    if (row.max < 1) return fmt::format("max {}가 1보다 작다", row.max);
    if (std::any_of(row.cost.begin(), row.cost.end(), [](std::int64_t cost) { return cost < 0; })) return "값이 음수다";
    return {};
}

} // namespace

const SkillTreeDef& SkillTreeDef::Shared() {
    static const SkillTreeDef& tree = []() -> const SkillTreeDef& {
        static SkillTreeDef made;
        made.Read(Assets::LoadText("Data/tree").value_or(std::string()));
        return made;
    }();
    return tree;
}

bool SkillTreeDef::Read(std::string_view text) {
    // Cleared before parsing, so a failed read leaves an empty tree. Pointers to earlier nodes are
    // invalid from here on.
    nodes.clear();
    tierRingRadius.clear();
    TreeFile file;
    std::string error;
    if (!ReadRecord(text, file, error)) {
        Log::Error("[SkillTreeDef] 표를 읽지 못했다: {}", error);
        return false;
    }
    tierRingRadius = file.tierRingRadius;

    // First, every row that is sound by itself.
    std::unordered_map<std::string, int> placeOf;
    std::vector<NodeRow> rows;
    for (NodeRow& row : file.nodes) {
        if (const std::string fault = FaultOf(row, placeOf); !fault.empty()) {
            Log::Error("[SkillTreeDef] 노드 '{}': {} — 뺐다.", row.id, fault);
            continue;
        }
        // Noted before the move, which takes the id along with the row.
        placeOf[row.id] = int(rows.size());
        rows.push_back(std::move(row));
    }
    // Then those whose requirements are there, until none falls out any more.
    const auto lacks = [&](const NodeRow& row) {
        for (const RequirementRow& need : row.needs) {
            if (placeOf.contains(need.node)) continue;
            Log::Error("[SkillTreeDef] 노드 '{}': 선행 '{}'이 없다 — 뺐다.", row.id, need.node);
            placeOf.erase(row.id);
            return true;
        }
        return false;
    };
    // One pass can miss rows that stand before the one they need. With A needing B and B needing
    // an absent C, the first pass drops B, the second A, and the third finds nothing and ends the
    // loop.
    while (std::erase_if(rows, lacks) > 0) {}

    for (const NodeRow& row : rows) {
        if (row.cost.empty()) Log::Warning("[SkillTreeDef] 노드 '{}'에 값이 없다 — 공짜다.", row.id);
        // Numbered anew, since dropped rows have shifted the places.
        placeOf[row.id] = int(nodes.size());
        nodes.push_back(NodeOf(row, *Enum::Parse<TreeEffect>(row.effect)));
        nodes.back().index = int(nodes.size()) - 1;
    }
    // A pass of its own, because pointers taken while the list still grew could dangle, and a
    // requirement may stand later in the list. Rows and nodes share one order, and the needed ids
    // are sure to be in placeOf by now.
    for (std::size_t i = 0; i < rows.size(); ++i)
        for (const RequirementRow& need : rows[i].needs)
            nodes[i].requirements.push_back({&nodes[std::size_t(placeOf[need.node])], need.level});
    return true;
}

} // namespace Marrowvane
