#pragma once
#include "story/canvas/Js.h"

#include <array>
#include <span>
#include <vector>

namespace Marrowvane {

// What the story's night skies are made of.
struct SkyArt {
    // From 0 to 1, always the same for the same place; and noise that flows between such places.
    static double Hash(int x, int y);
    static double Noise(double x, double y);

    // A soft round light: 1 in its middle.
    static double Glow(double x, double y, double middleX, double middleY, double radiusX, double radiusY);

    // Colours that go round: a place along them, where one colour has the length 1.
    using Light = std::array<double, 3>;
    static Light Ring(std::span<const Js::Rgb> colors, double at);

    // A star's light comes and goes.
    struct Twinkle {
        double alpha, phase, period, depth;
        double At(double time) const;
    };

    // The curve that a band of stars follows.
    class Spine {
    public:
        struct Point { double x = 0, y = 0; };
        struct Sample {
            double t = 0, x = 0, y = 0, nx = 0, ny = 0;  // with the unit normal
        };
        Spine(std::array<Point, 4> controls, int steps);
        Sample At(double t) const;
        struct Near { int sample; double squared; };  // the nearest sample and its squared distance
        Near Nearest(double x, double y) const;
        std::span<const Sample> Samples() const { return samples; }
    private:
        std::array<Point, 4> controls;
        std::vector<Sample> samples;  // evenly in t
    };
};

} // namespace Marrowvane
