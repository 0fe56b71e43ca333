#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"

namespace Marrowvane {

// How fast each style is torn away when its fruit is killed. The shader draws its fronts by the same laws.
struct WipeLaws {
    enum Mode { KillWipe = 0, DimensionEntry = 1, DimensionExit = 2 };
    static constexpr float DimensionEnterSeconds = 0.3f, DimensionExitSeconds = 0.4f;

    static float EaseOut(float u);
    static float EaseInOut(float u);
    static float WipeDurationOf(SurfaceStyle style);
    // Where the front stands after that many seconds, in world units from where it began.
    static float WipeFrontRadius(SurfaceStyle style, float elapsed, float maxRadius);
    static float WipeFrontRadius(Mode mode, SurfaceStyle style, float elapsed, float maxRadius);
    // Within this radius something of the next fruit may show; −1 for everywhere. In knitwear it ends in stitches.
    static float UnderHoleRadius(Mode mode, SurfaceStyle style, float elapsed, float maxRadius, float texel, bool& knit);
    static float ShatterCell(SurfaceStyle style);  // size of the shards
    static bool Shatters(SurfaceStyle style);
    // The speed at which that many waiting fruits are caught up with.
    static float ChainCatchSpeed(float duration, int levels);
};

} // namespace Marrowvane
