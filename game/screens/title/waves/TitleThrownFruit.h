#pragma once
#include "Engine.h"
#include "title/waves/TitleSurfer.h"

#include <array>

namespace Marrowvane {

// Fruit that fly at the surfer from the left while it stays in the air after an air jump, each aimed at where it was. One that
// touches its pixels knocks it off the board.
class TitleThrownFruit {
public:
    static constexpr double Gravity = 160, FlightSeconds = 0.9, Scale = 0.75;

    struct Fruit {
        bool active = false;
        bool spent = false;  // has hit already
        int art = 0;
        double x = 0, y = 0, vx = 0, vy = 0, age = 0;
        double angle = 0, spin = 0;  // radians

        // After some seconds more of flight.
        double XAfter(double t) const { return x + vx * t; }
        double YAfter(double t) const { return y + vy * t + Gravity / 2 * t * t; }
    };

    explicit TitleThrownFruit(TitleFruitWaves& waves) : waves(waves) {}

    void Build();
    void Launch();
    void Step(float dt, TitleSurfer::Place bodyBefore);
    void Render();
    void Clear();
    void StopLaunches() { volleyClock = nextFruit = 0; }
    const std::array<Fruit, 8>& All() const { return fruit; }

private:
    bool Sweep(Fruit& one, double dt, TitleSurfer::Place bodyBefore);  // true when it has hit
    bool Touches(const Fruit& one, double x, double y, double angle, const TitleSurfer::Body& body) const;

    TitleFruitWaves& waves;
    std::array<Fruit, 8> fruit;
    std::array<Ref<SpriteRenderer>, 8> displays;
    double volleyClock = 0, nextFruit = 0;
    Mulberry chance{0};
};

} // namespace Marrowvane
