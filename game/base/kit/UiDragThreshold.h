#pragma once

#include "Engine.h"

namespace Marrowvane {

// How far a pointer travels before a press becomes a drag: a length for fingers, a share of the screen for a mouse.
struct UiDragThreshold {
    static int For(int screenHeight) { return std::max(10, RoundToInt(float(screenHeight * 10) / 1080)); }
    static int ForTouch(float dpi, int screenW, int screenH);
    static int TouchPx();
    static int Px();  // on this device
    static void Bootstrap();
    static void ResetStatics();
    static void Apply();
};

} // namespace Marrowvane
