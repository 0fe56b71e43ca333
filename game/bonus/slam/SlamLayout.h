#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The slam is laid out around the bar of hit points: in the units of its canvas, from the upper left corner of the screen, y
// downwards. Three of them are a texel.
struct SlamLayout {
    static constexpr float Texel = 3;

    static float Scale();                  // screen pixels to a unit
    static float ScreenWidth();
    static Vec2 ToScreen(Vec2 at);         // in pixels from the lower left corner
    static Vec2 FromWorld(Vec2 world);
    static Vec2 ToWorld(Vec2 at);          // there must be a camera

    struct Box { float left, top, right, bottom; };
    static Box Of(const Node& rectangle);  // one on the HUD
    static Box BarFill();
    static float BarBottom();              // of the whole bar

    static float Snap(float v) { return std::floor(v / Texel + 0.5f) * Texel; }  // to whole texels
    static int Texels(float v) { return int(std::floor(v + 0.5f)); }
    static float EaseOut(float t) { const float u = 1 - Clamp01(t); return 1 - u * u * u; }
};

} // namespace Marrowvane
