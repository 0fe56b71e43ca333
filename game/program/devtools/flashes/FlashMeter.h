#pragma once

#include "Engine.h"

#include <deque>
#include <span>
#include <vector>

namespace Marrowvane {

// Tells how much the screen flashes, from its pictures. A turn is a change of relative luminance by a tenth or more that goes the
// other way than the last; two of them are a flash. More than three flashes within a second can harm people who are sensitive to
// light, if they fill a quarter of the screen: one that turns as a whole, or many small squares, each by itself.
class FlashMeter {
public:
    static constexpr int MostTurns = 6;
    static constexpr float MostShare = 0.25f, Turn = 0.1f;

    struct Reading {
        int pictures = 0;
        int turns = 0;    // within a second, of the quarter of the screen that turns most
        float share = 0;  // of the screen's squares that turn too often
        double at = 0;    // when it was worst, in seconds from the first picture
        bool Calm() const { return pictures > 0 && turns <= MostTurns && share < MostShare; }
    };

    // Looks at every frame from now on, until it is asked what it saw.
    static void Watch();
    static Reading Watched();

    void See(double now, int width, int height, std::span<const Color32> pixels);

    const Reading& Worst() const { return worst; }

private:
    static constexpr int Columns = 40;  // squares across the screen; as many rows as it takes
    static constexpr int Shift = 4;     // squares from one quarter to the next: they overlap

    // A part of the screen and its last second.
    class Light {
    public:
        int Turns(double now, float luminance);
    private:
        float lowest = 2, highest = -1;  // since the last turn
        int way = 0;
        std::deque<double> turns;
    };

    void Measure(int width, int height, std::span<const Color32> pixels);
    float ShareOfSquares(double now);
    int TurnsOfQuarters(double now);

    Reading worst;
    int rows = 0;
    std::vector<float> luminance;  // of the squares, now
    std::vector<Light> squares, quarters;
    double began = -1;
};

} // namespace Marrowvane
