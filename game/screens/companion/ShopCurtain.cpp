#include "companion/ShopCurtain.h"

#include "ascension/tree/SkillTreeWindow.h"
#include "hud/RightPanelController.h"

namespace Marrowvane {

void ShopCurtain::FindGroups() {
    if (!groups.empty()) return;
    RightPanelController* shop = RightPanelController::Instance;
    if (shop) groups.emplace_back(shop->GetNode().GetOrAdd<CanvasGroup>());
    Button* tree = SkillTreeWindow::Instance ? SkillTreeWindow::Instance->openButton.Get() : nullptr;
    if (tree && !(shop && tree->GetNode().IsUnder(&shop->GetNode()))) groups.emplace_back(tree->GetNode().GetOrAdd<CanvasGroup>());
}

void ShopCurtain::Apply(float alpha) {
    for (CanvasGroup* group : groups) {
        if (!group) continue;
        group->blocksPointers = group->interactable = !closed;
        group->SetAlpha(alpha);
    }
}

void ShopCurtain::Close() {
    FindGroups();
    closed = true;
    openedAt.reset();
    Apply(0);
}

void ShopCurtain::Open() {
    if (!closed) return;
    closed = false;
    openedAt = Time::Real();
    Apply(0);
}

void ShopCurtain::Tick() {
    constexpr double fadeSeconds = 0.35;
    if (!openedAt) return;
    const float alpha = UiMotion::Off() ? 1 : Time::Share(Time::Real(), *openedAt, fadeSeconds);
    if (alpha >= 1) openedAt.reset();
    Apply(alpha);
}

} // namespace Marrowvane
