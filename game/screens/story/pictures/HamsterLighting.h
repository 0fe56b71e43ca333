#pragma once
#include "story/canvas/Cv.h"

namespace Marrowvane {

// Puts a figure into the light of the sky behind it: darker and tinted, most on its left and below. A portal adds a warm rim
// from the upper right. Outlines stay as they are.
struct HamsterLighting {
    static Px Create(const Px& source, Js::Rgb ambient, double strength, bool portal);
};

} // namespace Marrowvane
