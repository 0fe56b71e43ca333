/*
 * Supplies noise, glows, colour rings, twinkling and a curve, all computed from place or time
 * without stored state, except that Spine samples its curve once in the constructor. Nearest
 * searches those samples, so its precision depends on their number, and the index it returns
 * belongs to Samples.
 */
#include "story/pictures/SkyArt.h"

namespace Marrowvane {

double SkyArt::Hash(int x, int y) {
    std::uint32_t h = std::uint32_t(x) * 374761393u ^ std::uint32_t(y) * 668265263u ^ 20261010u;
    h = (h ^ h >> 13) * 1274126177u;
    return (h ^ h >> 16) / 4294967295.0;
}

double SkyArt::Noise(double x, double y) {
    const int i = FloorToInt(x), j = FloorToInt(y);
    // The smoothed fractions have no slope at the corners, so neighbouring cells join without
    // visible creases.
    const double fx = Js::Smoothstep(0, 1, x - i), fy = Js::Smoothstep(0, 1, y - j);
    return Js::Mix(Js::Mix(Hash(i, j), Hash(i + 1, j), fx), Js::Mix(Hash(i, j + 1), Hash(i + 1, j + 1), fx), fy);
}

double SkyArt::Glow(double x, double y, double middleX, double middleY, double radiusX, double radiusY) {
    const double dx = (x - middleX) / radiusX, dy = (y - middleY) / radiusY;
    return std::exp(-(dx * dx + dy * dy));
}

SkyArt::Light SkyArt::Ring(std::span<const Js::Rgb> colors, double at) {
    const double place = Js::Wrap(at, double(colors.size()));
    // With six colours, a place of 5.25 mixes three quarters of the last with one quarter of the
    // first. The list must not be empty.
    const std::size_t i = std::size_t(place) % colors.size();
    const Js::Rgb &a = colors[i], &b = colors[(i + 1) % colors.size()];
    Light mixed;
    for (std::size_t k = 0; k < 3; ++k) mixed[k] = Js::Mix(a[k], b[k], place - double(i));
    return mixed;
}

double SkyArt::Twinkle::At(double time) const {
    // Squaring s keeps the star dim for longer than bright. The result runs from alpha * (1 -
    // depth) to alpha.
    const double s = 0.5 * std::sin(Js::Tau * time / period + phase) + 0.5;
    return (1 - depth + depth * s * s) * alpha;
}

SkyArt::Spine::Spine(std::array<Point, 4> controls, int steps) : controls(controls) {
    // Both ends are included, so there is one sample more than steps; steps must be above 0.
    for (int k = 0; k <= steps; ++k) samples.push_back(At(double(k) / steps));
}

SkyArt::Spine::Sample SkyArt::Spine::At(double t) const {
    const double u = 1 - t;
    const auto& [a, b, c, d] = controls;
    const auto along = [&](double Point::*v) { return u * u * u * a.*v + 3 * t * u * u * b.*v + 3 * t * t * u * c.*v + t * t * t * d.*v; };
    const auto slope = [&](double Point::*v) { return 3 * u * u * (b.*v - a.*v) + 6 * u * t * (c.*v - b.*v) + 3 * t * t * (d.*v - c.*v); };
    const double dx = slope(&Point::x), dy = slope(&Point::y), length = std::hypot(dx, dy);
    // The normal is the slope turned by a right angle. The slope must not vanish, or the division
    // has no result.
    return {t, along(&Point::x), along(&Point::y), -dy / length, dx / length};
}

SkyArt::Spine::Near SkyArt::Spine::Nearest(double x, double y) const {
    Near best{0, std::numeric_limits<double>::infinity()};
    for (int k = 0; k < int(samples.size()); ++k) {
        const double dx = x - samples[std::size_t(k)].x, dy = y - samples[std::size_t(k)].y, squared = dx * dx + dy * dy;
        if (squared < best.squared) best = {k, squared};
    }
    return best;
}

} // namespace Marrowvane
