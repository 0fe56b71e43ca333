/*
 * Draws two comets from the time alone, so nothing is kept between frames. Draw finds how far each
 * has fallen in its period, skips those out of view, and lays the head over the tail. Places are
 * in pixels of the drawing, which DrawTail and DrawHead turn into those of the frame.
 */
#include "story/pictures/CometField.h"

#include <numbers>

namespace Marrowvane {
namespace {

constexpr double InvSqrt2 = 1 / std::numbers::sqrt2;
constexpr int Scale = 2;  // pixels of the frame for one of the drawing

struct Comet {
    double x, y;  // at the start of the picture's clock
    double speed, period, tail;
};

double Bell(double x, double width) { return std::exp(-x * x / (2 * width * width)); }

// A bright core in a blue veil; both narrow and fade upwards.
void DrawTail(Px& frame, double x, double y, double length) {
    const double headX = RoundHalfUp(Scale * x) / Scale + 0.5, headY = RoundHalfUp(Scale * y) / Scale + 0.5, reach = length * InvSqrt2 + 4;
    // The box around the slanting tail is cut to the frame, so the loops stay inside it.
    const int left = std::max(0, FloorToInt((headX - 4) * Scale)), right = std::min(frame.W, CeilToInt((headX + reach) * Scale));
    const int top = std::max(0, FloorToInt((headY - reach) * Scale)), bottom = std::min(frame.H, CeilToInt((headY + 4) * Scale));
    for (int row = top; row < bottom; ++row)
        for (int column = left; column < right; ++column) {
            const double px = (column + 0.5) / Scale - headX, py = (row + 0.5) / Scale - headY;
            // Axes turned by 45 degrees: along runs from the head to the upper right, across is
            // the distance from the middle line. A point 3 right and 3 up has along 4.24 and
            // across 0.
            const double along = (px - py) * InvSqrt2, across = (px + py) * InvSqrt2;
            if (along < 0 || along > length) continue;
            const double u = along / length, fade = std::pow(1 - u, 1.35);
            // The core is part of alpha, so its share m below stays between 0 and 1. On the middle
            // line at the head, alpha is 0.45 + 0.48 = 0.93.
            const double core = Bell(across, 0.2 * (1 - u) + 0.12) * fade * 0.45, alpha = Bell(across, 0.88 * (1 - u) + 0.18) * fade * 0.48 + core;
            if (alpha < 0.012) continue;
            const double m = core / alpha;
            Cv::Fill(frame, column, row, 1, 1,
                     {Js::RoundI(Js::Mix(155 - 69 * u, 230, m)), Js::RoundI(Js::Mix(226 - 72 * u, 250, m)), Js::RoundI(Js::Mix(250 - 20 * u, 255, m))}, alpha);
        }
}

void DrawHead(Px& frame, double x, double y) {
    constexpr Js::Rgb rim = Js::Hex("#a6dcee"), core = Js::Hex("#f0fcff");
    const auto point = [&](double atX, double atY, int w, int h, Js::Rgb color) {
        Cv::Fill(frame, Js::RoundI(Scale * atX), Js::RoundI(Scale * atY), Scale * w, Scale * h, color);
    };
    point(x - 1, y - 1, 3, 3, rim);
    // The core leaves three corners of the rim; the lower left one, which leads the fall, is
    // filled as well.
    point(x, y - 1, 1, 3, core);
    point(x - 1, y, 3, 1, core);
    point(x - 1, y + 1, 1, 1, core);
}

} // namespace

void CometField::Draw(Px& frame, double time) {
    constexpr Comet comets[] = {{55, 27, 14, 12, 21}, {131, 97, 12, 17, 25}};
    constexpr double above = 32;  // where each fall begins
    const double width = double(frame.W) / Scale, height = double(frame.H) / Scale;
    for (const Comet& comet : comets) {
        // The fall began at y = -32, so the first comet is (27 + 32) / 14 = 4.21 seconds into it
        // at time 0, where way is 0. When its period wraps, way is -59 and it starts again at x
        // 114, y -32.
        const double begun = (comet.y + above) / comet.speed, way = comet.speed * (Js::Wrap(begun + time, comet.period) - begun);
        const double x = comet.x - way, y = comet.y + way, tail = comet.tail * InvSqrt2;
        if (x + tail + 3 < 0 || x - 3 >= width || y + 3 < 0 || y - tail - 3 >= height) continue;
        DrawTail(frame, x, y, comet.tail);
        DrawHead(frame, x, y);
    }
}

} // namespace Marrowvane
