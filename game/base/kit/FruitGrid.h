#pragma once

#include "Engine.h"

namespace Marrowvane {

// The texels of the fruit's skin, as they lie in the world now. All pixel art on the field lies on them.
struct FruitGrid {
    Vec2 origin;
    float texels = 36;  // to a unit

    static FruitGrid Now();
    Vec2 Middle(Vec2 at) const;  // of the texel at a place
};

} // namespace Marrowvane
