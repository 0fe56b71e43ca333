/*
 * Shows the hamster afloat among mist, stars and turning planets of fruit. Build does the costly
 * work once: a ring of skies that differ in the colour of the mist, the list of stars, and the
 * painted planets. Render then lays the layers over each other from the back to the front. Sky,
 * stars and planets find their state from the time alone, so frames can be drawn for any t, but
 * not before Build.
 */
#include "story/pictures/StorySpace.h"

#include "engine/core/Jobs.h"
#include "story/pictures/CometField.h"

namespace Marrowvane {
namespace {

// The size of the frame, not of the drawing, so places given in the drawing are doubled when they
// are used.
constexpr int W = StoryScene::OutW, H = StoryScene::OutH, SkyFrames = 24;
constexpr int HamsterX = 172, HamsterY = 90;

struct Planet {
    PlanetArt::Fruit fruit;
    bool plum;  // an orange in other colours
    // The place is that of the centre and may lie outside the picture, so that only part of the
    // planet shows.
    double x, y, diameter;  // in pixels of the drawing
    double period, phase;   // of its turns and its drift
};
constexpr Planet Planets[] = {{PlanetArt::Fruit::Orange, false, 8, 115, 124, 180, 0.2}, {PlanetArt::Fruit::Orange, true, 186, -7, 66, 230, 1.2},
                              {PlanetArt::Fruit::Orange, true, 188, 112, 82, 210, 2.1}, {PlanetArt::Fruit::Orange, true, 28, 12, 16, 240, 0.7},
                              {PlanetArt::Fruit::Watermelon, false, 190.5, 35, 10, 220, 1.7}};

void RecolorPlum(Px& orange) {
    // The tones must stand in the same order as in OrangePalette, since a colour is swapped by its
    // index.
    constexpr PlanetArt::Palette plum{Js::Hex("#150e2c"), Js::Hex("#28133e"), Js::Hex("#431b57"), Js::Hex("#652471"),
                                      Js::Hex("#95318b"), Js::Hex("#c44c9e"), Js::Hex("#e67daf"), Js::Hex("#ffc7ce")};
    for (std::size_t i = 0; i < orange.D.size(); i += 4) {
        std::uint8_t* pixel = &orange.D[i];
        if (pixel[3] == 0) continue;
        const auto distance = [&](const Js::Rgb& c) {
            const int r = c[0] - pixel[0], g = c[1] - pixel[1], b = c[2] - pixel[2];
            return r * r + g * g + b * b;
        };
        const auto& own = PlanetArt::OrangePalette;
        // The nearest tone is taken, not an equal one, so blended pixels find a partner too. Alpha
        // stays as it is.
        const auto nearest = std::min_element(own.begin(), own.end(), [&](const Js::Rgb& a, const Js::Rgb& b) { return distance(a) < distance(b); });
        const Js::Rgb& color = plum[std::size_t(nearest - own.begin())];
        for (std::size_t k = 0; k < 3; ++k) pixel[k] = std::uint8_t(color[k]);
    }
}

// White fur takes the cool light of the sky on its left, and a trace of warmth on its right.
Px LightFur(const Px& source) {
    constexpr double cool[] = {154, 137, 198}, warm[] = {255, 224, 202}, ambient = 0.15;
    constexpr int nearlyGrey = 25;
    Px lit = source;
    for (int y = 0; y < lit.H; ++y)
        for (int x = 0; x < lit.W; ++x) {
            std::uint8_t* pixel = &lit.D[lit.At(x, y)];
            const int high = std::max({pixel[0], pixel[1], pixel[2]}), low = std::min({pixel[0], pixel[1], pixel[2]});
            // Coloured parts, whose channels lie 25 or more apart, keep their own look.
            if (pixel[3] == 0 || high - low >= nearlyGrey) continue;
            // Fur darker than about 97 gets no light, so grey outlines stay. The warm side begins
            // at 55 percent of the width and reaches almost 0.9 at the right edge.
            const double white = Clamp01((high / 255.0 - 0.38) / 0.62), side = Clamp01((double(x) / lit.W - 0.55) * 2);
            // For pure white the cool share falls from 0.15 at the left edge to 0.0525 at the
            // right. The source must be more than one pixel wide, or this divides by 0.
            const double share = ((1 - double(x) / (lit.W - 1)) * 0.65 + 0.35) * ambient * white;
            for (std::size_t k = 0; k < 3; ++k) pixel[k] = Js::Byte(Js::Mix(Js::Mix(pixel[k], cool[k], share), warm[k], side * 0.0525 * white));
        }
    return lit;
}

} // namespace

// --- Once ---

void StorySpace::Build(const StoryArtSet& art) {
    const Px& source = art.Get("illust_2_hammer");
    aura = HamsterAura(source, 2);
    hamster = Cv::Scale(LightFur(source), 2);
    BuildSky();
    BuildStars();
    // Three curves side by side, 8 pixels apart at their first two points and 6 at the last two.
    // DrawSky darkens the sky along them.
    for (int k = 0; k < 3; ++k) strokes.emplace_back(W, H, Cv::StrokeMask::Point{284.0 + 8 * k, 84}, Cv::StrokeMask::Point{282.0 + 8 * k, 132},
                                                     Cv::StrokeMask::Point{216.0 + 6 * k, 176}, Cv::StrokeMask::Point{226.0 + 6 * k, 222}, 5);
    planets = TurningPlanet::Paint(std::size(Planets), 24, [](std::size_t i, double rotation) {
        Px painted = PlanetArt::Create(Planets[i].fruit, Js::RoundI(2 * Planets[i].diameter), rotation);
        // Recoloured as it is painted, so each stored rotation is already plum.
        if (Planets[i].plum) RecolorPlum(painted);
        return painted;
    });
}

// A band of mist along a curve, in colours that wander along it.
void StorySpace::BuildSky() {
    constexpr int steps = 80;
    constexpr double strength = 0.45;
    constexpr Js::Rgb colors[] = {Js::Hex("#487db4"), Js::Hex("#684bb6"), Js::Hex("#aa49a9"), Js::Hex("#cf6aa7"), Js::Hex("#e19ba3"), Js::Hex("#7584bd")};
    constexpr double pale[] = {216, 184, 226};
    const SkyArt::Spine spine({{{-13, 30}, {52, -28}, {125, 121}, {210, 45}}}, steps);

    // What is the same in all the skies, for one pixel. Noise and the search along the spine are
    // thus done once and not for each of the 24 skies.
    struct Point { std::array<float, 3> base; float glow, core; int sample; };
    std::vector<Point> field(std::size_t(W) * H);
    // Each job writes its own rows of the field, so the jobs need no lock.
    Jobs::For(H, 4, [&](int from, int to) {
        for (int y = from; y < to; ++y)
            for (int x = 0; x < W; ++x) {
                const double a = (x + 0.5) * 0.5, b = (y + 0.5) * 0.5;
                const auto [sample, squared] = spine.Nearest(a, b);
                const double noise = 0.7 * SkyArt::Noise(0.032 * a + 5, 0.032 * b + 19) + 0.3 * SkyArt::Noise(0.096 * a + 47, 0.084 * b + 7);
                const double cloud = 0.7 * noise + 0.3;
                const double right = cloud * SkyArt::Glow(a, b, 150, 36, 98, 64), left = cloud * SkyArt::Glow(a, b, 48, 90, 70, 49);
                const double band = (0.75 * noise + 0.25) * (1 - 0.35 * SkyArt::Glow(a, b, 95, 58, 23, 21));  // dimmer behind the hamster
                Point& point = field[std::size_t(y * W + x)];
                point.base = {float(Js::Mix(0.045 * b + 14, 59, 0.28 * right) + 3 * left), float(Js::Mix(0.022 * b + 9, 30, 0.27 * right) + 8 * left),
                              float(Js::Mix(0.07 * b + 37, 85, 0.34 * right) + 13 * left)};
                // A wide glow and a narrow core around the same curve: where squared is 81, the
                // glow still has 0.61 of its strength and the core less than 0.01.
                point.glow = float(std::exp(-squared / 162) * band);
                point.core = float(std::exp(-squared / 16.82) * band);
                point.sample = sample;
            }
    });

    skies.assign(SkyFrames, Px(W, H));
    Jobs::For(SkyFrames, 1, [&](int from, int to) {
        for (int f = from; f < to; ++f) {
            std::array<SkyArt::Light, steps + 1> tints;
            // The shift grows by a quarter of a colour with each sky and would be 6 after 24 of
            // them, as many as there are colours. So the last sky leads back to the first without
            // a jump.
            for (std::size_t k = 0; k <= steps; ++k) tints[k] = SkyArt::Ring(colors, 4 * spine.Samples()[k].t - 6.0 * f / SkyFrames);
            std::uint8_t* pixel = skies[std::size_t(f)].D.data();
            // The field lies row by row like the pixels, so the pointer can simply move along with
            // it.
            for (const Point& point : field) {
                const SkyArt::Light& tint = tints[std::size_t(point.sample)];
                for (std::size_t k = 0; k < 3; ++k) {
                    // Even at full glow the mist covers just 0.189 of the base, and the paler core
                    // then adds at most 0.1215, so the night stays dark.
                    const double mist = Js::Mix(double(point.base[k]), tint[k], double(point.glow) * strength * 0.42);
                    pixel[k] = Js::Byte(Js::Mix(mist, Js::Mix(tint[k], pale[k], 0.35), double(point.core) * strength * 0.27));
                }
                pixel[3] = 255;
                pixel += 4;
            }
        }
    });
}

void StorySpace::BuildStars() {
    constexpr Js::Rgb colors[] = {Js::Hex("#f2eafd"), Js::Hex("#c1d8ff"), Js::Hex("#e4c2f0"), Js::Hex("#f3bad8"), Js::Hex("#ffe8bc")};
    for (int i = 0; i < 82; ++i) {
        // Each quality has its own number for the hash instead of the next value of a sequence, so
        // leaving out a star or changing one quality doesn't move the other stars.
        const auto chance = [&](int what) { return SkyArt::Hash(i, what); };
        const int x = Js::RoundI(186 * chance(21) + 3), y = Js::RoundI(104 * chance(25) + 2);
        if (x >= 81 && x <= 108 && y >= 40 && y <= 76) continue;  // behind the hamster
        // About 6 stars in 100 are two pixels wide. The index is held at 4, in case the chance
        // comes out as 1.
        stars.push_back({x, y, chance(29) > 0.94 ? 2 : 1, colors[std::min<std::size_t>(std::size_t(5 * chance(31)), 4)],
                         {0.5 * chance(27) + 0.42, Js::Tau * chance(33), 8 * chance(35) + 4, 0.48 * chance(37) + 0.38}});
    }
}

// --- Every frame ---

void StorySpace::Render(Px& frame, double t) {
    DrawSky(frame, t);
    DrawStars(frame, t);
    DrawPlanets(frame, t);
    // The comets pass in front of the planets but behind the hamster and its aura.
    CometField::Draw(frame, t);
    aura.Draw(frame, HamsterX, HamsterY, t, 0.85);
    Cv::Draw(frame, hamster, HamsterX, HamsterY);
}

void StorySpace::DrawSky(Px& frame, double t) const {
    // One round of the skies takes 120 of t: at 30 it has come to sky 6.
    Cv::DrawSky(frame, skies, Js::Wrap(t / 120 * SkyFrames, SkyFrames), 0);
    for (const Cv::StrokeMask& stroke : strokes) stroke.Apply(frame, {20, 10, 43}, 0.3);
}

void StorySpace::DrawStars(Px& frame, double t) const {
    for (const Star& star : stars) Cv::Fill(frame, 2 * star.x, 2 * star.y, star.size, star.size, star.color, star.twinkle.At(t));
    constexpr struct { int x, y; } crosses[] = {{6, 10}, {128, 26}, {171, 50}};
    int k = 0;
    for (const auto& [x, y] : crosses) {
        // Swings between 0.45 and 0.63, and each cross is 2 radians ahead of the one before, so
        // they don't pulse together.
        const double alpha = 0.45 + 0.09 * (std::sin(Js::Tau * t / 22 + 2 * k++) + 1);
        Cv::Fill(frame, 2 * x, 2 * y - 2, 2, 6, Js::Hex("#e7d5f1"), alpha);
        // The bars overlap in the middle, which is covered twice and so shines brighter than the
        // arms.
        Cv::Fill(frame, 2 * x - 2, 2 * y, 6, 2, Js::Hex("#e7d5f1"), alpha);
    }
}

// They drift a little, each from its own place.
void StorySpace::DrawPlanets(Px& frame, double t) {
    for (std::size_t i = 0; i < planets.size(); ++i) {
        const Planet& planet = Planets[i];
        // Taking off the value at t 0 lets each planet start exactly at its given place, whatever
        // its phase.
        const auto drift = [&](double period) { return std::sin(Js::Tau * t / period + planet.phase) - std::sin(planet.phase); };
        const Px& image = planets[i].At(t / planet.period);
        // Half the image is taken off to get from the centre to the corner: at t 0 an image 132
        // wide around x 186 begins at 306. Rounding keeps it on whole pixels.
        Cv::Draw(frame, image, Js::RoundI(2 * (planet.x + 0.55 * drift(130)) - 0.5 * image.W), Js::RoundI(2 * (planet.y + 0.4 * drift(160)) - 0.5 * image.H));
    }
}

} // namespace Marrowvane
