/*
 * Tells presses, drags and taps apart on desktops and phones. Apply runs before the canvases and
 * sets one drag threshold for the pointers, again whenever the screen height changes. The list
 * then settles its own cases: on the desktop it refuses drags that begin on its children, on
 * mobile its LateUpdate ends a slow coast and keeps a catcher over the list while it still moves.
 */
#include "game/ui/kit/InputHelpers.h"

#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "game/boons/BoonTip.h"
#include "game/input/TouchBrushes.h"
#include "game/platform/Platform.h"

namespace Marrowvane {

namespace {
int appliedHeight = 0;
}

int UiDragThreshold::ForTouch(float dpi, int screenW, int screenH) {
    if (dpi <= 1) dpi = TouchBrushes::FallbackDpi(screenW, screenH);
    // A finger has to travel 2.5 mm: 254 dpi gives 25 pixels, and below about 100 dpi the floor of
    // 10 holds.
    return std::max(10, RoundToInt(dpi * 2.5f / 25.4f));
}

int UiDragThreshold::TouchPx() { return ForTouch(Screen::Density(), Screen::Width(), Screen::Height()); }

void UiDragThreshold::Bootstrap() {
    // Removing first keeps a second Bootstrap from adding Apply twice.
    Frame::BeforeCanvases.Remove(&UiDragThreshold::Apply);
    Frame::BeforeCanvases.Add(&UiDragThreshold::Apply);
}

void UiDragThreshold::ResetStatics() {
    appliedHeight = 0;
    Frame::BeforeCanvases.Remove(&UiDragThreshold::Apply);
}

void UiDragThreshold::Apply() {
    if (Screen::Height() == appliedHeight) return;
    appliedHeight = Screen::Height();
    Pointers::SetDragThreshold(float(Platform::IsMobile() ? TouchPx() : For(appliedHeight)));
}

void ClickFirstScrollRect::EnableTouchInertia() {
    if (!Platform::IsMobile()) return;
    inertia = true;
    inertiaRate = TouchDecelerationRate;
}

bool ClickFirstScrollRect::Flowing() const { return Platform::IsMobile() && IsFlowing(inertia, Dragging(), velocity.y); }

void ClickFirstScrollRect::PossibleDrag(PointerEvent& event) {
    const Node* pressed = event.pressed;  // a button of the list; what lies behind the list doesn't count
    if (!Platform::IsMobile() && pressed && pressed != &GetNode() && pressed->IsUnder(&GetNode())) event.refuseDrag = true;
    else ScrollView::PossibleDrag(event);
}

void ClickFirstScrollRect::LateUpdate() {
    ScrollView::LateUpdate();
    if (!Platform::IsMobile() || !inertia) return;
    if (content) {
        const float y = content->AnchoredPosition().y;
        // Content can stand still while velocity is left, so the distance since the last frame is
        // checked too.
        if (!Dragging() && velocity.y != 0 && ShouldStopFlow(velocity.y, y - lastContentY)) StopMoving();
        lastContentY = y;
    }
    SyncCatcher(Flowing());
}

void ClickFirstScrollRect::Disabled() {
    ScrollView::Disabled();
    // LateUpdate no longer runs on a disabled list, so the catcher would stay on it.
    SyncCatcher(false);
}

void ClickFirstScrollRect::SyncCatcher(bool on) {
    if (!on) {
        if (catcher) catcher->SetActive(false);
        return;
    }
    if (!catcher) {
        catcher = Node::CreateRect("FlowCatcher", &GetNode());
        // Starts inactive, or the check below would return before the catcher is moved to the
        // front.
        catcher->SetActive(false);
        catcher->Stretch();
        catcher->Add<LayoutElement>()->ignore = true;
        catcher->Add<FlowCatcher>()->owner = this;
    }
    if (catcher->ActiveSelf()) return;
    catcher->MoveToFront();
    catcher->SetActive(true);
}

void HideWhenCovered::LateUpdate() {
    if (auto* canvas = GetNode().Get<Canvas>()) {
        const bool covered = BoonTip::IsCovered();
        if (canvas->EnabledSelf() == covered) canvas->SetEnabled(!covered);
    }
}

} // namespace Marrowvane
