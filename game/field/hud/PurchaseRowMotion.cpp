// How a row feels: it glows under the pointer, sinks under the press, stamps when something is bought, and a band of light
// crosses it when it comes into reach.

#include "engine/canvas/Pointer.h"
#include "hud/PurchaseRow.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

// The glows and flashes are opacities of the hover overlay, the times are in seconds.
constexpr float HoverGlow = 0.13f, HoverGlowDim = 0.04f, PressGlow = 0.02f, FlashAlpha = 0.3f, CalmFlashAlpha = 0.12f, SlideTexels = 8,
                SweepSeconds = 0.3f, StampHold = 1 / 60.f;
constexpr Color FlashInk{1, 0.86f, 0.35f};

} // namespace

void PurchaseRow::CollectMotion() {
    // Hidden graphics are included, since coin, number and switch come and go later and must move
    // with the rest.
    for (Graphic* graphic : GetNode().AllInChildren<Graphic>(true)) motion.emplace_back(graphic->GetNode().GetOrAdd<MotionOffset>());
}

void PurchaseRow::Reveal(bool visible, bool animate) {
    if (GetNode().ActiveSelf() != visible) GetNode().SetActive(visible);
    if (!visible) return;
    // The row slides in once at most: everShown is set by the first showing, even one without
    // animation.
    if (animate && !everShown && !UiMotion::Off()) {
        slide = UiSpring(SpringPreset::Chew, SlideTexels * UiMotion::Texel);
        slide.Target = 0;
        // Update doesn't step the slide in this frame, so the row is seen at its starting point,
        // eight texels off, before it moves.
        kickFrame = Time::Frame();
        dirty = true;
        ApplyMotion();
    }
    everShown = true;
}

void PurchaseRow::PointerEnter(PointerEvent&) {
    hovered = true;
    Retarget();
}

void PurchaseRow::PointerExit(PointerEvent&) {
    // A press that leaves the row is over, so coming back with the button held doesn't sink it
    // again.
    hovered = pressed = false;
    Retarget();
}

void PurchaseRow::PointerDown(PointerEvent& event) {
    if (event.button != 0 || !button->Interactable()) return;
    // Drops the hover shift at once instead of letting it spring back, so the press answers
    // immediately.
    shift = UiSpring(SpringPreset::Snap);
    pressed = true;
    Retarget();
    ApplyMotion();
}

void PurchaseRow::PointerUp(PointerEvent& event) {
    if (event.button != 0) return;
    pressed = false;
    Retarget();
}

// Sets targets only; Update moves the springs towards them, woken by dirty. A live row under the
// pointer shifts by one texel and returns while pressed.
void PurchaseRow::Retarget() {
    const bool live = button->Interactable();
    if (!hovered) glow.Target = 0;
    else if (pressed) glow.Target = PressGlow;
    else glow.Target = live ? HoverGlow : HoverGlowDim;
    shift.Target = hovered && live && !pressed ? -UiMotion::Texel : 0;
    dirty = true;
}

void PurchaseRow::Punch() {
    ArmRoll();
    // The flash starts at full strength and fades to nothing. It stays when motion is off; only
    // the stamp is left out.
    flash = UiSpring(SpringPreset::Snap, GameSettings::ReduceFlashing() ? CalmFlashAlpha : FlashAlpha);
    flash.Target = 0;
    if (!UiMotion::Off()) {
        stamp = UiSpring(SpringPreset::Snap, -UiMotion::Texel);
        stampFrame = Time::Frame();
        stampAt = Time::Real();
    }
    dirty = true;
    ApplyMotion();
    ApplyOverlay();
}

void PurchaseRow::ApplyMotion() {
    const Vec2 offset{UiMotion::Snap(shift.Value) + UiMotion::Snap(slide.Value), UiMotion::Snap(stamp.Value)};
    // The springs are snapped before the comparison, so movement too small to change the snapped
    // offset doesn't touch the parts.
    if ((offset - appliedOffset).SqrLength() < 1e-10f) return;
    appliedOffset = offset;
    for (const auto& part : motion)
        if (part) part->SetOuter(offset);
}

void PurchaseRow::ApplyOverlay() {
    // The stronger of flash and glow sets the opacity; they don't add up. With a flash of 0.05 and
    // a glow of 0.13 the overlay is still gold, at 0.13.
    const Color ink = flash.Value > 0.004f ? FlashInk : Color::White();
    hover->SetColor(ink.WithAlpha(Clamp01(std::max(flash.Value, glow.Value))));
}

void PurchaseRow::Update() {
    // Fitting comes before the early return, as a row at rest may need it too. The title goes
    // first because it decides whether the count stands on the second line.
    if (fitDirty) {
        FitTitle();
        ShowProgress();
        line2Dirty = true;
    }
    if (line2Dirty) FitLine2();
    if (!dirty && !sweeping) return;

    ReleaseStamp();
    const float dt = UiMotion::FrameStep();
    if (kickFrame != Time::Frame()) slide.Step(dt);
    shift.Step(dt);
    if (stampFrame < 0) stamp.Step(dt);
    glow.Step(dt);
    flash.Step(dt);
    ApplyMotion();
    ApplyOverlay();
    if (sweeping) UpdateSweep(dt);
    // A held stamp keeps the row awake although its spring isn't stepped, or nothing would release
    // it.
    dirty = stampFrame >= 0 || !slide.Resting() || !shift.Resting() || !stamp.Resting() || !glow.Resting() || !flash.Resting();
}

// The stamp holds for at least one whole frame, so that it is seen.
void PurchaseRow::ReleaseStamp() {
    // Both conditions must hold: a later frame, and a sixtieth of a second gone by. At 240 frames
    // a second that is about four frames.
    if (stampFrame < 0 || stampFrame >= Time::Frame() || Time::Real() - stampAt < double(StampHold)) return;
    stamp.Target = 0;
    stampFrame = -1;
}

void PurchaseRow::Enabled() {
    // Keeps the next refresh from rolling its numbers, and shownAt holds back the sweep for a
    // while after the row appears.
    justShown = true;
    shownAt = Time::Real();
}

void PurchaseRow::Disabled() {
    hovered = pressed = false;
    glow = flash = shift = stamp = UiSpring(SpringPreset::Snap);
    slide = UiSpring(SpringPreset::Chew);
    stampFrame = -1;
    // There is no hover image before BuildButton has run, and the calls below need the parts. They
    // put everything back in place at once, with the springs already reset.
    if (!hover) return;
    StopSweep();
    ApplyMotion();
    ApplyOverlay();
    dirty = false;
}

// --- The band of light ---

void PurchaseRow::StartSweep() {
    sweepElapsed = 0;
    sweeping = true;
    sweepFrame = Time::Frame();
    UpdateSweep(0);
}

void PurchaseRow::UpdateSweep(float dt) {
    // The frame that started the sweep adds no time, so Update may run after StartSweep in the
    // same frame.
    if (sweepFrame != Time::Frame()) sweepElapsed += dt;
    const float t = sweepElapsed / SweepSeconds;
    if (t >= 1) return StopSweep();
    const float inner = GetNode().Size().x - 2 * Border;
    // The way is six texels longer than the row, so that the trailing band leaves it too. With 100
    // texels inside and half the time gone, lead is 53: the band covers 50 to 53, the trail 47 to
    // 48.
    const float lead = UiMotion::SnapDown(t * (inner + 6 * UiMotion::Texel));
    PlaceBand(sweep, lead - 3 * UiMotion::Texel, lead, inner);
    PlaceBand(sweepTrail, lead - 6 * UiMotion::Texel, lead - 5 * UiMotion::Texel, inner);
}

void PurchaseRow::PlaceBand(Image* band, float from, float to, float inner) {
    // Cut to the inside of the row; a band with nothing left there is hidden.
    from = std::max(from, 0.f);
    to = std::min(to, inner);
    Node& node = band->GetNode();
    if (node.ActiveSelf() != (to > from)) node.SetActive(to > from);
    if (to <= from) return;
    node.SetOffsetMin({from + Border, Border});
    node.SetOffsetMax({to + Border, -Border});
}

void PurchaseRow::StopSweep() {
    sweeping = false;
    sweep->GetNode().SetActive(false);
    sweepTrail->GetNode().SetActive(false);
}

} // namespace Marrowvane
