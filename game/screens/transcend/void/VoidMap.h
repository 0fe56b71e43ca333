#pragma once

#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "transcend/void/TreeLabels.h"
#include "transcend/void/touch/VoidTouchLayout.h"

#include <string_view>
#include <vector>

namespace Marrowvane {

// Where everything in the void stands. World texels are those of the tree's canvas, screen texels those of the stage's. On the
// desktop they are the same until the view is zoomed; on phones the tree has a plate of its own.
class VoidMap {
public:
    VoidMap(bool touch, int width, int height);
    const bool touch;
    const int W, H;  // the tree's canvas
    const int TX;    // the trunk's column
    VoidTouchLayout layout;  // phones
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;
    TexelRect WorldToScreen(const TexelRect& world) const;
    int TextScale() const { return touch ? layout.zoom : labelsZoomed ? 2 : 1; }

    // The desktop's view: all of it, or a part twice as large. The whole screen has room for the tree between the panels;
    // zoomed or squarer ones fold them into tabs.
    int zoom = 1, viewY = 0;
    bool labelsZoomed = false, leftOpen = false, rightOpen = false;
    int ViewX() const { return TX - W / 4; }
    bool Folded() const { return zoom == 2 || W < RoomLeft + RoomRight; }

    // Between what do its words stand, on the screen?
    TreeLabel::Ends TreeEnds() const;

    // The tree, in the world.
    static constexpr int OriginRow = 340, HomewardRow = 18, GateLeast = 40, GateMost = 72, GateH = 13;
    int gateW = GateLeast;  // as wide as its name
    static int RowOf(std::string_view trunk);
    static int RowOf(const TranscendBoard::BranchDef& branch) { return RowOf(branch.at); }
    int ColumnOf(const TranscendBoard::BranchDef& branch) const { return TX + 46 * branch.column; }
    static int HalfOf(const TranscendBoard::BranchDef& branch) { return branch.door.empty() ? 5 : 7; }
    TexelRect PicOf(const TranscendBoard::TrunkDef& node) const;
    TexelRect PicOf(const TranscendBoard::BranchDef& branch) const;
    TexelRect HomewardPic() const { return {TX - 20, 12, 41, 13}; }

    // The doors, on the screen.
    TexelRect CardPic(int door) const;
    TexelRect LeftPanel() const;
    TexelRect LeftStrip() const;

    // The shop. An item stands in the strip of stars, on a shelf, or (the power item) by itself.
    int ShopX() const { return touch ? layout.X0() : W - 148; }
    TexelRect RightPanel() const;
    TexelRect RightTab() const { return {W - 15, 8, 13, 15}; }
    struct Slot { int shelf, index; };
    static constexpr int Alone = -1, Strip = -2;
    static Slot SlotOf(const VoidPerks::Item& item);
    static int StarSplit();  // the first star of the depths
    static bool ShelfOpen(int shelf) { return TranscendSystem::TrunkLitId(VoidPerks::Shelves[std::size_t(shelf)].trunk); }
    static const VoidPerks::Item& Power() { return VoidPerks::Shop.front(); }
    TexelRect PicOf(const VoidPerks::Item& item) const;
    TexelRect HitOf(const VoidPerks::Item& item) const;  // what takes a press for it
    TexelRect ShelfPic(int shelf) const;
    const VoidPerks::Item* ItemAt(Vec2 screen) const;

    // The counter of dust: its glyph, its number, and the line of a short settlement.
    TexelPoint DustGlyphAt() const { return touch ? TexelPoint{layout.X0() + 3, layout.top + 11} : TexelPoint{ShopX() + 3, 14}; }
    TexelPoint DustTextAt() const { return touch ? TexelPoint{layout.X0() + 10, layout.top + 5} : TexelPoint{ShopX() + 10, 8}; }
    TexelPoint SummaryAt() const { return touch ? TexelPoint{layout.PanelX() - 70, layout.top + 6} : TexelPoint{ShopX(), 25}; }

    // What the words cover: the readings, and ink behind those that lie on lines of the tree.
    TexelRect cycle, cycleHit, dust, stars, readings{10, 3, 60, 40};
    std::vector<TexelRect> inkBacks, nameBacks;  // the latter follow the view
    int powerCostW = 0;

private:
    static int TrunkAt(int width);
    static constexpr int RoomLeft = 320, RoomRight = 317;  // of the trunk: for the names of the branches, and a panel
};

} // namespace Marrowvane
