#pragma once

#include "engine/picture/Texture.h"
#include "kit/TT.h"

#include <vector>

namespace Marrowvane {

// A picture in memory, texel by texel from the upper left; what is put outside is cut off. Who draws something needs no more. On it
// stand TexelImage, a sprite's texels; TexelLayer, which lies over the field or the screen; and TexelBuffer with the void's tools.
// Only the story's pictures are their own (Px): they blend, and are stored, byte by byte.
struct TexelGrid {
    int W = 0, H = 0;
    std::vector<Color32> Px;  // the top row first; clear at first

    TexelGrid() = default;
    TexelGrid(int w, int h) : W(w), H(h), Px(std::size_t(w) * std::size_t(h)) {}

    bool operator==(const TexelGrid&) const = default;

    bool Inside(int x, int y) const { return x >= 0 && y >= 0 && x < W && y < H; }
    Color32& At(int x, int y) { return Px[std::size_t(x) + std::size_t(y) * std::size_t(W)]; }
    const Color32& At(int x, int y) const { return Px[std::size_t(x) + std::size_t(y) * std::size_t(W)]; }
    void Put(int x, int y, Color32 c) { if (Inside(x, y)) At(x, y) = c; }
    void Fill(Color32 c) { std::fill(Px.begin(), Px.end(), c); }
    void Clear() { Fill(Color32()); }
    void ShowOn(Texture& texture) const { texture.UploadTopFirst(Px); }

    // Visits the texels of a line from one rounded end to the other, each with its number; at most so many.
    static constexpr int LongestLine = 4096;
    template <class Visit> static void Walk(Vec2 from, Vec2 to, const Visit& visit, int most = LongestLine) {
        TexelPoint at = TexelPoint::Nearest(from);
        const TexelPoint end = TexelPoint::Nearest(to);
        const int dx = std::abs(end.x - at.x), dy = -std::abs(end.y - at.y), sx = at.x < end.x ? 1 : -1, sy = at.y < end.y ? 1 : -1;
        int err = dx + dy;
        for (int i = 0; i < most; ++i) {
            visit(at.x, at.y, i);
            if (at == end) return;
            const int e2 = 2 * err;
            if (e2 >= dy) {
                err += dy;
                at.x += sx;
            }
            if (e2 <= dx) {
                err += dx;
                at.y += sy;
            }
        }
    }
};

} // namespace Marrowvane
