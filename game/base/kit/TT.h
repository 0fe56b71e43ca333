#pragma once

#include "Engine.h"

namespace Marrowvane {

// What all pictures of the void share: four tones, one dither, and noise that is the same in every run. Their motions follow
// the curves of Ease.
struct TT {
    static constexpr Color32 Ink{11, 11, 13}, Deep{42, 42, 47}, Mid{142, 142, 148}, Paper{237, 236, 232};
    static constexpr Color32 Tone[] = {Ink, Deep, Mid, Paper};  // from dark to light
    static constexpr int ToneOf(Color32 c) {
        for (int tone = 0; tone < 4; ++tone)
            if (c == Tone[tone]) return tone;
        return 2;
    }

    // The threshold of a texel, above 0 and below 1: what is f full shows the texels whose threshold lies below f.
    static constexpr float BayAt(int x, int y) {
        constexpr int order[] = {0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5};
        return (float(order[(y & 3) * 4 + (x & 3)]) + 0.5f) / 16;
    }

    // Noise from 0 to 1.
    static constexpr float H2(int x, int y) {
        std::uint32_t a = std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u;
        a ^= a >> 13;
        a *= 1274126177u;
        a ^= a >> 16;
        return float(double(a) / 4294967296.0);
    }
};

// Texels count from the top left corner, y downwards.
struct TexelPoint {
    int x = 0, y = 0;
    constexpr operator Vec2() const { return {float(x), float(y)}; }
    constexpr bool operator==(const TexelPoint&) const = default;
    static TexelPoint Nearest(Vec2 at) { return {RoundToInt(at.x), RoundToInt(at.y)}; }
};
constexpr int Steps(TexelPoint a, TexelPoint b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }  // without diagonal ones

struct TexelRect {
    int x = 0, y = 0, width = 0, height = 0;
    constexpr int Right() const { return x + width; }
    constexpr int Bottom() const { return y + height; }
    constexpr TexelRect Grown(int by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    constexpr TexelPoint Middle() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= float(x) && p.x < float(Right()) && p.y >= float(y) && p.y < float(Bottom()); }
    constexpr bool operator==(const TexelRect&) const = default;
};

} // namespace Marrowvane
