#include "toys/VoidToyArt.h"

namespace Marrowvane {

VoidToyArt VoidToyArt::Outlined() const {
    VoidToyArt art{width + 2, height + 2, ground + 1, {}};
    for (int y = -1; y <= height; ++y)
        for (int x = -1; x <= width; ++x) {
            Tone tone = At(x, y);
            for (int near = 0; near < 9 && tone == Empty; ++near)
                if (At(x + near % 3 - 1, y + near / 3 - 1) != Empty) tone = Outline;
            art.tones.push_back(tone);
        }
    return art;
}

// A long handle with a narrow waist, a flaring head, and four tines that go into the fruit.
VoidToyArt VoidToyArt::GiantFork() {
    constexpr int TineTop = 68, Tip = 94, Tines[] = {0, 7, 14, 21};
    constexpr struct { int top, bottom, left, right; } Body[] = {
        {0, 0, 8, 15}, {1, 44, 7, 16}, {45, 54, 8, 15}, {55, 55, 7, 16}, {56, 56, 5, 18}, {57, 57, 3, 20}, {58, 58, 2, 21}, {59, 59, 1, 22}, {60, 67, 0, 23},
    };
    VoidToyArt fork{24, 95, 76, std::vector<Tone>(24 * 95)};
    const auto fill = [&](int y, int left, int right, Tone tone) {
        for (int x = left; x <= right; ++x) fork.tones[std::size_t(y * fork.width + x)] = tone;
    };
    // The left edge of whatever stands apart lies in the shade.
    const auto shaded = [&](int y, int left, int right) {
        fill(y, left, right, Ink);
        fill(y, left, left, Deep);
    };
    for (const auto& part : Body)
        for (int y = part.top; y <= part.bottom; ++y) shaded(y, part.left, part.right);
    for (const int tine : Tines) {
        for (int y = TineTop; y < Tip; ++y) shaded(y, tine, tine + 2);
        fill(Tip, tine + 1, tine + 1, tine == 0 ? Deep : Ink);
    }
    // A dashed gleam down the handle, and a band across the head.
    for (int y = 4; y <= 40; ++y)
        if (y % 6 != 0) fill(y, 9, 9, Mid);
    fill(61, 4, 19, Mid);
    return fork.Outlined();
}

} // namespace Marrowvane
