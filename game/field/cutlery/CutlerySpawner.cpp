/*
 * Keeps the pieces on the field in step with the units the player owns. Everything that changes
 * the counts ends in Reconcile: Owned adds up each tier's units, Allocate decides how many pieces
 * may show them, pieces are spawned or merged away to match, and SpreadWeights shares the units
 * among those that remain. Bonus counts live here and feed Owned, so they must be set before
 * Reconcile runs. Each frame Update also moves minis and couriers, calls back stray pieces and
 * tells the outline how crowded the field is.
 */
#include "cutlery/CutlerySpawner.h"

#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryOutline.h"
#include "kit/UiScale.h"
#include "platform/FieldScale.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"
#include "run/UpgradeSystem.h"

#include <numeric>

namespace Marrowvane {

void CutlerySpawner::Start() {
    SpawnBaseline();
    if (SkillTreeSystem* tree = SkillTreeSystem::Instance) tree->OnTreeChanged.Add(this, &CutlerySpawner::OnTreeChanged);
    FieldScale::OnChanged.Add(this, [] { CutleryInstance::RefitAll(); });
    UiScale::InsetsChanged.Add(this, [] { CutleryInstance::RefitAll(); });  // who stands over whom depends on the field's height
    GrowMiniPool();
}

void CutlerySpawner::OnTreeChanged() {
    GrowMiniPool();
    Reconcile(nullptr, false);
}

void CutlerySpawner::Update() {
    StepMinis();
    StepCouriers();
    CallStraysBack();
    CutleryOutline::UpdateCrowd(int(CutleryInstance::Active.size()));
}

// When the screen shrinks, the level's bar grows or cards are dealt, pieces may end up behind them or beyond the edge, where no
// hand reaches them.
void CutlerySpawner::CallStraysBack() {
    constexpr float Near = 0.01f;
    const Rect field = PlayfieldBounds::PlayfieldRect, bar = PlayfieldBounds::UnderBar, cards = PlayfieldBounds::UnderCards;
    // The three areas are remembered only after a search that found no stray. Until then the
    // search runs again each frame, so a piece that couldn't hop this time is asked again.
    if (field == searchedField && bar == searchedBar && cards == searchedCards) return;
    bool all = true;
    for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) {
        CutleryInstance* piece = CutleryInstance::Active[i];
        // For a piece winding up or flying this is its target, so one already on its way back
        // counts as being in place.
        const Vec2 at = piece->StandsAt();
        if (Distance(piece->OntoField(at), at) <= Near) continue;
        piece->TryHop(HopSource::Auto);
        all = false;
    }
    if (!all) return;
    searchedField = field;
    searchedBar = bar;
    searchedCards = cards;
}

void CutlerySpawner::SpawnBaseline() {
    if (!cutlery || !cutlery->Get(0)) return Log::Error("CutlerySpawner: CutleryTable이 비어 있다.");
    Reconcile(nullptr, false);
}

void CutlerySpawner::ReleaseIntro() {
    if (!HoldForIntro) return;
    // Cleared first, since Reconcile returns at once while it is set. A second call finds it false
    // and drops nothing in.
    HoldForIntro = false;
    Reconcile(nullptr, true);
}

// --- How many ---

int CutlerySpawner::Owned(int tier, const CutleryDef* def) const {
    if (!def) return 0;
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    int units = AddSat(upgrades ? upgrades->GetCountLevel(def) : 0, BonusCount(def));
    // The first tier has one unit for free. With a count level of 3, a bonus of 2 and 1 from the
    // tree, it owns 7.
    if (tier == 0) units = AddSat(units, AddSat(1, tree ? tree->StartingCutleryCount() : 0));
    return units;
}

int CutlerySpawner::DisplayBudgetFull() {
    // So large that Allocate in practice gives each unit its own piece.
    constexpr int NoMerge = 100'000;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree && tree->CutleryMergeUnlocked() ? BudgetByKeys(*tree) : NoMerge;
}

int CutlerySpawner::BudgetByKeys(const SkillTreeSystem& tree) {
    constexpr int ByKeys[] = {36, 55, 75, 100, 130, 170, 220, 300}, Last = 7;
    const int keys = tree.KeysOwned();
    // With MergeBreak the last step is reached one key early: 6 keys give 300 instead of 220.
    return ByKeys[VoidPerks::MergeBreak > 0 && keys >= Last - 1 ? Last : Clamp(keys, 0, Last)];
}

float CutlerySpawner::MinionShareNow() { return Platform::IsMobile() ? 0.15f : 0.25f; }

// Fills shown with the number of pieces for each tier, lowest tier first in both lists. With a
// budget of 36 and 50, 10 and 3 units owned, the cap is 5 and the reserves are 5, 5 and 3; from
// the top down the tiers get 3, 10 and 23.
void CutlerySpawner::Allocate(int budget, const std::vector<int>& owned, std::vector<int>& shown) {
    shown = owned;
    // Summed in 64 bits, since the counts of several tiers together may exceed an int.
    if (std::accumulate(owned.begin(), owned.end(), std::int64_t(0)) <= budget) return;

    // Every owned tier keeps a few places.
    const int tiers = int(std::ranges::count_if(owned, [](int units) { return units > 0; }));
    int cap = std::max(5, RoundToInt(0.12 * budget));
    // Seven tiers with a cap of 5 would reserve 35 places; for a budget of 20 the cap drops to 2.
    if (cap * tiers > budget) cap = std::max(1, budget / tiers);
    const auto reserve = [&](int units) { return std::min(units, cap); };
    int reservedBelow = 0;
    for (int units : owned) reservedBelow += reserve(units);

    // The highest tiers take what the reserves of the lower ones leave.
    int left = budget;
    for (std::size_t i = owned.size(); i-- > 0;) {
        if (owned[i] <= 0) continue;
        reservedBelow -= reserve(owned[i]);
        const int wanted = std::min(owned[i], std::max(reserve(owned[i]), left - reservedBelow));
        // An owned tier shows at least one piece, even when nothing is left. With more owned tiers
        // than places the total therefore goes over the budget.
        shown[i] = Clamp(wanted, 1, std::max(left, 1));
        left -= shown[i];
    }
}

// --- The field follows the counts ---

void CutlerySpawner::Reconcile(const CutleryDef* purchased, bool dropInNew) {
    // While either hold is set nothing changes on the field. The counts aren't lost: the next call
    // reads them afresh.
    if (!cutlery || !cutleryPrefab || HoldForIntro || HomewardHold) return;
    const auto count = std::size_t(cutlery->Count());
    if (tiers.size() != count) tiers.assign(count, {});
    owned.resize(count);
    for (std::size_t i = 0; i < count; ++i) owned[i] = Owned(int(i), cutlery->Get(int(i)));
    Allocate(DisplayBudgetNow(), owned, shown);

    newPieces.clear();
    Wave wave;
    for (std::size_t i = 0; i < count; ++i) {
        const CutleryDef* def = cutlery->Get(int(i));
        Pieces& pieces = tiers[i];
        const auto wanted = std::size_t(shown[i]);
        // Destroyed pieces would still count towards the size; without them the loop below spawns
        // replacements.
        std::erase_if(pieces, [](const auto& piece) { return !piece; });

        while (pieces.size() < wanted) {
            CutleryInstance* piece = Spawn(def, dropInNew);
            // Without a piece the size doesn't grow, and the loop would never end.
            if (!piece) break;
            Vec2 from;
            float degrees = 0;
            // Spawn has already begun a fall from straight above; SkyFrom may replace it with
            // another starting point and tilt.
            if (dropInNew && SkyFrom && SkyFrom(*def, from, degrees)) piece->BeginDropIn(from, degrees);
            pieces.push_back(piece);
            newPieces.push_back(piece);
            if (dropInNew && def == purchased) wave.Begin(piece->GetNode().Position().XY(), piece->DropSeconds());
        }
        leaving.clear();
        while (pieces.size() > wanted) MergeOne(pieces, leaving);

        SpreadWeights(pieces, owned[i]);
        RouteTier(pieces, leaving, dropInNew, wave);
    }
    wave.Begin(PlayfieldBounds::PlayfieldRect.Centre(), 0);
    LaunchWave(wave);
    // New pieces show the grade of their weight at once, without a celebration.
    for (const auto& piece : newPieces)
        if (piece) piece->SyncGrade(false);
}

// The units are spread evenly; the first pieces carry the remainder.
void CutlerySpawner::SpreadWeights(const Pieces& pieces, int units) {
    gainers.clear();
    const int count = int(pieces.size());
    for (int i = 0; i < count; ++i) {
        const auto& piece = pieces[std::size_t(i)];
        // Ten units on four pieces make 3, 3, 2 and 2, so the weights add up to the units again. A
        // tier without pieces skips the loop and thus the division.
        const int weight = units / count + (i < units % count ? 1 : 0);
        // Compared before SetWeight, while the piece still has its old weight. New pieces are no
        // gainers, though theirs may rise too.
        if (piece->Weight < weight && std::ranges::find(newPieces, piece) == newPieces.end()) gainers.push_back(piece);
        piece->SetWeight(weight, false);
    }
}

CutleryInstance* CutlerySpawner::Create(const CutleryDef* def, Vec2 at) {
    if (!def || !cutleryPrefab) return nullptr;
    auto* piece = cutleryPrefab->GetNode().Clone(nullptr, at)->Get<CutleryInstance>();
    piece->Initialize(def);
    return piece;
}

CutleryInstance* CutlerySpawner::Spawn(const CutleryDef* def, bool dropIn) {
    const Vec2 centre = spawnPoint ? spawnPoint->Position().XY() : Vec2{};
    CutleryInstance* piece = Create(def, centre + Random::InUnitDisc() * spawnScatterRadius);
    if (!piece) return nullptr;
    if (dropIn) piece->BeginDropIn();
    else piece->ResetToIdle();
    return piece;
}

// Takes the last piece that stands, or the last one when all are in the air.
void CutlerySpawner::MergeOne(Pieces& pieces, std::vector<Vec2>& leaving) {
    auto chosen = std::find_if(pieces.rbegin(), pieces.rend(), [](const auto& piece) { return piece && piece->IsGrounded(); });
    if (chosen == pieces.rend()) chosen = pieces.rbegin();
    const Ref<CutleryInstance> piece = *chosen;
    // A reverse iterator's base lies one element further on, so the next one's base points at the
    // chosen piece. The copy above keeps hold of it, as erasing makes the iterator invalid.
    pieces.erase(std::next(chosen).base());
    if (!piece) return;
    // Taken from the visual, which may be up in the air while the node stands on the ground, and
    // before the piece is removed.
    leaving.push_back(piece->visual->Position().XY());
    piece->Remove();
}

void CutlerySpawner::ResetForAscension() {
    for (Pieces& pieces : tiers) {
        for (const auto& piece : pieces)
            if (piece) piece->Remove();
        pieces.clear();
    }
    RemoveExtras();
    // Must be empty before SpawnBaseline, or Owned would count the old bonuses into the fresh
    // field.
    bonusCounts.clear();
    bonusTotal = 0;
    RecallMinis();
    RecallCouriers();
    SpawnBaseline();
}

// --- Run bonuses ---

int CutlerySpawner::BonusCount(const CutleryDef* def) const {
    if (!def) return 0;
    const auto found = bonusCounts.find(def->id);
    return found == bonusCounts.end() ? 0 : found->second;
}

int CutlerySpawner::SpawnBonus(const CutleryDef* def, int count, bool dropIn) { return SpawnBonusMany({def}, count, dropIn); }

// Returns the units added, not the pieces: with merging they may only make existing ones heavier.
// A definition listed twice gets its share twice, so 3 each makes 6. The field is reconciled once,
// after all counts are in.
int CutlerySpawner::SpawnBonusMany(const std::vector<const CutleryDef*>& defs, int each, bool dropIn) {
    int added = 0;
    if (each < 1) return 0;
    for (const CutleryDef* def : defs) {
        if (!def) continue;
        int& units = bonusCounts[def->id];
        units = AddSat(units, each);
        added = AddSat(added, each);
    }
    bonusTotal = AddSat(bonusTotal, added);
    if (added > 0) Reconcile(nullptr, dropIn);
    return added;
}

// --- Handing pieces over ---

void CutlerySpawner::Release(CutleryInstance* piece) {
    // The piece is only forgotten, not destroyed. Its units are still owned, so the next Reconcile
    // that isn't held fills the gap.
    const Ref<CutleryInstance> released = piece;
    for (Pieces& pieces : tiers) std::erase(pieces, released);
    std::erase(extras, released);
}

void CutlerySpawner::CollectPieces(std::vector<CutleryInstance*>& into) const {
    into.clear();
    for (const Pieces& pieces : tiers)
        for (const auto& piece : pieces)
            if (piece) into.push_back(piece);
}

CutleryInstance* CutlerySpawner::SpawnShowcase(Vec2 at, Rect area) {
    const CutleryDef* def = cutlery ? cutlery->Get(0) : nullptr;
    if (!def || !cutleryPrefab) return nullptr;
    // It must know that it is on display before it is active for the first time.
    Node* holder = Node::Create("ShowcaseHolder");
    // Under an inactive parent the clone stays inactive until SetParent takes it out. It must
    // leave before the holder is destroyed, or it would go with it.
    holder->SetActive(false);
    auto* piece = cutleryPrefab->GetNode().Clone(holder, at)->Get<CutleryInstance>();
    piece->MakeShowcase(area);
    piece->GetNode().SetParent(nullptr, Node::Keep::WorldPlace);
    Destroy(holder);
    piece->Initialize(def);
    piece->ResetToIdle();
    return piece;
}

// --- For developers ---

void CutlerySpawner::DebugSpawn(int count) {
    // Goes through the tiers in turn. These pieces are in extras, not in tiers, so Reconcile
    // neither counts nor merges them.
    for (int i = 0; i < count && cutlery && cutlery->Count() > 0; ++i)
        if (CutleryInstance* piece = Spawn(cutlery->Get(i % cutlery->Count()), false)) extras.push_back(piece);
}

void CutlerySpawner::RemoveExtras() {
    for (const auto& piece : extras)
        if (piece) piece->Remove();
    extras.clear();
}

void CutlerySpawner::Settle() {
    RecallCouriers();
    for (const Pieces& pieces : tiers)
        for (const auto& piece : pieces)
            if (piece) piece->ResetToIdle();
}

// What is in the air comes down at once: its landing belongs to what is over.
void CutlerySpawner::Restore(const Snapshot& snapshot) {
    RemoveExtras();
    RecallMinis();
    // The counts are put back before Reconcile, which then adds or merges pieces until the field
    // matches the snapshot.
    bonusCounts = snapshot.bonusCounts;
    bonusTotal = snapshot.bonusTotal;
    Settle();
    Reconcile(nullptr, false);
}

} // namespace Marrowvane
