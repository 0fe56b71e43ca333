// The void on phones: a plate with the tree that can be moved under a view, and around it what a thumb reaches.

#include "engine/device/Device.h"
#include "game/input/TouchBrushes.h"
#include "game/platform/Ease.h"
#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/transcend/void/touch/VoidFingers.h"
#include "game/ui/kit/InputHelpers.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/kit/UiScale.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int U = VoidShapes::U, Doors = int(Board::Doors.size());

// The clip cuts and the body inside it carries the texts. They are apart so that PlaceClips can
// move one against the other.
Node* MakeClip(Node* parent, const char* name, Ref<Node>& body) {
    Node* clip = VoidShapes::Pinned(parent, name);
    clip->Add<RectClip>();
    body = VoidShapes::Pinned(clip, "Body");
    return clip;
}

} // namespace

// --- Measures ---

void TranscendVoid::SetUpTouch() {
    fingers = std::make_unique<VoidFingers>(*this);
    viewClip = MakeClip(st.UiRoot(), "WorldClip", viewBody);
    panelClip = MakeClip(st.UiRoot(), "PanelClip", panelBody);
    // The clips are placed from the layout, so it has to be measured first.
    MeasureForGrid();
    PlaceClips();
}

void TranscendVoid::MeasureTouch() {
    constexpr float CornerMm = 2;
    // The corner room is given in millimetres and becomes canvas units, then texels through U.
    layout.Measure(Screen::Width(), Screen::Height(), UiScale::Safe(), UiScale::N(), RoundToInt(UiScale::MmCanvas(CornerMm) / U));
}

void TranscendVoid::MeasureForGrid() {
    MeasureTouch();
    UpdateRows();
    layout.PanRest(-1);
}

void TranscendVoid::UpdateRows() { layout.Rows(Power().Open(), int(Board::BoardGroups.size()), ShelfOpen); }

// The texts of the tree and of the shop are placed on the whole screen and cut to their parts of it.
void TranscendVoid::PlaceClips() {
    const TexelRect view = layout.View(), panel{layout.PanelX(), layout.BodyTop(), VoidTouchLayout::PanelW, layout.BodyH()};
    VoidShapes::PlaceTexels(*viewClip, view);
    // Moves the body back by as much as its clip was moved, so texts keep their whole-screen
    // places: with the view at x = 40, a text at 100 still lands at 100. The shop's body is also
    // lifted by its scroll.
    viewBody->SetAnchoredPosition(TexelPoint{-U * view.x, U * view.y});
    VoidShapes::Show(*panelClip, layout.PanelShown());
    VoidShapes::PlaceTexels(*panelClip, panel);
    panelBody->SetAnchoredPosition(TexelPoint{-U * panel.x, U * (panel.y + layout.Scroll)});
}

void TranscendVoid::OnGridChanged() {
    placedView = -1;
    TextsDirty = true;
}

void TranscendVoid::OnInsetsChanged() {
    if (!touch) return;
    MeasureTouch();
    UpdateRows();
    // Setting the same pan again limits it to the new size of the view. This needs the new
    // measures, and the clips and all that is laid out below need the result.
    layout.SetPan(layout.PanX, layout.PanY);
    PlaceClips();
    OnGridChanged();
    if (confirm.Open()) confirm.LayOut(Room());
    if (guide.IsOpen()) {
        guideDrawn = false;
        guide.LayOut(RevealGuideStar(), ShopX() - 10, Room());
    }
    if (shown && popup.Shown()) PlacePopup(shown);
}

// --- The view ---

// The next goal: the bottom of the tree, behind the gate the first depth that isn't lit, in the end the way home.
int TranscendVoid::RestRow() {
    // PanRest takes −1 as the bottom of the world. The search goes by the rules and not by
    // ShownLit, so the view already aims at the goal that stands after a rise still to be shown.
    if (!System::Gate()) return -1;
    for (const TrunkDef& node : Board::Trunk)
        if (node.Depth > 0 && !System::TrunkIsLit(node)) return RowOf(node.Id);
    return HomewardRow;
}

void TranscendVoid::RestTouchView() {
    if (!touch) return;
    layout.PanRest(Peek ? -1 : RestRow());  // a guest sees the way back
    placedView = -1;
    PlaceClips();
}

void TranscendVoid::BeginIntroView() {
    if (!touch) return;
    // PanRest serves to work out both ends of the move. The start comes last, so the layout is
    // left there when the intro begins.
    layout.PanRest(RestRow());
    introTo = layout.PanY;
    layout.PanRest(-1);
    introFrom = layout.PanY;
    PlaceClips();
}

void TranscendVoid::PanIntro(float u) {
    // The view moves only in the middle half of the intro. From 150 to 50 it stands at 150 until u
    // = 0.25, at 100 at 0.5 and at 50 from 0.75 on.
    if (st.VoidGrid()) layout.SetPan(layout.PanX, RoundToInt(Lerp(float(introFrom), float(introTo), Ease::InOutCubic(Ease::Seg(u, 0.25f, 0.75f)))));
}

void TranscendVoid::ZoomTouch(int z, Vec2 at) {
    LookAway();
    layout.SetZoom(z, TexelPoint::Nearest(at));
    placedView = -1;
    PlaceClips();
}

// What is explained stays beside its thing.
void TranscendVoid::ViewMoved() {
    PlaceClips();
    if (shown && popup.Shown()) PlacePopup(shown);
}

bool TranscendVoid::OutFingerSlipped(int finger) const {
    float moved = 0;
    // A finger that TouchBrushes doesn't know counts as not slipped, since moved is only compared
    // after TryMoved succeeds.
    return touch && finger >= 0 && TouchBrushes::TryMoved(finger, moved) && moved > float(UiDragThreshold::TouchPx());
}

// --- Drawing ---

void TranscendVoid::ComposeWorld(float k) {
    // Runs once for each drawn tree: the flag is set here and reset by DrawTree and
    // DrawOriginOver. A second call in the same frame would lay the ink over the plate again.
    if (!touch || std::exchange(composed, true)) return;
    // Fill draws to whatever screen points at, so the backs of the texts go onto the plate before
    // it is composed. DrawTouchPanels then points it at the stage.
    screen = &tree;
    for (const TexelRect& back : inkBacks) Fill(back, TT::Ink, k);
    if (st.VoidGrid()) st.ComposeWorld(layout.View(), layout.PanX, layout.PanY, layout.Z);
    else st.ComposeWorld({0, 0, st.GW(), st.GH()}, TX - st.Origin.x, OriginRow - st.Origin.y, 1);
}

// On phones the plate is cleared and composed at once, as only the origin is drawn in this frame.
// A k of 0 is handed on for the ink backs.
void TranscendVoid::DrawOriginOver(double vt) {
    now = vt;
    if (!touch) return DrawOrigin();
    tree.Fill(Color32());
    DrawOrigin();
    composed = false;
    ComposeWorld(0);
}

void TranscendVoid::DrawTouchPanels(float k) {
    st.Magnified = false;
    // The tree comes first, as the flash and the panels lie over it. With a k of 0 the panels are
    // left out, but the tree has been composed all the same.
    ComposeWorld(k);
    FlashAll();
    if (k <= 0) return;
    screen = &st.Tb();
    UpdateRows();
    DrawRail(k);
    if (layout.Drawer) DrawDrawer(k);
    else Fill(cycleBack, TT::Ink, k);
    if (layout.PanelShown()) DrawTouchShop(k);
    else DrawShopTab(k);
}

void TranscendVoid::DrawRail(float k) {
    if (!Peek) {
        const TexelRect r = layout.ChipPic(VoidTouchLayout::PauseChip);
        Fill(r, TT::Ink, k);
        Frame(r, TT::Mid, false, k);
        // The two strokes have no half-faded form, so they wait until the chip is fully there.
        for (int dx : {-5, 2})
            if (k >= 1) screen->Rect(r.Middle().x + dx, r.Middle().y - 6, 4, 13, TT::Paper);
    }
    for (int i = 0; i < Doors; ++i) {
        const DoorDef& door = Board::Doors[std::size_t(i)];
        const DoorState state = StateOf(door);
        TexelRect r = layout.ChipPic(VoidTouchLayout::FirstDoorChip + i);
        // With the drawer open the chips stand still. UpdateTouchHud moves the numerals by the
        // same rule; change both together or they drift apart.
        r.x += state.ready && !layout.Drawer ? Sway() : 0;
        const bool bright = state.ready || state.chosen || state.cleared || (layout.Drawer && Hovered(VoidKey::Door, door.Id));
        Fill(r, TT::Ink, k);
        Frame(r, !state.open ? TT::Deep : bright ? TT::Paper : TT::Mid, !state.open, k);
    }
}

void TranscendVoid::DrawDrawer(float k) {
    const TexelRect r = layout.DrawerRect(Doors);
    Fill(r, TT::Ink, k);
    screen->Rect(r.Right(), r.y, 1, r.height, TT::Deep);
    screen->Rect(r.x, r.Bottom(), r.width + 1, 1, TT::Deep);
    for (int i = 0; i < Doors; ++i) DrawCard(i, k);
}

void TranscendVoid::DrawTouchShop(float k) {
    const int x = layout.PanelX(), width = VoidTouchLayout::PanelW;
    Fill({x, layout.T, width, layout.B - layout.T}, TT::Ink, k);
    Fill({x - 1, layout.T, 1, layout.B - layout.T}, TT::Deep, k);
    // The shop is drawn at its scrolled place without being cut. Its overhang is then painted over
    // above BodyTop and below B, so the head's glyph and frames may only come after that.
    DrawShop(k);
    // Over what was scrolled out of it.
    Fill({x, 0, width, layout.BodyTop()}, TT::Ink, k);
    Fill({x, layout.B, width, layout.SH - layout.B}, TT::Ink, k);
    Fill({x, layout.BodyTop() - 1, width, 1}, TT::Deep, k);
    screen->Glyph(DustGlyph, layout.X0() + 3, layout.T + 11, TT::Paper);
    for (const auto& [kind, r] : {std::pair{VoidKey::Dust, layout.HeadDust()}, std::pair{VoidKey::Stars, layout.HeadStar()}})
        if (hover.kind == kind) Frame(r.Grown(-1), TT::Paper, false, 1);
    Fill(layout.ScrollBar(), TT::Mid, k);
}

void TranscendVoid::DrawShopTab(float k) {
    constexpr double HalfPeriod = 0.7;
    const TexelRect r = layout.TabPic();
    const bool calls = System::AnyShopAffordable();
    const Color32 tone = calls ? TT::Paper : TT::Mid;
    Fill(r, TT::Ink, k);
    Frame(r, tone, false, k);
    if (k < 1) return;
    screen->Glyph(DustGlyph, r.Middle().x, r.Middle().y, tone);
    // The outer frame blinks, off for 0.7 s and on for 0.7 s. With reduced motion the bright tone
    // alone shows that something can be bought.
    if (calls && !UiMotion::Reduced() && FloorToInt(now / HalfPeriod) % 2 == 1) Frame(r.Grown(1), TT::Paper, false, 1);
}

// --- Words ---

void TranscendVoid::UpdateTouchHud() {
    UpdateRows();
    const TexelRect view = layout.View();
    const int starsRight = layout.PanelX() + 186 - layout.PadR;
    Label *stars = Text("hud.stars", TextRole::Title, TextAnchor::UpperRight), *dust = Text("hud.dust", TextRole::Body, TextAnchor::UpperLeft),
          *cycle = Text("hud.cycle", TextRole::Caption, TextAnchor::UpperLeft);
    // Both labels are set before UpdateGains, which needs their new widths to place the gains
    // between them.
    Set(stars, fmt::format("★ {}", System::Stars()), TT::Paper, TexelPoint{starsRight, layout.T + 4}, layout.PanelShown());
    Set(dust, NumberFormat::Short(System::DustShown(ShownDust())), TT::Paper, TexelPoint{layout.X0() + 10, layout.T + 5}, layout.PanelShown());
    UpdateGains(float(starsRight - CeilToInt(WidthOf(stars)) - 5), float(layout.X0() + CeilToInt(WidthOf(dust)) + 15), float(layout.T + 8));

    Set(cycle, CycleText(), TT::Mid, TexelPoint{view.x + 6, view.y + 4}, !layout.Drawer);
    const int width = CeilToInt(WidthOf(cycle));
    // Behind the open drawer the cycle is hidden, and its back and touch area become empty with
    // it.
    cycleBack = layout.Drawer ? TexelRect() : TexelRect{view.x + 4, view.y + 3, width + 4, 13};
    cycleHit = layout.Drawer ? TexelRect() : layout.CycleHit(width);
    hudCycle = cycleBack;

    for (int i = 0; i < Doors; ++i) {
        const DoorDef& door = Board::Doors[std::size_t(i)];
        const DoorState state = StateOf(door);
        const TexelRect r = layout.ChipPic(VoidTouchLayout::FirstDoorChip + i);
        Set(Text(fmt::format("rail.{}", i), TextRole::Title, TextAnchor::MiddleCenter), door.Roman, state.open ? TT::Paper : TT::Deep,
            TexelPoint{r.Middle().x + (state.ready && !layout.Drawer ? Sway() : 0), r.Middle().y});
    }
}

bool TranscendVoid::UnderTouchPanel(Vec2 at) const {
    // What is asked about is taken as 24 texels wide to either side of its point, with a line of 8
    // to spare above and below.
    constexpr float Half = 24, Line = 8;
    const TexelRect drawer = layout.DrawerRect(Doors), tab = layout.TabHit();
    if (layout.Drawer && at.x - Half < float(drawer.Right()) && at.y > float(drawer.y) - Line && at.y < float(drawer.Bottom()) + Line) return true;
    if (layout.Sheet && at.x + Half > float(layout.PanelX())) return true;
    if (!layout.PanelShown() && at.x + Half > float(tab.x) && at.y < float(tab.Bottom()) + Line) return true;
    return !layout.Drawer && at.x < float(cycleBack.Right() + 20) && at.y < float(cycleBack.Bottom() + 4);
}

bool TranscendVoid::PillInView(Vec2 at) const {
    constexpr int TextHeight = 12, Free = 8;
    const TexelRect view = layout.View();
    // The text grows with the zoom: at Z = 2 it needs 24 texels above the lower edge of the view.
    // Under an open drawer it also has to keep 8 texels away.
    return at.y >= float(view.y + 2) && at.y + float(TextHeight * layout.Z) <= float(view.Bottom())
        && (!layout.Drawer || at.y >= float(layout.DrawerRect(Doors).Bottom() + Free));
}

} // namespace Marrowvane
