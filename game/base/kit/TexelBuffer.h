#pragma once

#include "kit/TexelGrid.h"

#include <span>
#include <string_view>
#include <vector>

namespace Marrowvane {

// A canvas to draw on in the void's four tones, and the texture that shows it.
class TexelBuffer : public TexelGrid {
public:
    std::vector<Color32>& Buf = Px;  // its texels, for passes over all of it

    TexelBuffer(int w, int h, std::string name);
    Texture* Tex() const { return tex; }
    void Upload() { ShowOn(*tex); }

    void Plot(int x, int y, Color32 c) { Put(x, y, c); }
    void Plot(Vec2 at, Color32 c) { Plot(ToInt(at.x), ToInt(at.y), c); }  // truncated
    Color32 Get(int x, int y) const { return Inside(x, y) ? At(x, y) : TT::Ink; }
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

private:
    Owned<Texture> tex;
};

} // namespace Marrowvane
