#pragma once

#include "Engine.h"

namespace Marrowvane {

// The larger a share of the fruit a hit took, the larger its number.
struct NumberTier {
    double from;      // share of the fruit's hit points
    float scale;
    float overshoot;  // how much larger it pops in
    float shake;      // of the camera, in world units
    Color color;
};
inline constexpr NumberTier NumberTiers[] = {
    {0, 1, 1.45f, 0, {1, 1, 1}}, {0.01, 1.25f, 1.6f, 0, {1, 0.93f, 0.35f}}, {0.05, 1.55f, 1.8f, 0.06f, {1, 0.6f, 0.2f}}, {0.2, 1.95f, 2.1f, 0.12f, {1, 0.32f, 0.25f}},
};
inline constexpr int HighestTier = 3;

} // namespace Marrowvane
