/*
 * Makes a drawn window glow. The constructor prepares two fields of noise, a halo and the places
 * for the sparks from the window's picture. Draw lays down the halo, then the recoloured panes at
 * twice their size, then the sparks, all worked out from the time it is given. The recoloured
 * panes are kept in lit and made anew only when the time differs from that of the last call.
 */
#include "story/pictures/WindowFx.h"

#include "kit/Mulberry.h"

namespace Marrowvane {
namespace {

// The halo's sizes are half of its width and height; the picture is 90 by 100.
constexpr int NoiseSize = 32, HaloWidth = 45, HaloHeight = 50;

std::vector<float> MakeNoise(std::uint32_t seed) {
    Mulberry chance(seed);
    std::vector<float> noise(NoiseSize * NoiseSize);
    for (float& value : noise) value = float(chance.NextDouble());
    return noise;
}

Px MakeHalo() {
    Px halo(2 * HaloWidth, 2 * HaloHeight);
    for (int y = 0; y < halo.H; ++y)
        for (int x = 0; x < halo.W; ++x) {
            // The squared distance from the middle, 1 on the ellipse that touches the picture's
            // edges. Opacity falls from 255 in the middle to about 57 at 0.5, and the second
            // factor takes it to 0 at the rim, so no edge shows.
            const double nx = (x + 0.5 - HaloWidth) / HaloWidth, ny = (y + 0.5 - HaloHeight) / HaloHeight, away = nx * nx + ny * ny;
            if (away >= 1) continue;
            std::uint8_t* pixel = &halo.D[halo.At(x, y)];
            pixel[0] = Js::Byte(Js::Mix(255, 218, away));
            pixel[1] = Js::Byte(Js::Mix(188, 100, away));
            pixel[2] = Js::Byte(Js::Mix(68, 12, away));
            pixel[3] = Js::Byte(std::exp(-3 * away) * (1 - Js::Smoothstep(0.5, 1, away)) * 255);
        }
    return halo;
}

} // namespace

// lit starts as a copy of the window because Recolor writes only colours: opacity and empty pixels
// come from this copy. The spots all lie 2 to 5 pixels outside the picture.
WindowFx::WindowFx(const Px& window) : coarse(MakeNoise(20261010)), fine(MakeNoise(20268929)), source(window), lit(window), halo(MakeHalo()) {
    const int w = window.W, h = window.H;
    spots = {{{-4, 4}, {w + 3, 7}, {w + 2, h - 4}, {Js::RoundI(0.7 * w), -5}, {3, h + 4}, {-3, Js::RoundI(0.65 * h)}, {w + 5, Js::RoundI(0.55 * h)}, {3, -3}}};
}

// Blends the four neighbouring values, eased so that no grid shows. Indices wrap around, so -1
// reads column 31 and any x and y are allowed.
double WindowFx::Sample(const Noise& noise, double x, double y) {
    const int left = FloorToInt(x), top = FloorToInt(y);
    const auto at = [&](int dx, int dy) { return double(noise[std::size_t(Mod(left + dx, NoiseSize) + NoiseSize * Mod(top + dy, NoiseSize))]); };
    const double fx = Js::Smoothstep(0, 1, x - left), fy = Js::Smoothstep(0, 1, y - top);
    return Js::Mix(Js::Mix(at(0, 0), at(1, 0), fx), Js::Mix(at(0, 1), at(1, 1), fx), fy);
}

void WindowFx::Draw(Px& frame, double time, int x, int y) {
    constexpr double glow = 0.32 * 0.55;
    // The window is shown 2 * W wide, so its middle is at 2 * x + W.
    Cv::Draw(frame, halo, 2 * x + source.W - HaloWidth, 2 * y + source.H - HaloHeight, glow);
    // litTime starts as NaN, which differs from every number, so the first call recolours in any
    // case.
    if (time != std::exchange(litTime, time)) Recolor(time);
    Cv::Draw(frame, lit, {2.0 * x, 2.0 * y, 2.0 * lit.W, 2.0 * lit.H});
    DrawSparkles(frame, time, x, y);
}

// From deep amber through orange to pale yellow: slow clouds, thin bright veins and a wave that travels through.
void WindowFx::Recolor(double time) {
    constexpr double strength = 0.95;
    constexpr double deep[] = {133, 58, 8}, warm[] = {240, 168, 31}, pale[] = {255, 232, 155};
    // Wrapping at 32 can't be seen, since the noise repeats after exactly that distance.
    const auto drift = [&](double speed) { return Js::Wrap(speed * time, NoiseSize); };
    const double a = drift(0.18), b = drift(-0.24), c = drift(-0.52), d = drift(0.31);
    for (int y = 0; y < source.H; ++y)
        for (int x = 0; x < source.W; ++x) {
            if (source.A(x, y) == 0) continue;
            const double cloud = Sample(coarse, a + 0.26 * x, b + 0.24 * y);
            // A vein appears where the fine noise comes within 1/7 of 0.53: full at 0.53, gone
            // below about 0.39 and above 0.67.
            const double vein = std::max(0.0, 1 - 7 * std::abs(Sample(fine, c + 0.8 * x, d + 0.75 * y) - 0.53));
            const double wave = std::max(0.0, std::sin(0.45 * y + 0.33 * x + 2 * cloud - 0.22 * time));
            // The weights add up to 1 at most. At 0.7 the colour is plain warm, at 1 it is pale.
            const double v = Clamp01(0.44 * cloud + 0.17 + 0.24 * vein + 0.15 * wave * wave);
            const std::size_t at = source.At(x, y);
            // Mixes from source, not from lit, so that the tint doesn't build up from frame to
            // frame. A twentieth of the drawing's own colour stays.
            for (std::size_t k = 0; k < 3; ++k)
                lit.D[at + k] = Js::Byte(Js::Mix(source.D[at + k], Lerp(Lerp(deep[k], warm[k], v / 0.7), pale[k], (v - 0.7) / 0.3), strength));
        }
}

// Three at a time, one shortly after the other, each time at other spots.
void WindowFx::DrawSparkles(Px& frame, double time, int x, int y) const {
    constexpr double interval = 4;
    constexpr Js::Rgb core = Js::Hex("#ffe6a1"), arm = Js::Hex("#eab447");
    for (int i = 0; i < 3; ++i) {
        // The sparks start at 0.16, 0.47 and 0.78 and last 1, 1.14 and 1.28 seconds. The last is
        // gone at 2.06, and the next round starts at 4.16.
        const double since = time - (0.16 + 0.31 * i), life = 1 + 0.14 * i, age = Js::Wrap(since, interval);
        if (age >= life) continue;
        const double swell = std::sin(Js::Tau / 2 * age / life), alpha = 0.72 * swell * swell;
        if (alpha <= 0.001) continue;
        // Round 0 takes spots 0, 2 and 4, round 1 takes 3, 5 and 7, and round 2 takes 6, 0 and 2.
        // Within a round they always differ.
        const Spot& spot = spots[std::size_t(Mod(FloorToInt(since / interval) * 3 + 2 * i, int(spots.size())))];
        // The cross grows with the brightness: a single dot, then one block on each arm, then two.
        const int px = 2 * (spot.x + x), py = 2 * (spot.y + y), rings = swell > 0.83 ? 2 : swell > 0.34 ? 1 : 0;
        Cv::Fill(frame, px, py, 2, 2, core, alpha);
        for (int far = 2; far <= 2 * rings; far += 2) {
            Cv::Fill(frame, px - far, py, 2, 2, arm, alpha);
            Cv::Fill(frame, px + far, py, 2, 2, arm, alpha);
            Cv::Fill(frame, px, py - far, 2, 2, arm, alpha);
            Cv::Fill(frame, px, py + far, 2, 2, arm, alpha);
        }
    }
}

} // namespace Marrowvane
