/*
 * Works out where things stand and what lies under a point, from fixed numbers, the canvas size
 * and the state of the view. On phones most rectangles come from VoidTouchLayout, on the desktop
 * from the arithmetic here. The tree is given in world texels, doors and shop in screen texels,
 * and WorldToScreen and ScreenToWorld lead from one to the other. Rows and slots are found by an
 * entry's place in the board's or shop's own array, so their order matters.
 */
#include "transcend/void/VoidMap.h"

#include "progression/VoidPerks.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int Doors = int(Board::Doors.size()), Shelves = int(VoidPerks::Shelves.size());
// For the desktop: cells are 22 tall, so a step of 27 leaves 5 between shelves. Items, shelves and
// the right panel's height all build on these two.
constexpr int ShelfTop = 142, ShelfStep = 27;

} // namespace

VoidMap::VoidMap(bool touch, int width, int height)
    : touch(touch), W(width), H(height), TX(touch ? VoidTouchLayout::WorldX : TrunkAt(width)) {}

// In the middle, as long as the shop's panel leaves it there.
int VoidMap::TrunkAt(int width) { return width < RoomLeft + RoomRight ? width / 2 : std::min(width / 2, width - RoomRight); }

// --- In the world ---

int VoidMap::RowOf(std::string_view trunk) {
    // One row for each entry of Board::Trunk, in its order; a node added there needs its row here.
    // An unknown id gives 0.
    constexpr int Rows[] = {312, 286, 260, 234, 208, 180, 152, 136, 120, 104, 88, 72, 56, 40};
    const Board::TrunkDef* node = Board::TrunkById(trunk);
    return node ? Rows[node - Board::Trunk.data()] : 0;
}

TexelRect VoidMap::PicOf(const Board::TrunkDef& node) const {
    const int w = node.gate ? gateW : 32, h = node.gate ? GateH : 11;
    return {TX - w / 2, RowOf(node.id) - h / 2, w, h};
}

TexelRect VoidMap::PicOf(const Board::BranchDef& branch) const {
    // The side is 2 * half + 1 and thus odd, 11 or 15, which leaves a texel exactly on the column
    // and row.
    const int half = HalfOf(branch);
    return {ColumnOf(branch) - half, RowOf(branch) - half, 2 * half + 1, 2 * half + 1};
}

// --- On the screen ---

Vec2 VoidMap::WorldToScreen(Vec2 world) const {
    if (touch) return layout.WorldToScreen(world);
    // Follows labelsZoomed, while ScreenToWorld follows zoom: the two undo each other only while
    // both agree. With viewY = 100, world row 120 stands at screen row 40.
    return labelsZoomed ? (world - Vec2{float(ViewX()), float(viewY)}) * 2 : world;
}

Vec2 VoidMap::ScreenToWorld(Vec2 at) const {
    if (touch) return layout.ScreenToWorld(at);
    return zoom == 2 ? at / 2 + Vec2{float(ViewX()), float(viewY)} : at;
}

TexelRect VoidMap::WorldToScreen(const TexelRect& world) const {
    // Only the corner is rounded. The size is multiplied by a whole number, so it does not flicker
    // by a texel as the view moves.
    const TexelPoint corner = TexelPoint::Nearest(WorldToScreen(Vec2{float(world.x), float(world.y)}));
    return {corner.x, corner.y, world.width * TextScale(), world.height * TextScale()};
}

TreeLabel::Ends VoidMap::TreeEnds() const {
    constexpr int Aside = 4;
    // The default ends lie so far out that the second pass of Spread moves nothing.
    if (touch || labelsZoomed) return {};
    if (Folded()) return {float(LeftStrip().Right()), float(W - Aside)};
    return {float(CardPic(0).Right() + Aside), float(ShopX() - Aside)};
}

VoidMap::Slot VoidMap::SlotOf(const VoidPerks::Item& item) {
    // Filled at the first call and kept. Stars count through the strip in shop order, whatever
    // their group; the rest count on their own shelf. A star, a shelf item and another star get
    // Strip 0, index 0 of the shelf, and Strip 1.
    static const auto slots = [] {
        std::array<Slot, VoidPerks::Shop.size()> all;
        std::array<int, VoidPerks::Shelves.size()> onShelf{};
        int stars = 0;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const VoidPerks::Shelf* shelf = VoidPerks::ShelfById(VoidPerks::Shop[i].group);
            const int row = shelf ? int(shelf - VoidPerks::Shelves.data()) : Alone;
            all[i] = VoidPerks::IsStar(&VoidPerks::Shop[i]) ? Slot{Strip, stars++} : shelf ? Slot{row, onShelf[std::size_t(row)]++} : Slot{Alone, 0};
        }
        return all;
    }();
    // The address gives the index, so `item` has to be an element of Shop, not a copy.
    return slots[std::size_t(&item - VoidPerks::Shop.data())];
}

int VoidMap::StarSplit() {
    static const int split = [] {
        // The first star whose needTrunk begins with 'd' marks the split; without one, −1 makes
        // the desktop's strip a single unbroken row.
        for (const VoidPerks::Item& item : VoidPerks::Shop)
            if (VoidPerks::IsStar(&item) && item.needTrunk.starts_with('d')) return SlotOf(item).index;
        return -1;
    }();
    return split;
}

TexelRect VoidMap::PicOf(const VoidPerks::Item& item) const {
    const Slot at = SlotOf(item);
    if (at.shelf == Alone) return touch ? layout.PowerPic() : TexelRect{ShopX(), 74, 136, 30};
    if (at.shelf != Strip) return touch ? layout.CellPic(at.shelf, at.index) : TexelRect{ShopX() + 27 * at.index, ShelfTop + ShelfStep * at.shelf, 22, 22};
    if (touch) return layout.StarPic(at.index, StarSplit());

    // The stars of the depths follow after a gap, five in a row.
    constexpr int Top = 111, Step = 16, Side = 12;
    // With a split of 3, star 9 has deep = 6: second row, column 3 + 1, so it stands at ShopX() +
    // 74 and row 127.
    const int deep = at.index - StarSplit();
    if (StarSplit() < 0 || deep < 0) return {ShopX() + 2 + Step * at.index, Top, Side, Side};
    return {ShopX() + 10 + Step * (StarSplit() + deep % 5), Top + Step * (deep / 5), Side, Side};
}

TexelRect VoidMap::HitOf(const VoidPerks::Item& item) const {
    const Slot at = SlotOf(item);
    if (!touch) return PicOf(item);
    return at.shelf == Alone ? layout.PowerHit() : at.shelf == Strip ? layout.StarHit(at.index, StarSplit()) : layout.CellHit(at.shelf, at.index);
}

TexelRect VoidMap::ShelfPic(int shelf) const {
    return touch ? layout.ShelfPic(shelf) : TexelRect{ShopX(), ShelfTop + ShelfStep * shelf, 136, 22};
}

TexelRect VoidMap::CardPic(int door) const { return touch ? layout.CardRect(door) : TexelRect{16, 66 + 42 * door, 164, 38}; }

// Grows with the number of doors by 42 each, the step between cards in CardPic; the two have to
// change together.
TexelRect VoidMap::LeftPanel() const { return {0, 62, 186, 42 * Doors + 8}; }
TexelRect VoidMap::LeftStrip() const { return {0, 64, 17, 19 * Doors + 2}; }
TexelRect VoidMap::RightPanel() const { return {ShopX() - 6, 0, W - ShopX() + 6, ShelfTop + ShelfStep * Shelves + 4}; }

const VoidPerks::Item* VoidMap::ItemAt(Vec2 at) const {
    for (const VoidPerks::Item& item : VoidPerks::Shop) {
        const Slot slot = SlotOf(item);
        // Stars can be found at any time, shelf items only while their shelf is open, and the one
        // by itself when its own Open() says so. The first match in shop order wins.
        const bool there = slot.shelf == Alone ? item.Open() : slot.shelf == Strip || ShelfOpen(slot.shelf);
        if (there && HitOf(item).Contains(at)) return &item;
    }
    return nullptr;
}

} // namespace Marrowvane
