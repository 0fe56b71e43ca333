/*
 * Lights each drawing for its place in a moonlit room, puts the room together once, and in each
 * frame adds the sleeper and its bubble. Light combines the beam through the room with the glow of
 * the window, and the kind of thing decides which of them it gets and how much. This is done at
 * half size and doubled afterwards, so Build works in texels and Render in pixels of the frame.
 * Build has to run first.
 */
#include "story/pictures/StoryNight.h"

#include "story/pictures/RoomBeam.h"
#include "story/pictures/Sleeper.h"

#include <optional>

namespace Marrowvane {
namespace {

enum class Kind { Background, Window, Cage, Wheel, Bowl, Hamster };

// The straw of the cage shines in its own colours.
std::optional<Js::Rgb> MoonlitStraw(const std::uint8_t* c) {
    struct Straw { Js::Rgb own, lit; };
    constexpr Straw straws[] = {{Js::Hex("#8e7749"), Js::Hex("#b9a9a0")}, {Js::Hex("#83653a"), Js::Hex("#a5938e")}, {Js::Hex("#7a5b2f"), Js::Hex("#978583")},
                                {Js::Hex("#866f40"), Js::Hex("#ae9c96")}, {Js::Hex("#a68a53"), Js::Hex("#d2c2b4")}};
    // The match is exact: straw in a slightly different tone is lit like the rest of the cage.
    for (const Straw& straw : straws)
        if (straw.own == Js::Rgb{c[0], c[1], c[2]}) return straw.lit;
    return std::nullopt;
}

// The glass glows faintly; frame, sill and the wall around them catch it.
double WindowGlow(double x, double y, Kind kind, const std::uint8_t* c) {
    const bool glass = x >= 11 && x < 46 && y >= 5 && y < 46;
    if (kind == Kind::Window || glass) {
        // The sheen is a slanted streak. Its middle is at x 37 where y is 24, and at about 41.6
        // where y is 5.
        const double away = (x - 37 + 0.24 * (y - 24)) / 8, sheen = std::exp(-away * away), glow = 0.16 + 0.065 * sheen;
        if (kind == Kind::Window) return c[0] >= 106 && c[1] >= 76 && 0.68 * c[1] > c[2] ? 0.32 * glow : glow;  // less on wood
        // Texel centres are a whole step apart, so 0.6 picks exactly one column and one row.
        return std::abs(x - 28.5) < 0.6 || std::abs(y - 32.5) < 0.6 ? 0.37 + 0.04 * sheen : glow;               // more on its bars
    }
    if (kind != Kind::Background) return 0;
    struct Wood { double left, top, right, bottom, light; };
    constexpr Wood frame[] = {{46, 5, 48, 46, 0.61}, {9, 5, 11, 46, 0.4}, {10, 4, 47, 5, 0.39}, {9, 2, 48, 4, 0.17}, {8, 46, 49, 47, 0.58},
                              {8, 47, 49, 49, 0.44}};
    const double dx = std::max({11 - x, 0.0, x - 46}) / 10, dy = std::max({5 - y, 0.0, y - 46}) / 10;
    double light = std::exp(-(dx * dx + dy * dy)) * 0.075 * (0.55 + 0.45 * Clamp01((x - 9) / 40));
    // The brighter value wins, so the order of the rectangles doesn't matter and wood is never
    // darker than the halo on the wall.
    for (const Wood& wood : frame)
        if (x >= wood.left && x < wood.right && y >= wood.top && y < wood.bottom) light = std::max(light, wood.light);
    return light;
}

// A drawing at its place in the room, by the light that it gets there.
Px Light(const Px& source, int left, int top, Kind kind) {
    constexpr double beamTint[] = {0.04, 0.257, 0.571}, glowTint[] = {0.12, 0.48, 0.86};
    const bool shy = kind == Kind::Hamster || kind == Kind::Bowl || kind == Kind::Wheel;
    Px lit = source;
    for (int y = 0; y < lit.H; ++y)
        for (int x = 0; x < lit.W; ++x) {
            std::uint8_t* pixel = &lit.D[lit.At(x, y)];
            if (pixel[3] == 0) continue;
            const double roomX = left + x + 0.5, roomY = top + y + 0.5;
            const double beam = kind == Kind::Window ? 0 : RoomBeam(roomX, roomY);
            const double glow = kind == Kind::Window || kind == Kind::Background ? WindowGlow(roomX, roomY, kind, pixel) : 0;
            // The darkening grows with the beam: outside it the wheel keeps its colour, and at
            // full beam row 18 keeps 0.81 of it.
            const double shade = kind == Kind::Wheel ? Js::Mix(1, Lerp(0.62, 1.0, (y - 14) / 8.0), beam) : 1;  // above, the wheel is in the dark
            const auto straw = kind == Kind::Cage ? MoonlitStraw(pixel) : std::nullopt;
            for (std::size_t k = 0; k < 3; ++k) {
                const double own = shade * pixel[k];
                // Straw moves towards its moonlit colour, all else towards 255, in blue far more
                // than in red: at half beam a blue of 100 becomes 144, a red of 100 only 103.
                double v = RoundHalfUp(straw ? Js::Mix(own, (*straw)[k], beam) : own + (shy ? 0.22 : 1) * beam * (255 - own) * beamTint[k]);
                // The glow takes its share of what is left up to 255, so the two lights together
                // don't overflow the byte.
                v = RoundHalfUp(v + glow * (255 - v) * glowTint[k]);
                pixel[k] = std::uint8_t(v);
            }
        }
    return lit;
}

} // namespace

void StoryNight::Build(const StoryArtSet& art) {
    struct Thing { const char* name; int x, y; Kind kind; };
    constexpr Thing things[] = {{"illust_1_background", 0, 0, Kind::Background}, {"illust_1_window", 11, 5, Kind::Window}, {"illust_1_hamcage", 80, 52, Kind::Cage},
                                {"illust_1_hamwheel", 149, 26, Kind::Wheel}, {"illust_1_hambowl", 92, 67, Kind::Bowl}};
    Px drawing(OutW / 2, OutH / 2);
    for (const Thing& thing : things) Cv::Draw(drawing, Light(art.Get(thing.name), thing.x, thing.y, thing.kind), thing.x, thing.y);
    room = Cv::Scale(drawing, 2);
    hamster = Cv::Scale(Light(art.Get("illust_1_ham"), 131, 70, Kind::Hamster), 2);
}

void StoryNight::Render(Px& frame, double t) {
    frame.CopyFrom(room);
    // Twice the 131, 70 for which Build lit the hamster; the places must change together, or the
    // light no longer fits.
    Sleeper::Draw(frame, hamster, 262, 140, Sleeper::Lift(t));
    if (const auto bubble = Sleeper::BubbleAt(t)) {
        // Rounded before doubling, so the bubble moves in steps of the drawing. At a rise of 1 it
        // has gone 1 to the left and 5 up, to 288, 128.
        Sleeper::DrawBubble(frame, *bubble, 2 * Js::RoundI(145 - bubble->rise), 2 * Js::RoundI(69 - 5 * bubble->rise));
    }
}

} // namespace Marrowvane
