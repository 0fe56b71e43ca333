#pragma once

#include "Engine.h"

#include <array>
#include <deque>
#include <span>
#include <vector>

namespace Marrowvane {

// Tells how much the screen flashes, from its pictures. A turn is a change of brightness by a tenth or more that goes the other
// way than the last; two of them are a flash. More than three flashes within a second can harm people who are sensitive to
// light, if they fill a quarter of the screen.
class FlashMeter {
public:
    static constexpr int MostTurns = 6;
    static constexpr float MostShare = 0.25f, Turn = 0.1f;

    struct Reading {
        int pictures = 0;
        int turns = 0;    // within a second, of the quarter of the screen that turns most
        float share = 0;  // of the screen where there are too many
        double at = 0;    // when it was worst, in seconds from the first picture
        bool Calm() const { return pictures > 0 && turns <= MostTurns && share < MostShare; }
    };

    // Looks at every frame from now on, until it is asked what it saw.
    static void Watch();
    static Reading Watched();

    void See(double now, int width, int height, std::span<const Color32> pixels);

    const Reading& Worst() const { return worst; }

private:
    static constexpr int Columns = 12, Rows = 8, Parts = Columns * Rows;
    static constexpr int Shift = 1;  // parts from one quarter to the next: they overlap
    static constexpr int Across = Columns / 2 / Shift + 1, Down = Rows / 2 / Shift + 1;

    // One part of the screen and its last second.
    class Light {
    public:
        int Turns(double now, float brightness);
    private:
        float lowest = 2, highest = -1;  // since the last turn
        int way = 0;
        std::deque<double> turns;
    };

    Reading worst;
    std::array<Light, Parts> parts;
    std::array<Light, Across * Down> quarters;
    double began = -1;
};

} // namespace Marrowvane
