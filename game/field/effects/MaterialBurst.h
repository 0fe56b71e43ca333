#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"

namespace Marrowvane {

// How what covers a fruit shapes its burst. Numbers are factors on the burst of a plain one.
struct MaterialBurst {
    float juice = 1;  // without any there are no splashes, drops and stains
    float chunkCount = 1, chunkSpeed = 1, chunkLife = 1;
    float shake = 1, hitstop = 1;
    float chunkTintAmount = 0, hueSpread = 0;  // 0 to 1
    Color chunkTint;

    static const MaterialBurst& For(SurfaceStyle style);
    Color Tinted(Color color) const { return Lerp(color, chunkTint, chunkTintAmount); }
};

} // namespace Marrowvane
