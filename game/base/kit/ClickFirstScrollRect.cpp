/*
 * Adds to a scroll view an animated glide, a coast on phones that a tap can stop, and a sill at
 * the lower end. LateUpdate lets the base class move first, then steps the glide, tells the sill,
 * ends a slow coast and finally lays the catcher over the list or takes it off. Drags and the
 * wheel go through Rest first, so a hand takes over from a glide.
 */
#include "kit/ClickFirstScrollRect.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "kit/ListEnd.h"
#include "platform/Platform.h"

namespace Marrowvane {

void ClickFirstScrollRect::EnableTouchInertia() {
    if (!Platform::IsMobile()) return;
    inertia = true;
    inertiaRate = TouchDecelerationRate;
}

bool ClickFirstScrollRect::Flowing() const { return gliding || (Platform::IsMobile() && IsFlowing(inertia, Dragging(), velocity.y)); }

float ClickFirstScrollRect::SeenHeight() const { return View()->Size().y - (end ? end->Seen() : 0); }

void ClickFirstScrollRect::GlideTo(float scrolled) {
    StopMoving();
    glide = UiSpring(SpringPreset::Glide, Scrolled());
    // A wish beyond the end stops at the end: with a range of 500, 610 becomes 500.
    glide.Target = Clamp(UiMotion::Snap(scrolled), 0.f, Range());
    gliding = true;
}

void ClickFirstScrollRect::Rest() {
    StopMoving();
    gliding = false;
}

// A tap on the arrow that set it going changes nothing: it may be the second one of a double tap.
void ClickFirstScrollRect::CatchTap(Vec2 screen) {
    if (!gliding || !end || !ContainsScreenPoint(end->GetNode(), screen)) Rest();
}

void ClickFirstScrollRect::StepGlide() {
    if (!gliding) return;
    glide.Step(UiMotion::FrameStep());
    gliding = std::abs(glide.Value - glide.Target) > UiMotion::Texel / 2;  // nearer, it looks still
    // The last step writes the target itself, so that the list rests exactly there. The place is a
    // share of the range, hence the division and the guard against a range of 0.
    if (const float range = Range(); range > 0) SetPlace((gliding ? glide.Value : glide.Target) / range);
}

void ClickFirstScrollRect::PossibleDrag(PointerEvent& event) {
    const Node* pressed = event.pressed;  // a button of the list; what lies behind the list doesn't count
    if (!Platform::IsMobile() && pressed && pressed != &GetNode() && pressed->IsUnder(&GetNode())) event.refuseDrag = true;
    else ScrollView::PossibleDrag(event);
}

void ClickFirstScrollRect::BeginDrag(PointerEvent& event) {
    Rest();
    ScrollView::BeginDrag(event);
}

void ClickFirstScrollRect::Scroll(PointerEvent& event) {
    Rest();
    ScrollView::Scroll(event);
}

void ClickFirstScrollRect::LateUpdate() {
    ScrollView::LateUpdate();
    if (content) StepGlide();
    ListEnd::Tell(*this, end);
    if (content && Platform::IsMobile() && inertia) {
        const float y = content->AnchoredPosition().y;
        // A velocity can remain though the contents no longer move, so the way since the last
        // frame is tested too.
        if (!Dragging() && velocity.y != 0 && ShouldStopFlow(velocity.y, y - lastContentY)) StopMoving();
        lastContentY = y;
    }
    SyncCatcher(Flowing());
}

void ClickFirstScrollRect::Disabled() {
    ScrollView::Disabled();
    gliding = false;
    SyncCatcher(false);
}

void ClickFirstScrollRect::SyncCatcher(bool on) {
    if (!on) {
        if (catcher) catcher->SetActive(false);
        return;
    }
    if (!catcher) {
        catcher = Node::CreateRect("FlowCatcher", &GetNode());
        catcher->SetActive(false);
        catcher->Stretch();
        catcher->Add<LayoutElement>()->ignore = true;
        catcher->Add<FlowCatcher>()->owner = this;
    }
    if (catcher->ActiveSelf()) return;
    // Lines may have been added since the last time, and the catcher has to lie above them to get
    // the tap.
    catcher->MoveToFront();
    catcher->SetActive(true);
}

} // namespace Marrowvane
