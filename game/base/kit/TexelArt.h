#pragma once
#include "kit/TexelLayer.h"

#include <functional>
#include <unordered_set>
#include <vector>

namespace Marrowvane {

// What effects draw into a texel layer: ellipses, rings, dithered blobs, lightning.
struct TexelArt {
    struct Cell {
        int x, y;
        bool operator==(const Cell&) const = default;
    };
    struct PathCell {
        int x, y;
        float f;  // the place along the path, 0 to 1
    };
    using Chance = std::function<float()>;  // the next value from 0 up to 1

    static constexpr float BayerAt(int tx, int ty) { return TT::BayAt(tx, ty); }
    static Color32 Hex(const char* hex);   // transparent when it is no colour
    static constexpr Color32 Rgb(std::uint32_t hex) { return {int(hex >> 16 & 255), int(hex >> 8 & 255), int(hex & 255)}; }  // 0xff8000
    static Color32 Mix(Color32 a, Color32 b, float t);

    // Each cell only once where a set of the seen ones is given.
    static void Line(int x0, int y0, int x1, int y1, std::vector<Cell>& out, std::unordered_set<int>* seen = nullptr);
    static std::vector<Vec2> BoltPath(Vec2 a, Vec2 b, float rough, float minSegment, const Chance& chance);
    static std::vector<PathCell> Raster(const std::vector<Vec2>& points);

    static void Ring(TexelLayer& layer, float cx, float cy, float rx, float ry, float thick, Color32 c, float cover, float alpha = 1);
    static void FadeRing(TexelLayer& layer, float cx, float cy, float rx, float ry, float thick, Color32 c, float alpha) {
        if (alpha > 0) Ring(layer, cx, cy, rx, ry, thick, c, 1, alpha);
    }
    static void Blob(TexelLayer& layer, float cx, float cy, float rx, float ry, Color32 c, float cover);
    static void Ellipse(TexelLayer& layer, float cx, float cy, float rx, float ry, Color32 c, float alpha);
};

// The pixels of a sprite, top row first, to be drawn turned, scaled, tinted and cut into a texel layer.
class TexelImage : public TexelGrid {
public:
    using TexelGrid::TexelGrid;

    // Read once for each sprite and kept. None for a missing or empty one.
    static const TexelImage* Of(Sprite* sprite);

    bool On(int x, int y) const { return Inside(x, y) && At(x, y).a > 100; }

    TexelImage WithOutline(Color32 rim) const { return Rimmed(rim, true); }
    TexelImage RingOf(Color32 c) const { return Rimmed(c, false); }
    TexelImage Silhouette(Color32 c) const;

    struct Look {
        float k = 1, rot = 0, sx = 1, sy = 1, alpha = 1;      // scale, radians, scale on each axis
        std::function<bool(int tx, int ty)> clip{};            // where it may draw
        std::function<bool(Color32& c)> tint{};                // changes a colour; false leaves the texel out
        const Color32* rim = nullptr;
        bool bodyVisible = true;
    };
    // The anchor (in image texels) lands at (x, y) of the layer.
    void Draw(TexelLayer& layer, float x, float y, float ax, float ay, const Look& look) const;
    void Draw(TexelLayer& layer, float x, float y, float ax, float ay) const { Draw(layer, x, y, ax, ay, Look{}); }

private:
    TexelImage Rimmed(Color32 rim, bool withBody) const;
};

} // namespace Marrowvane
