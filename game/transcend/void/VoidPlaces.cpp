// Where everything in the void stands.

#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

// Both counts come from the board's tables, so the panels below grow with them when a door or a
// shelf is added.
constexpr int Doors = int(Board::Doors.size()), Shelves = int(Board::BoardGroups.size());
// Shelf i starts at row 142 + 27 * i. Its cells are 22 high, which leaves 5 rows free before the
// next shelf.
constexpr int ShelfTop = 142, ShelfStep = 27;

} // namespace

// --- In the world ---

int TranscendVoid::RowOf(std::string_view trunk) {
    // Rows run parallel to Board::Trunk, since the node's index there picks the row. A node added
    // or moved in that table needs the same change here. An unknown id gives 0.
    constexpr int Rows[] = {312, 286, 260, 234, 208, 180, 152, 136, 120, 104, 88, 72, 56, 40};
    const TrunkDef* node = Board::TrunkById(trunk);
    return node ? Rows[node - Board::Trunk.data()] : 0;
}

TexelRect TranscendVoid::PicOf(const TrunkDef& node) const {
    // LabelGate measures gateW from the gate's words, so this picture follows the language and the
    // gate's state.
    const int w = node.Gate ? gateW : TrunkW, h = node.Gate ? GateH : TrunkH;
    return {TX - w / 2, RowOf(node.Id) - h / 2, w, h};
}

TexelRect TranscendVoid::PicOf(const BranchDef& branch) const {
    // The side is odd, so the branch has a true middle texel: half 4 at column 50 covers 46 to 54.
    const int half = HalfOf(branch);
    return {ColumnOf(branch) - half, RowOf(branch) - half, 2 * half + 1, 2 * half + 1};
}

TexelRect TranscendVoid::OriginPic() const {
    constexpr int Mark = 9;
    const float k = PillK();
    if (k <= 0) return {TX - Mark, OriginRow - Mark, 2 * Mark + 1, 2 * Mark + 1};
    const Pill pill = PillOf(k);
    return {TX - pill.half - pill.radius, OriginRow - pill.radius, 2 * (pill.half + pill.radius) + 1, 2 * pill.radius + 1};
}

// --- On the screen ---

Vec2 TranscendVoid::WorldToScreen(Vec2 world) const {
    if (touch) return layout.WorldToScreen(world);
    // Zoomed, the view begins a quarter of W left of the trunk, so TX lands on W / 2 after
    // doubling. This goes by labelsZoomed and the way back by zoom, so the two are inverse while
    // both agree.
    return labelsZoomed ? (world - Vec2{float(TX - W / 4), float(viewY)}) * 2 : world;
}

Vec2 TranscendVoid::ScreenToWorld(Vec2 at) const {
    if (touch) return layout.ScreenToWorld(at);
    return zoom == 2 ? at / 2 + Vec2{float(TX - W / 4), float(viewY)} : at;
}

TranscendVoid::Slot TranscendVoid::SlotOf(const ShopDef& item) {
    // Built once, in the order of Board::Shop: stars are numbered through the whole shop, other
    // items within their shelf, and an item without a shelf stands alone.
    static const auto slots = [] {
        std::array<Slot, Board::Shop.size()> all;
        std::array<int, Board::BoardGroups.size()> onShelf{};
        int stars = 0;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const Board::BoardGroupDef* shelf = Board::BoardGroupById(Board::Shop[i].Group);
            const int row = shelf ? int(shelf - Board::BoardGroups.data()) : Alone;
            all[i] = Board::IsStar(&Board::Shop[i]) ? Slot{Strip, stars++} : shelf ? Slot{row, onShelf[std::size_t(row)]++} : Slot{Alone, 0};
        }
        return all;
    }();
    // The index comes from the item's address, so item must be the element of Board::Shop itself
    // and not a copy.
    return slots[std::size_t(&item - Board::Shop.data())];
}

int TranscendVoid::StarSplit() {
    static const int split = [] {
        for (const ShopDef& item : Board::Shop)
            if (Board::IsStar(&item) && item.NeedTrunk.starts_with('d')) return SlotOf(item).index;
        return -1;
    }();
    return split;
}

TexelRect TranscendVoid::PicOf(const ShopDef& item) const {
    const Slot at = SlotOf(item);
    if (at.shelf == Alone) return touch ? layout.PowerPic() : TexelRect{ShopX(), 74, 136, 30};
    if (at.shelf != Strip) return touch ? layout.CellPic(at.shelf, at.index) : TexelRect{ShopX() + 27 * at.index, ShelfTop + ShelfStep * at.shelf, 22, 22};
    if (touch) return layout.StarPic(at.index, StarSplit());

    // The stars of the depths follow after a gap, five in a row.
    constexpr int Top = 111, Step = 16, Side = 12;
    // With a split of 3, star 9 is deep 6: column 3 + 1, second row, so 74 right of ShopX() and at
    // row 127.
    const int deep = at.index - StarSplit();
    // A split of -1 means no star belongs to the depths. It needs its own test, as deep would then
    // come out positive.
    if (StarSplit() < 0 || deep < 0) return {ShopX() + 2 + Step * at.index, Top, Side, Side};
    return {ShopX() + 10 + Step * (StarSplit() + deep % 5), Top + Step * (deep / 5), Side, Side};
}

// What takes a press for it: on phones more than its picture.
TexelRect TranscendVoid::HitOf(const ShopDef& item) const {
    const Slot at = SlotOf(item);
    if (!touch) return PicOf(item);
    return at.shelf == Alone ? layout.PowerHit() : at.shelf == Strip ? layout.StarHit(at.index, StarSplit()) : layout.CellHit(at.shelf, at.index);
}

TexelRect TranscendVoid::ShelfPic(int shelf) const {
    return touch ? layout.ShelfPic(shelf) : TexelRect{ShopX(), ShelfTop + ShelfStep * shelf, 136, 22};
}

TexelRect TranscendVoid::CardPic(int door) const { return touch ? layout.CardRect(door) : TexelRect{16, 66 + 42 * door, 164, 38}; }

// Cards start 4 below the panel's top. With four doors the last card ends at 230 and the panel at
// 238.
TexelRect TranscendVoid::LeftPanel() const { return {0, 62, 186, 42 * Doors + 8}; }
TexelRect TranscendVoid::LeftStrip() const { return {0, 64, 17, 19 * Doors + 2}; }
TexelRect TranscendVoid::RightPanel() const { return {ShopX() - 6, 0, W - ShopX() + 6, ShelfTop + ShelfStep * Shelves + 4}; }

VoidRoom TranscendVoid::Room() const {
    if (touch) return {layout.SW, layout.SH, layout.Safe(), true};
    return {W, H, {0, 0, W, H}, false};
}

// --- For the ceremony ---

// A place of the phone's layout on the grid that the stage has now.
TexelPoint TranscendVoid::ToStage(int x, int y) const {
    if (st.VoidGrid()) return {x, y};
    // Scales from the layout's texel size to the stage's: with N 3 and Px 2, x 10 becomes 15.
    return TexelPoint::Nearest(Vec2{float(x), float(y)} * (float(layout.N) / st.Px()));
}

TexelPoint TranscendVoid::DustGlyphAt() const { return touch ? ToStage(layout.X0() + 3, layout.T + 11) : TexelPoint{ShopX() + 3, 14}; }
TexelPoint TranscendVoid::DustTextAt() const { return touch ? ToStage(layout.X0() + 10, layout.T + 5) : TexelPoint{ShopX() + 10, 8}; }
TexelPoint TranscendVoid::SummaryAt() const { return touch ? ToStage(layout.PanelX() - 70, layout.T + 6) : TexelPoint{ShopX(), 25}; }
TexelPoint TranscendVoid::OriginOnScreen() const { return TexelPoint::Nearest(WorldToScreen({float(TX), OriginRow})); }

} // namespace Marrowvane
