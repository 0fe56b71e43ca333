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
    bool InteractableSelf() const { return interactable; }
    void SetInteractable(bool value);

    // Tints of the target, multiplied and faded.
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
};

class Button final : public Control {
public:
    Event<> OnClick;  // of the left button; a clone drops its listeners
    void PointerClick(PointerEvent&) override;
};

class Slider final : public Control {
public:
    Ref<Node> fill, handle;
    float minimum = 0, maximum = 1;
    bool whole = false;
    float Value() const { return value; }
    void SetValue(float value, bool notify = true);
    Event<float> OnChanged;
    void PointerDown(PointerEvent&) override;
    void Drag(PointerEvent&) override;
private:
    float value = 0;
};

class TextField final : public Control {
public:
    Ref<Label> label, placeholder;
    const std::string& GetText() const { return text; }
    void SetText(std::string_view value, bool notify = true);
    void Focus(bool focused);
    bool Focused_() const { return focused; }
    int limit = 0;
    Event<const std::string&> OnChanged, OnSubmitted;
    void PointerClick(PointerEvent&) override;
    void Update() override;
private:
    std::string text;
    bool focused = false;
};

class ScrollBar final : public Control {
public:
    Ref<Node> handle;
    float Value() const { return value; }  // 0 at the bottom
    void Set(float value, float share);
    Event<float> OnMoved;
    void PointerDown(PointerEvent&) override;
    void Drag(PointerEvent&) override;
private:
    float value = 1, share = 1;
};

// A window onto longer contents. Clamped. A drag sets the place at its start plus the whole way since; the wheel adds to
// the present place; code may overwrite the place in every late update.
class ScrollView : public Component {
public:
    Ref<Node> viewport, content;
    bool horizontal = false, vertical = true;
    float wheelStep = 45;          // units a notch
    bool inertia = false;
    float inertiaRate = 0.135f;    // the share of the speed left after a second
    Ref<ScrollBar> bar;
    Vec2 velocity;                 // units a second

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
protected:
    bool dragging = false;
    Vec2 contentStart, pointerStart, pointerLast;
};

} // namespace Engine
