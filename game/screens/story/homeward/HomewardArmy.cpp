/*
 * Keeps the cutlery in the order in which it leaves. Take and Regroup fill the queue, Leave cuts
 * pieces from its front, and EmptiesTier has to be called once for each piece that went, or the
 * counts no longer match. The last fork stands outside the queue, so neither Leave nor Dismiss
 * touches it. Drive makes them hop, by a time kept for each piece.
 */
#include "story/homeward/HomewardArmy.h"

#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "run/CutleryTable.h"

namespace Marrowvane {
namespace {

constexpr float RetrySeconds = 0.15f;

int TierOf(const CutleryInstance& piece) {
    const CutleryTable* table = CutlerySpawner::Instance ? CutlerySpawner::Instance->Table() : nullptr;
    for (int i = 0; table && i < table->Count(); ++i)
        if (table->Get(i) == piece.def) return i;
    // Without a table, or for a piece it doesn't list, the answer is 0, and Queue then treats the
    // piece as a fork.
    return 0;
}

} // namespace

void HomewardArmy::Take() {
    CutlerySpawner::HomewardHold = true;
    Queue();
}

void HomewardArmy::Regroup(int pieces) {
    CutlerySpawner::HomewardHold = false;
    // At least one, so that a piece can stay as the last even when none is asked for.
    CutlerySpawner::HomewardBudget = std::max(1, pieces);
    if (CutlerySpawner::Instance) {
        CutlerySpawner::Instance->Reconcile(nullptr, false);
        CutlerySpawner::Instance->Settle();
    }
    // The hold is lifted only for Reconcile and Settle, and is back before the pieces are
    // collected.
    CutlerySpawner::HomewardHold = true;
    Queue();
    PlainLastFork();
}

void HomewardArmy::Queue() {
    queue.clear();
    leftOfTier.clear();
    lastFork = nullptr;
    if (!CutlerySpawner::Instance) return;
    std::vector<CutleryInstance*> pieces;
    CutlerySpawner::Instance->CollectPieces(pieces);

    // The lightest fork stays, or the lightest of all where there is no fork.
    const auto before = [](CutleryInstance* a, CutleryInstance* b) {
        const bool forkA = TierOf(*a) == 0, forkB = TierOf(*b) == 0;
        // A fork of weight 5 comes before a piece of tier 1 that weighs 1; weight decides only
        // between two forks or two others.
        return forkA != forkB ? forkA : a->Weight < b->Weight;
    };
    if (const auto found = std::ranges::min_element(pieces, before); found != pieces.end()) lastFork = *found;

    for (CutleryInstance* piece : pieces) {
        if (lastFork == piece) continue;
        queue.emplace_back(piece);
        const auto tier = std::size_t(TierOf(*piece));
        if (leftOfTier.size() <= tier) leftOfTier.resize(tier + 1);
        ++leftOfTier[tier];
    }
    std::ranges::stable_sort(queue, [](const auto& a, const auto& b) {
        const int tierA = TierOf(*a), tierB = TierOf(*b);
        return tierA != tierB ? tierA > tierB : a->Weight > b->Weight;
    });
}

void HomewardArmy::PlainLastFork() {
    if (!lastFork) return;
    lastFork->SetWeight(1, false);
    lastFork->SyncGrade(false);
}

std::vector<Ref<CutleryInstance>> HomewardArmy::Leave(int count) {
    const auto end = queue.begin() + std::min(count, Queued());
    std::vector<Ref<CutleryInstance>> leaving(queue.begin(), end);
    queue.erase(queue.begin(), end);
    return leaving;
}

bool HomewardArmy::EmptiesTier(const CutleryInstance& leaving) {
    const auto tier = std::size_t(TierOf(leaving));
    // The count goes down for tier 0 too, which never answers true. With two pieces left in tier
    // 3, the first call gives false and the second true.
    return tier < leftOfTier.size() && --leftOfTier[tier] == 0 && tier > 0;
}

void HomewardArmy::Dismiss() {
    for (const auto& piece : queue) {
        if (!piece) continue;
        if (CutlerySpawner::Instance) CutlerySpawner::Instance->Release(piece);
        piece->Remove();
    }
    queue.clear();
}

// --- Hops ---

void HomewardArmy::Drive(float period) {
    for (std::size_t i = 0; i < queue.size(); ++i) DriveOne(queue[i], period);
    DriveOne(lastFork, period);
}

void HomewardArmy::HopAt(CutleryInstance* piece, double when) {
    if (piece) nextHop[piece] = when;
}

void HomewardArmy::Postpone(double seconds) {
    for (auto& [piece, when] : nextHop) when += seconds;
}

void HomewardArmy::DriveOne(CutleryInstance* piece, float period) {
    if (!piece || !piece->ActiveAndEnabled()) return;
    const double now = Time::Real();
    const auto [next, isNew] = nextHop.try_emplace(piece, 0);
    // The first hop falls anywhere within one period, so that they don't all start together.
    if (isNew) next->second = now + double(period * Random::Value());
    else if (now >= next->second && piece->IsGrounded())
        next->second = now + double(piece->TryHop(HopSource::Auto) ? period * Random::Range(0.8f, 1.2f) : RetrySeconds);
}

} // namespace Marrowvane
