/*
 * Moves and scales one content node behind the viewport, so that the tree can be dragged, zoomed,
 * fitted and glided over. A gesture that is accepted goes through LetGo before it changes the
 * view, which ends a running glide or following that would otherwise pull against the hand.
 * Fitting sets zoom and place together and remembers both, and ScreenResized compares them with
 * the present ones to tell whether the view was moved since. Build has to run first, as it makes
 * the content that the rest works on.
 */
#include "ascension/tree/TreeCamera.h"

#include "engine/canvas/Pointer.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeControlBar.h"
#include "ascension/tree/TreeDialog.h"
#include "ascension/tree/TreeSelection.h"
#include "ascension/tree/TreeTouch.h"
#include "ascension/tree/TreeTouchInput.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"

#include "engine/device/Device.h"

namespace Marrowvane {

namespace {
constexpr float WheelZoom = 1.12f, FitShare = 0.85f, MostFitZoom = 1.2f, JumpSeconds = 0.22f;
}

// Each accepted call renews the time, so a finger that keeps moving keeps the others out. If
// finger 1 last moved at 10.0, finger 2 is refused at 10.4 but takes over at 10.6.
bool TreePanPointerLock::Accept(int pointer, double now) {
    if (owner && owner != pointer && now - lastTime <= StaleSeconds) return false;
    owner = pointer;
    lastTime = now;
    return true;
}

void TreeCamera::Build() {
    content = Node::CreateRect("Content", window->viewport);
    content->SetSizeDelta({});
    window->panelRoot->GetOrAdd<TreePanelInput>()->camera = this;
}

// The place is in the viewport's units and already scaled: to bring the content's point (100, 50)
// into the middle at zoom 2, it must be (-200, -100). Callers therefore pass -centre * zoom.
void TreeCamera::SetView(float zoom, Vec2 position) {
    content->SetLocalScale(zoom);
    content->SetAnchoredPosition(position);
}

void TreeCamera::ApplyCamera(float zoom, Vec2 centre) {
    SetView(zoom, -centre * zoom);
    // The least zoom goes down along with the view. At 0.25 with a bound still at 0.35, a turn of
    // the wheel outwards would be clamped up to 0.35 and zoom in.
    overviewZoom = std::min(overviewZoom, zoom);
    window->dialog->Follow();
}

// Judges by the node's centre alone. With the content at x = -200, zoom 2 and a node at x = 250,
// the centre lies at 300, which is in view if half the width is 400.
bool TreeCamera::InView(const Node& node) const {
    const Vec2 at = content->AnchoredPosition() + node.AnchoredPosition() * Zoom(), half = window->viewport->Size() / 2;
    return std::abs(at.x) <= half.x && std::abs(at.y) <= half.y;
}

// --- By hand ---

void TreeCamera::LetGo() {
    jumpStart.reset();
    HandOverCamera();
}

void TreeCamera::OnDrag(const PointerEvent& event) {
    if (event.button == 1 || (window->touch && window->touch->Input().Pinching())) return;
    if (window->touch && window->touch->HoldsStill(event.pointer)) return;
    if (Platform::IsMobile() && !panPointer.Accept(event.pointer, Time::Real())) return;
    // Comes after the refusals, so that a finger that isn't accepted doesn't stop a glide.
    LetGo();
    const Canvas* canvas = content->GetCanvas();
    // The pointer moves in screen pixels, the content in canvas units: 30 pixels at a scale factor
    // of 1.5 are 20 units.
    const Vec2 moved = event.moved / (canvas ? canvas->ScaleFactor() : 1);
    content->SetAnchoredPosition(content->AnchoredPosition() + moved);
    // Kept with its frame so that Pinch can take it back if the same frame turns out to belong to
    // two fingers.
    dragged = {Time::Frame(), moved};
    window->controls->NoteControlPan(moved.Length());
    window->dialog->Follow();
}

void TreeCamera::OnEndDrag(const PointerEvent& event) { panPointer.Release(event.pointer); }

// The point under the pointer stays there.
void TreeCamera::OnScroll(const PointerEvent& event) {
    LetGo();
    const float zoom = Zoom(), wanted = Clamp(event.wheel > 0 ? zoom * WheelZoom : zoom / WheelZoom, MinZoom(), zoomRange.y);
    Vec2 point;
    if (Approximately(wanted, zoom) || !ScreenToLocal(*window->viewport, event.position, point)) return;
    // Measured from the viewport's centre, as the content's place is. The same point goes in twice
    // below because the pointer itself doesn't move while zooming.
    point -= window->viewport->LocalRect().Centre();
    SetView(wanted, TreeTouchInput::PinchContent(content->AnchoredPosition(), zoom, wanted, point, point));
    window->dialog->Follow();
}

void TreeCamera::Pinch(const TreeTouchInput& fingers) {
    Vec2 from, to;
    // Both points must be known before anything is touched; if one can't be converted, view and
    // glide stay as they were.
    if (!ScreenToLocal(*window->viewport, fingers.PivotFrom(), from) || !ScreenToLocal(*window->viewport, fingers.PivotTo(), to)) return;
    LetGo();
    if (dragged.frame == Time::Frame()) content->SetAnchoredPosition(content->AnchoredPosition() - dragged.moved);  // it was a pinch already
    const Vec2 origin = window->viewport->LocalRect().Centre();
    const float zoom = Zoom(), wanted = TreeTouchInput::PinchZoom(zoom, fingers.PinchRatio(), MinZoom(), zoomRange.y);
    SetView(wanted, TreeTouchInput::PinchContent(content->AnchoredPosition(), zoom, wanted, from - origin, to - origin));
    window->controls->NoteControlPan(Distance(from, to));
    window->dialog->Follow();
}

// --- Fitting ---

std::optional<Rect> TreeCamera::BoxOf(const Which& which) const {
    std::optional<Rect> box;
    for (const auto& view : window->Views()) {
        if (!which(*view)) continue;
        const Rect square = Rect::Around(view->GetNode().AnchoredPosition(), Vec2{2, 2} * window->NodeSize());
        if (!box) box = square;
        else box = Rect::FromEdges(std::min(box->Left(), square.Left()), std::min(box->Bottom(), square.Bottom()),
                                   std::max(box->Right(), square.Right()), std::max(box->Top(), square.Top()));
    }
    return box;
}

std::optional<Rect> TreeCamera::VisibleBox() const {
    return BoxOf([](const SkillTreeNodeView& view) { return view.Current() != TreeNodeState::Hidden; });
}

float TreeCamera::FitZoom(const Rect& box) const {
    const Vec2 room = window->viewport->Size();
    // The tighter direction decides. A view of 1000 by 600 and a box of 500 by 600 give 2 and 1,
    // hence a zoom of 0.85. The lower bound of 1 keeps an empty box from dividing by zero.
    return FitShare * std::min(room.x / std::max(1.f, box.width), room.y / std::max(1.f, box.height));
}

int TreeCamera::CountVisible() const {
    int count = 0;
    for (const auto& view : window->Views()) count += view->Current() != TreeNodeState::Hidden;
    return count;
}

bool TreeCamera::AnyPurchased() const {
    for (const auto& view : window->Views())
        if (window->skillTree->GetLevel(view->Def()) >= 1) return true;
    return false;
}

void TreeCamera::FitIfGrown() {
    if (CountVisible() != fittedVisible) Fit();
}

void TreeCamera::Fit() {
    FitToBounds();
    // Replaces the view just fitted, but leaves the least zoom that FitToBounds worked out.
    if (!AnyPurchased()) TryCenterOnRoot();
    fittedVisible = CountVisible();
    fittedZoom = Zoom();
    fittedPlace = content->AnchoredPosition();
}

void TreeCamera::ScreenResized() {
    // Exact comparison works here because Fit stores the values as it reads them back from the
    // content. With touch no view counts as chosen.
    const bool chosen = !window->touch && (Zoom() != fittedZoom || content->AnchoredPosition() != fittedPlace);
    // No count of nodes equals -1, so the next FitIfGrown fits anew even when this call leaves the
    // view alone.
    fittedVisible = -1;
    if (chosen || !window->Shown() || window->Retracing()) return;
    Fit();
    const SkillTreeNodeView* selected = window->selection->Hovered();
    if (selected && window->dialog->Open()) JumpTo(selected->GetNode());  // its card stays on the screen
}

void TreeCamera::FitToBounds() {
    std::optional<Rect> box = VisibleBox();
    if (!box) box = BoxOf([](const SkillTreeNodeView&) { return true; });
    const Vec2 room = window->viewport->Size();
    if (!box || room.x <= 0 || room.y <= 0) return;
    float zoom = std::min(FitZoom(*box), MostFitZoom);
    Vec2 centre = box->Centre();
    // Taken before touch changes the zoom, so that fingers which begin closer can still zoom out
    // to the whole tree. It isn't held to zoomRange: a tree that fits at 0.2 lowers the least zoom
    // to 0.2.
    overviewZoom = zoom;
    if (window->touch) {
        zoom = TreeTouchInput::OpenZoom(zoom, FirstZoomNow());
        TryFocusPoint(centre);
    }
    SetView(zoom, -centre * zoom);
}

bool TreeCamera::TryCenterOnRoot() {
    for (const auto& view : window->Views())
        if (view->Def().requirements.empty()) {
            const float zoom = Clamp(window->touch ? FirstZoomNow() : 1, zoomRange.x, zoomRange.y);
            SetView(zoom, -view->GetNode().AnchoredPosition() * zoom);
            return true;
        }
    return false;
}

float TreeCamera::FirstZoomNow() const {
    const Canvas* canvas = content->GetCanvas();
    const float zoom = TreeTouchInput::FirstZoom(window->NodeSize(), canvas ? canvas->ScaleFactor() : 1, Screen::Density(), Screen::Width(), Screen::Height());
    // Rounding to texels comes first and the range has the last word, so at its ends the zoom may
    // not be one of whole texels.
    return Clamp(UiScale::WholeTexels(zoom), zoomRange.x, zoomRange.y);
}

// The node bought last, else the root.
bool TreeCamera::TryFocusPoint(Vec2& point) const {
    const std::string last = TranscendSystem::LastBoughtId();
    const SkillTreeNodeView* focus = nullptr;
    for (const auto& view : window->Views()) {
        // The root is only a fallback and the search goes on past it; the node bought last ends
        // the loop. If that one is hidden or unknown, the root stays.
        if (!focus && view->Def().requirements.empty()) focus = view;
        if (!last.empty() && view->Def().id == last && view->Current() != TreeNodeState::Hidden) {
            focus = view;
            break;
        }
    }
    if (focus) point = focus->GetNode().AnchoredPosition();
    return focus != nullptr;
}

// --- Jumping ---

void TreeCamera::JumpTo(const Node& node) {
    HandOverCamera();
    jumpFrom = content->AnchoredPosition();
    // Worked out for the present zoom, which a glide doesn't change. Zooming by hand ends the
    // glide, as its goal would no longer be right.
    jumpTo = -node.AnchoredPosition() * Zoom();
    if (UiMotion::Off()) {
        jumpStart.reset();
        content->SetAnchoredPosition(jumpTo);
    } else {
        jumpStart = Time::Real();
    }
}

void TreeCamera::UpdateJump() {
    if (!jumpStart) return;
    const float t = Time::Share(Time::Real(), *jumpStart, JumpSeconds), left = 1 - t;
    // Fast at first, then slowing: after half the time 1 - 0.5³ = 0.875 of the way is done.
    content->SetAnchoredPosition(Lerp(jumpFrom, jumpTo, 1 - left * left * left));
    if (t >= 1) jumpStart.reset();
    window->dialog->Follow();
}

// Buttons beside the tree never move with it, so that a finger may slip on them. A node's card does.
void TreePanelInput::PossibleDrag(PointerEvent& event) {
    const Node* on = event.pressed;
    // A press on nothing, on the panel itself or on anything under the content may become a drag.
    event.refuseDrag = on && on != &GetNode() && !on->IsUnder(camera->Content()) && !on->Get<TreeCardTouch>();
}

} // namespace Marrowvane
