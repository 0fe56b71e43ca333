#include "transcend/void/VoidPanels.h"

#include "kit/UiMotion.h"
#include "progression/VoidPerks.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendBoardArt.h"
#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {

using Board = TranscendBoard;

// --- Shapes ---

void VoidPanels::Fill(const TexelRect& r, Color32 tone, float k) {
    if (k >= 1) return screen->Rect(r, tone);
    for (int y = r.y; y < r.Bottom(); ++y)
        for (int x = r.x; x < r.Right(); ++x)
            if (k > TT::BayAt(x, y)) screen->Plot(x, y, tone);
}

// While the panels appear, their frames are only lines above and below.
void VoidPanels::Frame(const TexelRect& r, Color32 tone, bool dashed, float k) {
    if (k >= 1) return screen->Box(r, tone, dashed);
    Fill({r.x, r.y, r.width, 1}, tone, k);
    Fill({r.x, r.Bottom() - 1, r.width, 1}, tone, k);
}

void VoidPanels::DrawSelection(const TexelRect& r) {
    const int right = r.Right(), bottom = r.Bottom();
    const TexelRect marks[] = {{r.x - 2, r.y - 2, 3, 1}, {r.x - 2, r.y - 2, 1, 3}, {right - 1, r.y - 2, 3, 1}, {right + 1, r.y - 2, 1, 3},
                               {r.x - 2, bottom + 1, 3, 1}, {r.x - 2, bottom - 1, 1, 3}, {right - 1, bottom + 1, 3, 1}, {right + 1, bottom - 1, 1, 3}};
    for (const TexelRect& mark : marks) screen->Rect(mark, TT::Paper);
}

void VoidPanels::DrawDust(TexelPoint at, Color32 tone) { screen->Glyph(VoidGlyphs::Dust, at.x, at.y, tone); }

// --- The panels ---

void VoidPanels::CoverLines(float k) {
    screen = &world;
    for (const auto* backs : {&map.inkBacks, &map.nameBacks})
        for (const TexelRect& back : *backs) Fill(back, TT::Ink, k);
}

void VoidPanels::Draw(float k, float magnified) {
    st.magnified = false;
    if (k <= 0) return;
    CoverLines(k);
    if (magnified > 0) {
        st.Magnify(map.ViewX(), map.viewY, 2, magnified);
        st.magnified = true;
        screen = st.Vb();
    }
    const TexelPoint dust = map.DustGlyphAt();
    if (!map.Folded()) {
        DrawDust(dust, TT::Paper);
        DrawCards(k);
        return DrawShop(k);
    }
    Fill(map.readings, TT::Ink, k);
    DrawDust(dust, TT::Paper);
    DrawTabs(k);
    if (map.leftOpen) {
        const TexelRect panel = map.LeftPanel(), tabs = map.LeftStrip();
        Fill({tabs.width, panel.y, panel.width - tabs.width, panel.height}, TT::Ink, k);
        screen->Rect(panel.Right(), panel.y, 1, panel.height, TT::Deep);
        DrawCards(k);
    }
    if (map.rightOpen) {
        const TexelRect panel = map.RightPanel();
        Fill(panel, TT::Ink, k);
        screen->Rect(panel.x - 1, 0, 1, panel.height, TT::Deep);
        screen->Rect(panel.x, panel.Bottom(), panel.width, 1, TT::Deep);
        DrawShop(k);
        DrawDust(dust, TT::Paper);
    }
}

void VoidPanels::DrawTabs(float k) {
    for (int i = 0; i < int(Board::Doors.size()); ++i) {
        const Board::DoorDef& door = Board::Doors[std::size_t(i)];
        const VoidDoor state(door);
        const TexelRect tab{2 + (state.ready && !map.leftOpen ? s.Sway() : 0), 66 + 19 * i, 13, 15};
        Fill(tab, TT::Ink, k);
        Frame(tab, !state.open ? TT::Deep : state.chosen || state.ready || map.leftOpen || state.cleared ? TT::Paper : TT::Mid, !state.open, k);
        if (k < 1) continue;
        if (state.chosen) screen->Rect(tab.x + 2, tab.y + 2, 3, 3, TT::Paper);
        screen->Glyph(VoidGlyphs::Numeral(door), tab.Middle().x, tab.Middle().y, state.open ? TT::Paper : TT::Deep);
    }
    if (map.rightOpen) return;
    const TexelRect tab = map.RightTab();
    const Color32 tone = VoidPerks::AnyAffordable() ? TT::Paper : TT::Mid;
    Fill(tab, TT::Ink, k);
    Frame(tab, tone, false, k);
    if (k >= 1) DrawDust(tab.Middle(), tone);
}

void VoidPanels::DrawCards(float k) {
    for (int i = 0; i < int(Board::Doors.size()); ++i) DrawCard(i, k);
}

void VoidPanels::DrawCard(int i, float k) {
    const Board::DoorDef& door = Board::Doors[std::size_t(i)];
    const VoidDoor state(door);
    TexelRect r = map.CardPic(i);
    r.x += state.ready ? s.Sway() : 0;
    const bool bright = state.ready || state.chosen || state.cleared || s.Over(VoidKey::Door, door.id);
    Fill(r, TT::Ink, k);
    Frame(r, !state.open ? TT::Deep : bright ? TT::Paper : TT::Mid, !state.open, k);
    if (k >= 1 && state.chosen) {
        screen->Rect(r.x + 2, r.y + 2, 3, 3, TT::Paper);
        screen->Rect(r.Right() - 5, r.y + 2, 3, 3, TT::Paper);
    }
    const TexelRect reward{r.x + 5, r.y + 19, r.width - 10, 15};
    if (state.open) Fill(reward, TT::Paper, k);
    else Frame(reward, TT::Deep, true, k);
}

// --- The dust shop ---

// What can be bought blinks, each thing in its own time.
bool VoidPanels::Blinks(double phase) const {
    constexpr double HalfPeriod = 0.7;
    return !UiMotion::Reduced() && Mod(FloorToInt((s.now + phase) / HalfPeriod), 2) == 1;
}

bool VoidPanels::Blinks(const VoidPerks::Item& item, double phase) const {
    return VoidPerks::CanBuy(item) && !s.Over(VoidKey::Item, item.id) && Blinks(phase);
}

int VoidPanels::ShakeOf(const VoidPerks::Item& item) const {
    constexpr double StepSeconds = 0.06;
    constexpr int Steps[] = {2, -2, 1, -1};
    if (s.shaken != item.id || UiMotion::Reduced()) return 0;
    const int step = FloorToInt((s.now - s.shakenAt) / StepSeconds);
    return step >= 0 && step < int(std::size(Steps)) ? Steps[step] : 0;
}

void VoidPanels::DrawShop(float k) {
    DrawPower(k);
    if (k >= 1) DrawStars();
    for (int i = 0; i < int(VoidPerks::Shelves.size()); ++i)
        if (!VoidMap::ShelfOpen(i)) Frame(map.ShelfPic(i), TT::Deep, true, k);
    for (const VoidPerks::Item& item : VoidPerks::Shop)
        if (const VoidMap::Slot at = VoidMap::SlotOf(item); at.shelf >= 0 && VoidMap::ShelfOpen(at.shelf)) DrawCell(item, k);
}

// The wide button above all else, which can be bought without end.
void VoidPanels::DrawPower(float k) {
    const VoidPerks::Item& item = VoidMap::Power();
    if (map.touch && !map.layout.HasPower()) return;
    TexelRect r = map.PicOf(item);
    r.x += ShakeOf(item);
    if (!item.Open()) return Frame(r, TT::Deep, true, k);
    const bool flash = s.Flashes(item.id);
    Fill(r, flash ? TT::Paper : TT::Ink, k);
    Frame({r.x + 2, r.y + 2, r.width, r.height}, TT::Deep, false, k);
    Frame(r, s.Over(VoidKey::Item, item.id) ? TT::Paper : TT::Mid, false, k);
    if (k < 1) return;
    if (Blinks(item, -0.37)) Frame(r.Grown(1), TT::Paper, false, 1);
    const Color32 tone = flash ? TT::Ink : VoidPerks::CanBuy(item) ? TT::Paper : TT::Mid;
    if (!VoidPerks::Maxed(item)) DrawDust({r.Right() - map.powerCostW - 12, r.y + 8}, tone);
}

void VoidPanels::DrawCell(const VoidPerks::Item& item, float k) {
    TexelRect r = map.PicOf(item);
    r.x += ShakeOf(item);
    if (!item.Open()) return Frame(r, TT::Deep, true, k);
    const int level = VoidPerks::Level(item), most = item.MaxLevel();
    const VoidMap::Slot at = VoidMap::SlotOf(item);
    const bool flash = s.Flashes(item.id), over = s.Over(VoidKey::Item, item.id);
    Fill(r, flash ? TT::Paper : TT::Ink, k);
    Frame(r, VoidPerks::CanBuy(item) || over ? TT::Paper : level > 0 ? TT::Mid : TT::Deep, false, k);
    if (k < 1) return;
    if (Blinks(item, (at.index + 5 * at.shelf) * 0.37)) Frame(r.Grown(1), TT::Paper, false, 1);
    if (VoidPerks::Maxed(item)) Frame(r.Grown(-2), TT::Mid, false, 1);

    const TranscendBoardArt::Map& tones = flash ? TranscendBoardArt::Inv : level < 1 ? TranscendBoardArt::Dim : TranscendBoardArt::Lit;
    TranscendBoardArt::Draw(*screen, TranscendBoardArt::Get(item.icon), r.x + 2, r.y + 2, tones);
    TranscendBoardArt::Draw(*screen, TranscendBoardArt::Get(item.badge), r.x + 13, r.y + 13, tones);
    for (int i = 0; i < most && most > 1; ++i) screen->Plot(r.x + 11 - most + 2 * i, r.Bottom() + 1, i < level ? TT::Paper : TT::Deep);
    if (map.touch && over) DrawSelection(r);
}

// --- The strip of stars ---

void VoidPanels::DrawStars() {
    DrawStarLinks();
    for (const VoidPerks::Item& item : VoidPerks::Shop)
        if (VoidPerks::IsStar(&item)) DrawStar(item);
}

// Bought neighbours are joined by dots.
void VoidPanels::DrawStarLinks() {
    TexelRect before;
    bool owned = false;
    for (const VoidPerks::Item& item : VoidPerks::Shop) {
        if (!VoidPerks::IsStar(&item)) continue;
        const TexelRect r = map.PicOf(item);
        const bool own = VoidPerks::Level(item) > 0;
        if (own && owned && before.y == r.y)
            for (int x = before.x + 11; x <= r.x + 1; x += 2) screen->Plot(x, r.y + 6, TT::Deep);
        before = r;
        owned = own;
    }
}

void VoidPanels::DrawStar(const VoidPerks::Item& item) {
    constexpr float Great = 3;
    TexelRect r = map.PicOf(item);
    r.x += ShakeOf(item);
    const int x = r.x + 6, y = r.y + 6, kind = item.value >= Great ? 3 : 2;
    const bool over = s.Over(VoidKey::Item, item.id);
    if (over) Frame(r, TT::Paper, false, 1);
    if (over && map.touch) DrawSelection(r);
    if (!item.Open()) {
        DrawStarGlyph(x, y, 0, TT::Deep);
    } else if (VoidPerks::Level(item) > 0) {
        DrawStarGlyph(x, y, kind, TT::Paper);
    } else if (VoidPerks::CanBuy(item)) {
        DrawStarGlyph(x, y, 1, TT::Paper);
        if (!over) Frame(r.Grown(Blinks(item, VoidMap::SlotOf(item).index * 0.37)), TT::Paper, false, 1);
    } else {
        DrawStarGlyph(x, y, 1, TT::Mid);
    }
    DrawStarPop(x, y, kind, s.Since(item.id));
}

// 0 a dot, 1 a spark, 2 a star, 3 a great one.
void VoidPanels::DrawStarGlyph(int x, int y, int kind, Color32 tone) {
    if (kind == 0) return screen->Plot(x, y, tone);
    screen->Dot({x, y}, tone);
    if (kind < 2) return;
    screen->Rect(x - 2, y, 5, 1, tone);
    screen->Rect(x, y - 2, 1, 5, tone);
    if (kind < 3) return;
    for (int sx : {-3, 3})
        for (int sy : {-3, 3}) screen->Plot(x + sx, y + sy, tone);
}

void VoidPanels::DrawStarPop(int x, int y, int kind, double since) {
    constexpr double Seconds = 0.24, StepSeconds = 0.06;
    if (since < 0 || since >= Seconds) return;
    if (since < VoidState::FlashSeconds && TranscendStage::Flash()) {
        screen->Rect(x - 5, y - 5, 11, 11, TT::Paper);
        DrawStarGlyph(x, y, kind, TT::Ink);
    }
    const int step = FloorToInt(since / StepSeconds), half = 3 * step + 8;
    screen->Box(x - half, y - half, 2 * half + 1, 2 * half + 1, step < 2 ? TT::Paper : TT::Mid);
}

} // namespace Marrowvane
