/*
 * Turns newly owned big nodes into a queue of banners, shown one at a time. The first Update with
 * a skill tree records what is owned already; until then OnEnterGame does nothing. Later calls
 * queue the nodes that aren't in announced yet, and Update takes them from the front, with a pause
 * after each.
 */
#include "ascension/ceremony/UnlockCeremony.h"

#include "audio/AudioPool.h"
#include "effects/ScreenFx.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

namespace {

constexpr float Spacing = 1.7f, BacklogRate = 0.5f, MinSpacing = 0.4f, FirstWait = 0.45f;
constexpr double ChimeGap = 1;

template <class Visit> void ForOwnedBigNodes(const SkillTreeSystem& tree, Visit visit) {
    for (const TreeNodeDef* node : tree.Nodes())
        if (node->isBig && tree.GetLevel(*node) > 0) visit(node);
}

} // namespace

// A longer queue shortens the pause: 1.7 seconds with none left, 0.85 with two, and 0.4 from seven
// on, where the formula would give 0.38.
float UnlockCeremony::SpacingFor(int remaining) { return std::max(MinSpacing, Spacing / (float(remaining) * BacklogRate + 1)); }

void UnlockCeremony::Enabled() { AscensionSystem::OnEnterGame.Add(this, &UnlockCeremony::OnEnterGame); }
void UnlockCeremony::Disabled() { AscensionSystem::OnEnterGame.Remove(this, &UnlockCeremony::OnEnterGame); }

void UnlockCeremony::OnEnterGame() {
    if (!baselineTaken || !SkillTreeSystem::Instance) return;
    ForOwnedBigNodes(*SkillTreeSystem::Instance, [this](const TreeNodeDef* node) {
        if (announced.insert(node).second) queue.push_back(node);
    });
    if (!queue.empty()) wait = FirstWait;
}

void UnlockCeremony::Update() {
    if (!SkillTreeSystem::Instance) return;
    if (!std::exchange(baselineTaken, true)) {  // what a save brought along isn't news
        ForOwnedBigNodes(*SkillTreeSystem::Instance, [this](const TreeNodeDef* node) { announced.insert(node); });
        return;
    }
    // The order counts: wait only runs down if something is queued and the screen is free.
    if (queue.empty() || (ScreenFx::Instance && !ScreenFx::Instance->Free()) || (wait -= Time::RealDelta()) > 0) return;
    const TreeNodeDef* node = queue.front();
    queue.erase(queue.begin());
    wait = SpacingFor(int(queue.size()));
    Announce(*node);
}

void UnlockCeremony::Announce(const TreeNodeDef& node) {
    if (!ScreenFx::Instance) {
        if (!std::exchange(warnedNoScreenFx, true))
            Log::Error("UnlockCeremony: 씬에 ScreenFx가 없어서 해금 배너가 하나도 안 뜬다. 허니 타임 배너도 같이 죽어 있을 것이다.");
        return;
    }
    ScreenFx::Instance->ShowBanner(node.Name(), {}, BannerPriority::Legendary);
    // Banners can follow each other after 0.4 seconds, so some of them come without a chime.
    if (!AudioPool::Instance || Time::Real() - lastChimeAt < ChimeGap) return;
    lastChimeAt = Time::Real();
    AudioPool::Instance->PlayUnlock();
}

} // namespace Marrowvane
