// Wedges of fruit, as they fly from a kill: shapes first, colours later, so that a sheet is recoloured for every fruit.

#include "effects/art/FxArt.h"
#include "effects/art/FxBaking.h"

#include <array>

namespace Marrowvane {
namespace {

// What a pixel shows.
enum Code : std::uint8_t { Empty, Outline, RindShade, RindLight, FleshShade, FleshLight, Seed };
// One code for each pixel of the whole sheet, with turns side by side and shapes stacked. The
// order of the codes matters: Empty must be zero for the neighbour tests, and BakeWedges uses the
// code as an index into its palette.
struct Codes {
    int cell = 14;
    std::vector<Code> pixels;  // bottom row first
};

// The parts of a shape around its middle, in pixels.
Code ShapeAt(int shape, float u, float v) {
    const float distance = std::hypot(u, v);
    // The box is 1.2 pixels wide, more than the step between two pixels, so an unturned seed
    // cannot slip between pixel centres.
    const auto near = [&](float x, float y) { return std::abs(u - x) < 0.6f && std::abs(v - y) < 0.6f; };
    switch (shape) {
        case 0:  // a slice
            if (distance > 6.2f || v < -1.5f || std::abs(std::atan2(u, v)) > Pi / 6) return Empty;
            if (distance > 4.9f) return RindShade;
            return std::abs(u) < 0.6f && v > 2.2f && v < 3.2f ? Seed : FleshShade;
        case 1:  // an arc of rind
            if (v < -0.5f || distance > 6.2f || distance < 3.6f) return Empty;
            return distance > 4.7f ? RindShade : FleshShade;
        case 2:  // a chunk
            // The half width shrinks as v grows, so the chunk tapers upwards: 5.6 at v = -4 would
            // be 3.6 at v = 4.
            if (v < -3.8f || v > 4.2f || std::abs(u) > 4.6f - 0.25f * v) return Empty;
            return v > 2.8f ? RindShade : FleshShade;
        case 3:  // a bowl
            if (v > 0.8f || distance > 5.8f) return Empty;
            if (distance > 4.6f) return RindShade;
            return v < -2 && v > -3 && std::abs(u - 1.5f) < 0.6f ? Seed : FleshShade;
        case 4:  // a cube
            if (std::abs(u) > 3.4f || std::abs(v) > 3.4f) return Empty;
            return u + v > 3.6f ? RindShade : FleshShade;
        default:  // an oval slice
            if (u * u / 16 + v * v / 9 > 1) return Empty;
            return near(-1.4f, 0) || near(1.2f, 0.8f) ? Seed : FleshShade;
    }
}

Codes PaintShapes() {
    Codes codes;
    const int cell = codes.cell, width = FxArt::WedgeTurns * cell;
    // The new entries are zero, which is Empty, so the loop below may skip bare pixels without
    // writing them.
    codes.pixels.resize(std::size_t(width * FxArt::WedgeShapes * cell));
    const float middle = float(cell - 1) / 2;
    for (int shape = 0; shape < FxArt::WedgeShapes; ++shape)
        for (int turn = 0; turn < FxArt::WedgeTurns; ++turn) {
            // Each pixel is turned back into the unturned shape and looked up there, which leaves
            // no holes. The picture itself therefore turns the other way, by 22.5 degrees a step;
            // turn 2 stands at 45.
            const float angle = -22.5f * float(turn) * DegToRad, c = std::cos(angle), s = std::sin(angle);
            const auto part = [&](int x, int y) {
                // Without this the lookup would go on past the cell, and a shape that reaches its
                // edge would have no outline there.
                if (x < 0 || y < 0 || x >= cell || y >= cell) return Empty;
                const float dx = float(x) - middle, dy = float(y) - middle;
                return ShapeAt(shape, c * dx - s * dy, c * dy + s * dx);
            };
            for (int y = 0; y < cell; ++y)
                for (int x = 0; x < cell; ++x) {
                    Code code = part(x, y);
                    // Taken from the cell, not from the turned shape, so the light comes from the
                    // upper left in every turn.
                    const bool upperLeft = x < cell / 2 && y > cell / 2;
                    if (code == Empty) continue;
                    // The outline replaces the shape's own outermost pixels, seeds included, so
                    // the silhouette does not grow.
                    if (!part(x - 1, y) || !part(x + 1, y) || !part(x, y - 1) || !part(x, y + 1)) code = Outline;
                    else if (code != Seed && upperLeft) code = code == RindShade ? RindLight : FleshLight;
                    codes.pixels[std::size_t((shape * cell + y) * width + turn * cell + x)] = code;
                }
        }
    return codes;
}

// A drawn sheet says the same by its red channel.
Codes ReadShapes() {
    const Texture* art = FxBaking::Drawn("fx_wedge");
    if (!art) return PaintShapes();
    // The cells must be square and fill the sheet exactly, since a single cell size is used for
    // both directions from here on.
    if (art->Width() % FxArt::WedgeTurns != 0 || art->Height() != art->Width() / FxArt::WedgeTurns * FxArt::WedgeShapes) {
        Log::Warning("FxArt: Fx/fx_wedge.png가 {}×{} — 4칸 × 6줄 정사각 칸이 아니라 절차 쐐기를 쓴다.", art->Width(), art->Height());
        return PaintShapes();
    }
    Codes codes{art->Width() / FxArt::WedgeTurns, {}};
    // Lower bounds of the red values for the codes after Outline. Below 52 is Outline, 52 itself
    // is already RindShade, and 100 has reached two bounds, which makes it RindLight; 228 and
    // above is Seed.
    constexpr int From[] = {52, 92, 136, 184, 228};
    for (const Color32 c : art->Pixels()) {
        codes.pixels.push_back(c.a == 0 ? Empty : Code(Outline + (std::upper_bound(std::begin(From), std::end(From), int(c.r)) - From)));
    }
    return codes;
}

Color Shade(Color c, float k) { return {Clamp01(c.r * k), Clamp01(c.g * k), Clamp01(c.b * k)}; }

} // namespace

// The shapes are settled at the first call and shared by all later ones, which only colour them. A
// sheet of the right size is overwritten in place, so pass one whose old colours are no longer
// needed; otherwise a new texture is made and the given one is left alone.
Texture* FxArt::BakeWedges(Color rind, Color flesh, Texture* reuse) {
    static const Codes codes = ReadShapes();
    const int width = WedgeTurns * codes.cell, height = WedgeShapes * codes.cell;
    Texture* sheet = reuse && reuse->Width() == width && reuse->Height() == height ? reuse : Texture::Create(width, height);
    // In the order of Code: nothing, outline, two tones of rind, two of flesh, and the seed, which
    // is flesh taken 70 percent of the way to a dark brown.
    const std::array<Color32, 7> palette{Color::Clear(), Shade(rind, 0.42f), Shade(rind, 0.8f), Shade(rind, 1.12f),
                                         Shade(flesh, 0.82f), Shade(flesh, 1.12f), Lerp(flesh, {0.18f, 0.1f, 0.06f}, 0.7f)};
    for (std::size_t i = 0; i < codes.pixels.size(); ++i) sheet->Pixels()[i] = palette[codes.pixels[i]];
    sheet->Apply();
    return sheet;
}

// The sprites come shape by shape, so a given one is at shape * WedgeTurns + turn. The cell is
// measured from the sheet because a drawn one may be larger or smaller than the painted 14 pixels.
std::vector<Owned<Sprite>> FxArt::WedgeSprites(Texture* sheet) {
    const float cell = float(sheet->Width() / WedgeTurns);
    std::vector<Owned<Sprite>> sprites;
    for (int shape = 0; shape < WedgeShapes; ++shape)
        for (int turn = 0; turn < WedgeTurns; ++turn)
            sprites.emplace_back(
                Sprite::Create(sheet, {float(turn) * cell, float(shape) * cell, cell, cell}, {0.5f, 0.5f}, PixelsPerUnit));
    return sprites;
}

} // namespace Marrowvane
