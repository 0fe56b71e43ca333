/*
 * Moves its node around the resting place on two sines of different pace, in whole pixels of the
 * title.
 */
#include "title/art/TitleLogoMotion.h"

#include "title/art/TitleLayout.h"

namespace Marrowvane {

void TitleLogoMotion::Update() {
    constexpr double verticalRate = 0.79, verticalStart = 1.13;
    // Periods below 0.1 count as 0.1, which also rules out division by zero.
    const double angle = 2 * double(Pi) * (double(phase) + Time::Real() / double(std::max(periodSeconds, 0.1f)));
    const Vec2 swing{amplitudePixels.x * float(std::sin(angle)), amplitudePixels.y * float(std::sin(verticalRate * angle + verticalStart))};
    GetNode().SetLocalPosition(rest + Vec3(TitleLayout::SnapOffset(swing / TitleLayout::PixelsPerUnit)));
}

} // namespace Marrowvane
