/*
 * Takes the interface apart in a fixed order as progress grows. stage counts the steps already
 * done, so Advance runs each once until Begin sets it back, and Repeat can do the same ones again,
 * at once and without a sound. An owner that isn't there is passed over.
 */
#include "story/homeward/HomewardErasure.h"

#include "ascension/tree/SkillTreeWindow.h"
#include "boons/BoonTray.h"
#include "garden/GardenView.h"
#include "hud/RightPanelController.h"
#include "kit/UiHush.h"
#include "minions/MiniFruitManager.h"
#include "platform/ProceduralClips.h"

namespace Marrowvane {
namespace {

void Erase(Node* node, bool atOnce) {
    if (!node) return;
    if (atOnce) DitherDissolve::HideNow(node);
    else DitherDissolve::Run(node, HomewardErasure::Seconds);
}

void EraseBoons(bool atOnce) {
    if (BoonTray::Instance) Erase(&BoonTray::Instance->GetNode(), atOnce);
}
void EraseMachine(bool atOnce) {
    if (GardenView::Instance) Erase(GardenView::Instance->machine.Root(), atOnce);
}
void EraseGarden(bool atOnce) {
    if (GardenView::Instance)
        for (Node* part : GardenView::Instance->GardenParts()) Erase(part, atOnce);
    if (MiniFruitManager::Instance) MiniFruitManager::Instance->FarewellAll(atOnce);
}
void EraseShopBars(bool atOnce) {
    // EraseBars takes a duration, so at once means a twentieth of a second here.
    if (RightPanelController::Instance) RightPanelController::Instance->EraseBars(atOnce ? 0.05f : HomewardErasure::Seconds);
}
void EraseTreeButton(bool atOnce) {
    if (SkillTreeWindow::Instance && SkillTreeWindow::Instance->openButton) Erase(&SkillTreeWindow::Instance->openButton->GetNode(), atOnce);
}

struct Step {
    float progress;  // of the way home
    void (*erase)(bool atOnce);
};
// The progress values must rise, since Advance stops at the first one not yet reached.
constexpr Step Steps[] = {{0.12f, EraseBoons}, {0.28f, EraseMachine}, {0.45f, EraseGarden}, {0.62f, EraseShopBars}, {0.8f, EraseTreeButton}};

} // namespace

HomewardErasure::HomewardErasure() : sand(ProceduralClips::EraseSand, 1.1f, 0.32f) {}

void HomewardErasure::Advance(float progress, bool atOnce) {
    // One call can run several steps: from the beginning, 0.5 runs the first three and leaves
    // stage at 3. Their sand is heard once, because HomewardSound drops what follows within half a
    // second.
    for (; stage < int(std::size(Steps)) && progress >= Steps[stage].progress; ++stage) {
        if (!atOnce) PlaySand();
        Steps[stage].erase(atOnce);
    }
}

void HomewardErasure::Repeat() {
    for (int i = 0; i < stage; ++i) Steps[i].erase(true);
}

void HomewardErasure::EraseRow(const CutleryDef* def) {
    if (!def || !RightPanelController::Instance) return;
    RightPanelController::Instance->EraseTierRow(def, Seconds);
    PlaySand();
}

void HomewardErasure::ErasePanel() {
    if (RightPanelController::Instance) RightPanelController::Instance->ErasePanel(Seconds);
    PlaySand();
}

} // namespace Marrowvane
