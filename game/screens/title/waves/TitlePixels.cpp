/*
 * Reads textures into grids whose row 0 is the top, and paints from them the repeating picture of
 * one band of fruit. Bake first tints the icons towards the colour of the sky, then stamps them
 * row by row, so that later and lower rows lie over earlier ones. Rects of a texture count from
 * its bottom, which is why reading and slicing both turn the rows over. All chance comes from one
 * seeded generator, so the same input gives the same tile.
 */
#include "title/waves/TitlePixels.h"

#include "engine/picture/Texture.h"
#include "kit/Mulberry.h"
#include "title/art/TitleLayout.h"
#include "title/waves/Haze.h"

#include <stdexcept>

namespace Marrowvane {

using Rgb = SurfaceRamps::Rgb;
using Maths = TitleFruitWaveMath;

// --- Pictures in memory ---

TitlePixels TitlePixels::Read(Texture* texture, bool crop) {
    if (!texture) throw std::runtime_error("[Title] Missing source texture.");
    TitlePixels whole(texture->Width(), texture->Height());
    // The box starts inside out, so the first pixel with any alpha sets all four sides. If none
    // comes, right stays at -1, which marks an empty picture below.
    int left = whole.W, right = -1, top = whole.H, bottom = -1;
    for (int row = 0; row < whole.H; ++row)
        for (int column = 0; column < whole.W; ++column) {
            const Color32 color = whole.At(column, row) = texture->Pixel(column, whole.H - 1 - row);
            if (color.a == 0) continue;
            left = std::min(left, column);
            right = std::max(right, column);
            top = std::min(top, row);
            bottom = std::max(bottom, row);
        }
    if (right < 0) throw std::runtime_error("[Title] Source artwork is fully transparent: " + texture->name);
    if (!crop) return whole;
    TitlePixels box = whole.Slice(left, top, right - left + 1, bottom - top + 1);
    // Counted from the bottom: in a texture 64 high whose visible rows are 10 to 50, the rect
    // starts at 64 - 1 - 50 = 13.
    box.sourceRect = {float(left), float(whole.H - 1 - bottom), float(box.W), float(box.H)};
    return box;
}

TitlePixels TitlePixels::Slice(int left, int top, int sliceWidth, int sliceHeight) const {
    TitlePixels part(sliceWidth, sliceHeight);
    for (int row = 0; row < sliceHeight; ++row)
        for (int column = 0; column < sliceWidth; ++column) part.At(column, row) = At(left + column, top + row);
    part.sourceRect = {float(left), float(H - top - sliceHeight), float(sliceWidth), float(sliceHeight)};
    return part;
}

void TitlePixels::MakeSprite(Texture* texture, std::string name, Vec2 pivot) {
    sprite = Sprite::Create(texture, sourceRect, pivot, TitleLayout::PixelsPerUnit);
    sprite->name = std::move(name);
}

// --- Colours ---

namespace {

Rgb Mix(Rgb a, Rgb b, double t) { return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t}; }

// As the backdrop's shader paints it.
Rgb Background(double y) {
    static const Rgb base = Haze::Light({49, 33, 49}), bottom = Haze::Light({87, 36, 54}), top = Haze::Light({33, 32, 46});
    // Measured at the middle of a row, from nearly 1 at the top to nearly 0 at the bottom. Rows
    // outside the title take the colour of the nearest edge.
    const double t = 1 - (Clamp(Maths::RoundPixel(y), 0, TitleLayout::ReferenceHeight - 1) + 0.5) / TitleLayout::ReferenceHeight;
    const double up = 0.9 * std::pow(SmoothBetween(0.42, 1, t), 1.35), down = 0.95 * std::pow(1 - SmoothBetween(0, 0.72, t), 1.2);
    return Mix(Mix(base, bottom, down), top, up);
}

} // namespace

Color32 TitleWaveTile::BackgroundColor(double y) { return Haze::Encode(Background(y)); }

TitlePixels TitleWaveTile::Tint(const TitlePixels& source, const Look& look, double fogRow) {
    Haze haze(double(look.light), double(look.saturation), double(look.fog), Background(fogRow));
    TitlePixels tinted(source.W, source.H);
    for (std::size_t i = 0; i < source.Px.size(); ++i)
        if (source.Px[i].a > 0) tinted.Px[i] = haze(source.Px[i]);
    return tinted;
}

Color32 TitleWaveTile::Blend(Color32 source, Color32 destination) {
    if (source.a == 255 || destination.a == 0) return source;
    // Weights in whole numbers: alpha 128 over an opaque pixel gives s = 32640, d = 32385 and n =
    // 65025, so 200 over 100 becomes 150 and alpha stays 255. The early return keeps n above zero.
    const int s = source.a * 255, d = (255 - source.a) * destination.a, n = s + d;
    const auto channel = [&](int from, int to) { return (s * from + d * to) / n; };
    return {channel(source.r, destination.r), channel(source.g, destination.g), channel(source.b, destination.b), (n + 127) / 255};
}

// --- A band ---

void TitleWaveTile::Stamp(TitlePixels& tile, const TitlePixels& art, int left, int top) {
    // Art that sticks out above starts at its first row inside, so top = -3 begins with row 3.
    // Only the sides wrap around.
    for (int row = std::max(0, -top); row < art.H && top + row < tile.H; ++row)
        for (int column = 0; column < art.W; ++column) {
            if (!art.Opaque(column, row)) continue;
            Color32& below = tile.At(Mod(left + column, tile.W), top + row);
            below = Blend(art.At(column, row), below);
        }
}

TitlePixels TitleWaveTile::Bake(const TitleFruitWaveMath::Layer& layer, const Look& look, const TitleFruitWaveMath::Settings& settings,
                                const std::vector<TitlePixels>& icons, std::uint32_t seed) {
    constexpr int rows = 10, rowHeight = 12, fogDepth = 18;
    std::vector<TitlePixels> tinted;
    for (const TitlePixels& icon : icons) tinted.push_back(Tint(icon, look, layer.crest + fogDepth));
    TitlePixels tile(Maths::WavePeriod(layer), TitleLayout::ReferenceHeight);
    // Each icon takes three draws in a fixed order: which one, its height, the gap after it.
    // Another draw or another order changes the rest of the tile.
    Mulberry chance(seed);
    for (int row = 0; row < rows; ++row)
        for (int left = row % 2 * 10; left < tile.W;) {
            // Needs at least one icon.
            const TitlePixels& icon = tinted[std::size_t(chance.NextDouble() * double(tinted.size()))];
            const int top = Maths::RoundPixel(Maths::SurfaceY(left + icon.W / 2.0, layer, settings) + rowHeight * row + chance.NextDouble() * 4 - 2);
            Stamp(tile, icon, left, top);
            // Steps are at least 15 pixels, so the row ends even with tiny icons. An icon 30 wide
            // moves on by 24 to 27 and overlaps its neighbour.
            left += std::max(15, icon.W - 6) + int(chance.NextDouble() * 4);
        }
    return tile;
}

} // namespace Marrowvane
