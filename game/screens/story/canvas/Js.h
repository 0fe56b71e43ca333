#pragma once
#include "Engine.h"

#include <array>
#include <cstdint>

namespace Marrowvane {

// The numbers of the story's pictures. Their looks depend on these very roundings; what isn't here is the engine's own:
// RoundHalfUp, Clamp01, SrgbToLinear, and Mulberry for chance.
struct Js {
    static constexpr double Tau = 6.283185307179586;
    using Rgb = std::array<int, 3>;

    static int RoundI(double x) { return ToInt(RoundHalfUp(x)); }
    // A stored channel: halves go up.
    static std::uint8_t Byte(double v) { return v <= 0 ? 0 : v >= 254.5 ? 255 : std::uint8_t(v + 0.5); }
    // Halves go to the even neighbour.
    static std::uint8_t Clamped(double v) { return v <= 0 ? 0 : v >= 255 ? 255 : std::uint8_t(Round(v)); }
    static double Mix(double a, double b, double t) { return (b - a) * t + a; }  // t isn't held to 0…1
    static double Smoothstep(double a, double b, double v) { return SmoothBetween(a, b, v); }
    static double Wrap(double v, double period) { return std::fmod(std::fmod(v, period) + period, period); }
    static constexpr Rgb Hex(const char* text) {  // "#ff8000"
        const auto digit = [&](int i) { return text[i] <= '9' ? text[i] - '0' : (text[i] | 32) - 'a' + 10; };
        return {digit(1) * 16 + digit(2), digit(3) * 16 + digit(4), digit(5) * 16 + digit(6)};
    }
};

} // namespace Marrowvane
