#pragma once

#include "engine/device/Input.h"
#include "input/PadCursor.h"

namespace Marrowvane {

// The key that goes back: Escape, a phone's own, a gamepad's. One press closes one window: who acts on it takes it, and for
// whoever asks later in that frame it isn't pressed.
struct BackKey {
    static bool Pressed() { return !Taken() && (Input::Down(Key::Escape) || PadCursor::EscDown()); }
    static void Take() { taken = Time::Frame(); }
    static bool Taken() { return taken == Time::Frame(); }

private:
    static inline Fresh<std::int64_t> taken{-1};
};

} // namespace Marrowvane
