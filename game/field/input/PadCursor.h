#pragma once

#include "Engine.h"

namespace Marrowvane {

// A pointer moved by a gamepad. It is switched off in this game: it never takes over, and whoever asks hears that no gamepad
// is there.
class PadCursor final : public Component {
public:
    static constexpr float PointMargin = 0.3f;  // world units around a piece that count as the piece

    static bool Active() { return false; }
    static Vec2 Anchor() { return {}; }  // where the hand is on the screen
    static Vec2 Brush() { return {}; }   // the point that it sweeps with

    // This frame's buttons.
    static bool Held() { return false; }
    static bool Down() { return false; }
    static bool Up() { return false; }
    static bool RightDown() { return false; }
    static bool PricesHeld() { return false; }  // the button that shows the skill tree's prices
    static bool BackDown() { return false; }
    static bool MenuDown() { return false; }
    static bool EscDown() { return BackDown() || MenuDown(); }
    static Vec2 Wheel() { return {}; }
};

} // namespace Marrowvane
