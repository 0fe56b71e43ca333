/*
 * Holds the ranks bought in the skill tree and works out from them what is owned, what can be
 * bought and which key node comes next. Ranks sit in a vector addressed by a node's own index,
 * while saved ids that the tree doesn't know go to strays, so that they survive a load and a save.
 * Created must run first, because it sizes the vectors that the lookups index unchecked. A
 * purchase or a load changes the ranks, then drops the sums and the derived caches, and only then
 * raises OnTreeChanged. Code that changes ranks in a new way has to keep that order, or listeners
 * read stale answers.
 */
#include "progression/SkillTreeSystem.h"

#include "engine/core/Preferences.h"
#include "input/TouchBrushes.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/JamMath.h"

namespace Marrowvane {

namespace {

constexpr const char* TierGatePrefKey = "marrowvane.tree.tierGate";
int tierGate = -1;  // −1 until the preference was read

} // namespace

void SkillTreeSystem::Created() {
    Instance = this;
    nodes.clear();
    if (!tree || tree->nodes.empty()) Log::Error("SkillTreeSystem: SkillTreeDef가 비어 있다. Marrowvane/Import Skill Tree를 한 번 돌릴 것.");
    else for (const TreeNodeDef& node : tree->nodes) nodes.push_back(&node);
    ranks.assign(nodes.size(), 0);
    InvalidateSums();
    RefreshFlagCaches();
}

// --- Nodes and ranks ---

const TreeNodeDef* SkillTreeSystem::Find(std::string_view id) const {
    for (const TreeNodeDef* node : nodes) if (node->id == id) return node;
    return nullptr;
}

// An id that the tree lacks still answers with its stray rank, so a reveal that waits for a
// removed node counts as fulfilled if the save had that node.
int SkillTreeSystem::GetLevel(std::string_view id) const {
    if (const TreeNodeDef* node = Find(id)) return GetLevel(*node);
    const auto stray = strays.find(std::string(id));
    return stray == strays.end() ? 0 : stray->second;
}

IdLevels SkillTreeSystem::SavedLevels() const {
    IdLevels saved;
    for (const TreeNodeDef* node : nodes) if (GetLevel(*node) > 0) saved.push_back({node->id, GetLevel(*node)});
    for (const auto& [id, level] : strays) saved.push_back({id, level});
    return saved;
}

// Replaces all ranks. Entries of zero or less are skipped, a rank above the node's maximum is cut
// to it, and of two positive entries with the same id the later one wins. Strays are kept uncut.
void SkillTreeSystem::LoadLevels(const IdLevels& saved) {
    strays.clear();
    ranks.assign(nodes.size(), 0);
    for (const auto& [id, level] : saved) {
        if (level <= 0) continue;
        if (const TreeNodeDef* node = Find(id)) ranks[std::size_t(node->index)] = std::min(level, node->maxLevel);
        else strays[id] = level;
    }
    InvalidateSums();
    RefreshFlagCaches();
    OnTreeChanged();
}

bool SkillTreeSystem::TryPurchase(std::string_view id) {
    const TreeNodeDef* node = Find(id);
    // IsUnlocked comes first because it turns down null, which makes the dereferences after it
    // valid.
    if (!IsUnlocked(node) || GetLevel(*node) >= node->maxLevel || node->effect == TreeEffect::TranscendUnlock) return false;
    // Spending is the last condition, so that no jam goes for a node that is refused for another
    // reason. The cost is read before the rank rises, as it depends on the present rank.
    if (!ascension || !ascension->TrySpend(GetCost(node))) return false;
    const int rank = ++ranks[std::size_t(node->index)];
    TranscendSystem::RecordPurchase(node->id);
    InvalidateSums();
    RefreshFlagCaches();
    OnTreeChanged();
    Purchased(*node, rank);
    return true;
}

void SkillTreeSystem::RefreshFlagCaches() {
    gardenUnlocked = GardenUnlocked();
    nextKeyDirty = true;
    passed.assign(nodes.size(), -1);
    // Marks only the direct requirements of owned nodes. IsUnlocked lets these be bought even if
    // their own requirements are unmet.
    prereqOfOwned.assign(nodes.size(), 0);
    for (const TreeNodeDef* node : nodes)
        if (GetLevel(*node) > 0)
            for (const NodeRequirement& need : node->requirements) prereqOfOwned[std::size_t(need.node->index)] = 1;
}

// A feature, or a tier of cutlery, is closed as long as the nodes that open it are all unowned.
void SkillTreeSystem::AddNodes(Sums& into) const {
    // Two passes are needed because several nodes can share an effect or a target: in a single
    // pass an unowned node later in the list would close again what an owned one had opened. Flags
    // that no node governs stay as they came in.
    for (const TreeNodeDef* node : nodes) {
        into.flags[int(node->effect)] = false;
        if (node->effect == TreeEffect::CutleryUnlock) into.cutleryOpen[std::size_t(node->target.Index())] = 0;
    }
    for (const TreeNodeDef* node : nodes) {
        const int level = GetLevel(*node);
        if (level <= 0) continue;
        into.flags[int(node->effect)] = true;
        if (node->effect == TreeEffect::CutleryUnlock) into.cutleryOpen[std::size_t(node->target.Index())] = 1;
        into.Fold(node->effect, node->target, node->valuePerLevel, level);
    }
}

// --- What can be bought ---

bool SkillTreeSystem::Met(const NodeRequirement& need) const { return GetLevel(*need.node) >= std::max(1, need.level); }

bool SkillTreeSystem::RequiresPassed(const TreeNodeDef* node) const {
    if (!node) return false;
    // An unmet requirement is forgiven if its node is hidden and has itself passed, so this method
    // and PassedHidden call each other along the chain of requirements.
    for (const NodeRequirement& need : node->requirements) if (!Met(need) && !PassedHidden(need.node)) return false;
    return true;
}

bool SkillTreeSystem::ForkDoorTree() { return VoidDoors::ForkOnly() || VoidDoors::OneBlade(); }

bool SkillTreeSystem::HiddenInForkDoor(const TreeNodeDef* node) {
    if (!node) return false;
    switch (node->effect) {
        using enum TreeEffect;
        case CutleryUnlock: case CutleryMaxCount: return true;
        // Bonus nodes stay visible when they name no target or name the fork. Unlock and count
        // nodes above are hidden whatever their target, the fork's included.
        case CutleryGold: case CutleryDamage: case CutleryGoldFlat: case CutleryDamageFlat: case CutleryDiscount:
        case CutleryAutoUnlock: case CutleryGoldMult: case CutleryDamageMult:
            return !node->effectTarget.empty() && node->effectTarget != ForkId;
        default: return false;
    }
}

// What the void has given for good isn't sold again.
static bool GivenByTheVoid(const TreeNodeDef& node) {
    switch (node.effect) {
        using enum TreeEffect;
        case CursorCircleUnlock: return VoidPerks::CircleFromStart;
        case CutleryAutoUnlock: return VoidPerks::ShopHand();
        case GardenUnlock: case GardenAutoHarvest: return VoidPerks::FieldHand();
        default: return false;
    }
}

bool SkillTreeSystem::HiddenNow(const TreeNodeDef* node) {
    if (!node) return false;
    const bool forTouches = node->effect == TreeEffect::IdleCursorSpeed || node->effect == TreeEffect::IdleCursorRestCut;
    return (forTouches && !TouchBrushes::Redesign()) || GivenByTheVoid(*node) || (ForkDoorTree() && HiddenInForkDoor(node));
}

bool SkillTreeSystem::PassedHidden(const TreeNodeDef* node) const {
    if (!HiddenNow(node)) return false;
    // The reference stays valid through the recursion below, since nothing on that path resizes
    // the vector. If two hidden, unowned nodes require each other, the second finds the
    // provisional 0 of the first, and both end as not passed.
    signed char& answer = passed[std::size_t(node->index)];
    if (answer < 0) {
        answer = 0;  // ends a circle of requirements
        answer = RequiresPassed(node);
    }
    return answer > 0;
}

// A node waits until the one named in revealAfter has a rank, but its own rank ends the wait too.
// A node that the void gives can't be bought, so waiting for it would never end; it is therefore
// not awaited.
bool SkillTreeSystem::RevealPending(const TreeNodeDef* node) const {
    if (!node || node->revealAfter.empty() || GetLevel(*node) > 0 || GetLevel(node->revealAfter) > 0) return false;
    const TreeNodeDef* awaited = Find(node->revealAfter);
    return !awaited || !GivenByTheVoid(*awaited);
}

// The order of the tests is the rule: hiding and an unlit trunk node close even an owned node,
// while ownership, or being required by an owned node, overrides reveal, ring and requirements. A
// node at its maximum still counts as unlocked, so callers compare the rank themselves.
bool SkillTreeSystem::IsUnlocked(const TreeNodeDef* node) const {
    if (!node || HiddenNow(node)) return false;
    if (!node->trunk.empty() && !TranscendSystem::TrunkLitId(node->trunk)) return false;
    if (GetLevel(*node) > 0 || prereqOfOwned[std::size_t(node->index)]) return true;
    if (RevealPending(node)) return false;
    // With the lowest unfinished key in tier 2, nodes of tier 2 stay open and those of tier 3 are
    // closed. Nodes tied to a trunk node are exempt.
    if (TierGateEnabled() && node->tier > 1 && node->trunk.empty())
        if (const TreeNodeDef* key = NextKeyRaw(); key && key->tier < node->tier) return false;
    return RequiresPassed(node);
}

// --- Goals ---

const TreeNodeDef* SkillTreeSystem::NextKeyRaw() const {
    const bool forkDoor = ForkDoorTree();
    // The answer also depends on the door, which can change without a change of ranks, so the
    // cache remembers which kind of door it was made for.
    if (!nextKeyDirty && forkDoor == nextKeyForkDoor) return nextKey;
    nextKeyForkDoor = forkDoor;
    nextKey = nullptr;
    for (const TreeNodeDef* node : nodes) {
        if (!node->isKey || GetLevel(*node) >= node->maxLevel || HiddenNow(node)) continue;
        // The strict comparison lets the first node in the list win among keys of the same tier.
        if (!nextKey || node->tier < nextKey->tier) nextKey = node;
    }
    // An empty list leaves the cache dirty, so that a call made before the nodes are there doesn't
    // fix null as the answer.
    nextKeyDirty = nodes.empty();
    return nextKey;
}

// A key that still waits for its reveal can't be a goal yet, so the node it waits for is named in
// its place. Null means that no unfinished, visible key is left.
const TreeNodeDef* SkillTreeSystem::NextKeyNode() const {
    const TreeNodeDef* key = NextKeyRaw();
    if (!RevealPending(key)) return key;
    const TreeNodeDef* awaited = Find(key->revealAfter);
    return awaited && GetLevel(*awaited) < awaited->maxLevel ? awaited : key;
}

int SkillTreeSystem::KeysOwned() const {
    int owned = 0;
    // A hidden key counts as owned once its requirements have passed, as it can't be bought at
    // present.
    for (const TreeNodeDef* node : nodes) owned += node->isKey && (GetLevel(*node) > 0 || PassedHidden(node));
    return owned;
}

int SkillTreeSystem::AffordableNodeCount(std::int64_t jam) const {
    int count = 0;
    for (const TreeNodeDef* node : nodes) count += GetLevel(*node) < node->maxLevel && GetCost(node) <= jam && IsUnlocked(node);
    return count;
}

bool SkillTreeSystem::HasAffordableNode(std::int64_t jam) const {
    for (const TreeNodeDef* node : nodes) if (GetLevel(*node) < node->maxLevel && GetCost(node) <= jam && IsUnlocked(node)) return true;
    return false;
}

// Roots are nodes without requirements. The result is 0 when each of them is at its maximum.
std::int64_t SkillTreeSystem::CheapestRootCost() const {
    std::int64_t cheapest = 0;
    for (const TreeNodeDef* node : nodes) {
        if (!node->requirements.empty() || GetLevel(*node) >= node->maxLevel) continue;
        if (const std::int64_t cost = GetCost(node); cheapest == 0 || cost < cheapest) cheapest = cost;
    }
    return cheapest;
}

std::int64_t SkillTreeSystem::JamSpent() const {
    std::int64_t spent = 0;
    for (const TreeNodeDef* node : nodes)
        for (int rank = 0; rank < GetLevel(*node); ++rank) spent = JamMath::Add(spent, node->CostForNextRank(rank));
    return spent;
}

// --- Rings ---

bool SkillTreeSystem::TierGateEnabled() {
    if (tierGate < 0) tierGate = Preferences::GetInt(TierGatePrefKey) != 0;
    return tierGate > 0;
}

void SkillTreeSystem::SetTierGate(bool on) {
    // The cached value is replaced together with the preference, because TierGateEnabled reads the
    // preference only while the cache is negative.
    tierGate = on;
    Preferences::SetInt(TierGatePrefKey, on);
    Preferences::Flush();
    RefreshFlagCaches();
    OnTreeChanged();
}

float SkillTreeSystem::TierRingRadius(int tier) const {
    return tree && tier >= 0 && tier < int(tree->tierRingRadius.size()) ? tree->tierRingRadius[std::size_t(tier)] : 0;
}

// Makes the next TierGateEnabled read the preference again.
void SkillTreeSystem::ResetStatics() { tierGate = -1; }

} // namespace Marrowvane
