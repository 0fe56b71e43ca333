#pragma once

#include "Engine.h"

namespace Marrowvane {

// The slam is laid out around the bar of hit points: in the units of its canvas, from the upper left corner of the screen, y
// downwards. Three of them are a texel.
struct SlamLayout {
    static float Scale();                  // screen pixels to a unit
    static float ScreenWidth();
    static Vec2 ToScreen(Vec2 at);         // in pixels from the lower left corner
    static Vec2 FromWorld(Vec2 world);
    static Vec2 ToWorld(Vec2 at);          // there must be a camera

    struct Box { float left, top, right, bottom; };
    static Box Of(const Node& rectangle);  // one on the HUD
    static Box BarFill();
    static float BarBottom();              // of the whole bar

    static int Texels(float v) { return int(RoundHalfUp(v)); }  // its pictures have whole ones
};

} // namespace Marrowvane
