#pragma once

#include <array>

namespace Marrowvane {

// What the toys of the void do, in numbers: the toys act by them, and the simulated player reads them. Times are seconds, and a
// blow is worth so many seconds of the player's own damage.
struct ToyRules {
    struct Charge { float first, next; };  // once it is owned, and after it has acted

    struct Rift {
        static constexpr float EveryLeast = 50, EveryMost = 70, ZoneSeconds = 5;
        static constexpr double ZoneFactor = 5;        // of what lands in its zone
        static constexpr float ZoneShare = 1 / 3.f;    // of the field
    };
    struct Fork {
        static constexpr Charge Charging{40, 40};
        static constexpr double Blow = 6;
        static constexpr float WaveReach = 0.25f;      // of the field's width
    };
    struct Hand {
        static constexpr Charge Charging{15, 30};
        static constexpr std::array<double, 4> Blows{0.5, 0.75, 1, 1.75};
        static constexpr std::size_t MostHeld = 20;
        static constexpr float LeastRadius = 0.9f;     // of what it lifts
    };
    struct Magnet {
        static constexpr Charge Charging{24, 24};
        static constexpr float LifeSeconds = 6, FadeSeconds = 0.8f, PullSeconds = LifeSeconds - FadeSeconds / 2;
        static constexpr float Reach = 1 / 3.f;        // of the field's width
        static constexpr float PileRadius = 0.9f;      // where the cutlery comes down
    };
};

} // namespace Marrowvane
