#pragma once
// Numbers: one name for each kind of rounding, conversions that saturate, and the shared curves.

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <type_traits>

namespace Engine {

constexpr float Pi = 3.14159265358979f;
constexpr float DegToRad = Pi / 180, RadToDeg = 180 / Pi;

// The usual rounding: half goes to the even neighbour.
inline double Round(double v) { return std::nearbyint(v); }
inline float Round(float v) { return std::nearbyint(v); }
inline double RoundHalfUp(double v) { return std::floor(v + 0.5); }
inline float RoundHalfUp(float v) { return std::floor(v + 0.5f); }
inline double RoundHalfAway(double v) { return std::round(v); }

// Any number as a whole one: too large or too small ones stop at the limits, not-a-number is 0. Truncates.
template <class Int = int> constexpr Int ToInt(double v) {
    if (!(v == v)) return 0;
    if (v >= -double(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::max();
    if (v <= double(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    return Int(v);
}
inline int RoundToInt(double v) { return ToInt(Round(v)); }
inline int FloorToInt(double v) { return ToInt(std::floor(v)); }
inline int CeilToInt(double v) { return ToInt(std::ceil(v)); }
inline std::int64_t ToLong(double v) { return ToInt<std::int64_t>(v); }
inline std::int64_t RoundToLong(double v) { return ToLong(Round(v)); }

// Sums and products that stop at the limits.
template <class Int> constexpr Int AddSat(Int a, Int b) {
    Int r{};
    if (!__builtin_add_overflow(a, b, &r)) return r;
    return b > 0 ? std::numeric_limits<Int>::max() : std::numeric_limits<Int>::min();
}
template <class Int> constexpr Int MulSat(Int a, Int b) {
    Int r{};
    if (!__builtin_mul_overflow(a, b, &r)) return r;
    return (a > 0) == (b > 0) ? std::numeric_limits<Int>::max() : std::numeric_limits<Int>::min();
}
// Keeps an amount usable: not-a-number is 0, infinity the largest finite number.
inline double Finite(double v) {
    if (v != v) return 0;
    return std::clamp(v, -std::numeric_limits<double>::max(), std::numeric_limits<double>::max());
}

template <class T> constexpr T Clamp(T v, T low, T high) { return v < low ? low : v > high ? high : v; }
constexpr float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
constexpr double Clamp01(double v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
// t is held to 0…1.
// How many of the marks, which rise, a value has reached.
template <class T> constexpr int CountReached(T v, std::initializer_list<std::type_identity_t<T>> marks) {
    int reached = 0;
    for (T mark : marks) reached += !(v < mark);
    return reached;
}

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
constexpr double Lerp(double a, double b, double t) { return a + (b - a) * Clamp01(t); }
constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float InverseLerp(float a, float b, float v) { return a == b ? 0 : Clamp01((v - a) / (b - a)); }
constexpr float SmoothStep(float a, float b, float t) { t = Clamp01(t); t = t * t * (3 - 2 * t); return a + (b - a) * t; }
constexpr double SmoothStep(double a, double b, double t) { t = Clamp01(t); t = t * t * (3 - 2 * t); return a + (b - a) * t; }
constexpr double SmoothBetween(double a, double b, double v) { return SmoothStep(0, 1, (v - a) / (b - a)); }  // how far v is on the way
// Moves towards the target by at most `step` and lands exactly on it.
constexpr float MoveTowards(float v, float target, float step) { return std::abs(target - v) <= step ? target : v + (target > v ? step : -step); }
// Comes nearer by the same share in each `seconds`, and never quite there.
inline float Approach(float v, float target, float dt, float seconds) { return v + (target - v) * (1 - std::exp(-dt / seconds)); }
// The remainder, never negative.
inline float Repeat(float v, float length) { return Clamp(v - std::floor(v / length) * length, 0.f, length); }
inline double Repeat(double v, double length) { return Clamp(v - std::floor(v / length) * length, 0.0, length); }
constexpr int Mod(int v, int n) { int r = v % n; return r < 0 ? r + n : r; }
inline float PingPong(float t, float length) { return length - std::abs(Repeat(t, length * 2) - length); }
// The signed way from one angle to another, in degrees.
inline float DeltaAngle(float from, float to) { float d = Repeat(to - from, 360.f); return d > 180 ? d - 360 : d; }
inline bool Approximately(float a, float b) {
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// Sine and cosine of an angle that stays below a few thousand turns. They come out alike on every machine and without a branch:
// the library's have several, which the processor guesses wrong when every sprite lies at another angle.
struct SineCosine {
    float sine, cosine;
    explicit SineCosine(float radians) {
        using Pair [[gnu::vector_size(16)]] = double;  // of the sine and the cosine
        using Bits [[gnu::vector_size(16)]] = std::int64_t;
        // The nearest quarter turn, and what is left of the angle. Adding this number rounds; the quarter stands in its last bits.
        constexpr double rounding = 0x1.8p52;
        const double rounded = radians * (2 / 3.14159265358979323846) + rounding, quarters = rounded - rounding;
        const double rest = radians - quarters * 0x1.921fb544p0 - quarters * 0x1.0b4611a626331p-34, square = rest * rest;
        const auto quarter = std::bit_cast<std::int64_t>(rounded);
        // The first terms of both series, in three parts that don't wait for each other.
        const Pair low = Pair{1, 1} + square * Pair{-1 / 6., -1 / 2.};
        const Pair middle = Pair{1 / 120., 1 / 24.} + square * Pair{-1 / 5040., -1 / 720.};
        const Pair high = Pair{1 / 362880., 1 / 40320.} + square * Pair{-1 / 39916800., -1 / 3628800.};
        const Pair near = (low + square * square * (middle + square * square * high)) * Pair{rest, 1};
        // An odd quarter swaps the two, and each has its own half turn in which it is negative.
        const Bits odd = Bits{} - (quarter & 1), signs = Bits{quarter & 2, (quarter + 1) & 2} << 62;
        const Pair turned = Pair(((Bits(near) & ~odd) | (Bits(__builtin_shufflevector(near, near, 1, 0)) & odd)) ^ signs);
        sine = float(turned[0]);
        cosine = float(turned[1]);
    }
};

// The exact curve between stored colour values and light, one channel from 0 to 1.
inline double SrgbToLinear(double v) { return v <= 0.04045 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4); }
inline double LinearToSrgb(double v) { return v <= 0.0031308 ? v * 12.92 : 1.055 * std::pow(v, 1 / 2.4) - 0.055; }

} // namespace Engine
