/*
 * Turns fingers, or the pointer when touch isn't active, into presses, drags, holds, pinches and
 * taps in the void. Tick drives it: Read lists the fingers, Press gives a new one a Gesture with
 * the key and layer it went down on, and Release frees that gesture and hands it to Tap if no
 * drag, hold or pinch used it up. KeyAt says what lies under a point, and Tap then chooses by key
 * and layer. The gestures, the leading drag and the layout in v.map are shared by these steps, so
 * their order within Tick matters. An open guide or confirmation sends the frame to TickModal
 * instead.
 */
#include "transcend/void/touch/VoidFingers.h"

#include "engine/device/Device.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/Reading.h"
#include "kit/UiDragThreshold.h"
#include "progression/VoidPerks.h"
#include "settings/SettingsOverlay.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {

using Board = TranscendBoard;

void VoidFingers::Forget() {
    gestures = {};
    drag = {};
    input.Clear();
}

void VoidFingers::Read() {
    count = 0;
    if (TouchBrushes::Active()) {
        for (const TouchTracker::Finger& finger : TouchBrushes::Fingers())
            if (count < int(now.size())) now[std::size_t(count++)] = {finger.id, finger.pos, finger.fresh, finger.ended, finger.canceled};
        return;
    }
    const bool down = PointerSource::Held();
    // The pointer stays in the list for one frame after it is let go, marked as ended. Without
    // that last entry Release wouldn't see it and its click would be lost.
    if (down || pointerWasDown) now[std::size_t(count++)] = {0, PointerSource::ScreenPosition(), down && !pointerWasDown, !down, false};
    pointerWasDown = down;
}

// The result points into the list that Read refills, so it holds for this frame only. NoFinger
// finds nothing, which lets callers pass the id of an idle drag or an empty gesture.
const VoidFingers::Finger* VoidFingers::Find(int id) const {
    const auto found = std::ranges::find(Now(), id, &Finger::id);
    return id != TreeTouchInput::NoFinger && found != Now().end() ? &*found : nullptr;
}

VoidFingers::Gesture* VoidFingers::GestureOf(int id) {
    const auto found = std::ranges::find(gestures, id, &Gesture::id);
    return found != gestures.end() ? &*found : nullptr;
}

// Free slots carry the id NoFinger, so looking for that id finds one. If none is free the result
// is null, and that finger's lift does nothing later.
VoidFingers::Gesture* VoidFingers::Begin(const Finger& finger) {
    Gesture* begun = GestureOf(TreeTouchInput::NoFinger);
    if (begun) *begun = {.id = finger.id, .since = v.now, .start = finger.pos};
    return begun;
}

// What can be dragged goes with a small way, the shop only up and down. All else keeps its press as long as the finger didn't sweep.
bool VoidFingers::Slipped(const Gesture& by, Vec2 to) const {
    const Vec2 way = to - by.start;
    // With a threshold of 10 pixels, a finger on the shop that went 12 up has slipped; 12 sideways
    // doesn't count by this rule and matters only once it is a sweep.
    return Reading::Swept(way.Length()) || (by.tree && input.Moved(by.id)) || (by.shop && std::abs(way.y) > input.thresholdPx);
}

Vec2 VoidFingers::NewestTexel() const {
    // Empty slots have a time of 0, so the latest press wins over them. If that finger is gone or
    // just lifting, a point far outside the screen stands for no finger.
    const Gesture& newest = *std::ranges::max_element(gestures, {}, &Gesture::since);
    const Finger* finger = Find(newest.id);
    return finger && !finger->ended ? v.st.ScreenToTexel(finger->pos) : Vec2{-999, -999};
}

void VoidFingers::Tick() {
    Read();
    input.thresholdPx = float(UiDragThreshold::TouchPx());
    input.BeginFrame();
    for (const Finger& finger : Now()) input.Feed(finger.id, finger.pos, finger.ended, finger.canceled, v.now);
    input.EndFrame(v.now);
    v.UpdateRows();
    if (v.guide.IsOpen() || v.confirm.Open()) return TickModal();
    // Once the guide takes over, the gestures are dropped, so that a finger still down from before
    // doesn't tap something when it lifts.
    if (v.TryGuide()) return Forget();

    // Presses come first, so that a finger which lands and lifts within one frame still gets its
    // gesture before Release looks for it. Drags come before holds and lifts: a slip in this very
    // frame must stop a hold that would now be full, and must mark the gesture as spent before its
    // lift could pass for a tap.
    for (const Finger& finger : Now())
        if (finger.fresh) Press(finger);
    if (std::exchange(leaves, false)) return Forget();  // the finger is the ceremony's now
    TickPinch();
    TickDrag();
    TickHold();
    for (const Finger& finger : Now())
        if (finger.ended) Release(finger);
    if (v.tipDirty && v.tips.Shown()) v.LookAt(v.tips.Shown());
    TickWheel();
    v.texts.FollowView();
}

void VoidFingers::TickModal() {
    for (const Finger& finger : Now())
        if (finger.fresh) Begin(finger);
    if (v.guide.IsOpen()) v.TickGuide(NewestTexel());
    else v.TickConfirm(NewestTexel());
    for (const Finger& finger : Now()) {
        Gesture* ends = finger.ended ? GestureOf(finger.id) : nullptr;
        if (!ends) continue;
        // The slot is freed even if the press then counts for nothing, or it would stay taken
        // after the finger is gone.
        const Gesture by = std::exchange(*ends, {});
        if (finger.canceled || Slipped(by, finger.pos)) continue;
        // The place where the finger went down decides, not where it lifted; small wandering in
        // between doesn't change what was meant.
        const Vec2 at = v.st.ScreenToTexel(by.start);
        if (v.guide.IsOpen()) v.PressGuide(at, by.since);
        else if (v.confirm.Open()) v.confirm.Press(at, by.since);
    }
    // Fingers still down when the last dialog closes are forgotten, so their lift doesn't reach
    // the void behind it.
    if (!v.guide.IsOpen() && !v.confirm.Open()) Forget();
}

// --- One finger ---

void VoidFingers::Press(const Finger& finger) {
    Layer on;
    const VoidKey there = KeyAt(v.st.ScreenToTexel(finger.pos), on);
    const bool tree = on == Layer::World || on == Layer::Beyond || (on == Layer::Popup && v.tips.InTree());
    if (tree) input.MarkTree(finger.id, bool(there));
    // While a hold runs, further fingers get no gesture, so their lifts can't tap anything and
    // disturb it.
    Gesture* by = v.hold.key ? nullptr : Begin(finger);
    if (!by) return;
    by->key = there;
    by->layer = on;
    by->tree = tree;
    by->shop = on == Layer::Panel;
    by->told = there && v.tips.Shown() == there;
    if (v.peek || on == Layer::Popup) return;
    // What can be held is explained on the press already. If it stood explained before, the hold
    // starts and the gesture is spent, so letting go early isn't taken for a tap.
    if (v.CanHold(there)) {
        by->spent = by->told;
        if (by->told) v.StartHold(there, finger.id);
        else v.LookAt(there);
    } else if (there.kind == VoidKey::Origin && !VoidPerks::AnyAffordable()) {
        // With nothing left to afford, the origin answers to the press itself. Tick sees this flag
        // after the presses and drops the gestures, so this finger does nothing more here.
        leaves = true;
        v.LookAt(there);
        if (v.OnOriginDown) v.OnOriginDown();
    }
}

void VoidFingers::TickDrag() {
    VoidTouchLayout& layout = v.map.layout;
    for (Gesture& by : gestures) {
        const Finger* finger = Find(by.id);
        // A gesture slips once; its flag keeps the start of the drag from being set anew each
        // frame. Pinching fingers are left to TickPinch, which would otherwise compete with the
        // pan.
        if (!finger || by.dragged || !Slipped(by, finger->pos) || input.Pinched(by.id)) continue;
        by.spent = by.dragged = true;
        if (v.hold.finger == by.id) v.StopHold();
        if (by.tree || by.shop) drag = {by.id, by.shop, finger->pos, layout.panX, layout.panY, layout.scroll};  // nothing jumps
    }
    const Finger* finger = Find(drag.id);
    if (!finger) return;
    const Vec2 moved = (finger->pos - drag.start) / float(layout.scale);
    // Pixels count upward but texels downward, hence the opposite signs. At scale 2 and zoom 2, 40
    // pixels to the right are 20 texels and lower panX by 10, so the world stays under the finger.
    if (!drag.shop) layout.SetPan(drag.panX - RoundToInt(moved.x / float(layout.zoom)), drag.panY + RoundToInt(moved.y / float(layout.zoom)));
    else if (layout.PanelShown()) layout.SetScroll(drag.scroll + RoundToInt(moved.y));
    v.tips.Follow();
}

void VoidFingers::TickHold() {
    if (!v.hold.key) return;
    const Finger* finger = Find(v.hold.finger);
    // The lift is asked about before the hold's fullness: a finger that lets go in the frame where
    // it would have been full doesn't finish it.
    if (!finger || finger->ended || input.Spoiled(finger->id)) v.StopHold();
    else if (v.HoldFull()) v.FinishHold();
}

void VoidFingers::Release(const Finger& finger) {
    if (drag.id == finger.id) {
        drag = {};
        // Clearing the flags lets TickDrag take up another finger that has already slipped, from
        // where it is then. Its spent flag remains, so its lift is still no tap.
        for (Gesture& other : gestures) other.dragged = false;  // one that still moves leads now
    }
    Gesture* ends = GestureOf(finger.id);
    if (!ends) return;
    const Gesture by = std::exchange(*ends, {});
    if (!by.spent && !input.Pinched(finger.id)) Tap(by, finger.pos);
}

// --- Two fingers, and the wheel ---

void VoidFingers::TickPinch() {
    constexpr float Out = 1.25f, In = 0.8f;
    if (!input.Pinching()) {
        pinchDone = false;
        pinched = 1;
        return;
    }
    // Hold and drag end as long as two fingers pinch, also after the zoom is done, or the view
    // would start sliding under them.
    v.StopHold();
    drag = {};
    if (pinchDone) return;
    // The frames' ratios multiply up: 1.1 and then 1.15 make 1.265, past 1.25, and zoom 1 becomes
    // 2. Between 0.8 and 1.25 nothing happens, and pinchDone allows one step until the pinch ends.
    pinched *= input.PinchRatio();
    const int z = v.map.layout.zoom == 1 && pinched > Out ? 2 : v.map.layout.zoom == 2 && pinched < In ? 1 : 0;
    if (z == 0) return;
    v.ZoomTouch(z, v.st.ScreenToTexel(input.PivotTo()));
    v.Say("transcend_pick");
    pinchDone = true;
}

void VoidFingers::TickWheel() {
    constexpr float Notch = 0.01f;
    constexpr int Rows = 18;
    const float wheel = PointerSource::Scroll().y;
    if (std::abs(wheel) < Notch) return;
    VoidTouchLayout& layout = v.map.layout;
    const Vec2 at = v.st.ScreenToTexel(PointerSource::ScreenPosition());
    if (layout.PanelShown() && at.x >= float(layout.PanelX())) {
        layout.SetScroll(layout.scroll - (wheel > 0 ? Rows : -Rows));
        v.tips.Follow();
    } else if (layout.View().Contains(at) && (wheel > 0) == (layout.zoom == 1)) {
        // Wheel up zooms from 1 and wheel down from 2; a turn in the other direction has no step
        // left and is ignored.
        v.ZoomTouch(wheel > 0 ? 2 : 1, at);
        v.Say("transcend_pick");
    }
}

// --- What is where ---

VoidKey VoidFingers::KeyAt(Vec2 at, Layer& on) const {
    // The tests run from what lies on top to what lies beneath, and the first hit wins. The layer
    // is set before each test, because an empty key needs it too: it tells TapEmpty and the drags
    // which surface the finger is on.
    const VoidTouchLayout& layout = v.map.layout;
    constexpr int Doors = int(Board::Doors.size());
    on = Layer::Popup;
    if (v.tips.Covers(at)) return v.tips.Shown();
    on = Layer::Drawer;
    for (int i = 0; i < Doors && layout.drawer; ++i)
        if (layout.CardRect(i).Contains(at)) return {VoidKey::Door, Board::Doors[std::size_t(i)].id};
    on = Layer::Rail;
    if (!v.peek && layout.ChipHit(VoidTouchLayout::PauseChip).Contains(at)) return {VoidKey::Pause};
    for (int i = 0; i < Doors; ++i)
        if (layout.ChipHit(VoidTouchLayout::FirstDoorChip + i).Contains(at)) return {VoidKey::Chip, Board::Doors[std::size_t(i)].id};
    if (!layout.PanelShown() && layout.TabHit().Contains(at)) return {VoidKey::Tab};
    on = Layer::Panel;
    // The panel swallows its whole area. A gap between items gives an empty key on the panel's
    // layer, which can still scroll but doesn't reach the tree behind.
    if (layout.PanelShown() && TexelRect{layout.PanelX(), layout.top, VoidTouchLayout::PanelW, layout.bottom - layout.top}.Contains(at)) {
        if (at.y < float(layout.BodyTop())) return {layout.HeadDust().Contains(at) ? VoidKey::Dust : VoidKey::Stars};
        const VoidPerks::Item* item = v.map.ItemAt(at);
        return item ? VoidKey{VoidKey::Item, item->id} : VoidKey();
    }
    on = Layer::Drawer;
    // The gaps between the cards belong to the drawer, so a tap there isn't one beside it that
    // would close it.
    if (layout.drawer && layout.DrawerRect(Doors).Contains(at)) return {};
    on = layout.View().Contains(at) ? Layer::World : Layer::Beyond;
    if (on == Layer::Beyond) return {};
    if (const VoidKey found = WorldKeyAt(at)) return found;
    if (layout.drawer || !v.map.cycleHit.Contains(at)) return {};
    on = Layer::Rail;
    return {VoidKey::CycleLine};
}

// The nearest of all that a finger there could mean.
VoidKey VoidFingers::WorldKeyAt(Vec2 at) const {
    VoidKey nearest;
    float least = std::numeric_limits<float>::max();
    const auto offer = [&](VoidKey candidate) {
        const TexelRect pic = v.tips.PicOf(candidate);
        // The widened picture decides who takes part, the real picture who wins. Two widened areas
        // may overlap, and then the smaller distance to the picture counts.
        if (!VoidTouchLayout::WidenToHit(pic).Contains(at)) return;
        if (candidate.kind == VoidKey::Origin && at.y < float(pic.y)) return;  // there stand the names of the first branches
        // Inside the picture both parts are 0. With a picture from 10 to 20, a finger at 23 is 3
        // away on that axis.
        const Vec2 off{std::max({float(pic.x) - at.x, 0.f, at.x - float(pic.Right())}), std::max({float(pic.y) - at.y, 0.f, at.y - float(pic.Bottom())})};
        const float distance = off.SqrLength();
        // On a tie the one offered earlier stays, so branches go before trunk nodes, and the
        // origin comes last.
        if (distance >= least) return;
        least = distance;
        nearest = candidate;
    };
    for (const Board::BranchDef& branch : Board::Branches)
        if (VoidPerks::BranchVis(branch) != TranscendSystem::Vis::Hidden) offer({VoidKey::Branch, branch.id});
    for (const Board::TrunkDef& node : Board::Trunk)
        if (!node.gate || TranscendSystem::GateNow() != TranscendSystem::Vis::Hidden) offer({VoidKey::Trunk, node.id});
    offer({VoidKey::Homeward});
    offer({VoidKey::Origin});
    return nearest;
}

// --- Taps ---

void VoidFingers::Tap(const Gesture& by, Vec2 screenAt) {
    const VoidKey key = by.key;
    const bool onTab = by.shop && v.map.layout.sheet && !Reading::Swept(Distance(by.start, tabTap));
    if (onTab && !Reading::Stood(openedAt, by.since)) return;  // whoever presses the tab twice means it once
    if (!key) return TapEmpty(by, screenAt);
    if (by.layer == Layer::Popup) return TapPopup(by);
    if (key.kind == VoidKey::Pause) {
        v.LookAway();
        return SettingsOverlay::OpenOverVoid();
    }
    if (key.kind == VoidKey::Tab) {
        v.LookAway();
        tabTap = by.start;
        return ShowSheet(true);
    }
    // The sheet closes, but the tap goes on: the thing that was hit beside the panel still gets
    // its turn.
    if (v.map.layout.sheet && by.layer != Layer::Panel) ShowSheet(false);
    if (key.kind == VoidKey::Chip) return TapOpens(by);
    if (key.kind == VoidKey::Origin) {
        v.LookAway();
        if (!v.peek) v.AskAboutDust();
        else if (v.OnOriginDown) v.OnOriginDown();
        return;
    }
    if (v.map.layout.drawer && by.layer != Layer::Drawer) ShowDrawer(false);
    // The power item skips the explaining tap and is bought at once.
    if (key == VoidKey{VoidKey::Item, VoidMap::Power().id} && !v.peek) {
        v.LookAway();
        return Buy(key);
    }
    // What counts is whether the thing was explained when the finger went down. Press may have
    // explained it since, so asking the popup now would turn a first tap into a second.
    if (TreeTouchInput::NodeTap(false, by.told) == TreeTouchInput::Tap::Act) Act(by);
    else v.LookAt(key);
}

// What came up just now stays, whatever a second tap hits.
bool VoidFingers::MayClose(const Gesture& by) const { return Reading::Stood(std::max(openedAt, v.toldAt), by.since); }

// A door's chip opens the drawer at its card, and closes it again.
void VoidFingers::TapOpens(const Gesture& by) {
    const VoidKey card{VoidKey::Door, by.key.id};
    const bool again = v.map.layout.drawer && v.tips.Shown() == card;
    if (again ? !MayClose(by) : by.key == shut && !Reading::Stood(shutAt, by.since)) return;  // whoever presses twice means it once
    // The chip and the time are kept so that a quick second press on the same chip doesn't open
    // the drawer again; another chip isn't held back.
    if (again) shut = by.key, shutAt = v.now;
    ShowDrawer(!again);
    again ? v.LookAway() : v.LookAt(card);
}

// Its words work where they stand. What they ask to hold stands elsewhere, and they stay for it.
void VoidFingers::TapPopup(const Gesture& by) {
    // The popup may have changed between press and lift; then the tap was meant for words that are
    // gone.
    if (by.key != v.tips.Shown() || (!v.peek && v.CanHold(by.key))) return;
    const bool unpayable = by.key.kind == VoidKey::Item && !VoidPerks::CanBuy(*VoidPerks::ItemById(by.key.id));
    // An item that can't be paid for doesn't go to Buy from here, so a tap on its words closes
    // them instead of being denied.
    if (!unpayable) Act(by);
    else if (MayClose(by)) v.LookAway();
}

void VoidFingers::Act(const Gesture& by) {
    const VoidKey key = by.key;
    if (!v.peek && v.CanEnter(v.DoorOf(key))) {
        v.LookAway();
        v.PickDoor(v.DoorOf(key));
    } else if (key.kind == VoidKey::Item && !v.peek) {
        Buy(key);
    } else if (MayClose(by)) {
        v.LookAway();
    }
}

void VoidFingers::Buy(VoidKey item) {
    if (v.Buy(*VoidPerks::ItemById(item.id))) return;
    v.Deny();
    v.shaken = item.id;
    v.shakenAt = v.now;
}

void VoidFingers::TapEmpty(const Gesture& by, Vec2 screenAt) {
    constexpr double Twice = 0.35;  // between a tap's end and the next one's beginning
    constexpr float NearMm = 6, MmPerInch = 25.4f;
    const bool besideDrawer = v.map.layout.drawer && by.layer != Layer::Drawer, besideSheet = v.map.layout.sheet && by.layer != Layer::Panel;
    if (!besideDrawer && !besideSheet && by.layer == Layer::World) {
        // The time runs from the first lift to the second press. At 254 dpi the 6 mm are 60
        // pixels.
        if (by.since - lastTap < Twice && Distance(screenAt, lastTapAt) < UiScale::Dpi() / MmPerInch * NearMm) {
            // Forgetting the time keeps a third quick tap from making a second pair with this one.
            lastTap = Time::LongAgo;
            v.ZoomTouch(v.map.layout.zoom == 1 ? 2 : 1, v.st.ScreenToTexel(screenAt));
            return v.Say("transcend_pick");
        }
        lastTap = v.now;
        lastTapAt = screenAt;
    }
    // A lone tap on the empty world is remembered above and still closes the popup here, without
    // waiting to see whether a second follows.
    if (!MayClose(by)) return;
    if (besideDrawer) ShowDrawer(false);
    else if (besideSheet) ShowSheet(false);
    v.LookAway();
}

void VoidFingers::ShowSheet(bool on) {
    // Only opening sets the time; MayClose and the double press on the tab measure from it, so
    // closing must leave it alone.
    if (on) openedAt = v.now;
    v.map.layout.sheet = on;
    v.textsDirty = true;
}

void VoidFingers::ShowDrawer(bool on) {
    if (on) openedAt = v.now;
    v.map.layout.drawer = on;
    v.textsDirty = true;
}

} // namespace Marrowvane
