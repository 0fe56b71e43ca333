#pragma once

#include "kit/TT.h"

#include <array>

namespace Marrowvane {

// The places of the void's screen on phones, in screen texels of N × N pixels from the top left corner: a rail of chips on the
// left, a drawer with the doors that it opens, the view of the tree, and the panel of the dust shop on the right. The tree is
// drawn on a plate of its own; the view shows a part of it.
class VoidTouchLayout {
public:
    static constexpr int WorldW = 330, WorldH = 360, WorldX = 124;  // the plate, and the trunk on it
    static constexpr int Hit = 36, PanelW = 192, BodyW = 180, CellPicSide = 22, StarPicSide = 12;

    void Measure(int width, int height, Rect safe, int n, int cornerPad);  // the safe area in pixels from the bottom left
    int N = 1;           // pixels a texel
    int SW = 0, SH = 0;  // the screen
    int L = 0, R = 0, T = 0, B = 0;  // the safe area
    int PadL = 0, PadR = 0;          // room at round corners
    TexelRect Safe() const { return {L, T, R - L, B - T}; }

    // The view: its zoom and the plate's texel in its corner.
    int Z = 1, PanX = 0, PanY = 0;
    TexelRect View() const;
    void SetPan(int x, int y);
    void PanRest(int nextY);  // the next node in the upper half; −1: the bottom of the world
    void SetZoom(int z, TexelPoint anchor);  // what is under the anchor stays there; closes drawer and sheet
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;
    TexelRect CycleHit(int textW) const { return {L + Rail, T, textW + 10, 20}; }  // the line in its corner

    // The rail: the pause chip, then one for each door. The drawer holds the doors' cards.
    static constexpr int PauseChip = 0, FirstDoorChip = 1;
    bool Drawer = false;
    TexelRect ChipHit(int i) const { return {L, ChipY(i), Hit, Hit}; }
    TexelRect ChipPic(int i) const { return {L + 4, ChipY(i) + 2, 28, 32}; }
    TexelRect DrawerRect(int doors) const { return {L + Rail, T, 176, CardStep * doors + 8}; }
    TexelRect CardRect(int i) const { return {L + 42, T + 6 + CardStep * i, 164, 38}; }

    // The panel stands beside the view, or as a sheet over the zoomed one; while it is hidden there is a tab for it.
    bool Sheet = false;
    bool PanelShown() const { return Z == 1 || Sheet; }
    int PanelX() const { return R - PanelW; }
    int X0() const { return R - PanelW + 6; }  // its content
    TexelRect TabHit() const { return {R - PadR - Hit, T, Hit, Hit}; }
    TexelRect TabPic() const { return {R - PadR - 32, T + 4, 28, 28}; }
    TexelRect HeadDust() const { return {PanelX(), T, PanelW / 2, Head}; }
    TexelRect HeadStar() const { return {PanelX() + PanelW / 2, T, PanelW / 2, Head}; }

    // Its body scrolls: the power item, once there is one, the strip of stars, and a row for each shelf.
    int Scroll = 0;
    int BodyTop() const { return T + Head; }
    int BodyH() const { return B - T - Head; }
    void Rows(bool powerOpen, int shelves, bool (*isOpen)(int shelf));
    int MaxScroll() const { return std::max(0, content - BodyH()); }
    void SetScroll(int to) { Scroll = Clamp(to, 0, MaxScroll()); }
    void Reveal(int y, int height);  // scrolls just enough to show these rows
    TexelRect ScrollBar() const;     // without height while nothing scrolls
    bool HasPower() const { return powerY >= 0; }
    TexelRect PowerHit() const { return {PanelX(), Y(powerY), PanelW, Hit}; }
    TexelRect PowerPic() const { return {X0(), Y(powerY) + 3, BodyW, 30}; }
    struct Cell { int row, column; };
    static Cell StarCell(int star, int split);  // those from the split on stand five to a row below
    TexelRect StarHit(int star, int split) const;
    TexelRect StarPic(int star, int split) const;
    TexelRect CellHit(int shelf, int cell) const { return HitOf(cell, Y(shelfY[std::size_t(shelf)])); }
    TexelRect CellPic(int shelf, int cell) const { return {R - 179 + Hit * cell, Y(shelfY[std::size_t(shelf)]) + 7, CellPicSide, CellPicSide}; }
    TexelRect ShelfPic(int shelf) const { return {X0(), Y(shelfY[std::size_t(shelf)]) + 2, BodyW, 22}; }

    // Where a popup of this size goes that explains the picture.
    TexelPoint PopupForPanel(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupForDrawer(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupForWorld(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupBelow(const TexelRect& pic, int w, int h) const;

    static TexelRect WidenToHit(const TexelRect& pic);  // large enough for a finger
    static TexelRect ClipToPlate(const TexelRect& view, int plateW, int plateH);
    // A texel in the view on another grid over the same screen.
    static TexelPoint OriginOnPlate(TexelPoint origin, const TexelRect& view, int n, int screenW, int screenH, int plateW, int plateH, TexelPoint fallback);

private:
    static constexpr int Rail = 36, Head = 24, CardStep = 42, RowGap = 4, StarsPerRow = 5, MaxShelves = 8;
    static constexpr int WorldBottom = 356, PanXMin = 28, PanXMax = 314, PanCentre = 170, PanTop = -12;
    Vec2 Seen() const;  // how much of the world
    int ChipY(int i) const { return T + PadL + 4 + 40 * i; }
    int Y(int row) const { return row + BodyTop() - Scroll; }
    TexelRect HitOf(int column, int y) const;  // the outer columns reach the panel's edges
    int BesideY(const TexelRect& pic, int h) const;

    int powerY = -1, stripY = 0, content = 0;
    std::array<int, MaxShelves> shelfY{};
};

} // namespace Marrowvane
