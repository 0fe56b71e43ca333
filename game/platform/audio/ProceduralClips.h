#pragma once

#include "game/Engine.h"

namespace Engine {
class Clip;
}

namespace Marrowvane {

// Sounds that are computed rather than recorded.
struct ProceduralClips {
    static constexpr int Rate = 22050;

    static Clip* Chime(float frequency1, float frequency2, float seconds);  // two bells, the second a little later
};

} // namespace Marrowvane
