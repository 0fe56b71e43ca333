#pragma once

#include "engine/core/Maths.h"

namespace Engine {

// Curves for animations. Their argument isn't clamped.
struct Ease {
    static constexpr float InQuad(float u) { return u * u; }
    static constexpr float OutQuad(float u) { return 1 - InQuad(1 - u); }
    static constexpr float InOutQuad(float u) { return u < 0.5f ? 2 * u * u : 1 - 2 * (1 - u) * (1 - u); }
    static constexpr float InCubic(float u) { return u * u * u; }
    static constexpr float OutCubic(float u) { return 1 - InCubic(1 - u); }
    static constexpr float InOutCubic(float u) { return u < 0.5f ? 4 * InCubic(u) : 1 - InCubic(2 - 2 * u) / 2; }
    static constexpr float OutBack(float u) { return 1 + (u - 1) * (u - 1) * (2.70158f * (u - 1) + 1.70158f); }  // a little past its end
    // How a spring of angular frequency w and damping z (below 1) answers to a step.
    static float Spring(float u, float w, float z) {
        if (u <= 0) return 0;
        const float b = std::sqrt(1 - z * z);
        return 1 - std::exp(-z * w * u) * (std::cos(b * w * u) + z / b * std::sin(b * w * u));
    }
    // How far t is through the segment from a to b, held to 0…1.
    static constexpr float Seg(float t, float a, float b) { return Clamp01((t - a) / (b - a)); }
};

} // namespace Engine
