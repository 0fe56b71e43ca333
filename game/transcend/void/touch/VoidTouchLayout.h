#pragma once

#include "game/transcend/stage/TT.h"

namespace Marrowvane {

// The places of the void's screen on phones, in screen texels of N × N pixels from the top left corner. The tree of the void is
// drawn on a plate of its own; the view shows a part of it.
class VoidTouchLayout {
public:
    static constexpr int WorldW = 330, WorldH = 360, WorldX = 124;  // the plate, and the trunk on it

    void Measure(int width, int height, Rect safe, int n, int cornerPad);  // the safe area in pixels from the bottom left
    int N = 1;           // pixels a texel
    int SW = 0, SH = 0;  // the screen
    int L = 0, R = 0, T = 0, B = 0;  // the safe area
    int PadL = 0, PadR = 0;          // room at round corners

    // The view: its zoom and the plate's texel in its corner.
    int Z = 1, PanX = 0, PanY = 0;
    TexelRect View() const;
    void SetPan(int x, int y);
    void PanRest(int nextY);  // the next node in the upper half; −1: the bottom of the world
    Vec2 WorldToScreen(Vec2 world) const;

    static TexelRect ClipToPlate(const TexelRect& view, int plateW, int plateH);
    // A texel in the view on another grid over the same screen.
    static TexelPoint OriginOnPlate(TexelPoint origin, const TexelRect& view, int n, int screenW, int screenH, int plateW, int plateH, TexelPoint fallback);

private:
    static constexpr int Rail = 36, PanelW = 192, WorldBottom = 356, PanXMin = 28, PanXMax = 314, PanCentre = 170, PanTop = -12;
    Vec2 Seen() const;  // how much of the world
};

} // namespace Marrowvane
