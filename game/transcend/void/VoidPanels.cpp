// What stands beside the tree: the doors on the left, the dust shop on the right. Zoomed, both are folded into tabs.

#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendBoardArt.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/ui/kit/UiMotion.h"

namespace Marrowvane {

using Board = TranscendBoard;

// --- Shapes ---

void TranscendVoid::Fill(const TexelRect& r, Color32 tone, float k) {
    // Below 1 a shape appears by dithering: a texel is plotted once k exceeds the threshold of its
    // place. At 0.5 those with thresholds under 0.5 are drawn, and the rest keep what was there.
    // As k grows, texels are added to those already shown.
    if (k >= 1) return screen->Rect(r, tone);
    for (int y = r.y; y < r.Bottom(); ++y)
        for (int x = r.x; x < r.Right(); ++x)
            if (k > TT::BayAt(x, y)) screen->Plot(x, y, tone);
}

// While the panels appear, their frames are only lines above and below.
void TranscendVoid::Frame(const TexelRect& r, Color32 tone, bool dashed, float k) {
    // Dashes exist just in the finished frame; the lines of a growing one are dithered whole.
    if (k >= 1) return screen->Box(r, tone, dashed);
    Fill({r.x, r.y, r.width, 1}, tone, k);
    Fill({r.x, r.Bottom() - 1, r.width, 1}, tone, k);
}

void TranscendVoid::Selected(const TexelRect& r) {
    // Two arms of 3 texels mark each corner, outside the rectangle with one free texel between.
    // For x = 10 and width 20 the upright arms stand in columns 8 and 31, while the rectangle
    // fills 10 to 29. Callers need that margin free.
    const int right = r.Right(), bottom = r.Bottom();
    const TexelRect marks[] = {{r.x - 2, r.y - 2, 3, 1}, {r.x - 2, r.y - 2, 1, 3}, {right - 1, r.y - 2, 3, 1}, {right + 1, r.y - 2, 1, 3},
                               {r.x - 2, bottom + 1, 3, 1}, {r.x - 2, bottom - 1, 1, 3}, {right - 1, bottom + 1, 3, 1}, {right + 1, bottom - 1, 1, 3}};
    for (const TexelRect& mark : marks) screen->Rect(mark, TT::Paper);
}

// --- The panels ---

void TranscendVoid::DrawPanels(double vt, float k) {
    now = vt;
    // GuideFrozen waits for this, so the picture stands still only after the open guide has been
    // through a drawing.
    if (guide.IsOpen()) guideDrawn = true;
    if (touch) return DrawTouchPanels(k);
    // Reset before the early return, so that a frame without panels doesn't keep the magnification
    // of the last one.
    st.Magnified = false;
    if (k <= 0) return;
    screen = &tree;
    // The backs are given in the world's texels, so they go onto the tree's canvas before it is
    // magnified.
    for (const TexelRect& back : inkBacks) Fill(back, TT::Ink, k);
    if (const float z = ZoomK(); z > 0) {
        // At double size the view shows W / 2 texels, so starting W / 4 left of the trunk puts it
        // in the middle. With W = 640 that is 160 texels on either side. From here on the panels
        // go to the magnified canvas, at their usual size.
        st.Magnify(TX - W / 4, viewY, 2, z);
        st.Magnified = true;
        screen = st.Vb();
    }

    const auto dust = [&] { screen->Glyph(DustGlyph, ShopX() + 3, 14, TT::Paper); };
    const auto cards = [&] { for (int i = 0; i < int(Board::Doors.size()); ++i) DrawCard(i, k); };
    if (!Folded()) {
        dust();
        cards();
        return DrawShop(k);
    }
    Fill(hudBack, TT::Ink, k);
    dust();
    DrawTabs(k);
    if (leftOpen) {
        // The strip is left out, since the tabs drawn just before stand there and would be painted
        // over.
        const TexelRect panel = LeftPanel(), inner{LeftStrip().width, panel.y, panel.width - LeftStrip().width, panel.height};
        Fill(inner, TT::Ink, k);
        screen->Rect(panel.Right(), panel.y, 1, panel.height, TT::Deep);
        cards();
    }
    if (rightOpen) {
        const TexelRect panel = RightPanel();
        Fill(panel, TT::Ink, k);
        screen->Rect(panel.x - 1, 0, 1, panel.height, TT::Deep);
        screen->Rect(panel.x, panel.Bottom(), panel.width, 1, TT::Deep);
        DrawShop(k);
        // Drawn a second time, as filling the panel has covered the first.
        dust();
    }
}

void TranscendVoid::DrawTabs(float k) {
    for (int i = 0; i < int(Board::Doors.size()); ++i) {
        const DoorDef& door = Board::Doors[std::size_t(i)];
        const DoorState state = StateOf(door);
        // Tabs are 15 high and 19 apart: 66, 85, 104 and so on. They sway only while the panel is
        // closed; once it is open, the cards do.
        const TexelRect tab{2 + (state.ready && !leftOpen ? Sway() : 0), 66 + 19 * i, 13, 15};
        Fill(tab, TT::Ink, k);
        Frame(tab, !state.open ? TT::Deep : state.chosen || state.ready || leftOpen || state.cleared ? TT::Paper : TT::Mid, !state.open, k);
        if (k < 1) continue;
        if (state.chosen) screen->Rect(tab.x + 2, tab.y + 2, 3, 3, TT::Paper);
        screen->Glyph(Numeral(door), tab.Middle().x, tab.Middle().y, state.open ? TT::Paper : TT::Deep);
    }
    // The open shop takes the place of its tab. Closed, the tab turns bright as soon as anything
    // can be paid.
    if (rightOpen) return;
    const TexelRect tab = RightTab();
    const Color32 tone = System::AnyShopAffordable() ? TT::Paper : TT::Mid;
    Fill(tab, TT::Ink, k);
    Frame(tab, tone, false, k);
    if (k >= 1) screen->Glyph(DustGlyph, tab.Middle().x, tab.Middle().y, tone);
}

// --- The dust shop ---

bool TranscendVoid::Flashes(const ShopDef& item) const { return Since(item.Id) < FlashSeconds && TranscendStage::Flash(); }

// What can be bought blinks, each thing in its own time.
bool TranscendVoid::Blinks(const ShopDef& item, double phase) const {
    constexpr double HalfPeriod = 0.7;
    // Each 1.4 seconds are split into a dark and a lit half. With phase 0, a moment of 1.0 gives
    // floor(1.43) = 1 and is lit, 1.5 gives 2 and is dark. Hovering or reduced motion stops it.
    return System::CanBuyShop(item) && !Hovered(VoidKey::Item, item.Id) && !UiMotion::Reduced() && Mod(FloorToInt((now + phase) / HalfPeriod), 2) == 1;
}

int TranscendVoid::ShakeOf(const ShopDef& item) const {
    constexpr double StepSeconds = 0.06;
    constexpr int Steps[] = {2, -2, 1, -1};
    if (shaken != item.Id || UiMotion::Reduced()) return 0;
    // The four offsets last 0.06 seconds each, 0.24 in all. A tenth of a second after the refusal,
    // step 1 moves the item 2 texels left. Outside that time it stands still.
    const int step = FloorToInt((now - shakenAt) / StepSeconds);
    return step >= 0 && step < int(std::size(Steps)) ? Steps[step] : 0;
}

void TranscendVoid::DrawShop(float k) {
    DrawPower(k);
    // Stars are plotted without dithering, so they come when the rest is complete.
    if (k >= 1) DrawStars();
    for (int i = 0; i < int(Board::BoardGroups.size()); ++i)
        if (!ShelfOpen(i)) Frame(ShelfPic(i), TT::Deep, true, k);
    // The power item and the stars have negative shelves and are drawn elsewhere. That test must
    // stay in front of ShelfOpen, which uses the shelf as an index. Cells of a closed shelf are
    // left out, as its dashed frame stands for them.
    for (const ShopDef& item : Board::Shop)
        if (const Slot at = SlotOf(item); at.shelf >= 0 && ShelfOpen(at.shelf)) DrawCell(item, k);
}

// The wide button above all else, which can be bought without end.
void TranscendVoid::DrawPower(float k) {
    const ShopDef& item = Power();
    if (touch && !layout.HasPower()) return;
    TexelRect r = PicOf(item);
    r.x += ShakeOf(item);
    if (!item.Open()) return Frame(r, TT::Deep, true, k);
    const bool flash = Flashes(item);
    Fill(r, flash ? TT::Paper : TT::Ink, k);
    // A second outline, 2 texels down and to the right, gives the button depth. It comes before
    // the button's own frame, which so stays on top where they cross.
    Frame({r.x + 2, r.y + 2, r.width, r.height}, TT::Deep, false, k);
    Frame(r, Hovered(VoidKey::Item, item.Id) ? TT::Paper : TT::Mid, false, k);
    if (k < 1) return;
    // This phase is one step of 0.37 before that of the first cell, so the button blinks apart
    // from it.
    if (Blinks(item, -0.37)) Frame(r.Grown(1), TT::Paper, false, 1);
    const Color32 tone = flash ? TT::Ink : System::CanBuyShop(item) ? TT::Paper : TT::Mid;
    // The glyph stands left of the cost, so its place depends on the width stored in powerCostW.
    // An item at its highest level has no cost to show.
    if (!System::ShopMaxed(item)) screen->Glyph(DustGlyph, r.Right() - powerCostW - 12, r.y + 9, tone);
}

void TranscendVoid::DrawCell(const ShopDef& item, float k) {
    TexelRect r = PicOf(item);
    r.x += ShakeOf(item);
    if (!item.Open()) return Frame(r, TT::Deep, true, k);
    const int level = System::ShopLevel(item.Id), most = item.MaxLevel();
    const Slot at = SlotOf(item);
    const bool flash = Flashes(item), over = Hovered(VoidKey::Item, item.Id);
    Fill(r, flash ? TT::Paper : TT::Ink, k);
    // Payable or hovered beats owned, and owned beats untouched.
    Frame(r, System::CanBuyShop(item) || over ? TT::Paper : level > 0 ? TT::Mid : TT::Deep, false, k);
    if (k < 1) return;
    // Phases are 0.37 seconds apart, with five steps for a shelf: index 2 on shelf 1 gets 7 * 0.37
    // = 2.59. Up to five items on a shelf keep their phases distinct.
    if (Blinks(item, (at.index + 5 * at.shelf) * 0.37)) Frame(r.Grown(1), TT::Paper, false, 1);
    if (System::ShopMaxed(item)) Frame(r.Grown(-2), TT::Mid, false, 1);

    const TranscendBoardArt::Map& tones = flash ? TranscendBoardArt::Inv : level < 1 ? TranscendBoardArt::Dim : TranscendBoardArt::Lit;
    TranscendBoardArt::Draw(*screen, TranscendBoardArt::Get(item.Icon), r.x + 2, r.y + 2, tones);
    TranscendBoardArt::Draw(*screen, TranscendBoardArt::Get(item.Badge), r.x + 13, r.y + 13, tones);
    // One dot for each level, lit up to the one reached, below the cell with a free row between.
    // They are centred on r.x + 10: three levels give 8, 10 and 12, five give 6 to 14. Items with
    // a single level have none.
    for (int i = 0; i < most && most > 1; ++i) screen->Plot(r.x + 11 - most + 2 * i, r.Bottom() + 1, i < level ? TT::Paper : TT::Deep);
    if (touch && over) Selected(r);
}

// --- The strip of stars ---

void TranscendVoid::DrawStars() {
    // The links come first, so the stars lie on top of them.
    DrawStarLinks();
    for (const ShopDef& item : Board::Shop)
        if (Board::IsStar(&item)) DrawStar(item);
}

// Bought neighbours are joined by dots.
void TranscendVoid::DrawStarLinks() {
    TexelRect before;
    bool owned = false;
    for (const ShopDef& item : Board::Shop) {
        // Other items are skipped without breaking the chain, but a star that isn't bought breaks
        // it. The comparison of rows keeps the end of one row from being joined to the start of
        // the next.
        if (!Board::IsStar(&item)) continue;
        const TexelRect r = PicOf(item);
        const bool own = System::ShopLevel(item.Id) > 0;
        if (own && owned && before.y == r.y)
            for (int x = before.x + 11; x <= r.x + 1; x += 2) screen->Plot(x, r.y + 6, TT::Deep);
        before = r;
        owned = own;
    }
}

void TranscendVoid::DrawStar(const ShopDef& item) {
    constexpr float Great = 3;
    TexelRect r = PicOf(item);
    r.x += ShakeOf(item);
    // The glyph is centred 6 texels into the picture. Kinds 2 and 3 are for bought stars; one
    // still to be bought is a spark, whatever its value.
    const int x = r.x + 6, y = r.y + 6, kind = item.Value >= Great ? 3 : 2;
    const bool over = Hovered(VoidKey::Item, item.Id);
    if (over) Frame(r, TT::Paper, false, 1);
    if (over && touch) Selected(r);
    if (!item.Open()) {
        StarGlyph(x, y, 0, TT::Deep);
    } else if (System::ShopLevel(item.Id) > 0) {
        StarGlyph(x, y, kind, TT::Paper);
    } else if (System::CanBuyShop(item)) {
        StarGlyph(x, y, 1, TT::Paper);
        // The blink counts as 0 or 1 here, so the frame grows by a texel and shrinks again instead
        // of vanishing. A hovered star already has its frame.
        if (!over) Frame(r.Grown(Blinks(item, SlotOf(item).index * 0.37)), TT::Paper, false, 1);
    } else {
        StarGlyph(x, y, 1, TT::Mid);
    }
    // Last, so that the flash covers the star drawn above.
    StarPop(x, y, kind, Since(item.Id));
}

// 0 a dot, 1 a spark, 2 a star, 3 a great one.
void TranscendVoid::StarGlyph(int x, int y, int kind, Color32 tone) {
    // The kinds from 1 up build on each other: the great star is the spark, the cross of 5 texels
    // and four points 3 texels out on the diagonals.
    if (kind == 0) return screen->Plot(x, y, tone);
    screen->Dot({x, y}, tone);
    if (kind < 2) return;
    screen->Rect(x - 2, y, 5, 1, tone);
    screen->Rect(x, y - 2, 1, 5, tone);
    if (kind < 3) return;
    for (int sx : {-3, 3})
        for (int sy : {-3, 3}) screen->Plot(x + sx, y + sy, tone);
}

void TranscendVoid::StarPop(int x, int y, int kind, double since) {
    constexpr double Seconds = 0.24, StepSeconds = 0.06;
    // Before the purchase and after 0.24 seconds nothing is drawn.
    if (since < 0 || since >= Seconds) return;
    if (since < FlashSeconds && TranscendStage::Flash()) {
        screen->Rect(x - 5, y - 5, 11, 11, TT::Paper);
        StarGlyph(x, y, kind, TT::Ink);
    }
    // The box grows by 3 texels on each side with every step, from a half size of 8 to 17. At 0.13
    // seconds it is step 2, so half is 14, the side 29 and the tone already the dimmer one.
    const int step = FloorToInt(since / StepSeconds), half = 3 * step + 8;
    screen->Box(x - half, y - half, 2 * half + 1, 2 * half + 1, step < 2 ? TT::Paper : TT::Mid);
}

} // namespace Marrowvane
