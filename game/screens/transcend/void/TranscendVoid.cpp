/*
 * Runs the void: input, view, hover and the order in which its parts are drawn. On the desktop
 * Tick takes the pointer through guide, question, view, hover and hold; on phones it hands over to
 * the fingers. DrawTree draws the world and DrawPanels what lies over it. On phones the world has
 * a plate of its own, which ComposeWorld brings onto the stage in between. The entry points that
 * take a time store it in now, which the other methods read, and changes to the wording only set
 * textsDirty.
 */
#include "transcend/void/TranscendVoid.h"

#include "engine/core/Ease.h"
#include "engine/device/Device.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/UiDragThreshold.h"
#include "kit/UiScale.h"
#include "progression/VoidPerks.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/touch/VoidFingers.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using System = TranscendSystem;

} // namespace

// The stage's world plate decides the mode: if it exists, canvas is that plate and the map is a
// touch map. The plate must therefore be there before this object is made.
TranscendVoid::TranscendVoid(TranscendStage& stage)
    : st(stage), canvas(stage.WorldTb() ? *stage.WorldTb() : stage.Tb()), map(stage.WorldTb() != nullptr, canvas.W, canvas.H), origin(stage.Root(), *this, map),
      tree(canvas, *this, map), panels(stage, canvas, *this, map), texts(stage, *this, map), tips(stage.Root(), *this, map, origin), confirm(stage.Root()),
      guide(stage.Root()) {
    if (map.touch) {
        fingers = std::make_unique<VoidFingers>(*this);
        MeasureForGrid();
    } else {
        stage.origin.x = map.TX;
    }
}

TranscendVoid::~TranscendVoid() = default;

// --- One frame ---

void TranscendVoid::Tick(double vt) {
    now = vt;
    if (menuOver) return DropForMenu();
    if (map.touch) return fingers->Tick();
    const Vec2 pointer = st.ScreenToTexel(PointerSource::ScreenPosition());
    if (guide.IsOpen()) return TickGuide(pointer);
    if (confirm.Open()) return TickConfirm(pointer);
    if (TryGuide()) return;
    // The view goes first, since a zoom or an unfolding panel changes what lies under the pointer.
    TickView(pointer);
    TickHover(pointer);
    TickHold();
}

void TranscendVoid::UpdateTexts(double vt, bool labels) {
    now = vt;
    origin.UpdateText();
    texts.Update(labels);
}

// The thresholds are tested with >=, so a skipped frame can't miss them; a negative intro lights
// nothing and leaves the pan alone. During the intro on phones the view moves from introFrom to
// introTo, which BeginIntroView must have set.
void TranscendVoid::DrawTree(double vt, float intro) {
    constexpr float SegmentsAt = 0.55f, RiseAt = 0.62f;
    now = vt;
    if (map.touch) {
        canvas.Fill(Color32());
        composed = false;
        const float up = Ease::InOutCubic(Ease::Seg(intro, 0.25f, 0.75f));
        if (intro >= 0 && st.VoidGrid()) map.layout.SetPan(map.layout.panX, RoundToInt(Lerp(float(introFrom), float(introTo), up)));
    }
    if (intro >= SegmentsAt) LightNewSegments(vt, true);
    if (intro >= RiseAt) StartDepthRiseIfPending(vt);
    WatchDepthRise();

    if (VoidTree::Grown(intro, VoidMap::OriginRow, 0.12f, 0.22f) > 0) origin.Draw(canvas);
    tree.Draw(intro);
    if (alignAt && now >= *alignAt) {
        st.AlignGrid();
        alignAt.reset();
    }
    // On phones the flash waits for DrawPanels, because here the world isn't on the stage yet.
    if (!map.touch) FlashAll();
}

void TranscendVoid::DrawPanels(double vt, float k) {
    now = vt;
    guideDrawn = guide.IsOpen();
    if (!map.touch) return panels.Draw(k, ZoomK());
    st.magnified = false;
    ComposeWorld(k);
    FlashAll();
    if (k <= 0) return;
    UpdateRows();
    panels.DrawTouch(k);
}

// As the gate breaks.
void TranscendVoid::FlashAll() {
    if (Since("gate") < FlashSeconds) st.BigFlash();
}

// Runs once for each drawn world: composed stays set until DrawTree or DrawOriginOver clears it,
// so a second call in the same frame does nothing.
void TranscendVoid::ComposeWorld(float k) {
    if (!map.touch || std::exchange(composed, true)) return;
    const VoidTouchLayout& layout = map.layout;
    panels.CoverLines(k);
    if (st.VoidGrid()) st.ComposeWorld(layout.View(), layout.panX, layout.panY, layout.zoom);
    else st.ComposeWorld({0, 0, st.GW(), st.GH()}, map.TX - st.origin.x, VoidMap::OriginRow - st.origin.y, 1);
}

void TranscendVoid::DrawOriginOver(double vt) {
    now = vt;
    if (map.touch) canvas.Fill(Color32());
    origin.Draw(canvas);
    // Cleared so that the plate, which now holds just the origin, is composed even if the world
    // already was in this frame.
    composed = false;
    ComposeWorld(0);
}

// --- What lights up ---

void TranscendVoid::LightNewSegments(double vt, bool sound) {
    if (!NewWait()) return;
    newSegAt = vt;
    for (const Board::TrunkDef& node : Board::Trunk)
        if (IsNew(node)) boughtAt[node.id] = vt;
    textsDirty = true;
    if (sound) Say("transcend_seg");
}

// The count and the label row of an earlier rise are forgotten; otherwise the first nodes of the
// new one would pass unheard.
void TranscendVoid::SetDepthRise(int from, int to, int record, int recordFrom, std::optional<double> at) {
    rise.Set(from, to, record, recordFrom, at);
    risen = 0;
    riseRow.reset();
    textsDirty = true;
}

void TranscendVoid::StartDepthRiseIfPending(double vt) {
    if (!rise.Waits()) return;
    rise.Start(vt);
    textsDirty = true;
}

// Words follow the rise, and every node that it passes is heard.
void TranscendVoid::WatchDepthRise() {
    if (!rise.Started()) return;
    const auto row = rise.LabelRow(now);
    const int passed = rise.Passed(now);
    // Several nodes passed within one frame give one sound.
    if (passed > risen) Say("transcend_seg");
    if (passed != risen || row != riseRow) textsDirty = true;
    risen = passed;
    riseRow = row;
}

// --- The pointer ---

VoidKey TranscendVoid::KeyAt(Vec2 at) const {
    const bool folded = map.Folded();
    if (!folded || map.leftOpen)
        for (int i = 0; i < int(Board::Doors.size()); ++i)
            if (map.CardPic(i).Contains(at)) return {VoidKey::Door, Board::Doors[std::size_t(i)].id};
    if (!folded || map.rightOpen)
        if (const VoidPerks::Item* item = map.ItemAt(at)) return {VoidKey::Item, item->id};
    if (map.cycle.Contains(at)) return {VoidKey::CycleLine};
    if (!folded) {
        if (map.dust.Contains(at)) return {VoidKey::Dust};
        if (map.stars.Contains(at)) return {VoidKey::Stars};
    } else {
        if (OverPanels(at)) return {};
        if (map.readings.Contains(at)) return {VoidKey::Head};
    }
    return TreeKeyAt(map.ScreenToWorld(at));
}

bool TranscendVoid::OverPanels(Vec2 at) const {
    return map.LeftStrip().Contains(at) || map.RightTab().Contains(at) || (map.leftOpen && map.LeftPanel().Contains(at))
        || (map.rightOpen && map.RightPanel().Contains(at));
}

// A hidden branch is passed over and the search goes on, while a hidden gate ends it with no key.
// Each reach is a half size: an ordinary trunk node answers 18 texels to either side and 7 up and
// down.
VoidKey TranscendVoid::TreeKeyAt(Vec2 world) const {
    const auto near = [&](int x, int y, int w, int h) { return std::abs(world.x - float(x)) <= float(w) && std::abs(world.y - float(y)) <= float(h); };
    for (const Board::BranchDef& branch : Board::Branches) {
        const int reach = VoidMap::HalfOf(branch) + 3;
        if (near(map.ColumnOf(branch), VoidMap::RowOf(branch), reach, reach) && VoidPerks::BranchVis(branch) != System::Vis::Hidden) {
            return {VoidKey::Branch, branch.id};
        }
    }
    for (const Board::TrunkDef& node : Board::Trunk)
        if (near(map.TX, VoidMap::RowOf(node.id), node.gate ? map.gateW / 2 + 3 : 18, 7))
            return node.gate && System::GateNow() == System::Vis::Hidden ? VoidKey() : VoidKey{VoidKey::Trunk, node.id};
    if (near(map.TX, VoidMap::HomewardRow, 21, 7)) return {VoidKey::Homeward};
    return origin.Contains(world) ? VoidKey{VoidKey::Origin} : VoidKey();
}

void TranscendVoid::TickHover(Vec2 pointer) {
    constexpr double Dwell = 0.12;
    const VoidKey key = drag.on ? VoidKey() : KeyAt(pointer);
    if (key != hover) {
        // LookAway clears hover, so the new key must be stored after it.
        LookAway();
        hover = key;
        hoverSince = now;
    }
    // A tip that is already shown is built again only when its content has changed; another one
    // waits until the pointer has rested for 0.12 s.
    if (hover && (tips.Shown() == hover ? tipDirty : now - hoverSince >= Dwell)) LookAt(hover);
}

void TranscendVoid::LookAt(VoidKey key) {
    if (tips.Shown() != key) toldAt = now;
    hover = key;
    tipDirty = false;
    textsDirty = true;
    tips.Show(key);
}

void TranscendVoid::LookAway() {
    tips.Hide();
    hover = {};
    textsDirty = true;
}

void TranscendVoid::DropForMenu() {
    StopHold();
    drag.on = false;
    if (map.touch) fingers->Forget();
    // This runs in every frame under the menu, and LookAway marks the texts dirty, so it is called
    // only while there is something to drop.
    if (hover || tips.Shown()) LookAway();
}

void TranscendVoid::OnDown(Vec2 screenAt, double vt) {
    now = vt;
    if (map.touch || menuOver) return;
    const Vec2 at = st.ScreenToTexel(screenAt);
    if (guide.IsOpen()) return PressGuide(at, now);
    if (confirm.Open()) return confirm.Press(at, now);
    // While the finger that began a hold is still down, another press can't take the hold over.
    if (hold.key && hold.finger >= 0 && TouchBrushes::HeldBy(hold.finger)) return;
    if (const VoidKey key = KeyAt(at)) return Press(key);
    // Only an empty place in the magnified view starts a drag. It keeps the pointer's row and the
    // view's, and TickView measures from both.
    if (map.zoom != 2 || OverPanels(at)) return;
    drag = {true, at.y, map.viewY};
    tips.Hide();
}

// --- The desktop's view ---

void TranscendVoid::TickView(Vec2 pointer) {
    constexpr float Notch = 0.01f;
    const float wheel = PointerSource::Scroll().y;
    if (!drag.on && !hold.key && wheel > Notch) ZoomTo(2, pointer);
    if (!drag.on && !hold.key && wheel < -Notch) ZoomTo(1, pointer);
    if (drag.on) {
        // Halved because the view is magnified twice: from row 100 with the view at 40, a pointer
        // at row 80 gives 40 + 10 = 50. The limit leaves half the map's rows in sight.
        const int to = Clamp(drag.view - RoundToInt((pointer.y - drag.from) / 2), 0, map.H - map.H / 2);
        if (!PointerSource::Held()) drag.on = false;
        else if (std::exchange(map.viewY, to) != to) tips.Hide();
    }
    if (map.Folded() && !drag.on) {
        // The strip opens the panel and the open panel keeps itself open, so the pointer can move
        // from one onto the other.
        const bool left = map.LeftStrip().Contains(pointer) || (map.leftOpen && map.LeftPanel().Contains(pointer));
        const bool right = map.RightTab().Contains(pointer) || (map.rightOpen && map.RightPanel().Contains(pointer));
        if (left != map.leftOpen || right != map.rightOpen) {
            map.leftOpen = left;
            map.rightOpen = right;
            textsDirty = true;
            tips.Hide();
        }
    }
    // The labels change size halfway through the zoom, whichever way it goes.
    const bool large = ZoomK() >= 0.5f;
    if (std::exchange(map.labelsZoomed, large) != large) textsDirty = true;
    texts.FollowView();
}

void TranscendVoid::ZoomTo(int z, Vec2 at) {
    if (z == map.zoom) return;
    // The window shows half the rows, so a quarter of the height above the pointer puts its row in
    // the middle. With H = 200 and row 120 the view begins at 70.
    if (z == 2) map.viewY = Clamp(RoundToInt(at.y - float(map.H) / 4), 0, map.H - map.H / 2);
    map.zoom = z;
    map.leftOpen = map.rightOpen = drag.on = false;
    zoomedAt = now;
    hold = {};
    LookAway();
    Say("transcend_pick");
}

// How far the picture is magnified. With no zoom under way u is 1, so it rests at 1 when zoomed in
// and at 0 otherwise. It also forgets a finished zoom, which ResetZoom relies on to see that
// nothing is left to do.
float TranscendVoid::ZoomK() {
    constexpr double Seconds = 0.15;
    const float u = zoomedAt ? Time::Share(now, *zoomedAt, Seconds) : 1;
    if (u >= 1) zoomedAt.reset();
    return map.zoom == 2 ? u : 1 - u;
}

// Goes back at once, without the 0.15 s of ZoomTo.
void TranscendVoid::ResetZoom() {
    if (map.touch) return ZoomTouch(1, {});
    if (map.zoom == 1 && !zoomedAt && !map.labelsZoomed) return;
    map.zoom = 1;
    zoomedAt.reset();
    map.leftOpen = map.rightOpen = map.labelsZoomed = drag.on = st.magnified = false;
    LookAway();
}

// --- The view on phones ---

void TranscendVoid::MeasureTouch() {
    constexpr float CornerMm = 2;
    map.layout.Measure(Screen::Width(), Screen::Height(), UiScale::Safe(), UiScale::N(), RoundToInt(UiScale::MmCanvas(CornerMm) / VoidShapes::Texel));
}

void TranscendVoid::UpdateRows() { map.layout.Rows(VoidMap::Power().Open(), int(VoidPerks::Shelves.size()), VoidMap::ShelfOpen); }

// The pan comes last, when the sizes and rows it is laid over are up to date.
void TranscendVoid::MeasureForGrid() {
    MeasureTouch();
    UpdateRows();
    map.layout.PanRest(-1);
}

void TranscendVoid::OnGridChanged() {
    texts.GridChanged();
    textsDirty = true;
}

void TranscendVoid::OnInsetsChanged() {
    if (!map.touch) return;
    MeasureTouch();
    UpdateRows();
    // The same pan is set again so that it goes through the layout's new measures; the player
    // keeps the place as far as they allow.
    map.layout.SetPan(map.layout.panX, map.layout.panY);
    OnGridChanged();
    if (confirm.Open()) confirm.LayOut(Room());
    if (guide.IsOpen()) {
        guideDrawn = false;
        guide.LayOut(RevealGuideStar(), map.ShopX() - 10, Room());
    }
    tips.Follow();
}

// The next goal: the bottom of the tree, behind the gate the first depth that isn't lit, in the end the way home.
int TranscendVoid::RestRow() {
    if (!System::Gate()) return -1;
    for (const Board::TrunkDef& node : Board::Trunk)
        if (node.depth > 0 && !System::TrunkIsLit(node)) return VoidMap::RowOf(node.id);
    return VoidMap::HomewardRow;
}

void TranscendVoid::RestTouchView() {
    if (map.touch) map.layout.PanRest(peek ? -1 : RestRow());  // a guest sees the way back
}

// Uses the layout itself to work out both ends of the intro's move. The start is measured last, so
// the view is left standing there.
void TranscendVoid::BeginIntroView() {
    if (!map.touch) return;
    map.layout.PanRest(RestRow());
    introTo = map.layout.panY;
    map.layout.PanRest(-1);
    introFrom = map.layout.panY;
}

void TranscendVoid::ZoomTouch(int z, Vec2 at) {
    LookAway();
    map.layout.SetZoom(z, TexelPoint::Nearest(at));
}

bool TranscendVoid::OutFingerSlipped(int finger) const {
    float moved = 0;
    // TryMoved has to come before the comparison, since it fills in moved. Without a finger,
    // nothing has slipped.
    return map.touch && finger >= 0 && TouchBrushes::TryMoved(finger, moved) && moved > float(UiDragThreshold::TouchPx());
}

// A place of the phone's layout on the grid that the stage has now.
TexelPoint TranscendVoid::ToStage(TexelPoint at) const {
    if (!map.touch || st.VoidGrid()) return at;
    return TexelPoint::Nearest(Vec2(at) * (float(map.layout.scale) / st.Px()));
}

} // namespace Marrowvane
