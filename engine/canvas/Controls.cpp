/*
 * Turns pointer events into clicks, values and tints. The pointer handlers of Control only set
 * flags; Update picks the wanted tint from them and fades the target towards it. Sliders and
 * scroll bars call the shared PointerDown first, then turn the pointer's place on the handle's
 * track into a value, which moves the handle's anchors and raises the event.
 */
#include "engine/canvas/Controls.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Stage.h"
#include "engine/core/Maths.h"
#include "engine/core/Time.h"

namespace Engine {

const Control::Tints Control::DefaultTints{
    .normal = {1, 1, 1}, .highlighted = {0.96f, 0.96f, 0.96f}, .pressed = {0.78f, 0.78f, 0.78f}, .selected = {1, 1, 1},
    .disabled = {0.78f, 0.78f, 0.78f, 0.5f}};

// --- What all controls share ---

bool Control::Interactable() const { return interactable && CanvasGroup::Above(GetNode()).interactable; }

Control* Control::Nearest(Node* node) {
    // A nearest control that can't be pressed gives null; the search doesn't go on to one further
    // up.
    Control* control = node ? node->InParents<Control>() : nullptr;
    return control && control->ActiveAndEnabled() && control->Interactable() ? control : nullptr;
}

Color Control::TintNow() const {
    if (!usable) return tints.disabled;
    if (held) return tints.pressed;
    if (hovered) return tints.highlighted;
    return Pointers::Selected() == &GetNode() ? tints.selected : tints.normal;
}

Color Control::Wanted() const {
    const Color tint = TintNow();
    return {tint.r * tints.multiplier, tint.g * tints.multiplier, tint.b * tints.multiplier, tint.a};
}

void Control::Show(Color tint) {
    shown = tint;
    if (target) target->tint = tint;
}

void Control::Update() {
    if (!tinted) return;
    // Asking the groups above means a walk up the tree, so it is done only when a group switch has
    // changed or SetInteractable has set looked back to -1.
    if (looked != Stage::GroupSwitches()) {
        looked = Stage::GroupSwitches();
        usable = Interactable();
    }
    if (const Color wanted = Wanted(); !(wanted == to)) {
        // From the colour shown now, so that a change in the middle of a fade goes on without a
        // jump.
        from = shown;
        to = wanted;
        fadeStart = Time::Real();
        fading = true;
    }
    if (!fading) return;
    const float way = tints.fade > 0 ? Clamp01(float(Time::Real() - fadeStart) / tints.fade) : 1;
    Show(Lerp(from, to, way));
    fading = way < 1;
}

// What comes up stands in its own colour at once.
void Control::Enabled() {
    usable = Interactable();
    looked = Stage::GroupSwitches();
    fading = false;
    // Sets the fade's goal as well, or the next Update could see a new wish and begin a fade.
    if (tinted) Show(to = Wanted());
}

void Control::Disabled() {
    hovered = held = false;
    fading = false;
}

void Control::PointerEnter(PointerEvent&) { hovered = true; }
void Control::PointerExit(PointerEvent&) { hovered = false; }
void Control::PointerDown(PointerEvent& event) {
    if (event.button == 0) held = true;
}
void Control::PointerUp(PointerEvent& event) {
    if (event.button == 0) held = false;
}

void Button::PointerClick(PointerEvent& event) {
    // Asks anew: Update keeps usable fresh for tinted controls only.
    if (event.button == 0 && Interactable()) OnClick();
}

// --- Sliders ---

void Slider::Enabled() {
    Control::Enabled();
    ShowValue();
}

void Slider::SetValue(float wanted, bool notify) {
    wanted = Clamp(wanted, minimum, std::max(minimum, maximum));
    if (whole) wanted = Round(wanted);
    if (wanted == value) return;
    value = wanted;
    ShowValue();
    if (notify) OnChanged(value);
}

void Slider::ShowValue() {
    const float share = InverseLerp(minimum, maximum, value);
    if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
    if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

void Slider::Follow(const PointerEvent& event) {
    if (event.button != 0 || !Interactable()) return;
    // The handle's anchors are shares of its parent, so the pointer is measured there too: 50
    // units into a track of 200 is 0.25.
    const Node* track = handle && handle->Parent() ? handle->Parent() : &GetNode();
    const Rect rect = track->LocalRect();
    if (rect.width > 0) SetValue(LerpUnclamped(minimum, maximum, Clamp01((track->ToLocal(event.position).x - rect.x) / rect.width)));
}

void Slider::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    Follow(event);
}
void Slider::PossibleDrag(PointerEvent& event) { event.dragAtOnce = true; }
void Slider::Drag(PointerEvent& event) { Follow(event); }

// --- Scroll bars ---

void ScrollBar::Set(float newValue, float newShare) {
    value = Clamp01(newValue);
    share = Clamp(newShare, 0.05f, 1.f);
    if (!handle) return;
    const float low = value * (1 - share);
    handle->SetAnchors({handle->AnchorMin().x, low}, {handle->AnchorMax().x, low + share});
}

float ScrollBar::At(const PointerEvent& event) const {
    const Node* track = handle && handle->Parent() ? handle->Parent() : &GetNode();
    const Rect rect = track->LocalRect();
    return rect.height > 0 ? (track->ToLocal(event.position).y - rect.y) / rect.height : 0;
}

// A press beside the handle brings its middle there; on it, it is held where it was taken.
void ScrollBar::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    if (event.button != 0 || !Interactable()) return;
    const float at = At(event), low = value * (1 - share);
    // With value 1 and share 0.25 the handle spans 0.75 to 1. A press at 0.8 grips it at 0.05; one
    // at 0.2 takes the middle, 0.125, and Drag moves the value to 0.075 / 0.75 = 0.1.
    grip = at >= low && at <= low + share ? at - low : share / 2;
    Drag(event);
}

void ScrollBar::PossibleDrag(PointerEvent& event) { event.dragAtOnce = true; }

void ScrollBar::Drag(PointerEvent& event) {
    // A full handle has no way to go, and 1 - share would divide by zero.
    if (event.button != 0 || !Interactable() || share >= 1) return;
    const float wanted = Clamp01((At(event) - grip) / (1 - share));
    if (wanted == value) return;
    // Set raises no event, so an owner can move the bar without hearing itself.
    Set(wanted, share);
    OnMoved(value);
}

} // namespace Engine
