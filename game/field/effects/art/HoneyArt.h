#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

namespace Marrowvane {

// The small pictures of honey: drops, splats, rings, and the jar with a glint that runs over it. Painted on first use.
struct HoneyArt {
    static constexpr Color32 Ink{0x3A, 0x1A, 0x06}, Deep{0xCC, 0x6C, 0x0C}, Mid{0xF8, 0xAE, 0x1E}, Light{0xFF, 0xD4, 0x54}, Shine{0xFF, 0xF6, 0xC4};

    // Sizes and frames beyond the ends are the last ones.
    static Sprite* Drop(int size);  // 0 is the largest of five
    static int DropSize(int size);  // in pixels
    static Sprite* Icon();
    static Sprite* Splat();
    static Sprite* Shadow();        // white
    static Sprite* Ring(int frame);  // four, ever wider
    static Sprite* Pop(int frame);   // three

    static Sprite* Jar();
    static Sprite* Glint(int frame);  // lies over the jar
    static int GlintFrames();
};

} // namespace Marrowvane
