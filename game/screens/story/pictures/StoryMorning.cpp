/*
 * Paints the sunlit room once, then copies it in each frame and lets three motes of dust drift
 * over it. Build first stores the beam's strength for each texel in light, from which the wall,
 * the things and later the motes all take their sun, so it must be filled before anything is lit.
 * The drawing is put together at half size and doubled at the end. Render needs that finished room
 * and the same table.
 */
#include "story/pictures/StoryMorning.h"

#include "story/pictures/RoomBeam.h"

namespace Marrowvane {
namespace {

constexpr Js::Rgb Sunlight = Js::Hex("#fff1d8");

bool BehindGlass(int x, int y) { return x >= 11 && x <= 45 && y >= 5 && y <= 45; }

// What the wood of the window catches.
double FrameLight(int x, int y) {
    struct Wood { int left, top, right, bottom; double light; };
    // The first that holds the texel counts.
    constexpr Wood woods[] = {
        {28, 5, 28, 45, 0.2}, {11, 32, 45, 32, 0.17}, {11, 5, 45, 45, 0},                                       // bars, panes
        {10, 2, 46, 3, 0.08}, {6, 1, 50, 4, 0.025},                                                             // above
        {8, 5, 8, 45, 0.035}, {48, 5, 48, 45, 0.035}, {9, 5, 9, 45, 0.065}, {10, 5, 10, 45, 0.16},              // sides
        {46, 5, 46, 45, 0.33}, {47, 5, 47, 45, 0.21},
        {8, 47, 48, 47, 0.38}, {8, 48, 48, 48, 0.24}, {7, 46, 49, 49, 0.04},                                    // sill
        {9, 50, 10, 52, 0.06}, {46, 50, 47, 52, 0.09}, {8, 50, 11, 53, 0.02}, {45, 50, 48, 53, 0.02},           // feet
    };
    // Order matters where rectangles overlap: texel 28, 20 meets the bar and gets 0.2, while 20,
    // 20 ends at the panes with 0, which SurfaceLight takes as no wood.
    for (const Wood& wood : woods)
        if (x >= wood.left && x <= wood.right && y >= wood.top && y <= wood.bottom) return wood.light;
    return 0;
}

// Window and wall: the wood, else a breath of light on the glass and around the window.
double SurfaceLight(int x, int y) {
    if (const double wood = FrameLight(x, y); wood != 0) return wood;
    const double cx = x + 0.5, cy = y + 0.5;
    if (BehindGlass(x, y)) return 0.075 + 0.015 * (1 - Js::Smoothstep(5, 46, cy));
    // The distance to the nearest edge of the glass, 0 within its span. The light around the
    // window is gone 13 texels away, and it is weaker to the left and above than to the right and
    // below.
    const double away = std::hypot(std::max({11 - cx, 0.0, cx - 46}), std::max({5 - cy, 0.0, cy - 46}));
    return (1 - Js::Smoothstep(1, 13, away)) * (0.3 + 0.7 * Js::Smoothstep(-3, 4, std::max(cx - 46, cy - 46))) * 0.045;
}

constexpr double Strength = 1.15;

} // namespace

void StoryMorning::Build(const StoryArtSet& art) {
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) light[std::size_t(y * W + x)] = float(RoomBeam(x + 0.5, y + 0.5) * Strength);
    Px drawing = art.Get("illust_4_background");
    // The bare room is lit before the things go in, so that each of them gets its light once, by
    // its own rule.
    LightRoom(drawing);

    struct Thing { const char* name; int x, y; };
    for (const Thing& thing : {Thing{"illust_4_hamcage", 80, 52}, Thing{"illust_4_hamwheel", 149, 26},
                               Thing{"illust_4_hambowl", 92, 67}, Thing{"illust_4_seed", 118, 68}})
        Cv::Draw(drawing, LightThing(art.Get(thing.name), thing.x, thing.y, false), thing.x, thing.y);
    constexpr Js::Rgb shadow{27, 25, 38};
    // Three strips make a soft shadow, darkest in the middle. They come before the hamster, which
    // is drawn over them.
    Cv::Fill(drawing, 132, 81, 19, 1, shadow, 0.14);
    Cv::Fill(drawing, 134, 82, 15, 1, shadow, 0.23);
    Cv::Fill(drawing, 135, 83, 13, 1, shadow, 0.09);
    Cv::Draw(drawing, LightThing(art.Get("illust_4_hammer"), 131, 70, true), 131, 70);
    room = Cv::Scale(drawing, 2);
}

// Wall and window, and the beam that hangs in the air before them.
void StoryMorning::LightRoom(Px& drawing) const {
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            std::uint8_t* pixel = &drawing.D[drawing.At(x, y)];
            const double surface = Clamp(SurfaceLight(x, y) * Strength, 0.0, 0.7);
            // Each channel goes part of the way to 255, and blue less far than red, which warms
            // the colour: with a surface of 0.2, a red of 100 becomes 131 and a blue of 100
            // becomes 126.
            for (std::size_t k = 0; k < 3; ++k) pixel[k] = std::uint8_t(RoundHalfUp(pixel[k] + surface * (255 - pixel[k]) * Sunlight[k] / 255));
            // Glass and wood have had their light from the surface; the beam would cover them a
            // second time.
            if (BehindGlass(x, y) || FrameLight(x, y) > 0) continue;
            // Strength is already in the table and must not be applied again.
            const double beam = RoundHalfUp(Clamp(0.31 * double(light[std::size_t(y * W + x)]), 0.0, 0.7) * 255) / 255;
            Cv::Put(pixel, Sunlight[0], Sunlight[1], Sunlight[2], beam);
        }
}

Px StoryMorning::LightThing(const Px& source, int left, int top, bool hamster) const {
    constexpr double shade[] = {100, 95, 135};
    constexpr int outline = 45;  // darker colours stay dark
    Px lit = source;
    for (int y = 0; y < lit.H; ++y)
        for (int x = 0; x < lit.W; ++x) {
            std::uint8_t* pixel = &lit.D[lit.At(x, y)];
            const int roomX = left + x, roomY = top + y;
            // The table ends at the room's right and bottom edges, so what sticks out there stays
            // unlit. A negative left or top is not caught.
            if (pixel[3] == 0 || roomX >= W || roomY >= H) continue;
            const double sun = double(light[std::size_t(roomY * W + roomX)]);
            const double cool = hamster ? Js::Smoothstep(3, 12, y) * (1 - Clamp01(sun)) * 0.06 : 0;  // below, where the sun is weak
            // In full sun a colour goes 0.3 of the way to the light, but an outline only 0.066, so
            // the drawing keeps its contours.
            const double share = sun * 0.3 * (std::max({pixel[0], pixel[1], pixel[2]}) < outline ? 0.22 : 1);
            for (std::size_t k = 0; k < 3; ++k) {
                const double v = Js::Mix(pixel[k], shade[k], cool);
                pixel[k] = std::uint8_t(RoundHalfUp(Clamp(v + (255 - v) * Sunlight[k] / 255 * share, 0.0, 255.0)));
            }
        }
    return lit;
}

void StoryMorning::Render(Px& frame, double t) {
    struct Mote { double x, y, phase; };
    frame.CopyFrom(room);
    for (const Mote& mote : {Mote{72, 34, 0}, Mote{95, 51, 2.7}, Mote{64, 67, 4.3}}) {
        const double angle = t * Js::Tau / 48 + mote.phase, s = std::sin(angle);
        // The sideways swing takes 48 of t and the one up and down 64, so a mote doesn't just run
        // along one line. Both places must stay inside the room, as they index the table.
        const int x = Js::RoundI(mote.x + 2 * s), y = Js::RoundI(2 * std::cos(0.75 * angle) + mote.y);
        // The table scales the alpha, so a mote fades out where it leaves the beam.
        Cv::Fill(frame, 2 * x, 2 * y, 2, 2, {255, 232, 187}, Clamp((0.2 + 0.08 * s) * double(light[std::size_t(y * W + x)]), 0.0, 0.4));
    }
}

} // namespace Marrowvane
