// How a card comes, lies there and goes, and who may pick it.

#include "engine/canvas/Pointer.h"
#include "boons/BoonCard.h"
#include "boons/BoonCardOverlay.h"
#include "boons/BoonTip.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"
#include "progression/BoonSystem.h"

namespace Marrowvane {

namespace {
constexpr float Texel = UiMotion::Texel, DealDepth = -8 * Texel;
constexpr double PunchSeconds = 0.2, ShrinkSeconds = 0.16, DropSeconds = 0.3, FadeSeconds = 0.6, FlashSeconds = 0.32;
constexpr float PunchScale = 0.12f, DropDistance = 96, FlashAlpha = 0.55f;
constexpr double ShineDelay = 0.24, ShineSeconds = 0.45;
constexpr float ShineWidth = 36, BobHz = 0.5f;
constexpr float GlowHovered = 0.13f, GlowPressed = 0.02f;
constexpr float RaySize = 630, InnerRaySize = 453.6f, RaySpin = 40;  // degrees a second
constexpr Color FlashInk{1, 0.96f, 0.8f};
} // namespace

// --- How it comes ---

void BoonCard::Begin(const BoonDef& card) {
    // Shared start of Deal and StandThere. It wipes what the last boon left behind, such as the
    // exit, the counted fingers, the shine and the rays, because the same card object is filled
    // again and again.
    GetNode().SetActive(true);
    live = true;
    exit = Exit::None;
    touch.Clear();
    touchUpFrame = -1;
    button->SetInteractable(true);
    plate->takesPointers = true;
    shine->SetEnabled(false);
    rays.Show(false);
    Fill(card);
}

void BoonCard::Deal(const BoonDef& card, double at, bool best) {
    Begin(card);
    hovered = pressed = false;
    Settle(at);
    // With risen false, Animate skips the springs in the frame in which the card pops, so that its
    // first visible frame still shows the start pose.
    risen = false;
    rise = UiSpring(best ? SpringPreset::Juice : SpringPreset::Chew, DealDepth);
    fade = UiSpring(SpringPreset::Snap);
    rise.Target = 0;
    fade.Target = 1;
    // The sweep is timed from the card's own pop and not from the call, since at can lie in the
    // future for a staggered card.
    shineAt = at + ShineDelay;
    rays.Show(Legendary());
    group->SetAlpha(0);
}

void BoonCard::StandThere(const BoonDef& card) {
    const double now = Time::Real();
    // This must be read before Begin, which switches the node on. A card that already stood there
    // past its lock keeps its pointer state, bob and pop time when the next boon replaces the old
    // one.
    const bool stood = GetNode().ActiveSelf() && now >= popAt + InputLock;
    Begin(card);
    if (!stood) {
        hovered = pressed = false;
        // Setting the pop back by InputLock lets the card pass the normal lock at once.
        Settle(now - InputLock);
    }
    risen = true;
    rise = UiSpring(SpringPreset::Chew);
    fade = UiSpring(SpringPreset::Snap, 1);
    shineAt = Time::LongAgo;
}

void BoonCard::Settle(double at) {
    popAt = at;
    // A random phase keeps neighbouring cards from bobbing in step.
    bobPhase = Random::Range(0.f, 2 * Pi);
    glowing = leanX = leanY = UiSpring(SpringPreset::Snap);
    Tilt(0);
}

void BoonCard::PlaceAt(float x) { baseX = x; }

// --- How it goes ---

void BoonCard::Leave(Exit how) {
    // The node stays active, because Animate still has to play the exit. Switching live off is
    // what makes TryPick refuse the card from now on.
    live = false;
    exit = how;
    leftAt = Time::Real();
    button->SetInteractable(false);
    plate->takesPointers = false;
}

void BoonCard::LeavePicked(const std::optional<LegendBoonFx::Launched>& scene) {
    Leave(scene ? Exit::Struck : Exit::Picked);
    // Seconds after leaving at which the scene takes the card away. With -1, MoveOut fades the
    // card by itself.
    goneAfter = scene ? scene->cardGoneAt : -1;
}

void BoonCard::Drop() { Leave(Exit::Dropped); }

void BoonCard::Clear() {
    live = false;
    exit = Exit::None;
    rays.Show(false);
    GetNode().SetActive(false);
}

// False when it is out.
bool BoonCard::MoveOut(double now, Pose& pose) const {
    const double t = now - leftAt;
    switch (exit) {
        case Exit::None: return true;
        case Exit::Dropped: {  // it falls below the table's edge
            // The fall speeds up with the square of time: after 0.15 s u is 0.5, so the card is 24
            // units down and half faded.
            const float u = float(t / DropSeconds);
            pose.y -= DropDistance * u * u;
            pose.alpha = pose.rays = 1 - u;
            return u < 1;
        }
        case Exit::Struck: {  // its scene plays over it
            pose.scale = LegendBoonFx::CardScale(float(t));
            // The card scales from its lower edge, so it is lifted by half of the lost height to
            // shrink about its middle. A height of 200 at scale 0.5 gives a lift of 50.
            pose.y += Size.y / 2 * (1 - pose.scale);
            if (goneAfter >= 0) return t < double(goneAfter);
            pose.alpha = pose.rays = pose.alpha * float(std::max(0.0, 1 - t / FadeSeconds));
            return t < FadeSeconds;
        }
        case Exit::Picked: {  // it jumps for joy, and shrinks to nothing
            // u stays at or below zero for the first 0.2 s, while the sine swells the card to 1.12
            // at 0.1 s and back to 1. Then it shrinks by the cube: halfway u is 0.5 and the scale
            // 0.875. It is gone after 0.36 s.
            const float u = float((t - PunchSeconds) / ShrinkSeconds);
            if (u <= 0) pose.scale = 1 + PunchScale * std::sin(Pi * float(t / PunchSeconds));
            else {
                pose.scale = 1 - u * u * u;
                pose.rays = 1 - u;
            }
            return u < 1;
        }
    }
    return false;
}

// --- In between ---

bool BoonCard::Animate(double now, float dt) {
    if (!GetNode().ActiveSelf()) return false;
    const bool popped = now >= popAt;
    // risen still holds the answer of the frame before, so the springs start one frame after the
    // pop.
    if (risen) {
        rise.Step(dt);
        fade.Step(dt);
    }
    risen = popped;
    group->blocksPointers = popped;

    // Until its pop the card waits at DealDepth, unseen and deaf to the pointer. Alpha is clamped
    // because a spring can overshoot.
    Pose pose{popped ? UiMotion::Snap(rise.Value) : DealDepth, popped ? Clamp01(fade.Value) : 0};
    // The bob waits until the rise has come to rest, so that the two movements don't add up. One
    // swing takes two seconds.
    if (live && popped && rise.Resting() && !UiMotion::Reduced())
        pose.y += UiMotion::Snap(Texel * std::sin(bobPhase + 2 * Pi * BobHz * float(now - popAt)));
    if (!MoveOut(now, pose)) {
        Clear();
        return false;
    }
    // The row's scale comes after MoveOut, which works with a card of scale 1, and before
    // TurnRays, which needs the final value.
    pose.scale *= BoonCardOverlay::CardScale();
    GetNode().SetLocalScale(pose.scale);
    GetNode().SetAnchoredPosition({baseX, BoonCardOverlay::CardBottom() + pose.y});
    group->SetAlpha(pose.alpha);
    ShowGlow(now, dt);
    Tilt(dt);
    if (def->rarity != BoonRarity::Common) SweepShine(now);
    if (Legendary() && rays.outer->EnabledSelf()) TurnRays(now, pose);
    return true;
}

// Light over its face: a little under the pointer, a flash when it is picked.
void BoonCard::ShowGlow(double now, float dt) {
    // A pressed card glows less than a hovered one, so the press reads as a dip. A card that has
    // left fades to no glow.
    glowing.Target = !live || !hovered ? 0 : pressed ? GlowPressed : GlowHovered;
    glowing.Step(dt);
    float flash = 0;
    const float t = float(now - leftAt);
    if (!GameSettings::ReduceFlashing()) {
        // The flash of a pick starts at 0.55 and is out after 0.32 s. The one of a struck card
        // starts at 0.35 and is out after about 0.06 s, when its scene takes over.
        if (exit == Exit::Picked) flash = FlashAlpha * std::max(0.f, 1 - t / float(FlashSeconds));
        if (exit == Exit::Struck) flash = 0.7f * std::max(0.f, 0.5f - 8 * t);
    }
    glow->SetColor(flash > 0 && exit == Exit::Picked ? FlashInk : Color::White());
    // The stronger of glow and flash counts, not their sum.
    glow->SetRenderAlpha(std::max(Clamp01(glowing.Value), flash));
}

// Its picture leans a texel towards the pointer.
void BoonCard::Tilt(float dt) {
    // Without a pointer the target is zero, so the springs carry the picture back instead of
    // jumping.
    const Vec2 lean = live && hovered ? Lean() : Vec2{};
    leanX.Target = lean.x;
    leanY.Target = lean.y;
    leanX.Step(dt);
    leanY.Step(dt);
    const Vec2 offset{UiMotion::Snap(leanX.Value), UiMotion::Snap(leanY.Value)};
    for (Node* picture : {&PixelIcon::Art(iconBox)->GetNode(), &corner->GetNode()}) picture->GetOrAdd<MotionOffset>()->Set(offset, 0, 0);
}

Vec2 BoonCard::Lean() const {
    Vec2 at;
    if (TouchBrushes::HoverGone() || !ScreenToLocal(GetNode(), PointerSource::ScreenPosition(), at)) return {};
    // The middle third of each axis is a dead zone. On a card 180 wide the picture leans sideways
    // only when the pointer is more than 30 from the centre. y is measured from the lower edge,
    // hence the shift by half the height.
    const auto side = [](float way, float still) { return way > still ? Texel : way < -still ? -Texel : 0; };
    return {side(at.x, Size.x / 6), side(at.y - Size.y / 2, Size.y / 6)};
}

// Once, a while after it came, a gleam runs over the band of a better card.
void BoonCard::SweepShine(double now) {
    const float u = float((now - shineAt) / ShineSeconds);
    // The band runs from x = -33 to Size.x - 3 in steps of a texel. left and right cut it a texel
    // inside the card's edges, so it grows in at one side and shrinks out at the other.
    const float x = Texel * Round(((Size.x + 30) * u - 33) / Texel), left = std::max(Texel, x), right = std::min(x + ShineWidth, Size.x - Texel);
    const bool seen = u >= 0 && u < 1 && right - left >= Texel;
    shine->SetEnabled(seen);
    if (seen) UiKit::Hang(shine->GetNode(), {0, 1}, {left, -Texel}, {right - left, 2 * Texel});
}

// --- Rays ---

BoonCard::Rays BoonCard::Rays::Make(Node* layer, const std::string& label) {
    const auto ray = [&](const char* name, float size) {
        Image* image = UiKit::MakeImage(layer, name + label, PixelRays::Get(), Color::White());
        image->GetNode().SetAnchor({0.5f, 0});
        image->GetNode().SetSizeDelta({size, size});
        image->SetEnabled(false);
        return image;
    };
    Image* inner = ray("RaysB", InnerRaySize);
    return {inner, ray("RaysA", RaySize)};
}

void BoonCard::Rays::Show(bool shown) const {
    for (Image* ray : {inner.Get(), outer.Get()}) {
        ray->SetEnabled(shown);
        // Alpha starts at zero, so rays that are switched on stay unseen until TurnRays gives them
        // a value. Before the pop age is negative, which keeps them at zero too.
        ray->SetRenderAlpha(0);
    }
}

// Two layers that turn against each other, white at first. They stay pale, so that they show on orange fruit too.
void BoonCard::TurnRays(double now, const Pose& pose) {
    // After one second the outer layer stands at -40 degrees and the inner one at 24 + 15 = 39.
    const float age = float(now - popAt), turn = UiMotion::Reduced() ? 0 : RaySpin * age;
    // The rays take a quarter of a second to reach full strength.
    const float alpha = GameSettings::ReduceFlashing() ? 0 : Clamp01(4 * age) * pose.rays;
    const Color ink = Lerp(Color::White(), BoonSystem::RarityColor(BoonRarity::Legendary), 0.3f * Clamp01(2 * age)).WithAlpha(1);
    const auto show = [&](Image& ray, float share, float angle) {
        ray.SetColor(ink);
        ray.SetRenderAlpha(share * alpha);
        // The rays hang in the light layer, whose middle is the field's, while baseX counts from
        // the middle of the screen. Subtracting RowCentre converts one into the other.
        ray.GetNode().SetAnchoredPosition({baseX - BoonCardOverlay::RowCentre(), BoonCardOverlay::CardBottom() + pose.y + Size.y / 2 * pose.scale});
        ray.GetNode().SetLocalScale(pose.scale);
        ray.GetNode().SetLocalAngle(angle);
    };
    show(*rays.outer, 1, -turn);
    show(*rays.inner, 1, 0.6f * turn + 15);
}

// --- Who may pick it: a click of the mouse, or a finger that came down on it after it was dealt ---

static int TouchOf(const PointerEvent& event) { return Platform::IsMobile() ? event.touch : 0; }

void BoonCard::PointerEnter(PointerEvent& event) {
    hovered = true;
    hoveredBy = event.touch;
}

void BoonCard::PointerExit(PointerEvent& event) {
    // When one finger goes, the hover passes to the one that still presses. If finger 1 presses,
    // finger 2 enters and then leaves, hoveredBy falls back to 1 and the card stays hovered.
    if (event.touch == pressedBy) pressedBy = 0;
    if (event.touch == hoveredBy) hoveredBy = pressedBy;
    if (hoveredBy == 0) hovered = pressed = false;
}

void BoonCard::PointerDown(PointerEvent& event) {
    pressed = event.button == 0;
    pressedBy = event.touch;
    // Noted when the finger comes down, because the tip may open during the press and the lift
    // must be judged by what was explained before.
    explained = BoonTip::Explained(*def);
    touchUpFrame = -1;
    // A finger that lands before the lock has run out is not registered. End then fails at its
    // lift, and the card is not picked.
    if (const int id = TouchOf(event); id > 0 && Time::Real() >= popAt + InputLock) touch.Begin(id);
}

void BoonCard::PointerUp(PointerEvent& event) {
    pressed = false;
    const int id = TouchOf(event);
    if (id < 1) return;
    // End stands first so that the finger is taken off the gate even when Reading refuses the
    // pick.
    touchMayPick = touch.End(id) && Reading::Takes(event, explained);
    touchUpFrame = Time::Frame();
}

void BoonCard::Chosen() {
    // A click in the frame of a lift belongs to that finger and needs its permission. Any other
    // click goes through as it is.
    const bool byTouch = touchUpFrame == Time::Frame();
    touchUpFrame = -1;
    if (!byTouch || touchMayPick) OnChosen();
}

void BoonCard::Disabled() {
    // A card that is switched off may miss the exit or the lift that would have cleared these, so
    // they are cleared here.
    hovered = pressed = false;
    pressedBy = 0;
    touch.Clear();
    touchUpFrame = -1;
}

} // namespace Marrowvane
