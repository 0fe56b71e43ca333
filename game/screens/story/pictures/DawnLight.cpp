/*
 * Works out how the sun falls through a window and recolours the layers of a picture by it. Beam
 * gives the share of sun at a point; ShadeSurface asks it for each pixel it shades, turns the
 * answer into shares of sun, sky and bounce by material and pose, and blends the colour towards
 * their tones in that light. The source stays as it is and a lit copy is returned. DrawNestShadow
 * works without the beam and paints straight into its target.
 */
#include "story/pictures/DawnLight.h"

#include <array>

namespace Marrowvane {
namespace {

constexpr double Left = 22, Right = 92, Top = 10, Bottom = 92;  // the window

double Smooth(double t) { return SmoothStep(0, 1, t); }
// 1 in the middle and 0.61 at one radius along either axis.
double Bell(double x, double y, double cx, double cy, double rx, double ry) {
    const double dx = (x - cx) / rx, dy = (y - cy) / ry;
    return std::exp(-0.5 * (dx * dx + dy * dy));
}

} // namespace

// --- The sun ---

DawnLight::Beam::Way DawnLight::Beam::At(double degrees) { return {std::cos(degrees * Js::Tau / 360), std::sin(degrees * Js::Tau / 360)}; }

// Rows count downwards, so the smaller angle is the upper edge: 20 degrees with a spread of 10
// gives 15 and 25.
DawnLight::Beam::Beam(double angle, double spread) : middle(At(angle)), upper(At(angle - spread / 2)), lower(At(angle + spread / 2)) {}

// Widens and fades along the beam.
double DawnLight::Beam::BarShadow(double x, double y, double fromX, double fromY) const {
    const double along = (x - fromX) * middle.cosine + (y - fromY) * middle.sine;
    if (along < 0) return 0;
    // Measured in widths of the shadow, which grow from 1.5 at the bar to 8 at 260 pixels along
    // the beam.
    const double aside = ((y - fromY) * middle.cosine - (x - fromX) * middle.sine) / (0.025 * along + 1.5);
    return (0.26 - 0.12 * Smooth(along / 260)) * std::exp(-0.5 * aside * aside);
}

double DawnLight::Beam::operator()(double x, double y) const {
    // Light reaches only what lies right of the window or beneath it.
    if (x < Right && y < Bottom) return 0;
    // The edges of the beam blur with distance: soft is 2 at the window and 9 at 200 pixels from
    // it.
    const double away = std::hypot(std::max({Left - x, 0.0, x - Right}), std::max({Top - y, 0.0, y - Bottom})), soft = 0.035 * away + 2;
    // Its upper edge comes from the window's upper right corner, the lower one from the lower left.
    const double ux = x - Right, uy = y - Top, vx = x - Left, vy = y - Bottom;
    // Both are distances into the beam, negative outside it. Behind the corner where an edge
    // starts, the plain offset from that corner takes over.
    const double below = ux * upper.cosine + uy * upper.sine < 0 ? uy : uy * upper.cosine - ux * upper.sine;
    const double above = vy * lower.sine + vx * lower.cosine < 0 ? vx : vx * lower.sine - vy * lower.cosine;
    // Right on an edge the distance is 0 and the factor one half.
    const double light = Smooth((soft + below) / (2 * soft)) * Smooth((soft + above) / (2 * soft));
    if (light == 0) return 0;
    constexpr double transomY = 64, mullionX = 57;
    // The stronger shadow counts, not the sum, so the place where two bars cross is not darkened
    // twice.
    const double shadow = std::max(BarShadow(x, y, Right, transomY), BarShadow(x, y, mullionX, Bottom));
    return light * (1 - shadow) * (1 - 0.18 * Smooth((away - 180) / 240));
}

// --- What it falls on ---

namespace {

using Material = DawnLight::Material;

// What a layer of bedding needs to know of itself.
struct Heap {
    std::array<double, 3> mean{};
    std::vector<int> top;  // of each column

    // The mean takes in the pixels that are not fully clear; a column without any keeps source.H
    // as its top.
    explicit Heap(const Px& source) : top(std::size_t(source.W), source.H) {
        double count = 0;
        for (int x = 0; x < source.W; ++x)
            for (int y = source.H - 1; y >= 0; --y) {
                const std::uint8_t* c = &source.D[source.At(x, y)];
                if (c[3] == 0) continue;
                for (std::size_t k = 0; k < 3; ++k) mean[k] += c[k];
                ++count;
                // Rows run from the bottom up, so the last one written is the highest.
                top[std::size_t(x)] = y;
            }
        for (double& channel : mean) channel = count > 0 ? channel / count : 0;
    }
};

// The light that one pixel takes.
struct Share { double key, fill, bounce, dark; };

// The window with a rim of 2 pixels at the left and top and 1 at the right and bottom.
// ShadeSurface leaves wall pixels in it untouched.
bool BehindGlass(int x, int y) { return x >= 20 && x <= 93 && y >= 8 && y <= 93; }

} // namespace

Px DawnLight::ShadeSurface(const Px& source, Material material, const Settings& s, const Pose& pose, int layer, const Beam& beam, int left) {
    // Both are read for bedding alone, whose layer must be 0 to 2.
    constexpr double toMean[] = {0.26, 0, 0.08}, darker[] = {0.06, 0.02, 0.14};  // of the bedding, by layer
    const bool wall = material == Material::Wall, bedding = material == Material::Bedding;
    const Heap heap(source);

    const auto shareAt = [&](int x, int y) -> Share {
        const double key = beam(x, y) * s.key, bell = Bell(x, y, pose.x, pose.contact - 1, 47, 23);
        switch (material) {
            case Material::Wall: return {key * 0.88, s.fill * 0.6, Bell(x, y, 101, 67, 34, 55) * s.bounceStrength * 0.22, 0};
            case Material::Bedding: {
                // open is 1 at the surface of the heap and 0.37 twelve pixels down. With depth the
                // sun weakens and the sky gains. Tops are stored by column of the source, hence
                // the minus left.
                const double nest = bell * s.depth, open = std::exp(-std::max(0, y - heap.top[std::size_t(x - left)]) / 12.0);
                return {key * nest * 0.38 + key * (0.52 * open + 0.52), s.fill * (0.35 * (1 - open) + 0.3), nest * s.bounceStrength * 0.42,
                        darker[layer] * s.depth};
            }
            case Material::Fur: {
                // With contact at 150 and a height of 40, crown is 114 and waist 131.6. The sun's
                // factor falls from 1.1 at the crown to 0.32 at the contact, while the bounce
                // rises from the waist down. The height must not be 0, as both spans are divisors.
                const double crown = pose.contact - 0.9 * pose.height, waist = pose.contact - 0.46 * pose.height;
                const double top = 1 - Smooth((y - crown) / (pose.contact - crown));
                return {key * (0.78 * top + 0.32), s.fill * (0.48 * (1 - top) + 0.38),
                        s.bounceStrength * Smooth((y - waist) / (pose.contact - waist)) * 0.43, 0};
            }
            case Material::Metal: return {key * 0.5, s.fill * 0.48, 0, 0.07};
            case Material::Seed: break;
        }
        return {key * 0.6, s.fill * 0.5, bell * s.depth * s.bounceStrength * 0.18, 0};
    };

    Px lit = source;
    for (int y = 0; y < source.H; ++y)
        for (int x = left; x < left + source.W; ++x) {
            std::uint8_t* pixel = &lit.D[lit.At(x - left, y)];
            if (pixel[3] == 0 || (wall && BehindGlass(x, y))) continue;
            // Keeps dark lines dark: bright is 0 up to a luminance of 0.07 and 1 from 0.38 on, and
            // it scales the bounce and, except on walls, the sun.
            const double luminance = (0.2126 * pixel[0] + 0.7152 * pixel[1] + 0.0722 * pixel[2]) / 255, bright = Smooth((luminance - 0.07) / 0.31);
            const Share share = shareAt(x, y);
            // The sky gives way to the sun: under a full key 35 percent of the fill is left.
            const double sky = Clamp01(share.fill * (1 - 0.65 * Clamp01(share.key))), skyTone = wall ? 0.9 * luminance + 0.48 : 0.7 * luminance + 0.22;
            const double sun = Clamp01(share.key * 0.68 * (wall ? Smooth((luminance - 0.03) / 0.18) : bright));
            const double sunTone = wall ? 0.82 * luminance + 0.42 : 0.77 * luminance + 0.29;
            const double bounce = Clamp01(bright * share.bounce), bounceTone = 0.73 * luminance + 0.3;
            for (std::size_t k = 0; k < 3; ++k) {
                constexpr double wallFill[] = {16, 16, 23}, wallKey[] = {13, 9, 4}, beddingKey[] = {44, 30, 15};
                double c = pixel[k];
                if (bedding) c = Lerp(c, heap.mean[k], toMean[layer]);
                // Sky, sun and bounce are blended in turn, each over the result so far, so their
                // order matters.
                double v = (1 - share.dark) * (c + (skyTone * s.sky[k] - c) * sky);
                v += (sunTone * s.sun[k] - v) * sun;
                v += (bounceTone * s.bounce[k] - v) * bounce;
                if (wall) v += bright * (s.fill * wallFill[k] + share.key * wallKey[k]);
                if (bedding) v += bright * share.key * beddingKey[k];
                // The additions above can pass 255, so the value is clamped before it becomes a
                // byte.
                pixel[k] = std::uint8_t(RoundHalfUp(Clamp(v, 0.0, 255.0)));
            }
        }
    return lit;
}

void DawnLight::DrawNestShadow(Px& to, double x, double contact, double width, double depth) {
    if (depth <= 0) return;
    constexpr int bulge[] = {0, 1, 2, 3, 2, 1, 0};
    const int middle = Js::RoundI(x), top = int(contact) - 1;
    for (int row = 0; row < int(std::size(bulge)); ++row) {
        // For a width of 40, half grows from 22 in the outer rows to 28 in the middle one.
        const int half = Js::RoundI(0.56 * width + 2 * bulge[row]);
        Cv::Fill(to, middle - half, top + row, 2 * half, 1, {61, 42, 69}, (row < 3 ? 0.14 : 0.085) * depth);
    }
    // A darker, narrower core over the first two soft rows; the next line eases it out on the
    // third.
    Cv::Fill(to, Js::RoundI(middle - 0.42 * width), top, Js::RoundI(0.84 * width), 2, {43, 31, 48}, 0.66 * depth);
    Cv::Fill(to, Js::RoundI(middle - 0.36 * width), top + 2, Js::RoundI(0.72 * width), 1, {72, 43, 54}, 0.34 * depth);
}

} // namespace Marrowvane
