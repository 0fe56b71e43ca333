#include "transcend/void/touch/VoidFingers.h"

#include "engine/device/Device.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/UiDragThreshold.h"
#include "progression/VoidPerks.h"
#include "settings/SettingsOverlay.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {

using Board = TranscendBoard;

void VoidFingers::Forget() {
    own = TreeTouchInput::NoFinger;
    held = drag = spent = false;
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
    if (down || pointerWasDown) now[std::size_t(count++)] = {0, PointerSource::ScreenPosition(), down && !pointerWasDown, !down, false};
    pointerWasDown = down;
}

const VoidFingers::Finger* VoidFingers::Own() const {
    for (const Finger& finger : Now())
        if (finger.id == own) return &finger;
    return nullptr;
}

Vec2 VoidFingers::OwnTexel() const {
    const Finger* finger = Own();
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
    if (v.TryGuide()) return Forget();

    for (const Finger& finger : Now())
        if (finger.fresh) Press(finger);
    if (std::exchange(leaves, false)) return Forget();  // the finger is the ceremony's now
    TickPinch();
    TickDrag();
    TickHold();
    for (const Finger& finger : Now())
        if (finger.ended && finger.id == own) Release(finger);
    if (v.tipDirty && v.tips.Shown()) v.LookAt(v.tips.Shown());
    TickWheel();
    v.texts.FollowView();
}

void VoidFingers::TickModal() {
    if (v.guide.IsOpen()) v.TickGuide(OwnTexel());
    else v.TickConfirm(OwnTexel());
    const int lifted = v.guide.IsOpen() || v.confirm.Open() ? TreeTouchInput::ModalFinger(own, Now()) : -1;
    if (lifted >= 0) {
        const Finger& finger = now[std::size_t(lifted)];
        const Vec2 at = v.st.ScreenToTexel(finger.pos);
        const bool onControl = v.guide.IsOpen() ? v.map.HitOf(*v.guideStar).Contains(at) || v.guide.Skip().Contains(at) : v.confirm.OnControl(at);
        if (TreeTouchInput::ModalTap(input.Spoiled(finger.id) || finger.canceled, onControl, input.HeldSeconds(finger.id, v.now)))
            v.guide.IsOpen() ? v.PressGuide(at) : v.confirm.Press(at);
    }
    if (!v.guide.IsOpen() && !v.confirm.Open()) Forget();
}

// --- One finger ---

void VoidFingers::Press(const Finger& finger) {
    Layer on;
    const VoidKey there = KeyAt(v.st.ScreenToTexel(finger.pos), on);
    if (on == Layer::World || on == Layer::Beyond) input.MarkTree(finger.id);
    if (v.hold.key) return;
    own = finger.id;
    key = there;
    layer = on;
    start = finger.pos;
    panX = v.map.layout.panX;
    panY = v.map.layout.panY;
    scroll = v.map.layout.scroll;
    held = drag = spent = false;
    if (v.peek || !key) return;
    if (v.CanHold(key)) {
        held = true;
        v.LookAt(key);
        v.StartHold(key, own);
    } else if (key.kind == VoidKey::Origin && !VoidPerks::AnyAffordable()) {
        held = leaves = true;
        v.LookAt(key);
        if (v.OnOriginDown) v.OnOriginDown();
    }
}

void VoidFingers::TickDrag() {
    const Finger* finger = spent ? nullptr : Own();
    if (!finger) return;
    if (!drag) {
        if (!input.Moved(own)) return;
        drag = true;
        start = finger->pos;  // nothing jumps
        return v.StopHold();
    }
    VoidTouchLayout& layout = v.map.layout;
    const Vec2 moved = (finger->pos - start) / float(layout.scale);
    if (layer == Layer::Panel && layout.PanelShown()) {
        layout.SetScroll(scroll + RoundToInt(moved.y));
    } else if (layer == Layer::World || layer == Layer::Beyond) {
        layout.SetPan(panX - RoundToInt(moved.x / float(layout.zoom)), panY + RoundToInt(moved.y / float(layout.zoom)));
    }
    v.tips.Follow();
}

void VoidFingers::TickHold() {
    if (!v.hold.key) return;
    const Finger* finger = Own();
    if (v.hold.finger != own || !finger || finger->ended || drag || input.Disturbed(own)) v.StopHold();
    else if (v.now - v.hold.since >= VoidState::HoldSeconds(v.hold.key)) v.FinishHold();
}

void VoidFingers::Release(const Finger& finger) {
    const bool clean = !spent && !drag && !held && !finger.canceled && !input.Spoiled(finger.id);
    const float seconds = input.HeldSeconds(finger.id, v.now);
    drag = spent = held = false;
    own = TreeTouchInput::NoFinger;
    if (clean) Tap(finger.pos, seconds);
}

// --- Two fingers, and the wheel ---

void VoidFingers::TickPinch() {
    constexpr float Out = 1.25f, In = 0.8f;
    if (!input.Pinching()) {
        pinchDone = false;
        pinched = 1;
        return;
    }
    v.StopHold();
    drag = false;
    spent = true;
    if (pinchDone) return;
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
        v.ZoomTouch(wheel > 0 ? 2 : 1, at);
        v.Say("transcend_pick");
    }
}

// --- What is where ---

VoidKey VoidFingers::KeyAt(Vec2 at, Layer& on) const {
    const VoidTouchLayout& layout = v.map.layout;
    constexpr int Doors = int(Board::Doors.size());
    on = Layer::Drawer;
    for (int i = 0; i < Doors && layout.drawer; ++i)
        if (layout.CardRect(i).Contains(at)) return {VoidKey::Door, Board::Doors[std::size_t(i)].id};
    on = Layer::Rail;
    if (!v.peek && layout.ChipHit(VoidTouchLayout::PauseChip).Contains(at)) return {VoidKey::Pause};
    for (int i = 0; i < Doors; ++i)
        if (layout.ChipHit(VoidTouchLayout::FirstDoorChip + i).Contains(at)) return {VoidKey::Chip, Board::Doors[std::size_t(i)].id};
    if (!layout.PanelShown() && layout.TabHit().Contains(at)) return {VoidKey::Tab};
    on = Layer::Panel;
    if (layout.PanelShown() && TexelRect{layout.PanelX(), layout.top, VoidTouchLayout::PanelW, layout.bottom - layout.top}.Contains(at)) {
        if (at.y < float(layout.BodyTop())) return {layout.HeadDust().Contains(at) ? VoidKey::Dust : VoidKey::Stars};
        const VoidPerks::Item* item = v.map.ItemAt(at);
        return item ? VoidKey{VoidKey::Item, item->id} : VoidKey();
    }
    on = Layer::Drawer;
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
        if (!VoidTouchLayout::WidenToHit(pic).Contains(at)) return;
        const Vec2 off{std::max({float(pic.x) - at.x, 0.f, at.x - float(pic.Right())}), std::max({float(pic.y) - at.y, 0.f, at.y - float(pic.Bottom())})};
        const float distance = off.SqrLength();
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

void VoidFingers::Tap(Vec2 screenAt, float heldSeconds) {
    if (!key) return TapEmpty(screenAt, heldSeconds);
    if (key.kind == VoidKey::Pause) {
        v.LookAway();
        return SettingsOverlay::OpenOverVoid();
    }
    if (key.kind == VoidKey::Tab) {
        v.LookAway();
        return ShowSheet(true);
    }
    if (v.map.layout.sheet && layer != Layer::Panel) ShowSheet(false);
    if (key.kind == VoidKey::Chip) return TapOpens({VoidKey::Door, key.id});
    if (key.kind == VoidKey::Origin) {
        v.LookAway();
        if (!v.peek) v.AskAboutDust();
        else if (v.OnOriginDown) v.OnOriginDown();
        return;
    }
    if (v.map.layout.drawer && layer != Layer::Drawer) ShowDrawer(false);
    if (key == VoidKey{VoidKey::Item, VoidMap::Power().id} && !v.peek && heldSeconds < float(TreeTouchInput::TapSeconds)) {
        v.LookAway();
        return Buy(key);
    }
    switch (TreeTouchInput::NodeTap(false, v.hover == key, heldSeconds)) {
        case TreeTouchInput::Tap::Select: return v.LookAt(key);
        case TreeTouchInput::Tap::Act: return Act(key);
        default: return;
    }
}

// A door's chip opens the drawer at its card, and closes it again.
void VoidFingers::TapOpens(VoidKey card) {
    const bool close = v.map.layout.drawer && v.hover == card;
    ShowDrawer(!close);
    close ? v.LookAway() : v.LookAt(card);
}

void VoidFingers::Act(VoidKey pressed) {
    const Board::BranchDef* branch = pressed.kind == VoidKey::Branch ? Board::BranchById(pressed.id) : nullptr;
    if (pressed.kind == VoidKey::Item && !v.peek) return Buy(pressed);
    v.LookAway();
    if (v.peek) return;
    if (pressed.kind == VoidKey::Door) v.PickDoor(pressed.id);
    else if (pressed.kind == VoidKey::Homeward) v.PickDoor(Board::HomewardDoor);
    else if (branch && !branch->door.empty()) v.PickDoor(branch->door);
}

void VoidFingers::Buy(VoidKey item) {
    if (v.Buy(*VoidPerks::ItemById(item.id))) return;
    v.Deny();
    v.shaken = item.id;
    v.shakenAt = v.now;
}

void VoidFingers::TapEmpty(Vec2 screenAt, float heldSeconds) {
    constexpr double Twice = 0.35;
    constexpr float NearMm = 6, MmPerInch = 25.4f;
    if (heldSeconds >= float(TreeTouchInput::TapSeconds)) return;
    if (v.map.layout.drawer && layer != Layer::Drawer) {
        ShowDrawer(false);
    } else if (v.map.layout.sheet && layer != Layer::Panel) {
        ShowSheet(false);
    } else if (layer == Layer::World) {
        const float dpi = UiScale::Dpi();
        if (v.now - lastTap < Twice && Distance(screenAt, lastTapAt) < dpi / MmPerInch * NearMm) {
            lastTap = Time::LongAgo;
            v.ZoomTouch(v.map.layout.zoom == 1 ? 2 : 1, v.st.ScreenToTexel(screenAt));
            return v.Say("transcend_pick");
        }
        lastTap = v.now;
        lastTapAt = screenAt;
    }
    v.LookAway();
}

void VoidFingers::ShowSheet(bool on) {
    v.map.layout.sheet = on;
    v.textsDirty = true;
}

void VoidFingers::ShowDrawer(bool on) {
    v.map.layout.drawer = on;
    v.textsDirty = true;
}

} // namespace Marrowvane
