// The void's words on phones.

#include "text/NumberFormat.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidShapes.h"
#include "transcend/void/VoidTexts.h"
#include "transcend/void/VoidWords.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int Texel = VoidShapes::Texel, Doors = int(Board::Doors.size());

// Returns the outer node, which cuts, and hands out the inner one through body. With two nodes the
// content can be moved while the cut stays in place.
Node* MakeClip(Node* parent, const char* name, Ref<Node>& body) {
    Node* clip = VoidShapes::Pinned(parent, name);
    clip->Add<RectClip>();
    body = VoidShapes::Pinned(clip, "Body");
    return clip;
}

} // namespace

// Has to run before PlaceClips, which uses all four nodes without a check.
void VoidTexts::MakeClips() {
    viewClip = MakeClip(st.UiRoot(), "WorldClip", viewBody);
    panelClip = MakeClip(st.UiRoot(), "PanelClip", panelBody);
}

// The texts of the tree and of the shop are placed on the whole screen and cut to their parts of it.
void VoidTexts::PlaceClips() {
    const TexelRect view = map.layout.View(), panel{map.layout.PanelX(), map.layout.BodyTop(), VoidTouchLayout::PanelW, map.layout.BodyH()};
    VoidShapes::PlaceTexels(*viewClip, view);
    // Moves the body back by as much as the clip was moved, so texts keep their places on the
    // whole screen: in a view that starts at x 36, a text placed at 50 still shows at 50. The y
    // has the other sign because it counts upwards here.
    viewBody->SetAnchoredPosition(TexelPoint{-Texel * view.x, Texel * view.y});
    VoidShapes::Show(*panelClip, map.layout.PanelShown());
    VoidShapes::PlaceTexels(*panelClip, panel);
    // The scroll is added here for the whole body: with a scroll of 10, a text placed at y 100
    // shows at 90. A text whose own place already counted the scroll would move twice.
    panelBody->SetAnchoredPosition(TexelPoint{-Texel * panel.x, Texel * (panel.y + map.layout.scroll)});
}

void VoidTexts::UpdateTouchReadings() {
    const TexelRect view = map.layout.View();
    // PanelX is 192 left of the edge, so 186 leaves the same margin of 6 that X0 has on the other
    // side.
    const int starsRight = map.layout.PanelX() + 186 - map.layout.padRight;
    Label *stars = Text("hud.stars", TextRole::Title, TextAnchor::UpperRight), *dust = Text("hud.dust", TextRole::Body),
          *cycle = Text("hud.cycle", TextRole::Caption);
    Set(stars, fmt::format("★ {}", TranscendSystem::Stars()), TT::Paper, TexelPoint{starsRight, map.layout.top + 4}, map.layout.PanelShown());
    Set(dust, NumberFormat::Short(TranscendSystem::DustShown(ShownDust())), TT::Paper, map.DustTextAt(), map.layout.PanelShown());
    // Needs both texts set beforehand, since it places the gains by their measured widths.
    UpdateGains(float(starsRight - VoidShapes::WidthOf(*stars) - 5), float(map.layout.X0() + VoidShapes::WidthOf(*dust) + 15), float(map.layout.top + 8));

    Set(cycle, VoidWords::CycleTimes(), TT::Mid, TexelPoint{view.x + 6, view.y + 4}, !map.layout.drawer);
    const int height = std::max(13, CeilToInt(UiFonts::LineHeight(TextRole::Caption) / TranscendStage::Texel) + 2);
    // Measures the text anew at each call, so it gives a narrower line once the text was
    // shortened.
    const auto line = [&] { return TexelRect{view.x + 4, view.y + 3, VoidShapes::WidthOf(*cycle) + 4, height}; };
    // Keeps the line of the full text, measured once before the search, so shortening can't change
    // the answer. Each update sets the full text again first, and it comes back when no node is in
    // its way.
    const auto covers = [&, whole = line()](const Board::TrunkDef& node) {
        const TexelRect pic = map.WorldToScreen(map.PicOf(node));
        return pic.x < whole.Right() && pic.y < whole.Bottom() && pic.Bottom() > whole.y;
    };
    if (std::ranges::any_of(Board::Trunk, covers)) cycle->SetText(VoidWords::LastCycle());  // its tip tells all
    const int width = VoidShapes::WidthOf(*cycle);
    // Measured after the possible shortening, because DrawTouch fills map.cycle and
    // LabelUnderTouch tests against it.
    map.cycle = map.layout.drawer ? TexelRect() : line();
    map.cycleHit = map.layout.drawer ? TexelRect() : map.layout.CycleHit(width);
    map.dust = map.layout.HeadDust();
    map.stars = map.layout.HeadStar();

    for (int i = 0; i < Doors; ++i) {
        const Board::DoorDef& door = Board::Doors[std::size_t(i)];
        const VoidDoor state(door);
        const TexelRect r = map.layout.ChipPic(VoidTouchLayout::FirstDoorChip + i);
        Set(Text(fmt::format("rail.{}", i), TextRole::Title, TextAnchor::MiddleCenter), door.roman, state.open ? TT::Paper : TT::Deep,
            TexelPoint{r.Middle().x + (state.ready && !map.layout.drawer ? s.Sway() : 0), r.Middle().y});
    }
}

// Tells whether a label centred at this point would run into the drawer, the sheet, the tab or the
// cycle line. The caller's half width counts only for the cycle line; the others use the fixed
// one. It reads map.cycle, so UpdateTouchReadings must have run for the current layout.
bool VoidTexts::LabelUnderTouch(Vec2 at, float half) const {
    // With the left edge at 0 the drawer ends at 212: a label centred at 235 reaches back to 211
    // and is covered, one at 236 isn't.
    constexpr float Half = 24, Line = 8;
    const TexelRect drawer = map.layout.DrawerRect(Doors), tab = map.layout.TabHit();
    if (map.layout.drawer && at.x - Half < float(drawer.Right()) && at.y > float(drawer.y) - Line && at.y < float(drawer.Bottom()) + Line) return true;
    if (map.layout.sheet && at.x + Half > float(map.layout.PanelX())) return true;
    if (!map.layout.PanelShown() && at.x + Half > float(tab.x) && at.y < float(tab.Bottom()) + Line) return true;
    return !map.layout.drawer && at.x - half < float(map.cycle.Right()) && at.y < float(map.cycle.Bottom() + 4);
}

} // namespace Marrowvane
