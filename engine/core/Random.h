#pragma once
// The shared source of chance. Its order of draws is part of the rules.

#include "engine/core/Geometry.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Engine {

struct Random {
    static float Value();                       // 0 up to, not including, 1
    static float Range(float low, float high);  // both included
    static int Range(int low, int high);        // high not included; low when there is no room
    static Vec2 InUnitDisc();
    static Vec2 Direction();
    // True when the chance is above 0 and above a draw; a chance of 0 draws nothing.
    static bool Roll(float chance) { return chance > 0 && chance > Value(); }

    static void Seed(std::uint64_t seed);
    static std::uint64_t RunSeed();  // for own generators that should differ from run to run
    struct State { std::uint64_t a, b; };
    static State Save();
    static void Restore(State state);
    // Tests: the next draws of Value are these, in order; the other draws are made from them.
    static void Script(std::vector<float> values);
};

} // namespace Engine
