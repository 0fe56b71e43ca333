// The panels on phones: what a thumb reaches around the view of the tree.

#include "progression/VoidPerks.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidPanels.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int Doors = int(Board::Doors.size());

} // namespace

// Paints the rail first, then either the drawer or the backing of the cycle line, and last the
// shop or its tab, so the shop lies over whatever reaches under it. The open drawer leaves no
// backing for the cycle line, whose text is hidden then too.
void VoidPanels::DrawTouch(float k) {
    screen = &st.Tb();
    DrawRail(k);
    if (map.layout.drawer) DrawDrawer(k);
    else Fill(map.cycle, TT::Ink, k);
    if (map.layout.PanelShown()) DrawTouchShop(k);
    else DrawShopTab(k);
}

void VoidPanels::DrawRail(float k) {
    if (!s.peek) {
        const TexelRect r = map.layout.ChipPic(VoidTouchLayout::PauseChip);
        Fill(r, TT::Ink, k);
        Frame(r, TT::Mid, false, k);
        // Two bars 4 wide, starting 5 left and 2 right of the middle, leave a gap of 3 and stay
        // symmetric. They are drawn without k, so they wait until it reaches 1.
        for (int dx : {-5, 2})
            if (k >= 1) screen->Rect(r.Middle().x + dx, r.Middle().y - 6, 4, 13, TT::Paper);
    }
    for (int i = 0; i < Doors; ++i) {
        const Board::DoorDef& door = Board::Doors[std::size_t(i)];
        const VoidDoor state(door);
        TexelRect r = map.layout.ChipPic(VoidTouchLayout::FirstDoorChip + i);
        // UpdateTouchReadings moves the numeral by the same sway under the same condition; change
        // both together, or the numeral leaves its chip.
        r.x += state.ready && !map.layout.drawer ? s.Sway() : 0;
        const bool bright = state.ready || state.chosen || state.cleared || (map.layout.drawer && s.Over(VoidKey::Door, door.id));
        Fill(r, TT::Ink, k);
        Frame(r, !state.open ? TT::Deep : bright ? TT::Paper : TT::Mid, !state.open, k);
    }
}

void VoidPanels::DrawDrawer(float k) {
    const TexelRect r = map.layout.DrawerRect(Doors);
    Fill(r, TT::Ink, k);
    screen->Rect(r.Right(), r.y, 1, r.height, TT::Deep);
    // One texel wider than the drawer, so that it meets the line on the right in the corner.
    screen->Rect(r.x, r.Bottom(), r.width + 1, 1, TT::Deep);
    DrawCards(k);
}

void VoidPanels::DrawTouchShop(float k) {
    const int x = map.layout.PanelX(), width = VoidTouchLayout::PanelW;
    Fill({x, map.layout.top, width, map.layout.bottom - map.layout.top}, TT::Ink, k);
    Fill({x - 1, map.layout.top, 1, map.layout.bottom - map.layout.top}, TT::Deep, k);
    // The rows are placed by the scroll and can run past the body, so the strips above and below
    // are painted over afterwards. The dust and the frames of the head must follow that, or the
    // upper fill would hide them.
    DrawShop(k);
    // Over what was scrolled out of it.
    Fill({x, 0, width, map.layout.BodyTop()}, TT::Ink, k);
    Fill({x, map.layout.bottom, width, map.layout.screenHeight - map.layout.bottom}, TT::Ink, k);
    Fill({x, map.layout.BodyTop() - 1, width, 1}, TT::Deep, k);
    DrawDust(map.DustGlyphAt(), TT::Paper);
    for (const auto& [kind, r] : {std::pair{VoidKey::Dust, map.layout.HeadDust()}, std::pair{VoidKey::Stars, map.layout.HeadStar()}})
        if (s.hover.kind == kind) Frame(r.Grown(-1), TT::Paper, false, 1);
    Fill(map.layout.ScrollBar(), TT::Mid, k);
}

void VoidPanels::DrawShopTab(float k) {
    const TexelRect r = map.layout.TabPic();
    const bool calls = VoidPerks::AnyAffordable();
    const Color32 tone = calls ? TT::Paper : TT::Mid;
    Fill(r, TT::Ink, k);
    Frame(r, tone, false, k);
    // Until k reaches 1 the tab is only a backing and a frame.
    if (k < 1) return;
    DrawDust(r.Middle(), tone);
    if (calls && Blinks(0)) Frame(r.Grown(1), TT::Paper, false, 1);
}

} // namespace Marrowvane
