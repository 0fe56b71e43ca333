#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <span>

namespace Marrowvane {

// A word that belongs to a place in the void's tree.
struct TreeLabel {
    Ref<Label> text;
    Vec2 world, screen;
    float width = 0;  // in screen texels
    int row = -1;     // those of one row make room for each other; −1 stays where it is

    // Moves the labels beside the trunk outwards until none touches it or its neighbour. Where a row would pass what stands
    // at its end, it closes up again.
    struct Ends { float left = -1e9f, right = 1e9f; };
    static void Spread(std::span<TreeLabel> labels, float trunk, float trunkOnScreen, float scale, Ends ends);
};

} // namespace Marrowvane
