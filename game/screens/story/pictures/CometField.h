#pragma once
#include "story/canvas/Cv.h"

namespace Marrowvane {

// Two comets fall to the lower left, each again and again.
struct CometField {
    static void Draw(Px& frame, double time);
};

} // namespace Marrowvane
