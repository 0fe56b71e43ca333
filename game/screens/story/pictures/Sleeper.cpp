/*
 * Draws a sleeping figure and its bubble from the clock alone, with nothing kept between frames.
 * Lift feeds Draw; BubbleAt yields the age that DrawBubble turns into a shape, and a rise from
 * which the caller can work out the place.
 */
#include "story/pictures/Sleeper.h"

#include <span>
#include <string_view>

namespace Marrowvane {

// The result is 0 or 1: about the middle half of a breath, from 1.2 to 3.6 seconds, has the back
// up.
int Sleeper::Lift(double clock) { return Js::RoundI((1 - std::cos(clock * Js::Tau / BreathPeriod)) * 0.5); }

// The upper left part moves up; two of its rows are stretched over the gap.
void Sleeper::Draw(Px& to, const Px& hamster, int x, int y, int lift) {
    constexpr int band = 2;
    if (lift == 0) return Cv::Draw(to, hamster, x, y);
    // The cuts are fractions of the picture, so they follow its size: at 42 by 26 pixels, back is
    // 18 and belly 14.
    const int back = Js::RoundI(hamster.W * 9 / 21.0), belly = Js::RoundI(hamster.H * 7 / 13.0);
    Cv::Blit(to, hamster, back, 0, hamster.W - back, hamster.H, x + back, y);
    Cv::Blit(to, hamster, 0, 0, back, belly, x, y - lift);
    // The two rows above the cut are drawn again over band + lift rows, ending where the unmoved
    // lower part begins. Without this a gap would open there.
    Cv::Draw(to, hamster, {0, double(belly - band), double(back), band}, {double(x), double(y + belly - lift - band), double(back), double(band + lift)});
    Cv::Blit(to, hamster, 0, belly, back, hamster.H - belly, x, y + belly);
}

std::optional<Sleeper::Bubble> Sleeper::BubbleAt(double clock) {
    constexpr double first = 1.2, gone = 2.85;
    const double age = Js::Wrap(clock - first, BubbleInterval);
    if (clock < first || age > gone) return std::nullopt;
    // At 7 seconds the second bubble is 0.3 seconds old and its rise is about 0.04. The rise is
    // complete at an age of 2.55, just before the bubble pops.
    return Bubble{age, Clamp01((age - 0.2) / 2.35)};
}

void Sleeper::DrawBubble(Px& to, const Bubble& bubble, int x, int y) {
    constexpr double pops = 2.6, popFades = 2.72;
    constexpr Js::Rgb ink = Js::Hex("#bbdce6"), shine = Js::Hex("#f0f8f5"), popEarly = Js::Hex("#dceef0"), popLate = Js::Hex("#8ec4d3");
    if (bubble.age >= pops) {
        const bool early = bubble.age < popFades;
        // The pop is four short strokes that jump outwards from 8 to 10 pixels and darken.
        const int far = early ? 8 : 10;
        const Js::Rgb color = early ? popEarly : popLate;
        Cv::Fill(to, x - far, y, 4, 2, color);
        Cv::Fill(to, x + far - 2, y, 4, 2, color);
        Cv::Fill(to, x, y - far, 2, 4, color);
        Cv::Fill(to, x, y + far - 2, 2, 4, color);
        return;
    }
    constexpr std::string_view small[] = {".#.", "#.#", ".#."}, middle[] = {".###.", "#...#", "#...#", "#...#", ".###."},
                               large[] = {"..###..", ".##..#.", "#.....#", "#.....#", "#.....#", ".#...#.", "..###.."};
    std::span<const std::string_view> rows = large;
    if (bubble.age < 0.2) rows = small;
    else if (bubble.age < 0.65) rows = middle;
    const int size = int(rows.size()), left = x - 2 * (size / 2), top = y - 2 * (size / 2);
    for (int row = 0; row < size; ++row)
        for (int column = 0; column < size; ++column)
            if (rows[std::size_t(row)][std::size_t(column)] == '#') Cv::Fill(to, left + 2 * column, top + 2 * row, 2, 2, ink);
    // The smallest bubble has just one hole, which the shine would fill.
    if (size > 3) Cv::Fill(to, left + 2, top + 2, 2, 2, shine);
}

} // namespace Marrowvane
