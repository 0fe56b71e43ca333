#pragma once

#include "engine/picture/Texture.h"
#include "kit/TT.h"

#include <span>
#include <string_view>
#include <vector>

namespace Marrowvane {

// A canvas of texels to draw on, and the texture that shows it. Whatever lies outside is cut off.
class TexelBuffer {
public:
    const int W, H;
    std::vector<Color32> Buf;  // top row first; clear at first

    TexelBuffer(int w, int h, std::string name);
    Texture* Tex() const { return tex; }
    void Upload() { tex->UploadTopFirst(Buf); }

    void Fill(Color32 c) { std::fill(Buf.begin(), Buf.end(), c); }
    void Plot(int x, int y, Color32 c) {
        if (Inside(x, y)) Buf[std::size_t(x + y * W)] = c;
    }
    void Plot(Vec2 at, Color32 c) { Plot(ToInt(at.x), ToInt(at.y), c); }  // truncated
    Color32 Get(int x, int y) const { return Inside(x, y) ? Buf[std::size_t(x + y * W)] : TT::Ink; }
    int StepsToCorner(TexelPoint from) const { return std::max(from.x, W - from.x) + std::max(from.y, H - from.y); }  // the farthest one

    void Rect(int x, int y, int w, int h, Color32 c);
    void Rect(const TexelRect& r, Color32 c) { Rect(r.x, r.y, r.width, r.height, c); }
    void Dot(TexelPoint centre, Color32 c) { Rect(centre.x - 1, centre.y - 1, 3, 3, c); }
    void Line(Vec2 from, Vec2 to, Color32 c, bool dashed = false);
    void Box(int x, int y, int w, int h, Color32 c, bool dashed = false);
    void Box(const TexelRect& r, Color32 c, bool dashed = false) { Box(r.x, r.y, r.width, r.height, c, dashed); }
    void Ring(int x, int y, int r, Color32 c, float part = 1);  // from twelve o'clock on, clockwise
    void DashedRing(int x, int y, int r, Color32 c, int parts); // every other one of them is drawn
    void HalfRing(int x, int y, int r, Color32 c, int side);    // 1 right, −1 left, 0 both
    void RegMark(int x, int y, int r, Color32 c);
    void Corners(int x, int y, int h, Color32 c);
    void Glyph(std::span<const std::string_view> rows, int cx, int cy, Color32 c);  // rows of '#', each centred

    // Outlined digits and colons, u texels a stroke, which appear through the dither as f goes from 0 to 1.
    static int BigTextWidth(std::string_view text, int u);
    void BigText(std::string_view text, int x, int y, int u, Color32 c, float f);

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

private:
    bool Inside(int x, int y) const { return x >= 0 && x < W && y >= 0 && y < H; }
    Owned<Texture> tex;
};

} // namespace Marrowvane
