#pragma once
#include "Engine.h"

namespace Marrowvane {

// The title is composed on 384 × 216 pixels. Their (0, 0) is the upper left one; the world's origin is the middle.
struct TitleLayout {
    static constexpr int ReferenceWidth = 384, ReferenceHeight = 216;
    static constexpr float PixelsPerUnit = 21.6f;

    static constexpr Vec2 ToWorld(double x, double y) {
        return {float((x - ReferenceWidth / 2) / double(PixelsPerUnit)), float((ReferenceHeight / 2 - y) / double(PixelsPerUnit))};
    }
    // A way in the world in whole pixels.
    static Vec2 SnapOffset(Vec2 worldOffset) {
        return {Round(worldOffset.x * PixelsPerUnit) / PixelsPerUnit, Round(worldOffset.y * PixelsPerUnit) / PixelsPerUnit};
    }
    // The centre at which a sprite's corner lies on a whole pixel.
    static Vec2 SnapSpriteCenter(Vec2 worldCenter, Vec2 spritePixels) {
        const float left = Round(worldCenter.x * PixelsPerUnit + ReferenceWidth / 2 - spritePixels.x / 2);
        const float top = Round(ReferenceHeight / 2 - worldCenter.y * PixelsPerUnit - spritePixels.y / 2);
        return ToWorld(double(left + spritePixels.x / 2), double(top + spritePixels.y / 2));
    }
};

} // namespace Marrowvane
