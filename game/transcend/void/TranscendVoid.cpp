// The pointer in the void, and what it buys.

#include "game/transcend/void/TranscendVoid.h"

#include "engine/device/Input.h"
#include "game/input/PadCursor.h"
#include "game/input/PointerSource.h"
#include "game/input/TouchBrushes.h"
#include "game/input/TouchHaptics.h"
#include "game/persistence/PlayLog.h"
#include "game/persistence/SaveSystem.h"
#include "game/platform/audio/AudioPool.h"
#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/touch/VoidFingers.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Vis = TranscendSystem::Vis;
using Gate = TranscendSystem::GateState;

} // namespace

// A stage with a WorldTb means touch. That choice decides which buffer is drawn to, and so W, H
// and the trunk's column TX. The initialisers read touch, tree and W, so these members must stay
// declared ahead of those that use them.
TranscendVoid::TranscendVoid(TranscendStage& stage)
    : st(stage), touch(stage.WorldTb() != nullptr), tree(touch ? *stage.WorldTb() : stage.Tb()), screen(&tree), W(tree.W), H(tree.H),
      TX(touch ? VoidTouchLayout::WorldX : TrunkOn(W)), popup(stage.Root()), terms(stage.Root()), confirm(stage.Root()), guide(stage.Root()) {
    pillText = TranscendStage::MakeLabel(stage.Root(), "PillLabel", TextRole::Body, TT::Paper, TextAnchor::UpperCenter);
    if (touch) SetUpTouch();
    else stage.Origin.x = TX;
}

TranscendVoid::~TranscendVoid() = default;

// Each state that returns early shuts out all below it: the menu, touch, the guide, the question.
// After that the order matters: TickView may open panels or change the zoom, TickHover finds the
// key under the pointer with that state, and TickHold compares its key with this fresh hover.
void TranscendVoid::Tick(double vt) {
    now = vt;
    if (MenuOver) return DropForMenu();
    if (touch) return fingers->Tick();
    const Vec2 pointer = st.ScreenToTexel(PointerSource::ScreenPosition());
    if (guide.IsOpen()) return TickGuide(pointer);
    if (confirm.Open()) return TickConfirm(pointer);
    if (TryGuide()) return;
    TickView(pointer);
    TickHover(pointer);
    TickHold();
}

void TranscendVoid::TickConfirm(Vec2 pointer) {
    // The guide's delay starts over once the question is gone.
    guideSeen = -1;
    confirm.Tick(pointer);
    if (!Input::Down(Key::Escape) && !PadCursor::EscDown()) return;
    // Notes the frame so that others can tell that the back key was already used in it.
    escHandledFrame = Time::Frame();
    confirm.Decline();
}

// --- What is where ---

VoidKey TranscendVoid::KeyAt(Vec2 at) const {
    // The tests run from the top layer down, and the first hit wins: cards, shop, status texts,
    // then the tree. On a folded screen the cards and the shop count only while their panel is
    // open, and the panels block whatever lies beneath them.
    const bool folded = Folded();
    if (!folded || leftOpen)
        for (int i = 0; i < int(Board::Doors.size()); ++i)
            if (CardPic(i).Contains(at)) return {VoidKey::Door, Board::Doors[std::size_t(i)].Id};
    if (!folded || rightOpen)
        if (const ShopDef* item = ItemAt(at)) return {VoidKey::Item, item->Id};
    if (hudCycle.Contains(at)) return {VoidKey::CycleLine};
    if (!folded) {
        if (hudDust.Contains(at)) return {VoidKey::Dust};
        if (hudStars.Contains(at)) return {VoidKey::Stars};
    } else {
        if (OverPanels(at)) return {};
        if (hudBack.Contains(at)) return {VoidKey::Head};
    }
    return TreeKeyAt(ScreenToWorld(at));
}

bool TranscendVoid::OverPanels(Vec2 at) const {
    return LeftStrip().Contains(at) || RightTab().Contains(at) || (leftOpen && LeftPanel().Contains(at)) || (rightOpen && RightPanel().Contains(at));
}

const TranscendBoard::ShopDef* TranscendVoid::ItemAt(Vec2 at) const {
    for (const ShopDef& item : Board::Shop) {
        const Slot slot = SlotOf(item);
        // An item that stands alone answers only once it is open, one on the strip at any time,
        // and one on another shelf only while that shelf is open.
        const bool there = slot.shelf == Alone ? item.Open() : slot.shelf == Strip || ShelfOpen(slot.shelf);
        if (there && HitOf(item).Contains(at)) return &item;
    }
    return nullptr;
}

VoidKey TranscendVoid::TreeKeyAt(Vec2 world) const {
    const auto near = [&](int x, int y, int w, int h) { return std::abs(world.x - float(x)) <= float(w) && std::abs(world.y - float(y)) <= float(h); };
    for (const BranchDef& branch : Board::Branches) {
        // Three texels beyond the picture still count as a hit.
        const int reach = HalfOf(branch) + 3;
        if (near(ColumnOf(branch), RowOf(branch), reach, reach) && System::BranchVis(branch) != Vis::Hidden) return {VoidKey::Branch, branch.Id};
    }
    for (const TrunkDef& node : Board::Trunk)
        if (near(TX, RowOf(node.Id), node.Gate ? gateW / 2 + 3 : 18, 7))
            return node.Gate && System::GateNow() == Gate::Hidden ? VoidKey() : VoidKey{VoidKey::Trunk, node.Id};
    if (near(TX, HomewardRow, 21, 7)) return {VoidKey::Homeward};
    return OnOrigin(world) ? VoidKey{VoidKey::Origin} : VoidKey();
}

// --- The view ---

void TranscendVoid::TickView(Vec2 pointer) {
    constexpr float Notch = 0.01f;
    const float wheel = PointerSource::Scroll().y;
    if (!dragging && !hold.key && wheel > Notch) ZoomTo(2, pointer);
    if (!dragging && !hold.key && wheel < -Notch) ZoomTo(1, pointer);
    if (dragging) {
        // At double size two screen texels are one texel of the tree, so the pointer's way is
        // halved. With dragView 40 and the pointer drawn from 100 down to 120, the view goes to 40
        // - 10 = 30. The clamp keeps the visible half within the tree.
        const int to = Clamp(dragView - RoundToInt((pointer.y - dragFrom) / 2), 0, H - H / 2);
        if (!PointerSource::Held()) dragging = false;
        else if (std::exchange(viewY, to) != to) HidePopup();
    }
    if (Folded() && !dragging) {
        const bool left = LeftStrip().Contains(pointer) || (leftOpen && LeftPanel().Contains(pointer));
        const bool right = RightTab().Contains(pointer) || (rightOpen && RightPanel().Contains(pointer));
        // A panel stays open as long as the pointer is on its tab or on the panel itself. Texts
        // are only marked for renewal when something opens or closes.
        if (left != leftOpen || right != rightOpen) {
            leftOpen = left, rightOpen = right;
            TextsDirty = true;
            HidePopup();
        }
    }
    // The labels change over halfway through the zoom.
    const bool large = ZoomK() >= 0.5f;
    if (std::exchange(labelsZoomed, large) != large) TextsDirty = true;
    PlaceTreeLabels(false);
}

void TranscendVoid::ZoomTo(int z, Vec2 at) {
    if (z == zoom) return;
    // Puts the row under the pointer in the middle of the half that stays visible: with H = 240
    // and at.y = 150 the view starts at 150 - 60 = 90 and shows 120 rows.
    if (z == 2) viewY = Clamp(RoundToInt(at.y - float(H) / 4), 0, H - H / 2);
    zoom = z;
    zoomedAt = now;
    dragging = leftOpen = rightOpen = false;
    hold = {};
    LookAway();
    Say("transcend_pick");
}

// How far the view is zoomed in, from 0 to 1. 0.06 seconds after a change it is 0.4 on the way in
// and 0.6 on the way out. Asking also ends the transition: once the time is up, zoomedAt goes back
// to -1, which means at rest.
float TranscendVoid::ZoomK() {
    constexpr double Seconds = 0.15;
    const float u = zoomedAt < 0 ? 1 : Clamp01(float((now - zoomedAt) / Seconds));
    if (u >= 1) zoomedAt = -1;
    return zoom == 2 ? u : 1 - u;
}

void TranscendVoid::ResetZoom() {
    if (touch) return ZoomTouch(1, {});
    // Nothing to do when the view is already at rest at normal size, which spares the texts a
    // renewal.
    if (zoom == 1 && zoomedAt < 0 && !labelsZoomed) return;
    zoom = 1;
    zoomedAt = -1;
    dragging = leftOpen = rightOpen = labelsZoomed = st.Magnified = false;
    LookAway();
}

// --- Looking ---

void TranscendVoid::TickHover(Vec2 pointer) {
    constexpr double Dwell = 0.12;
    const VoidKey key = dragging ? VoidKey() : KeyAt(pointer);
    if (key != hover) {
        hover = key;
        hoverSince = now;
        HidePopup();
        TextsDirty = true;
    }
    // A key already explained is explained again only when its popup is out of date. A new one has
    // to stay under the pointer for the dwell time first, so that a passing pointer opens nothing.
    if (!hover || (shown == hover ? !popupDirty : now - hoverSince < Dwell)) return;
    LookAt(hover);
}

void TranscendVoid::LookAt(VoidKey key) {
    hover = shown = key;
    popupDirty = false;
    TextsDirty = true;
    Explain(key);
}

void TranscendVoid::LookAway() {
    HidePopup();
    hover = {};
    TextsDirty = true;
}

void TranscendVoid::DropForMenu() {
    StopHold();
    dragging = false;
    if (touch) fingers->Forget();
    // This runs on every tick under the menu, so texts are marked only if there was something to
    // look away from.
    if (hover || shown) LookAway();
}

// --- Pressing ---

void TranscendVoid::OnDown(Vec2 screenAt, double vt) {
    // A press may come between two ticks; the hold it starts is timed from this moment.
    now = vt;
    if (touch || MenuOver) return;
    const Vec2 at = st.ScreenToTexel(screenAt);
    if (guide.IsOpen()) return PressGuide(at);
    if (confirm.Open()) return confirm.Press(at);
    // While the finger that holds is still down, another press can't take over its hold.
    if (hold.key && hold.finger >= 0 && TouchBrushes::HeldBy(hold.finger)) return;
    if (const VoidKey key = KeyAt(at)) return Press(key);
    // Only empty ground in the enlarged view can be dragged.
    if (zoom != 2 || OverPanels(at)) return;
    dragging = true;
    dragFrom = at.y;
    dragView = viewY;
    HidePopup();
}

// The order of the cases matters. During a peek only the origin answers, and without the question
// about dust. A branch with a door is caught before CanHold, so it opens its door and is never
// held to buy. What is open but can't be paid for is denied with a sound, and the rest stays
// silent.
void TranscendVoid::Press(VoidKey key) {
    const BranchDef* branch = key.kind == VoidKey::Branch ? Board::BranchById(key.id) : nullptr;
    if (key.kind == VoidKey::Origin) {
        if (!Peek && System::AnyShopAffordable()) AskAboutDust();
        else if (OnOriginDown) OnOriginDown();
    } else if (Peek) {
        return;
    } else if (key.kind == VoidKey::Door || key.kind == VoidKey::Homeward || (branch && !branch->Door.empty())) {
        PickDoor(key.kind == VoidKey::Door ? key.id : branch ? branch->Door : "c4");
    } else if (key.kind == VoidKey::Item) {
        if (!Buy(*Board::ShopById(key.id))) Deny();
    } else if (CanHold(key)) {
        StartHold(key, TouchBrushes::LatchNewest());
    } else if (key == VoidKey{VoidKey::Trunk, "gate"} || (branch && System::BranchVis(*branch) == Vis::Open)) {
        Deny();
    }
}

bool TranscendVoid::Buy(const ShopDef& item) {
    if (!System::TryBuyShop(item)) return false;
    Bought(item.Id, "transcend_dust");
    return true;
}

void TranscendVoid::Bought(std::string_view id, std::string_view sound) {
    boughtAt[id] = now;
    Say(sound);
    Persist();
    popupDirty = TextsDirty = true;
}

void TranscendVoid::Deny() {
    if (AudioPool::Instance) AudioPool::Instance->PlayDeny();
}

void TranscendVoid::Persist() {
    if (SaveSystem::Instance) SaveSystem::Instance->PersistTranscend();
}

// --- Stars are spent by holding ---

bool TranscendVoid::CanHold(VoidKey key) const {
    if (key.kind == VoidKey::Branch) return System::CanBuy(*Board::BranchById(key.id));
    return key == VoidKey{VoidKey::Trunk, "gate"} && System::CanBreakGate();
}

double TranscendVoid::HoldSeconds(VoidKey key) { return key.kind == VoidKey::Trunk ? GateSeconds : BuySeconds; }

void TranscendVoid::StartHold(VoidKey key, int finger) {
    hold = {key, now, finger};
    Say(fmt::format("transcend_fill@{}", float(GateSeconds - HoldSeconds(key))));  // both end with the same note
}

void TranscendVoid::StopHold() {
    // Makes the call harmless when nothing is held, so callers needn't ask.
    if (!hold.key) return;
    hold = {};
    Say("~fill");
}

void TranscendVoid::TickHold() {
    if (!hold.key) return;
    bool stays = PointerSource::Held() && hover == hold.key;
    // With touch the hold follows its own finger instead of the pointer. It ends when that finger
    // is lifted, is gone from the list or slides off the key.
    if (hold.finger >= 0 && TouchBrushes::Active()) {
        const auto fingersNow = TouchBrushes::Fingers();
        const auto own = std::ranges::find(fingersNow, hold.finger, &TouchTracker::Finger::id);
        stays = own != fingersNow.end() && !own->ended && KeyAt(st.ScreenToTexel(own->pos)) == hold.key;
    }
    if (!stays) StopHold();
    else if (now - hold.since >= HoldSeconds(hold.key)) FinishHold();
}

void TranscendVoid::FinishHold() {
    // The hold is cleared before buying, so one press buys at most once, even if the button stays
    // down.
    const VoidKey key = std::exchange(hold, {}).key;
    if (key.kind == VoidKey::Branch) {
        if (!System::TryBuy(*Board::BranchById(key.id))) return;
        Bought(key.id, "transcend_buy");
    } else {
        constexpr double UntilAligned = 0.4, UntilRise = 0.45;
        if (!System::TryBreakGate()) return;
        Bought(key.id, "transcend_gate");
        gateAt = flashAt = now;
        alignAt = now + UntilAligned;
        // The steps follow one another: with now = 10 the flash starts at 10, the alignment at
        // 10.4 and the rise at 10.45.
        SetDepthRise(0, System::DepthLit(), System::LastDepth(), DepthRise::GateLevel, now + UntilRise);
    }
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::VoidBuy);
}

// --- The star guide ---

// The first star that can be bought, once the node that sells it is seen to be lit.
const TranscendBoard::ShopDef* TranscendVoid::GuideStar() const {
    if (Peek || hold.key || dragging || OutHolding || (touch && fingers->Dragging())) return nullptr;
    const ShopDef* star = System::StarGuideCandidate();
    const TrunkDef* node = star ? Board::TrunkById(star->NeedTrunk) : nullptr;
    // A star that needs no trunk node is offered without waiting for a light.
    return node && !ShownLit(*node) ? nullptr : star;
}

bool TranscendVoid::TryGuide() {
    constexpr double Delay = 0.8;
    const ShopDef* star = GuideStar();
    // The star must be on offer without a break for 0.8 seconds; each tick without one sets the
    // wait back to the start.
    if (!star) guideSeen = -1;
    else if (guideSeen < 0) guideSeen = now;
    if (!star || now - guideSeen < Delay) return false;
    guideSeen = -1;
    guideStar = star;
    guideDrawn = false;
    // Has to come before RevealGuideStar, because it closes the right panel which that call may
    // open.
    ResetZoom();
    StopHold();
    LookAway();
    const double factor = System::NextCycleMultiplier();
    const TexelRect pic = RevealGuideStar();
    // Shows the next cycle's multiplier without and with the star: a factor of 3 and a value of 2
    // give 3 and 6.
    guide.Open({Loc::F("void.guide.star", NumberFormat::Short(factor), NumberFormat::Short(factor * double(star->Value))),
                Loc::F("void.guide.star_buy", NumberFormat::Short(System::ShopCost(*star)))}, pic, ShopX() - 10, Room());
    Say("transcend_pick");
    PlayLog::RecordEvent("void.starGuide", 0);
    return true;
}

TexelRect TranscendVoid::RevealGuideStar() {
    if (touch) {
        // The rows must be current before the star's place is read. Reveal may then move them,
        // which is why the place is read anew for the result.
        UpdateRows();
        const TexelRect pic = PicOf(*guideStar);
        layout.Reveal(pic.y, pic.height);
        PlaceClips();
    }
    // On a folded screen the star lies in the right panel. It stays open because TickView, which
    // would close it, doesn't run while the guide is up.
    rightOpen = !touch && Folded();
    return PicOf(*guideStar);
}

void TranscendVoid::TickGuide(Vec2 pointer) {
    // If the star can't be bought any more, the guide closes without being marked as done, so it
    // can come again.
    if (System::CanBuyShop(*guideStar)) guide.Tick(pointer);
    else CloseGuide();
}

void TranscendVoid::PressGuide(Vec2 at) {
    const bool onStar = touch ? HitOf(*guideStar).Contains(at) : guide.Hole().Contains(at);
    // A press beside both the star and the skip button keeps the guide open.
    if (!onStar && !guide.Skip().Contains(at)) return guide.Pull();
    const bool bought = onStar && Buy(*guideStar);
    if (bought || !onStar) PlayLog::RecordEvent(bought ? "void.starGuide.buy" : "void.starGuide.skip", 0);
    System::State.starGuideDone = true;
    CloseGuide();
    // Buy has already saved, but before starGuideDone was set, so the flag needs a save of its
    // own.
    Persist();
}

void TranscendVoid::CloseGuide() {
    guide.Close();
    guideDrawn = false;
    // With no key under the pointer on record, the next TickHover starts its dwell time afresh.
    hover = {};
    popupDirty = TextsDirty = true;
}

} // namespace Marrowvane
