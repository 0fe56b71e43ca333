#pragma once

#include "Engine.h"
#include "surfaces/SurfaceRamps.h"

namespace Engine { class Texture; }

namespace Marrowvane {

struct FruitDef;

// What is known of the fruits' pictures: their average colours, and the small textures made of them for the surface shader.
// Everything is made once and kept for good, so that whoever shows a fruit may hold on to it.
struct SurfaceLooks {
    struct FruitStats {
        Color rindAvg{0.7f, 0.7f, 0.7f, 1}, fleshAvg{0.7f, 0.7f, 0.7f, 1};  // of the flesh: of its brighter half
        Vec4 rindAvgLinear{0.45f, 0.45f, 0.45f, 1}, fleshAvgLinear{0.45f, 0.45f, 0.45f, 1};
        float fleshFlatten = 0;  // how much of the flesh is darker than the rind, 0 to 1
    };
    static FruitStats ComputeStats(const Texture* rind, const Texture* flesh);
    static const FruitStats& StatsFor(const FruitDef& fruit);

    static Texture* PaletteIndexFor(const Texture* texture);  // none when its pixels can't be read

    static Texture* RampFor(const Texture* rind, const Texture* flesh, SurfaceStyle style, SurfaceTierId tier, const FruitStats& stats);
    static const SurfaceRamps::Ramp16& RampColorsFor(const Texture* rind, const Texture* flesh, SurfaceStyle style, SurfaceTierId tier,
                                                     const FruitStats& stats);

    static void ResetStatics();
};

} // namespace Marrowvane
