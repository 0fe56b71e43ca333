#pragma once

#include "Engine.h"
#include "kit/TexelArt.h"

namespace Marrowvane {

// The key to the crepe dimension: a fork baked of crepes, with a gleam that can run over it.
struct CrepeKeyArt {
    struct Key {
        TexelImage image;
        Vec2 anchor;  // its lower end, in texels from the upper left
    };
    // `shine` from 0 to 1 is the gleam's place, below 0 there is none; `syrup` counts through the colours of its tip. Kept for
    // good; none without a fork.
    static const Key* Get(Sprite* fork, int scale, float shine, int syrup, bool calm);
};

} // namespace Marrowvane
