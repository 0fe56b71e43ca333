#pragma once

#include "kit/TT.h"

#include <array>

namespace Marrowvane {

// The places of the void's screen on phones, in screen texels of scale × scale pixels from the top left corner: a rail of chips on the
// left, a drawer with the doors that it opens, the view of the tree, and the panel of the dust shop on the right. The tree is
// drawn on a plate of its own; the view shows a part of it.
class VoidTouchLayout {
public:
    static constexpr int WorldW = 330, WorldH = 360, WorldX = 124;  // the plate, and the trunk on it
    static constexpr int Hit = 36, PanelW = 192, BodyW = 180, CellPicSide = 22, StarPicSide = 12;

    void Measure(int width, int height, Rect safe, int n, int cornerPad);  // the safe area in pixels from the bottom left
    int scale = 1;                                 // pixels a texel
    int screenWidth = 0, screenHeight = 0;
    int left = 0, right = 0, top = 0, bottom = 0;  // the safe area
    int padLeft = 0, padRight = 0;                 // room at round corners
    TexelRect Safe() const { return {left, top, right - left, bottom - top}; }

    // The view: its zoom and the plate's texel in its corner.
    int zoom = 1, panX = 0, panY = 0;
    TexelRect View() const;
    void SetPan(int x, int y);
    void PanRest(int nextY);  // the next node in the upper half; −1: the bottom of the world
    void SetZoom(int z, TexelPoint anchor);  // what is under the anchor stays there; closes drawer and sheet
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;
    TexelRect CycleHit(int textW) const { return {left + Rail, top, textW + 10, 20}; }  // the line in its corner

    // The rail: the pause chip, then one for each door. The drawer holds the doors' cards.
    static constexpr int PauseChip = 0, FirstDoorChip = 1;
    bool drawer = false;
    TexelRect ChipHit(int i) const { return {left, ChipY(i), Hit, Hit}; }
    TexelRect ChipPic(int i) const { return {left + 4, ChipY(i) + 2, 28, 32}; }
    TexelRect DrawerRect(int doors) const { return {left + Rail, top, 176, CardStep * doors + 8}; }
    TexelRect CardRect(int i) const { return {left + 42, top + 6 + CardStep * i, 164, 38}; }

    // The panel stands beside the view, or as a sheet over the zoomed one; while it is hidden there is a tab for it.
    bool sheet = false;
    bool PanelShown() const { return zoom == 1 || sheet; }
    int PanelX() const { return right - PanelW; }
    int X0() const { return right - PanelW + 6; }  // its content
    TexelRect TabHit() const { return {right - padRight - Hit, top, Hit, Hit}; }
    TexelRect TabPic() const { return {right - padRight - 32, top + 4, 28, 28}; }
    TexelRect HeadDust() const { return {PanelX(), top, PanelW / 2, Head}; }
    TexelRect HeadStar() const { return {PanelX() + PanelW / 2, top, PanelW / 2, Head}; }

    // Its body scrolls: the power item, once there is one, the strip of stars, and a row for each shelf.
    int scroll = 0;
    int BodyTop() const { return top + Head; }
    int BodyH() const { return bottom - top - Head; }
    void Rows(bool powerOpen, int shelves, bool (*isOpen)(int shelf));
    int MaxScroll() const { return std::max(0, content - BodyH()); }
    void SetScroll(int to) { scroll = Clamp(to, 0, MaxScroll()); }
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
    TexelRect CellPic(int shelf, int cell) const { return {right - 179 + Hit * cell, Y(shelfY[std::size_t(shelf)]) + 7, CellPicSide, CellPicSide}; }
    TexelRect ShelfPic(int shelf) const { return {X0(), Y(shelfY[std::size_t(shelf)]) + 2, BodyW, 22}; }

    // Where a popup of this size goes that explains the picture.
    TexelPoint PopupForPanel(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupForDrawer(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupForWorld(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupBelow(const TexelRect& pic, int w, int h) const;
    TexelPoint PopupAbove(const TexelRect& pic, int w) const;  // at the view's upper edge

    static TexelRect WidenToHit(const TexelRect& pic);  // large enough for a finger
    static TexelRect ClipToPlate(const TexelRect& view, int plateW, int plateH);
    // A texel in the view on another grid over the same screen.
    static TexelPoint OriginOnPlate(TexelPoint origin, const TexelRect& view, int n, int screenW, int screenH, int plateW, int plateH, TexelPoint fallback);

private:
    static constexpr int Rail = 36, Head = 24, CardStep = 42, RowGap = 4, StarsPerRow = 5, MaxShelves = 8;
    static constexpr int WorldBottom = 356, LeastWhole = 352, PanXMin = 28, PanXMax = 314, PanCentre = 170, PanTop = -12;
    Vec2 Seen() const;  // how much of the world
    int ChipY(int i) const { return top + padLeft + 4 + 40 * i; }
    int Y(int row) const { return row + BodyTop() - scroll; }
    TexelRect HitOf(int column, int y) const;  // the outer columns reach the panel's edges
    int BesideY(const TexelRect& pic, int h) const;

    int powerY = -1, stripY = 0, content = 0;
    std::array<int, MaxShelves> shelfY{};
};

} // namespace Marrowvane
