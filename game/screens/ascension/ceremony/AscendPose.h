#pragma once

#include "Engine.h"

namespace Marrowvane {

struct AscendPot;

// When what happens in the ceremony, in seconds of its own clock.
struct AscendTimes {
    static constexpr float Zoom = 0.6f, ZoomEnd = 1.75f;    // the pot comes to the front
    static constexpr float Heat = 1.65f, HeatEnd = 2.6f;    // the fire is turned up
    static constexpr float Suck = 2.45f, SuckSeconds = 2.9f;
    static constexpr float Dark = 5.35f;                    // all is in the pot: the run ends here
    static constexpr float Swell = 5.65f, Burst = 5.9f;
    static constexpr float Curtain = 6.1f;                  // jars fall, and behind them opens what comes next
};

// The ceremony's lengths are those of a screen with 1440 rows. On another one they are so many times as long.
constexpr float AscendScale(float rows) { return rows / 1440; }

// When the curtain falls, and by how much longer than usual it takes.
struct CurtainTiming {
    float start = AscendTimes::Curtain, stretch = 1;
    float Progress(float t) const { return (t - start) / stretch; }
    bool Closed(float t) const { return Progress(t) >= 1; }
    bool Over(float t) const { return Progress(t) > 2.2f; }
};

// The colours of jam that moves.
struct AscendJam {
    static constexpr Color32 Base{0xDA, 0x66, 0x66}, Streak{0xC7, 0x48, 0x48}, Dark{0xA0, 0x34, 0x42}, Core{0x7A, 0x22, 0x30},
        Light{0xF0, 0xA0, 0xA0}, Shine{0xFF, 0xEC, 0xE8};
};

// How the pot stands at one moment. Places are pixels from the screen's upper left corner.
struct AscendPose {
    Vec2 corner;     // of its picture
    float texel = 1;  // pixels
    Vec2 sink;       // the middle of its jam
    Vec2 squash{1, 1};
    float heat = 1;  // of the fire: 1 is calm
    float front = 0;  // how far it has come to the front

    static AscendPose At(float t, const AscendPot& pot, Vec2 screen);
};

} // namespace Marrowvane
