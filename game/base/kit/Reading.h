#pragma once

#include "engine/canvas/Pointer.h"
#include "Engine.h"

#include <functional>

namespace Marrowvane {

// A press does what the player could already read when it began. How long it lasts doesn't matter.
struct Reading {
    // What came up less than half a second before takes no press that closes, confirms or destroys: nobody means that yet.
    // Whoever does one of these asks here, for a click of the mouse or a finger and for Space and Enter alike; outside of a click,
    // he says when the finger came down. Escape, the back key, talks and all that is bought don't ask.
    static constexpr double Needed = 0.5;
    static bool Stood(double cameUp, double pressed = Pointers::PressTime()) { return pressed - cameUp >= Needed; }

    // What explains itself only under a finger: a tap takes it at once. A longer press explains it first, and takes it only where
    // the explanation already stood there when the finger came down.
    static constexpr double TapSeconds = 0.4;
    static bool Takes(const PointerEvent& press, bool explained) { return press.touch == 0 || explained || Time::Real() - press.pressTime < TapSeconds; }

    // A finger that went farther has swept over the field, not pressed. Clicks know it by themselves.
    static constexpr float SlipMm = 6;
    static bool Swept(float pixels);

    // What a finger has read stays until the next touch. A thumb that sweeps on beside it was there before.
    static bool Lasts();

    static void Bootstrap();

private:
    static void Remember();
};

// Lies on a large ground and takes each press there, but no sweep over it.
class PressCatcher final : public Component {
public:
    std::function<void()> onPress;
    void PointerDown(PointerEvent&) override {}  // what lies behind gets none
    void PointerClick(PointerEvent&) override { onPress(); }
};

} // namespace Marrowvane
