/*
 * Paints ball-shaped fruits pixel by pixel and plays them back as turning planets. Create asks
 * ShadeAt for a brightness, which picks one of eight palette colours; around the ball it sets the
 * ring or a faint rim. TurningPlanet::Paint calls a painter for evenly spaced rotations in
 * parallel and keeps the pictures. At then mixes these steps into one image per planet, which it
 * redraws just when the rounded step changes.
 */
#include "story/pictures/PlanetArt.h"

#include "engine/core/Jobs.h"

namespace Marrowvane {
namespace {

using Fruit = PlanetArt::Fruit;

constexpr PlanetArt::Palette Watermelon{Js::Hex("#141236"), Js::Hex("#231e46"), Js::Hex("#2a3049"), Js::Hex("#23493f"),
                                        Js::Hex("#3b6f41"), Js::Hex("#689a4d"), Js::Hex("#b1c06d"), Js::Hex("#ffe091")},
    Grape{Js::Hex("#151137"), Js::Hex("#2b1a47"), Js::Hex("#42275c"), Js::Hex("#61336f"), Js::Hex("#8e4885"), Js::Hex("#b76997"), Js::Hex("#dc9eab"), Js::Hex("#ffdca3")};

const PlanetArt::Palette& PaletteOf(Fruit fruit) { return fruit == Fruit::Orange ? PlanetArt::OrangePalette : fruit == Fruit::Watermelon ? Watermelon : Grape; }

double Sq(double v) { return v * v; }

double Hash(int x, int y, int z) {
    constexpr std::uint32_t seed = 20261011;
    // Negative coordinates wrap around as unsigned numbers, which is well defined, so the same
    // corner gets the same value on both sides of zero.
    std::uint32_t h = seed + std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u + std::uint32_t(z) * 2147483647u;
    h = (h ^ h >> 13) * 1274126177u;
    return (h ^ h >> 16) / 4294967296.0;
}

// Noise on the ball itself, so that it has no seam.
double PeelGrain(double longitude, double latitude) {
    constexpr double frequency = 36;
    // The point lies on a sphere of radius 36, in the space of the noise. A longitude and the same
    // longitude plus a full turn give the same point, apart from rounding.
    const double p[] = {frequency * std::cos(longitude) * std::cos(latitude), frequency * std::sin(latitude),
                        frequency * std::sin(longitude) * std::cos(latitude)};
    int corner[3];
    double fade[3];
    for (int k = 0; k < 3; ++k) {
        corner[k] = FloorToInt(p[k]);
        fade[k] = Js::Smoothstep(0, 1, p[k] - corner[k]);
    }
    double sum = 0;
    for (int i = 0; i < 8; ++i) {
        // The three bits of i choose a corner of the cube: 5 gives dx 1, dy 0, dz 1. The eight
        // weights add up to 1, so the sum stays between 0 and 1.
        const int dx = i & 1, dy = i >> 1 & 1, dz = i >> 2;
        sum += (dx ? fade[0] : 1 - fade[0]) * (dy ? fade[1] : 1 - fade[1]) * (dz ? fade[2] : 1 - fade[2])
               * Hash(corner[0] + dx, corner[1] + dy, corner[2] + dz);
    }
    return sum;
}

// What a fruit's skin adds to the light or takes from it.
double SkinAt(Fruit fruit, double lon, double lat) {
    if (fruit == Fruit::Orange) {
        const double bands = std::sin(24 * lat + 0.3 * std::sin(3 * lon)), dimples = std::sin(3 * lon + 1.7 * lat) + 0.48 * std::sin(5 * lon - 3.5 * lat);
        return 0.032 * bands + (dimples > 0.85 ? -0.042 : dimples < -0.9 ? 0.022 : 0) + 0.018 * (PeelGrain(lon, lat) - 0.5);
    }
    // Whole numbers of waves around the axis, here 11, let the stripes meet after a full turn. The
    // threshold of -0.2 makes the dark stripes narrower than the light ones.
    if (fruit == Fruit::Watermelon) return (std::sin(11 * lon + 0.42 * std::sin(3.4 * lat)) < -0.2 ? -0.073 : 0.035) + 0.009 * std::sin(15 * lat);
    // Bumps, every other row shifted by half of one.
    constexpr double aroundAxis = 23 / Js::Tau;
    // Exactly 23 bumps fit around the axis, so this pattern closes too. A bump is a circle within
    // its cell, with a radius of about 0.34 cells.
    const double u = 3.7 * lat, row = std::floor(u), w = lon * aroundAxis + (Mod(int(row), 2) == 0 ? 0 : 0.5);
    return Sq(u - row - 0.5) + Sq(w - std::floor(w) - 0.5) < 0.115 ? 0.02 : -0.018;
}

// The ring of the grape: a thin tilted ellipse, warm on the side of the light.
struct Ring {
    double alpha = 0;  // 0: not here
    bool front = false;
    Js::Rgb color{};
};

Ring RingAt(double dx, double dy, double radius) {
    // Cosine and sine of a tilt of 0.32 radians; they must be changed together.
    constexpr double cosine = 0.9492354180824408, sine = 0.31456656061611776;
    const double x = cosine * dx - sine * dy, y = sine * dx + cosine * dy, a = 1.22 * radius, b = 0.32 * radius;
    const double q = std::hypot(x / a, y / b);
    // q is 1 on the ellipse. Its difference from 1, divided by the length of its gradient, is
    // roughly the distance in pixels, so the line stays just under one pixel wide all around. The
    // first test keeps the centre from dividing by zero.
    if (q < 0.01 || std::abs(q - 1) / (std::hypot(x / (a * a), y / (b * b)) / q) > 0.48) return {};
    if (dx > 0) return {0.58, y > 0, {223, 175, 111}};
    return {0.38, y > 0, {153, 104, 169}};
}

void Set(std::uint8_t* pixel, Js::Rgb color, double alpha) {
    for (std::size_t k = 0; k < 3; ++k) pixel[k] = std::uint8_t(color[k]);
    pixel[3] = Js::Byte(255 * alpha);
}

// A breath of light just outside the edge.
void PaintRim(std::uint8_t* pixel, double dx, double dy, double radius) {
    const double away = std::hypot(dx, dy);
    if (away - radius >= 0.8) return;
    // The caller has already dealt with the ball, so away is greater than the radius and never
    // zero. Right at the edge the light is 0.38 on the far right and 0.13 on the far left, and it
    // fades to nothing straight above and below.
    const double right = std::max(0.0, dx / away), left = std::max(0.0, -dx / away), light = (1 - (away - radius) / 0.8) * (0.38 * right + 0.13 * left);
    if (light >= 0.025) Set(pixel, right > left ? Js::Rgb{255, 202, 115} : Js::Rgb{106, 68, 157}, light);
}

double ShadeAt(Fruit fruit, double nx, double ny, double rotation) {
    const double length = std::sqrt(0.9649), nz = std::sqrt(std::max(0.0, 1 - nx * nx - ny * ny));
    // The light comes from the right, slightly above and behind the ball. In the middle of the
    // disc nz is 1 and the light is 0, which leaves 0.13 + 0.15 = 0.28 before the skin: palette
    // colour 2 of 0 to 7.
    const double light = std::pow(std::max(0.0, (0.9 * nx - 0.18 * ny - 0.35 * nz) / length), 0.75), rim = 1 - nz;
    // The rotation moves the longitude alone, so the skin turns while light and shadow stand
    // still. The axis leans, which is why nz takes part in the latitude.
    const double skin = SkinAt(fruit, rotation + std::atan2(nx, nz), std::asin(Clamp(0.93 * ny - 0.36 * nz, -1.0, 1.0)));
    return Clamp01(skin + 0.13 * nz + 0.15 + 0.65 * light + 0.2 * Sq(Sq(rim)) * std::max(0.0, nx) + 0.1 * Sq(rim) * std::max(0.0, -nx));
}

} // namespace

const PlanetArt::Palette PlanetArt::OrangePalette{Js::Hex("#151137"), Js::Hex("#271946"), Js::Hex("#41295b"), Js::Hex("#6d364e"),
                                                  Js::Hex("#a85333"), Js::Hex("#e0823c"), Js::Hex("#ffbd58"), Js::Hex("#ffe39e")};

Px PlanetArt::Create(Fruit fruit, int diameter, double rotation) {
    const bool ringed = fruit == Fruit::Grape;
    // The ring reaches 0.22 radii beyond the ball, which is 0.11 diameters on either side; with
    // less room it would be cut off. Without a ring, three pixels a side hold the rim: a diameter
    // of 80 gives a size of 86.
    const int size = diameter + (ringed ? 2 * std::max(3, CeilToInt(0.11 * diameter)) : 6);
    const double turned = Js::Wrap(rotation, Js::Tau), centre = size / 2.0, radius = diameter / 2.0;
    const Palette& palette = PaletteOf(fruit);
    Px planet(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const double dx = x + 0.5 - centre, dy = y + 0.5 - centre;
            std::uint8_t* pixel = &planet.D[planet.At(x, y)];
            const Ring ring = ringed ? RingAt(dx, dy, radius) : Ring{};
            if (std::hypot(dx, dy) <= radius) {
                Set(pixel, palette[std::size_t(Js::RoundI(7 * ShadeAt(fruit, dx / radius, dy / radius, turned)))], 1);
                // The front half of the ring goes over the ball. The rear half is left out here,
                // so the ball hides it.
                if (ring.front) Cv::Put(pixel, ring.color[0], ring.color[1], ring.color[2], ring.alpha);
            } else if (ring.alpha > 0) {
                Set(pixel, ring.color, ring.alpha);
            } else {
                PaintRim(pixel, dx, dy, radius);
            }
        }
    return planet;
}

std::vector<TurningPlanet> TurningPlanet::Paint(std::size_t count, int steps, const Painter& painter) {
    std::vector<TurningPlanet> planets(count);
    for (TurningPlanet& planet : planets) planet.steps.resize(std::size_t(steps));
    // Planets and steps share one row of jobs: with 64 steps, job 70 is step 6 of planet 1. Each
    // job writes its own picture in vectors that already have their size, so no lock is needed,
    // but the painter must bear calls from several threads at once.
    Jobs::For(int(count) * steps, 1, [&](int from, int to) {
        for (int job = from; job < to; ++job) {
            Px& step = planets[std::size_t(job / steps)].steps[std::size_t(job % steps)];
            step = painter(std::size_t(job / steps), double(job % steps) / steps * Js::Tau);
            Cv::PremulRoundTrip(step);
        }
    });
    // This needs at least one step. It gives the image its size; shown is still -1, so the first
    // call of At draws in any case.
    for (TurningPlanet& planet : planets) planet.image = planet.steps[0];
    return planets;
}

// Twenty mixtures between two steps are more than the eye can tell apart.
const Px& TurningPlanet::At(double turns) {
    constexpr double mixtures = 20;
    // With 64 steps there are 1280 places in a turn. A turn of 0.9999 rounds up to step 64, which
    // fmod takes back to 0. The rounding also makes the exact comparison below meaningful.
    const double count = double(steps.size()), step = std::fmod(RoundHalfUp(Js::Wrap(turns, 1) * count * mixtures) / mixtures, count);
    if (step != std::exchange(shown, step)) Cv::DrawMoment(image, steps, step);
    return image;
}

} // namespace Marrowvane
