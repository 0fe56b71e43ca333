#pragma once

#include "effects/DebrisBits.h"
#include "effects/DebrisColors.h"

#include <span>

namespace Marrowvane {

// One kind of bit that landings throw up from a surface. Lengths are world units, times seconds, pairs the least and the most.
struct LandingThrow {
    enum Look { Vivid, Soft };
    static constexpr float One = 0;  // an amount: a single bit, however hard the landing

    // A landing, as far as it decides what flies.
    struct Impact {
        float strength;  // 0 to 1
        bool flashes;    // the player allows them
        float white, glow, glints, gleam;  // how much the look shows of each, 0 to 1
    };

    // What only some rows need.
    struct Special {
        float swell = 0;                    // what strength adds to the size
        float alpha = 1, alphaByWhite = 0;  // and what the look's white adds
        float rise = 0, above = 0;          // its speed upwards, and where it begins
        Vec2 squash{1, 1}, scatter;         // of the speed to the side and upwards; of the place
        bool ring = false;                  // evenly all around
        bool twoSizes = false;              // the least or the most, nothing between
        bool (*when)(const Impact& it) = nullptr;  // not with every landing
    };

    SurfaceStyle surface;
    Look look;
    float amount;  // of a light landing; harder ones throw more
    BitLook bit;
    Vec2 speed;    // at rest, and what strength adds
    Vec2 size, life;
    Tints colors;  // each bit takes one of them
    Special special;

    static std::span<const LandingThrow> All();
};

} // namespace Marrowvane
