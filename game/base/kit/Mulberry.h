#pragma once
#include <cstdint>

namespace Marrowvane {

// A small seeded generator for art that must come out the same every time. Copying it copies its place in the sequence.
struct Mulberry {
    std::uint32_t a;

    explicit Mulberry(std::uint32_t seed) : a(seed) {}

    std::uint32_t NextWord() {
        a += 0x6D2B79F5u;
        std::uint32_t t = (a ^ a >> 15) * (a | 1u);
        t ^= t + (t ^ t >> 7) * (t | 61u);
        return t ^ t >> 14;
    }
    // 0 to 1. The largest words round up to exactly 1: whoever picks from a list clamps.
    float Next() { return float(NextDouble()); }
    double NextDouble() { return NextWord() / 4294967296.0; }  // never 1
    double Range(double low, double high) { return low + (high - low) * NextDouble(); }
    int Below(int count) { return int(NextDouble() * count); }
    bool Chance(double share) { return NextDouble() < share; }
};

} // namespace Marrowvane
