#pragma once
// Buttons, sliders, scroll views and text fields.

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Event.h"

namespace Engine {

// Something that can be pressed, when it and all groups above it allow it.
class Control : public Component {
public:
    Ref<Graphic> target;
    bool Interactable() const;  // groups included
    void SetInteractable(bool value) { interactable = value; looked = -1; }
    bool Hovered() const { return hovered; }
    bool Held() const { return held; }
    // The nearest one at or above a node, if it is active and can be pressed.
    static Control* Nearest(Node* node);

    // Tints of the target, multiplied and faded. They leave its colour and its mesh alone.
    struct Tints { Color normal, highlighted, pressed, selected, disabled; float multiplier = 1, fade = 0.1f; };
    static const Tints DefaultTints;
    bool tinted = false;
    Tints tints = DefaultTints;

    void Update() override;
    void Enabled() override;
    void Disabled() override;
    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerDown(PointerEvent&) override;
    void PointerUp(PointerEvent&) override;
    void Fields(auto& f) { f("target", target); f("interactable", interactable); f("tinted", tinted); }

protected:
    bool interactable = true, hovered = false, held = false;
    Color shown;

private:
    Color TintNow() const;
    Color Wanted() const;
    void Show(Color tint);
    Color from, to;     // the fade under way
    double fadeStart = 0;
    bool fading = false;
    int looked = -1;    // the state of all groups when its own was found out
    bool usable = true;
};

class Button final : public Control {
public:
    Event<> OnClick;  // of the left button; a clone drops its listeners
    void PointerClick(PointerEvent&) override;
};

// A value along the own width, from left to right.
class Slider final : public Control {
public:
    Ref<Node> fill, handle;  // children: the fill grows, the handle stands at the value
    float minimum = 0, maximum = 1;
    bool whole = false;
    float Value() const { return value; }
    void SetValue(float value, bool notify = true);
    Event<float> OnChanged;
    void Enabled() override;
    void PointerDown(PointerEvent&) override;
    void PossibleDrag(PointerEvent&) override;
    void Drag(PointerEvent&) override;
    void Fields(auto& f) {
        Control::Fields(f); f("fill", fill); f("handle", handle); f("minimum", minimum); f("maximum", maximum);
        f("whole", whole); f("value", value);
    }
private:
    void Follow(const PointerEvent& event);
    void ShowValue();
    float value = 0;
};

class TextField final : public Control {
public:
    Ref<Label> label, placeholder;
    const std::string& GetText() const { return text; }
    void SetText(std::string_view value, bool notify = true);
    void Focus(bool focused);
    bool HasFocus() const { return focused; }
    int limit = 0;  // characters; 0: none
    Event<const std::string&> OnChanged, OnSubmitted;
    void Enabled() override;
    void Disabled() override;
    void PointerClick(PointerEvent&) override;
    void Update() override;
    void Fields(auto& f) { Control::Fields(f); f("label", label); f("placeholder", placeholder); f("limit", limit); f("text", text); }
private:
    void ShowText();
    std::string text;
    bool focused = false, caret = false;
    double focusedAt = 0;
};

// A bar that shows how much of a list is seen and moves it; from bottom to top.
class ScrollBar final : public Control {
public:
    Ref<Node> handle;
    float Value() const { return value; }  // 0 at the bottom, 1 at the top
    float Share() const { return share; }
    void Set(float value, float share);
    Event<float> OnMoved;
    void PointerDown(PointerEvent&) override;
    void PossibleDrag(PointerEvent&) override;
    void Drag(PointerEvent&) override;
    void Fields(auto& f) { Control::Fields(f); f("handle", handle); f("value", value); f("share", share); }
private:
    float At(const PointerEvent& event) const;
    float value = 1, share = 1, grip = 0;
};

// A window onto longer contents. Clamped. A drag sets the place at its start plus the whole way since; the wheel adds to
// the present place; code may overwrite the place in every late update. Of several fingers the one that began to drag last
// leads; when it has lifted, one that still drags must go as far as a drag's beginning to lead again.
class ScrollView : public Component {
public:
    Ref<Node> viewport, content;   // without a viewport: the own rectangle
    bool horizontal = false, vertical = true;
    float wheelStep = 45;          // units a notch
    bool inertia = false;
    float inertiaRate = 0.135f;    // the share of the speed left after a second
    Ref<ScrollBar> bar;
    Vec2 velocity;                 // of the contents, units a second

    Node* View() const;            // what cuts the contents
    void StopMoving() { velocity = {}; }
    bool Dragging() const { return dragging; }
    float Place() const;           // 0 at the top, 1 at the bottom
    void SetPlace(float place);
    void JumpToTop() { SetPlace(0); StopMoving(); }

    void PossibleDrag(PointerEvent&) override;
    void BeginDrag(PointerEvent&) override;
    void Drag(PointerEvent&) override;
    void EndDrag(PointerEvent&) override;
    void Scroll(PointerEvent&) override;
    void LateUpdate() override;  // a derived class may extend it
    void Disabled() override;
    void Fields(auto& f) {
        f("viewport", viewport); f("content", content); f("horizontal", horizontal); f("vertical", vertical);
        f("wheelStep", wheelStep); f("inertia", inertia); f("inertiaRate", inertiaRate); f("bar", bar);
    }

protected:
    bool dragging = false;
    Vec2 contentStart, pointerStart, pointerNow, pointerLast;  // in the viewport's units

private:
    Vec2 InView(const PointerEvent& event) const;
    Vec2 Beyond() const;  // how far the contents must move to fill the view again
    void MoveTo(Vec2 position);
    void BarMoved(float value);
    void TakeOver(PointerEvent& event);
    Ref<ScrollBar> heard;
    int leader = 0, waiting = -1;  // pointers
    Vec2 waitingFrom;
};

} // namespace Engine
