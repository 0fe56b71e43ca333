#pragma once

#include "Engine.h"

#include <optional>

namespace Marrowvane {

// The one pointer of the game, whatever the player holds: the gamepad's when it is in charge, else the fingers', else the mouse.
// A tap counts as a press and a release in the same frame. In the frame of a press it is where that happened.
struct PointerSource {
    static constexpr int NoFingerMark = -1;

    static Vec2 ScreenPosition();
    static std::optional<Vec2> WorldPosition();  // none without a camera
    static bool Held();
    static bool Down();
    static bool Up();
    static bool RightDown();
    static Vec2 Scroll();
    // A whole press: a mouse or the gamepad as it goes down, a finger as it lifts, however long it lay there, unless it swept.
    struct Press { Vec2 at; double began; };
    static std::optional<Press> Pressed();
    static bool OverUI();
    // Whether the hand is on something of this radius on the field: the cursor with its circle, or any finger with its own.
    static bool Reaches(Vec2 place, float radius);

    // A screen that opens under a finger keeps the mark of that time: the lift of the finger that was already down then
    // doesn't count.
    static int FingerMark();
    static bool AnyFingerLifted(int mark);
    static bool LiftNowAfter(int mark);
    static bool LiftNow() { return LiftNowAfter(NoFingerMark); }
};

} // namespace Marrowvane
