#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// A pointer moved by a gamepad. It is switched off in this game, so it never takes over.
class PadCursor : public Component {
public:
    static constexpr float PointMargin = 0.3f;  // world units around a piece that count as the piece

    static bool Active() { return false; }
    static Vec2 Brush() { return {}; }  // the screen point that it touches
    static bool Held() { return false; }
    static bool Down() { return false; }
    static bool Up() { return false; }
    static bool RightDown() { return false; }
    static Vec2 Scroll() { return {}; }
};

} // namespace Marrowvane
