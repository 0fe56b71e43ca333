#pragma once
#include "Engine.h"

namespace Engine { class Sprite; }

namespace Marrowvane {

// The speaker on the mute buttons, 13 × 11 pixels.
struct MuteIconArt {
    static constexpr int Width = 13, Height = 11;
    static Sprite* For(bool muted);
};

} // namespace Marrowvane
