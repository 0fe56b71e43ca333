#pragma once

#include "engine/canvas/Pointer.h"
#include "Engine.h"

namespace Marrowvane {

// Reading is not choosing. With a finger, a press that was long enough to read never picks, buys or closes, and what it showed
// stays until the next touch. Whatever explains itself under a finger asks here.
struct Reading {
    static constexpr double Seconds = 0.4;  // a shorter press is a tap

    static bool Was(const PointerEvent& press) { return press.touch > 0 && Time::Real() - press.pressTime >= Seconds; }
    static bool Lasts();  // from the end of such a press to the next touch

    static void Bootstrap();

private:
    static void Remember();
};

} // namespace Marrowvane
