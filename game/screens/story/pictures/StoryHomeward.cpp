/*
 * Paints a night scene with a galaxy, stars and planets. Build does the costly work once: a round
 * of sky pictures, the lists of stars and the steps of the planets; it must come before Render,
 * and a second call would add the stars again. Render then lays the layers over each other from
 * back to front. Places in the sky are in units of two frame pixels and are doubled when drawn.
 */
#include "story/pictures/StoryHomeward.h"

#include "engine/core/Jobs.h"
#include "kit/Mulberry.h"

namespace Marrowvane {
namespace {

constexpr int FlowFrames = 24, GalaxySteps = 160;
constexpr double FlowPeriod = 120;
constexpr int WindowX = 158, WindowY = 11;

constexpr Js::Rgb GalaxyColors[] = {Js::Hex("#45adbe"), Js::Hex("#7171e5"), Js::Hex("#b155b9"), Js::Hex("#e987b8"), Js::Hex("#ffcda6"), Js::Hex("#7493da")};
// A phase from 0 to 1 moves the place by 6, once around the six colours, so the flow repeats
// without a jump. This factor must follow the number of colours. Along the whole curve four colour
// lengths are visible.
SkyArt::Light GalaxyColor(double t, double phase) { return SkyArt::Ring(GalaxyColors, 4 * Clamp01(t) - 6 * phase); }

const SkyArt::Spine& Galaxy() {
    // Built at the first call, which the language keeps to one thread even when several jobs ask
    // at once.
    static const SkyArt::Spine galaxy({{{-12, 49}, {47, -51}, {143, 124}, {211, 11}}}, GalaxySteps);
    return galaxy;
}

// No star stands before the window.
bool AtWindow(double x, double y) { return x > 150 && x < 183 && y < 44; }

// Rounds to half units, which are whole pixels after doubling: 3.3 becomes 3.5, so pixel 7.
double Half(double v) { return RoundHalfUp(v * 2) / 2; }

struct Planet {
    PlanetArt::Fruit fruit;
    double x, y;
    int diameter;  // in pixels of the frame
    double spinPeriod, driftPeriod, driftX, driftY;
};
constexpr Planet Planets[] = {{PlanetArt::Fruit::Orange, 91, 29, 80, 160, 110, 1.3, 0.8},
                              {PlanetArt::Fruit::Watermelon, 26, 17, 29, 130, 70, 1.8, 1.1},
                              {PlanetArt::Fruit::Grape, 136, 47, 23, 180, 90, 1.6, 0.9}};

} // namespace

// --- Once ---

void StoryHomeward::Build(const StoryArtSet& art) {
    window = WindowFx(art.Get("illust_3_window"));
    BuildSky();
    BuildSkyStars();
    BuildGalaxyStars();
    // The painter runs on several threads and reads nothing but constants. The planets keep the
    // order of the table, on which DrawPlanets relies.
    planets = TurningPlanet::Paint(std::size(Planets), 64, [](std::size_t i, double rotation) {
        return PlanetArt::Create(Planets[i].fruit, Planets[i].diameter, rotation);
    });
    BuildHills(art);
}

// From night above to rose at the horizon.
Js::Rgb StoryHomeward::SkyColor(double y) {
    constexpr Js::Rgb top = Js::Hex("#08051f"), middle = Js::Hex("#39265e"), bottom = Js::Hex("#af548a");
    // The range goes from -27 to 135, with the middle colour at 54. Both halves ease in and out,
    // so no edge shows where they meet.
    const double a = Clamp01((y + 27) / 162);
    const Js::Rgb &from = a < 0.5 ? top : middle, &to = a < 0.5 ? middle : bottom;
    Js::Rgb color;
    for (std::size_t k = 0; k < 3; ++k) color[k] = Js::RoundI(Js::Mix(from[k], to[k], Js::Smoothstep(0, 1, a < 0.5 ? 2 * a : 2 * a - 1)));
    return color;
}

void StoryHomeward::BuildSky() {
    constexpr double violet[] = {127, 70, 169}, blue[] = {35, 47, 115}, pink[] = {235, 146, 170}, white[] = {255, 233, 214}, dark[] = {31, 19, 59};
    constexpr double strength = 0.75;
    // The picture has 2 * SkyMargin extra rows above and as many below, as room for the galaxy to
    // rise and sink.
    constexpr int height = OutH + 4 * SkyMargin;
    const auto noise = SkyArt::Noise;

    // What each point has of the galaxy: its halo, its bright core and the dust beside it.
    struct Point { std::array<float, 3> base; float halo, core, dust; int sample; };
    // Everything that does not change with the flow is worked out once per point. The frames below
    // add just the tint, which they find through the sample.
    std::vector<Point> field(std::size_t(OutW) * height);
    Jobs::For(height, 8, [&](int from, int to) {
        for (int row = from; row < to; ++row)
            for (int column = 0; column < OutW; ++column) {
                const double x = (column + 0.5) * 0.5, y = (row + 0.5) * 0.5 - SkyMargin;
                // Stretches the noise between 0.32 and 0.9 to the full range, so thin parts vanish
                // and dense ones are solid.
                const double cloud = Clamp01((0.7 * noise(0.024 * x, 0.021 * y + 19) + 0.3 * noise(0.057 * x + 7, 0.046 * y) - 0.32) / 0.58);
                const double toViolet = 0.42 * cloud * SkyArt::Glow(x, y, 130, 34, 92, 48), toBlue = 0.3 * cloud * SkyArt::Glow(x, y, 35, 11, 65, 43);
                const double toPink = (0.52 * cloud + 0.48) * SkyArt::Glow(x, y, 194, 78, 90, 60) * 0.6;
                Point& point = field[std::size_t(row) * OutW + std::size_t(column)];
                const Js::Rgb sky = SkyColor(y);
                for (std::size_t k = 0; k < 3; ++k) {
                    point.base[k] = float(Js::Mix(Js::Mix(Js::Mix(sky[k], violet[k], toViolet), blue[k], toBlue), pink[k], toPink));
                }

                const auto [sample, squared] = Galaxy().Nearest(x, y);
                const SkyArt::Spine::Sample& near = Galaxy().Samples()[std::size_t(sample)];
                // Nearest tells how far the curve is, but not on which side. Halo and core are
                // alike on both sides; the dust lane needs the sign.
                const double side = (x - near.x) * near.nx + (y - near.y) * near.ny < 0 ? -1 : 1, away = side * std::sqrt(squared);
                const double grain = 0.65 * noise(0.044 * x + 41, 0.068 * y) + 0.35 * noise(0.135 * x + 13, 0.16 * y + 23);
                // The band is 7 wide at its ends and 9 in the middle. The lane of dust winds along
                // it, its centre between -0.5 and 2.5 units from the curve.
                const double width = 2 * std::sin(Js::Tau / 2 * near.t) + 7, lane = away + 1.5 * std::sin(-27 * near.t) - 1;
                const double dust = std::exp(-0.25 * lane * lane) * noise(0.085 * x + 91, 0.19 * y) * 0.62;
                const double halo = std::exp(-squared / (2.6 * width * width)) * (0.65 * grain + 0.35) * strength * 0.72;
                point.halo = float(halo);
                // The core is much narrower than the halo: at a width of 8 it falls to about a
                // third after 3.6 units, the halo after 13. Dust also dims the core.
                point.core = float(std::exp(-squared / (0.2 * width * width)) * (0.68 * grain + 0.32) * (1 - dust) * strength * 0.65);
                point.dust = float(halo * dust * 0.43);
                point.sample = sample;
            }
    });

    skies.assign(FlowFrames, Px(OutW, height));
    Jobs::For(FlowFrames, 1, [&](int from, int to) {
        for (int f = from; f < to; ++f) {
            std::array<SkyArt::Light, GalaxySteps + 1> tints;
            // One tint per sample instead of one per pixel saves most of the colour work. Frame 24
            // would equal frame 0, so it is not painted.
            for (std::size_t k = 0; k < tints.size(); ++k) tints[k] = GalaxyColor(Galaxy().Samples()[k].t, double(f) / FlowFrames);
            std::uint8_t* pixel = skies[std::size_t(f)].D.data();
            for (const Point& point : field) {
                const SkyArt::Light& tint = tints[std::size_t(point.sample)];
                for (std::size_t k = 0; k < 3; ++k) {
                    double c = Js::Mix(double(point.base[k]), tint[k], double(point.halo));
                    c = Js::Mix(c, Js::Mix(tint[k], white[k], 0.6), double(point.core));
                    // Dust comes last, so that it darkens halo and core alike.
                    pixel[k] = Js::Byte(Js::Mix(c, dark[k], double(point.dust)));
                }
                pixel[3] = 255;
                pixel += 4;
            }
        }
    });
}

// Here and below, the order of the draws decides where the stars stand.
void StoryHomeward::BuildSkyStars() {
    constexpr Js::Rgb colors[] = {Js::Hex("#fff0d9"), Js::Hex("#f6beda"), Js::Hex("#c9e1ff"), Js::Hex("#d8c8fa")};
    // Rhythm has its own generator, so changes to period or depth leave the places and colours as
    // they are.
    Mulberry chance(20265301), rhythm(20271149);
    for (int i = 0; i < 145; ++i) {
        SkyStar star{};
        star.x = Half(180 * chance.NextDouble() + 6);
        star.y = Half(64 * chance.NextDouble() + 4);
        // A star at the window is dropped after two draws and not replaced, so fewer than 145 may
        // remain. Moving this test would shift all stars after it.
        if (AtWindow(star.x, star.y)) continue;
        const bool large = chance.NextDouble() < 0.1;
        star.size = large ? 1 : 0.5;
        star.twinkle.alpha = 0.45 * chance.NextDouble() + 0.48;
        star.twinkle.phase = Js::Tau * chance.NextDouble();
        star.color = colors[std::size_t(chance.Below(int(std::size(colors))))];
        // The second draw happens for large stars alone. Drawing it for the small ones too would
        // change the stars that follow.
        star.cross = large && chance.NextDouble() < 0.26;
        star.twinkle.period = 8 * rhythm.NextDouble() + 4;
        star.twinkle.depth = 0.4 * rhythm.NextDouble() + 0.45;
        skyStars.push_back(star);
    }
}

void StoryHomeward::BuildGalaxyStars() {
    Mulberry chance(20269469), rhythm(20277391);
    for (int i = 0; i < 235; ++i) {
        GalaxyStar star{};
        star.t = 0.88 * chance.NextDouble() + 0.06;
        const SkyArt::Spine::Sample on = Galaxy().At(star.t);
        double spread = -1.5;
        // Three draws added up gather around the middle, so stars crowd near the curve and thin
        // out towards 12 units on either side.
        for (int k = 0; k < 3; ++k) spread += chance.NextDouble();
        star.x = Half(on.x + on.nx * spread * 8);
        star.y = Half(on.y + on.ny * spread * 8);
        // Rejected stars have used four draws of chance but none of rhythm.
        if (star.x < 1 || star.x > 191 || star.y < 2 || star.y > 72 || AtWindow(star.x, star.y)) continue;
        star.twinkle.alpha = 0.5 * chance.NextDouble() + 0.34;
        star.twinkle.phase = Js::Tau * rhythm.NextDouble();
        star.twinkle.period = 10 * rhythm.NextDouble() + 8;
        star.twinkle.depth = 0.25 * rhythm.NextDouble() + 0.25;
        galaxyStars.push_back(star);
    }
}

// --- Every frame ---

void StoryHomeward::Render(Px& frame, double clock) {
    constexpr double rise = 18, period = 24;
    // The offset swings between -18 and 18 units and reaches 18 after 6 seconds. Sky and galaxy
    // stars get the same value, or the stars would slide off their band.
    const double offset = rise * std::sin(Js::Tau * clock / period);
    DrawSky(frame, clock, offset);
    DrawStars(frame, clock, offset);
    DrawPlanets(frame, clock);
    window.Draw(frame, clock, WindowX, WindowY);
    Cv::Draw(frame, back, 0, 0);
    DrawHamster(frame, clock);
    Cv::Draw(frame, front, 0, 0);
}

void StoryHomeward::DrawSky(Px& frame, double clock, double offset) const {
    // A positive offset starts higher up in the tall picture, which moves the galaxy down, just as
    // DrawStars adds it to y. The offset must stay within SkyMargin, or the view would leave the
    // picture.
    Cv::DrawSky(frame, skies, Js::Wrap(clock, FlowPeriod) / FlowPeriod * FlowFrames, (SkyMargin - offset) * 2);
}

// The galaxy's stars move with it, the others stand still.
void StoryHomeward::DrawStars(Px& frame, double clock, double offset) const {
    const double phase = Js::Wrap(clock, FlowPeriod) / FlowPeriod;
    for (const GalaxyStar& star : galaxyStars) {
        // The same phase as in the sky pictures keeps the stars in step with the flowing colours;
        // 0.73 of white leaves a hint of them.
        const SkyArt::Light light = GalaxyColor(star.t, phase);
        Js::Rgb color;
        for (std::size_t k = 0; k < 3; ++k) color[k] = Js::RoundI(Js::Mix(light[k], 255, 0.73));
        Cv::Fill(frame, Js::RoundI(2 * star.x), Js::RoundI(2 * (star.y + offset)), 1, 1, color, 0.75 * star.twinkle.At(clock));
    }
    for (const SkyStar& star : skyStars) {
        const int x = Js::RoundI(2 * star.x), y = Js::RoundI(2 * star.y), size = Js::RoundI(2 * star.size);
        const double alpha = star.twinkle.At(clock);
        Cv::Fill(frame, x, y, size, size, star.color, alpha);
        if (!star.cross) continue;
        // The arms are four pixels long around a star of two; this fits because just large stars
        // have a cross.
        Cv::Fill(frame, x - 1, y + 1, 4, 1, star.color, 0.42 * alpha);
        Cv::Fill(frame, x + 1, y - 1, 1, 4, star.color, 0.42 * alpha);
    }
}

void StoryHomeward::DrawPlanets(Px& frame, double clock) {
    for (std::size_t i = 0; i < planets.size(); ++i) {
        const Planet& planet = Planets[i];
        // The factor 0.7 below puts the two directions out of step, so the path repeats only after
        // ten drift periods.
        const double a = Js::Tau * clock / planet.driftPeriod;
        const Px& image = planets[i].At(clock / planet.spinPeriod);
        // The planet's middle is placed, not its corner: at clock 0 the orange, 86 pixels wide,
        // starts at 182 - 43 = 139. Rounding to whole pixels keeps the drawing sharp while it
        // drifts.
        Cv::Draw(frame, image, RoundHalfUp(2 * (planet.x + planet.driftX * std::sin(a)) - image.W / 2.0),
                 RoundHalfUp(2 * (planet.y + planet.driftY * std::sin(0.7 * a)) - image.H / 2.0));
    }
}

} // namespace Marrowvane
