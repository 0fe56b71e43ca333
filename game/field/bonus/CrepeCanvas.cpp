/*
 * Paints a small picture on the processor and finds outlines by each texel's distance from the
 * nearest painted shape. Begin comes first, as it makes room and clears both texels and distances;
 * then shapes, an outline, and Upload.
 */
#include "bonus/CrepeCanvas.h"

#include "bonus/CrepeColors.h"

namespace Marrowvane {
namespace {

constexpr std::uint8_t Shape = 0, Far = 200;

} // namespace

void CrepeCanvas::Begin(int newWidth, int newHeight) {
    width = std::max(1, newWidth);
    height = std::max(1, newHeight);
    // Each side keeps its largest size so far, so a smaller picture uses only a corner of the
    // texture and rows stay texels.W apart, not `width`.
    if (width > texels.W || height > texels.H) {
        texels = TexelGrid(std::max(width, texels.W), std::max(height, texels.H));
        texture = Texture::Create(texels.W, texels.H);
        texture->name = name;
    }
    texels.Clear();
    away.assign(texels.Px.size(), Far);
}

void CrepeCanvas::Put(int x, int y, Color32 c) {
    if (Inside(x, y)) texels.At(x, y) = c;
}

void CrepeCanvas::Paint(int x, int y, Color32 c) {
    Put(x, y, c);
    if (Inside(x, y)) Away(x, y) = Shape;
}

// Once from the upper left and once from the lower right.
void CrepeCanvas::MeasureDistances() {
    // Takes the neighbour's distance plus one if that is shorter. The cap at Far keeps the byte
    // from wrapping around.
    const auto follow = [&](int x, int y, int fromX, int fromY) {
        if (!Inside(fromX, fromY)) return;
        std::uint8_t& here = Away(x, y);
        here = std::min<std::uint8_t>(here, std::uint8_t(std::min<int>(Away(fromX, fromY) + 1, Far)));
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            follow(x, y, x - 1, y);
            follow(x, y, x, y - 1);
        }
    for (int y = height - 1; y >= 0; --y)
        for (int x = width - 1; x >= 0; --x) {
            follow(x, y, x + 1, y);
            follow(x, y, x, y + 1);
        }
}

void CrepeCanvas::InkOutline() {
    MeasureDistances();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (Away(x, y) == 1) Put(x, y, CrepeColors::Ink);
}

// InkOutline has just measured the distances, and Put leaves them alone, so they still hold here.
void CrepeCanvas::Outline(bool wide) {
    InkOutline();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (const int steps = Away(x, y); steps == 2 || (wide && steps == 3)) Put(x, y, CrepeColors::White);
}

float CrepeCanvas::Grain(int x, int y) { return float(Repeat(std::sin(12.9898 * x + 78.233 * y) * 43758.5453, 1.0)); }

void CrepeCanvas::Upload() { texels.ShowOn(*texture); }

// Row 0 is the upper one, while the window counts from below: with 16 of 64 rows in use it starts
// at 0.75 and is 0.25 high.
Rect CrepeCanvas::Window() const {
    const Vec2 whole = texture->Size();
    return {0, (whole.y - float(height)) / whole.y, float(width) / whole.x, float(height) / whole.y};
}

} // namespace Marrowvane
