#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

// A picture of a toy in the tones of the void, its top row first, with an outline all around.
struct VoidToyArt {
    enum Tone : std::uint8_t { Empty, Ink, Deep, Mid, Outline };

    int width = 0, height = 0;
    int ground = 0;  // the row that stands on the fruit; what lies below goes into it
    std::vector<Tone> tones;

    Tone At(int x, int y) const { return x < 0 || y < 0 || x >= width || y >= height ? Empty : tones[std::size_t(y * width + x)]; }
    VoidToyArt Outlined() const;  // one texel larger on every side

    static VoidToyArt GiantFork();
};

} // namespace Marrowvane
