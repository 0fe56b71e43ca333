/*
 * Relights a figure pixel by pixel in Lab colour. A pixel's place in the picture decides how much
 * darkness and sky tint it gets, and a portal then adds warmth to the result. The strength mixes
 * this with the pixel's own colour, so 0 gives back an unchanged copy. Alpha is never written.
 */
#include "story/pictures/HamsterLighting.h"

#include "surfaces/SurfaceRamps.h"
#include "title/waves/Haze.h"

namespace Marrowvane {

using Lab = SurfaceRamps::Lab;

static Lab LabOf(int r, int g, int b) { return SurfaceRamps::Lin2Lab(Haze::Light({r, g, b})); }

Px HamsterLighting::Create(const Px& source, Js::Rgb ambient, double strength, bool portal) {
    constexpr int outline = 63;
    const double s = Clamp(strength, 0.0, 1.5);
    const Lab sky = LabOf(ambient[0], ambient[1], ambient[2]), warm = LabOf(255, 215, 144);
    // Places beyond the picture count as open, so a figure that touches the border still gets its
    // rim. It reads the source, which stays unchanged while the copy is painted.
    const auto open = [&](int x, int y) { return x < 0 || y < 0 || x >= source.W || y >= source.H || source.A(x, y) < 255; };
    Px lit = source;
    for (int y = 0; y < lit.H && s > 0; ++y)
        for (int x = 0; x < lit.W; ++x) {
            std::uint8_t* pixel = &lit.D[lit.At(x, y)];
            const int r = pixel[0], g = pixel[1], b = pixel[2];
            if (pixel[3] == 0 || std::max({r, g, b}) <= outline) continue;
            const Lab own = LabOf(r, g, b);
            const bool plain = r - g < 26 || r - b < 26;  // not a strong red
            const double right = double(x) / std::max(1, lit.W - 1), down = double(y) / std::max(1, lit.H - 1);
            const double left = std::pow(1 - right, 1.5), low = std::pow(Clamp01((down - 0.4) / 0.6), 1.4);

            const double share = 0.13 * left + 0.12 + 0.1 * low, tint = share * (plain ? 0.9 : 0.45);
            // In the lower left corner 0.9 - 0.12 - 0.1 leaves 0.68 of the pixel's own lightness,
            // before the sky's share is added.
            double light = (0.9 - 0.12 * left - 0.1 * low) * own.L;
            light += share * (std::max(0.62 * own.L, sky.L) - light);
            double tintA = Js::Mix(own.a, sky.a, tint), tintB = Js::Mix(own.b, sky.b, tint);
            if (portal) {
                const double glow = std::pow(right, 1.3) * std::pow(1 - down, 1.4);
                // Open ground to the right and above counts, up to two pixels away. The three
                // weights add up to 1.65, hence the limit of 1 below.
                const double free = 0.8 * open(x + 2, y) + 0.55 * open(x, y - 2) + 0.3 * open(x + 1, y - 1);
                const double rim = ((1 - down) * 0.4 + 0.6) * (0.75 * right + 0.25) * std::min(free, 1.0);
                const double warmth = (0.22 * glow + 0.3 * rim) * (plain ? 1 : 0.35);
                // The limit keeps the rim a little darker than the drawing itself, so bright fur
                // does not burn out.
                light = std::min(0.98 * own.L, light + 0.075 * glow + 0.07 * rim);
                tintA = Js::Mix(tintA, warm.a, warmth);
                tintB = Js::Mix(tintB, warm.b, warmth);
            }
            const double amount = s * (plain ? 1 : 0.82);
            const Color32 c = Haze::Encode(SurfaceRamps::Lab2Lin({Js::Mix(own.L, light, amount), Js::Mix(own.a, tintA, amount),
                                                                  Js::Mix(own.b, tintB, amount)}));
            pixel[0] = c.r;
            pixel[1] = c.g;
            pixel[2] = c.b;
        }
    return lit;
}

} // namespace Marrowvane
