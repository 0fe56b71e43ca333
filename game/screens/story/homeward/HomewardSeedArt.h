#pragma once
#include "Engine.h"

#include <limits>
#include <span>

namespace Marrowvane {

// The seed that leads home: a long almond of fibres, dark with four light stripes, in the four tones of the void. It can be
// drawn at any size and tilt. Lengths are thirds of a texel.
struct HomewardSeedArt {
    static constexpr int TexelUnits = 3;
    static constexpr float HalfLength = 33, HalfWidth = 18;  // at a zoom of 1
    static constexpr float ShellZoom = 48;                   // from here on it fills the field
    static constexpr float TiltEnd = 25 * DegToRad;          // at rest

    struct View {
        Vec2 centre;  // of the seed, from the picture's upper left corner
        float zoom = 1, tilt = 0;  // radians; without tilt the broad end points down
        float grain = 0;           // how many texels flicker
        int firstColumn = 0, lastColumn = std::numeric_limits<int>::max();  // where it may draw
    };
    // Texels of the seed and of its outline are written, all others stay. The top row comes first.
    static void Render(std::span<Color32> texels, int width, int height, const View& view);

    // Noise from 0 to 1 that flows between whole numbers.
    static float Noise1(float x);
    static float Noise2(float x, float y);
};

} // namespace Marrowvane
