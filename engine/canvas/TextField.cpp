/*
 * Edits a text while the field has focus and shows it in a label with a blinking caret. Typing
 * goes through SetText, so the limit and OnChanged apply to it too.
 */
#include "engine/canvas/Controls.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"

namespace Engine {

void TextField::Enabled() {
    Control::Enabled();
    ShowText();
}

void TextField::Disabled() {
    Control::Disabled();
    Focus(false);
}

void TextField::SetText(std::string_view value, bool notify) {
    // Cut before comparing, so typing into a full field changes and reports nothing.
    if (limit > 0) value = Text::Cut(value, limit);
    if (text == value) return;
    text = value;
    ShowText();
    if (notify) OnChanged(text);
}

void TextField::Focus(bool on) {
    if (focused == on) return;
    focused = on;
    focusedAt = Time::Real();
    ShowText();
}

void TextField::PointerClick(PointerEvent& event) {
    if (event.button == 0 && Interactable()) Focus(true);
}

void TextField::ShowText() {
    if (label) label->SetText(caret && focused ? text + "|" : text);
    if (placeholder) placeholder->SetEnabled(text.empty());
}

void TextField::Update() {
    Control::Update();
    if (!focused) return;
    if (Pointers::Selected() != &GetNode() && Input::MouseDown()) return Focus(false);

    std::string typed = text + Input::TypedText();
    if (Input::DownOrRepeated(Key::Backspace)) {
        // Goes back to the last break but one, not by one byte; with fewer than two breaks nothing
        // remains.
        const auto breaks = Text::Breaks(typed);
        typed.resize(breaks.size() > 1 ? breaks[breaks.size() - 2] : 0);
    }
    SetText(typed);
    if (Input::Down(Key::Escape)) return Focus(false);
    if (Input::Down(Key::Return) || Input::Down(Key::KeypadEnter)) {
        // Focus goes first, so a handler of OnSubmitted can focus the field again.
        Focus(false);
        return OnSubmitted(text);
    }
    constexpr double blink = 0.5;
    // After 0.3 s the quotient is 0 and the caret shows; after 0.7 s it is 1 and hides.
    if (const bool shows = int((Time::Real() - focusedAt) / blink) % 2 == 0; shows != caret) {
        caret = shows;
        ShowText();
    }
}

} // namespace Engine
