#include "story/pictures/RoomBeam.h"

#include "story/canvas/Js.h"

namespace Marrowvane {

double RoomBeam(double x, double y) {
    if (x < 11 || y < 7 || (x < 49 && y < 50)) return 0;
    // It comes from a point outside, up to the left, between two angles.
    constexpr double fromX = -116, fromY = -54, upper = 0.3601229344902618, lower = 0.6670116275505562, half = (lower - upper) / 2, near = 176;
    const double dx = x - fromX, dy = y - fromY, inside = half - std::abs(std::atan2(dy, dx) - (upper + lower) / 2);
    const double fade = Clamp(1 - (std::hypot(dx, dy) - near) / 340, 0.12, 1.0);
    return Js::Smoothstep(-0.008, 0.022, inside) * fade * (0.84 + 0.16 * Js::Smoothstep(0, half, inside));
}

} // namespace Marrowvane
