#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

// The hamster's pictures are cells of 64 × 64 pixels. This knows where a pixel of the cell lies in the art around the pot, and
// puts small pictures there. Pixels count from the cell's upper left corner.
struct HamsterFrame {
    static constexpr int Size = 64;

    Ref<Node> art, visual;

    float Texel() const { return visual->Size().x / Size; }
    Vec2 ToArt(Vec2 pixel) const;
    // A picture whose place counts from the art's own point, as ToArt does.
    Image* NewImage(const char* name, Sprite* sprite, Color color, Vec2 pivot) const;

    using Cells = std::vector<Owned<Sprite>>;
    static Cells Cut(Texture* sheet, int count, const char* prefix, float pixelsPerUnit);
};

} // namespace Marrowvane
