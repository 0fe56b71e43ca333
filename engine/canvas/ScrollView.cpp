/*
 * Moves a content node behind a view by drag, wheel, glide and a linked scroll bar. Drag, wheel
 * and glide end in MoveTo, which sets a position, measures it in the view's space and takes back
 * what went too far; the bar goes through SetPlace, which clamps beforehand. While a hand drags,
 * LateUpdate gathers its velocity, spends it once the hand lets go, and then tells the bar where
 * the contents stand.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Maths.h"
#include "engine/core/Time.h"

namespace Engine {

Node* ScrollView::View() const { return viewport ? viewport.Get() : &GetNode(); }

Vec2 ScrollView::InView(const PointerEvent& event) const { return View()->ToLocal(event.position); }

// --- Where the contents lie ---

namespace {

constexpr float Tolerance = 0.01f;

// The contents' rectangle in the space of the view.
Rect Within(const Node& view, const Node& content) {
    const Rect rect = content.LocalRect();
    const Affine place = view.ToWorld().Inverse() * content.ToWorld();
    const Vec2 a = place.Apply(rect.Min()), b = place.Apply(rect.Max());
    return Rect::FromEdges(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y));
}

// The way back for a stretch [low, high] that should cover [from, to]; a shorter one rests at `anchor`'s end.
float WayBack(float low, float high, float from, float to, bool restsHigh) {
    // View 0 to 100: contents at 10 to 210 leave a gap of 10 at the low end, so the answer is -10;
    // contents at -120 to 80 answer 20. Contents that fit, at 30 to 70, go to 0 (-30) or, with
    // restsHigh, to 100 (30).
    const bool shorter = high - low <= to - from;
    if (shorter ? !restsHigh && std::abs(from - low) > Tolerance : low > from + Tolerance) return from - low;
    if (shorter ? restsHigh && std::abs(to - high) > Tolerance : high < to - Tolerance) return to - high;
    return 0;
}

bool GoesOn(const ScrollView& list) {
    if (!list.content) return false;
    const Rect view = list.View()->LocalRect(), inner = Within(*list.View(), *list.content);
    return (list.horizontal && inner.width > view.width + Tolerance) || (list.vertical && inner.height > view.height + Tolerance);
}

} // namespace

// Needs content, which the handlers and LateUpdate check first. Contents that fit rest at the left
// and at the top.
Vec2 ScrollView::Beyond() const {
    const Rect view = View()->LocalRect(), inner = Within(*View(), *content);
    return {horizontal ? WayBack(inner.Left(), inner.Right(), view.Left(), view.Right(), false) : 0,
            vertical ? WayBack(inner.Bottom(), inner.Top(), view.Bottom(), view.Top(), true) : 0};
}

// An axis that doesn't scroll is left alone.
void ScrollView::MoveTo(Vec2 position) {
    const Vec2 now = content->AnchoredPosition();
    content->SetAnchoredPosition({horizontal ? position.x : now.x, vertical ? position.y : now.y});
    // Beyond measures the contents where they stand now, so the wanted position has to be set
    // before asking.
    if (const Vec2 back = Beyond(); !(back == Vec2{})) content->SetAnchoredPosition(content->AnchoredPosition() + back);
}

float ScrollView::Place() const {
    if (!content) return 0;
    const Rect view = View()->LocalRect(), inner = Within(*View(), *content);
    const float hidden = inner.height - view.height;
    // Contents 300 high in a view of 100 hide 200; with their top 50 above the view's top the
    // place is 0.25. Contents that fit give 0.
    return hidden > 0 ? Clamp01((inner.Top() - view.Top()) / hidden) : 0;
}

void ScrollView::SetPlace(float place) {
    if (!content) return;
    const Rect view = View()->LocalRect(), inner = Within(*View(), *content);
    const float hidden = std::max(inner.height - view.height, 0.f);
    const float way = view.Top() + Clamp01(place) * hidden - inner.Top();
    if (way != 0) content->SetAnchoredPosition(content->AnchoredPosition() + Vec2{0, way});
}

// --- Hands ---

void ScrollView::PossibleDrag(PointerEvent& event) {
    if (event.button != 0) return;
    event.dragAlong = {float(horizontal), float(vertical)};
    event.refuseDrag = !GoesOn(*this);
    if (!dragging) StopMoving();
}

void ScrollView::BeginDrag(PointerEvent& event) {
    if (event.button != 0 || !content) return;
    dragging = true;
    leader = event.pointer;
    waiting = -1;
    // Drag measures from these starts instead of adding up steps, so a hand that goes past an end
    // and comes back finds the contents where it took them.
    contentStart = content->AnchoredPosition();
    pointerStart = pointerNow = pointerLast = InView(event);
}

void ScrollView::Drag(PointerEvent& event) {
    if (event.button != 0 || !content) return;
    if (!dragging) return TakeOver(event);
    if (event.pointer != leader) return;
    pointerNow = InView(event);
    MoveTo(contentStart + pointerNow - pointerStart);
}

void ScrollView::TakeOver(PointerEvent& event) {
    // A pointer still down after the leader left must first travel the drag threshold from where
    // it was first seen here. BeginDrag then makes it the leader with fresh starts, so nothing
    // jumps.
    if (waiting != event.pointer) {
        waiting = event.pointer;
        waitingFrom = event.position;
    }
    const Vec2 way = event.position - waitingFrom;
    if (std::abs(vertical ? way.y : way.x) >= Pointers::DragThreshold()) BeginDrag(event);
}

void ScrollView::EndDrag(PointerEvent& event) {
    if (event.button == 0 && event.pointer == leader) dragging = false;
}

void ScrollView::Scroll(PointerEvent& event) {
    if (!content) return;
    StopMoving();
    const float way = event.wheel * wheelStep;
    MoveTo(content->AnchoredPosition() + (vertical ? Vec2{0, -way} : Vec2{way, 0}));
}

void ScrollView::Disabled() {
    dragging = false;
    StopMoving();
}

// --- Every frame ---

void ScrollView::LateUpdate() {
    if (!content) return;
    const float step = Time::RealDelta();
    if (dragging) {
        // The speed of the hand, smoothed: a hand that rests before it lets go throws nothing.
        if (inertia && step > 0) {
            const Vec2 speed = (pointerNow - pointerLast) / step;
            // At 0.02 s a frame the new speed counts for a fifth; from 0.1 s on it replaces the
            // old one.
            velocity = Lerp(velocity, {horizontal ? speed.x : 0, vertical ? speed.y : 0}, Clamp01(step * 10));
        }
        pointerLast = pointerNow;
    } else if (!(velocity == Vec2{})) {
        if (!inertia) {
            StopMoving();
        } else {
            // inertiaRate is the share of speed left after one second, whatever the frame rate: at
            // 0.1, a speed of 500 is 50 a second later.
            velocity = velocity * std::pow(inertiaRate, step);
            if (velocity.Length() < 1) StopMoving();
            MoveTo(content->AnchoredPosition() + velocity * step);
        }
    } else if (!(Beyond() == Vec2{})) {
        MoveTo(content->AnchoredPosition());  // the contents became shorter
    }

    ScrollBar* linked = bar;
    if (!linked) return;
    if (!heard.Same(bar)) {
        heard = bar;
        linked->OnMoved.Add(this, &ScrollView::BarMoved);
    }
    const float inner = Within(*View(), *content).height;
    linked->Set(1 - Place(), inner > 0 ? View()->LocalRect().height / inner : 1);
}

void ScrollView::BarMoved(float value) {
    // A glide left running would carry the contents off the chosen place in the next LateUpdate.
    StopMoving();
    SetPlace(1 - value);
}

} // namespace Engine
