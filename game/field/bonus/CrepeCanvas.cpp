#include "bonus/CrepeCanvas.h"

#include "bonus/CrepeColors.h"

namespace Marrowvane {
namespace {

constexpr std::uint8_t Shape = 0, Far = 200;

} // namespace

void CrepeCanvas::Begin(int newWidth, int newHeight) {
    width = std::max(1, newWidth);
    height = std::max(1, newHeight);
    if (!texture || width > texture->Width() || height > texture->Height()) {
        texture = Texture::Create(std::max(width, texture ? texture->Width() : 0), std::max(height, texture ? texture->Height() : 0));
        texture->name = name;
    }
    std::ranges::fill(texture->Pixels(), Color32());
    away.assign(texture->Pixels().size(), Far);
}

void CrepeCanvas::Put(int x, int y, Color32 c) {
    if (x >= 0 && y >= 0 && x < width && y < height) texture->Pixels()[Index(x, y)] = c;
}

void CrepeCanvas::Paint(int x, int y, Color32 c) {
    Put(x, y, c);
    if (x >= 0 && y >= 0 && x < width && y < height) away[Index(x, y)] = Shape;
}

// Once from the upper left and once from the lower right.
void CrepeCanvas::MeasureDistances() {
    const auto follow = [&](int x, int y, int fromX, int fromY) {
        if (fromX < 0 || fromY < 0 || fromX >= width || fromY >= height) return;
        std::uint8_t& here = away[Index(x, y)];
        here = std::min<std::uint8_t>(here, std::uint8_t(std::min<int>(away[Index(fromX, fromY)] + 1, Far)));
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
            if (away[Index(x, y)] == 1) Put(x, y, CrepeColors::Ink);
}

void CrepeCanvas::Outline(bool wide) {
    InkOutline();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (const int steps = away[Index(x, y)]; steps == 2 || (wide && steps == 3)) Put(x, y, CrepeColors::White);
}

float CrepeCanvas::Grain(int x, int y) { return float(Repeat(std::sin(12.9898 * x + 78.233 * y) * 43758.5453, 1.0)); }

void CrepeCanvas::Upload() { texture->Apply(); }

Rect CrepeCanvas::Window() const {
    const Vec2 whole = texture->Size();
    return {0, (whole.y - float(height)) / whole.y, float(width) / whole.x, float(height) / whole.y};
}

} // namespace Marrowvane
