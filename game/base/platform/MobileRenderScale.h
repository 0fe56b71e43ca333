#pragma once

#include "Engine.h"

namespace Marrowvane {

// On phones the world of the game scene may be drawn coarser than the screen and enlarged without smoothing. The level
// follows the performance preset: 0 the screen's own pixels, 1 two of the buffer's for a texel of the interface, 2 one.
struct MobileRenderScale {
    static constexpr int LevelNative = 0, LevelTwo = 1, LevelOne = 2;

    static int Level();
    static void SetLevel(int level);  // until the program ends
    static int AppliedDivisor();      // the screen's pixels for one of the world's
    static int DivisorFor(int level, int width, int height);
    static bool Fits(int divisor, int width, int height) { return divisor >= 2 && width % divisor == 0 && height % divisor == 0; }

    static void Apply();
    static void Boot();
    static void ResetStatics();
};

} // namespace Marrowvane
