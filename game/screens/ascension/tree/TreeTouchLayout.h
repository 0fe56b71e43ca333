#pragma once

#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

// Where things stand on the tree's screen when it is played with fingers, in canvas units. The header's places are
// measured from the right inset leftwards, the column's from the bottom up.
struct TreeTouchLayout {
    static constexpr float Band = 108, Item = 78;            // the header below the top inset, and what stands in it
    static constexpr float JamW = 270, JamH = 84, ButtonW = 210, SwitchW = 258;
    static constexpr float ColumnBand = 240, ChipW = 210, ChipInset = 15, PriceH = 78, StartH = 102, TwoLinesH = 114;

    float HeaderHeight, ItemY;
    float PauseReach;  // left free for the game's pause button
    float CloseRight, CodexRight, PeekRight, JamRight, StripRight;
    float TitleLeft, TitleRoomJam, TitleRoomRetrace, TitleRoomSwitch;
    float JumpSlot, PriceSlot, StartSlot, JumpBottom, PriceBottom, StartBottom, SlotGap;

    struct Insets { float left, right, top, bottom; };
    static TreeTouchLayout For(Vec2 canvas, Insets insets, float tenMm, float twoMm, float codexWidth = ButtonW, float retraceWidth = ButtonW);
    static float CeilTexel(float v) { return UiMotion::SnapUp(v - 0.001f); }
    static float SlotInset(float slot, float visual) { return UiMotion::SnapDown(std::max(slot - visual, 0.f) * 0.5f); }
};

} // namespace Marrowvane
