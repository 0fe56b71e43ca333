/*
 * Runs the bar of hit points: it builds the fill, the texts and the door chip, and turns the
 * fruit's events into motion and text. Frequent changes just set flags, which Update settles once
 * a frame before it passes the boons' state to the fill and advances it. A kill is noted in
 * OnLevelKilled and answered in OnLevelChanged, where the next fruit arrives; a kill banked by a
 * running wipe waits for OnChainBreak instead. `fruit` must be set before the component is
 * enabled.
 */
#include "hud/LevelHpBarController.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Device.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "hud/DoorChip.h"
#include "hud/HpBarFill.h"
#include "hud/KitchenStripController.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/KeepClear.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "progression/BoonSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

namespace {

constexpr float RewardGap = 3, RewardLine = 33, HoverExitMargin = 18;
constexpr Color RewardOutline{0.12f, 0.02f, 0.05f, 0.95f};

} // namespace

void LevelHpBarController::Created() {
    Instance = this;
    Node& bar = GetNode();
    // Hung lower by the name line and its margin, since the name stands above the node's own
    // rectangle.
    UiKit::Hang(bar, {0.5f, 1}, {UiScale::CentreShift(), -(nameTopMargin + NameLineHeight)}, {barWidth, BarHeight});
    group = bar.GetOrAdd<CanvasGroup>();
    BuildBody();
    BuildTexts();
    doorChip = bar.Add<DoorChip>();
    auto* readable = bar.Add<KeepClear>();
    // Name and reward lie outside the bar's rectangle, so the area to keep readable is widened by
    // hand.
    readable->above = NameLineHeight;
    readable->below = UiFonts::LineHeight(UiFonts::Fine());
    // Just a flag: FitName runs in the next Update.
    UiScale::InsetsChanged.Add(this, [this] { screenChanged = true; });
}

void LevelHpBarController::BuildBody() {
    // A node of its own, because Update shifts it with the fill's offset and the kick; the texts
    // hang on the bar itself and stay still.
    body = Node::CreateRect("Bar", &GetNode());
    body->Stretch();
    fill = GetNode().Add<HpBarFill>();
    fill->Build(body);
}

void LevelHpBarController::BuildTexts() {
    number.Build(&GetNode());
    nameText = MakeText("Name", TextRole::Small, TextAnchor::LowerLeft, Color::White(), TextOutline);
    nameText->GetNode().SetAnchor({0, 1});
    nameText->GetNode().SetPivot({0, 0});
    nameText->GetNode().SetSizeDelta({barWidth / 2, NameLineHeight});
    hpText = MakeText("Hp", TextRole::Number, TextAnchor::MiddleCenter, Color::White(), TextOutline);
    hpText->GetNode().Stretch(0, -UiMotion::Texel, 0, UiMotion::Texel);
    dpsText = MakeText("Dps", UiFonts::Fine(), TextAnchor::LowerRight, Color::White(), TextOutline);
    dpsText->SetText("0/s");
    dpsText->GetNode().SetAnchor({1, 1});
    dpsText->GetNode().SetPivot({1, 0});
    dpsText->GetNode().SetAnchoredPosition({-6, 0});
    dpsText->GetNode().SetSizeDelta({barWidth / 2, NameLineHeight});
    rewardText = MakeText("RewardText", UiFonts::Fine(), TextAnchor::MiddleCenter, KitchenStripController::JamColor, RewardOutline);
    rewardText->GetNode().SetAnchor({0.5f, 0});
    rewardText->GetNode().SetPivot({0.5f, 1});
    rewardText->GetNode().SetAnchoredPosition({0, -RewardGap});
    // Lets a long line reach 150 units past the bar at either end.
    rewardText->GetNode().SetSizeDelta({barWidth + 300, RewardLine});
}

Label* LevelHpBarController::MakeText(std::string name, TextRole role, TextAnchor anchor, Color color, Color outline) {
    Label* text = UiKit::MakeText(&GetNode(), {}, role, anchor, color);
    text->GetNode().name = std::move(name);
    UiFonts::Outline(text, outline, role);
    return text;
}

void LevelHpBarController::Enabled() {
    fruit->OnLevelChanged.Add(this, &LevelHpBarController::OnLevelChanged);
    fruit->OnHpChanged.Add(this, &LevelHpBarController::OnHpChanged);
    fruit->OnLevelKilled.Add(this, &LevelHpBarController::OnLevelKilled);
    number.Snap();
    RefreshTexts();
    Arrive(fruit->CurrentLevel(), false);
}

void LevelHpBarController::Disabled() {
    fruit->OnLevelChanged.Remove(this, &LevelHpBarController::OnLevelChanged);
    fruit->OnHpChanged.Remove(this, &LevelHpBarController::OnHpChanged);
    fruit->OnLevelKilled.Remove(this, &LevelHpBarController::OnLevelKilled);
    if (hookedSurface) hookedSurface->OnChainBreak.Remove(this, &LevelHpBarController::OnChainBreak);
    // Cleared so that Update hooks the surface again after the component is enabled anew.
    hookedSurface = nullptr;
}

// --- For others ---

Rect LevelHpBarController::Covered() const {
    const Rect bar = GetNode().WorldRect();
    // `unit` is pixels to one canvas unit. With the bar drawn at twice BarHeight it is 2, and a
    // reward 400 wide, if the widest of the three, covers 400 pixels on either side of the centre.
    const float unit = bar.height / BarHeight, half = std::max({barWidth, rewardWidth, doorChip->Width()}) / 2 * unit;
    const float below = std::max(BarHeight + underGap + RewardGap + RewardLine, DoorChipEnd());
    // Reaches up to the screen's top edge, so the name line is included.
    return Rect::FromEdges(bar.Centre().x - half, bar.Top() - below * unit, bar.Centre().x + half, float(Screen::Height()));
}

// Before the fill is built the plain fraction stands in for it.
float LevelHpBarController::ShownEdge() const { return fill ? fill->ShownEdge() : float(CurrentFraction()); }

void LevelHpBarController::SetUnderBarGap(float units) {
    if (Approximately(units, underGap)) return;
    underGap = units;
    rewardText->GetNode().SetAnchoredPosition({0, -(units + RewardGap)});
    doorChip->SetUnderBarGap(units);
}

float LevelHpBarController::DoorChipEnd() const { return doorChip ? doorChip->End() : 0; }

// --- The fruit ---

double LevelHpBarController::CurrentFraction() const { return fruit->MaxHp() > 0 ? Clamp01(fruit->CurrentHp() / fruit->MaxHp()) : 0; }

const LevelDef* LevelHpBarController::DisplayLevel() const {
    const LevelDef* uncovered = SurfaceRenderer::Instance ? SurfaceRenderer::Instance->ChainDisplayLevel() : nullptr;
    return uncovered ? uncovered : fruit->CurrentLevel();
}

void LevelHpBarController::OnHpChanged() {
    // The fill hears of each change at once, but the texts wait for Update, so many bites in one
    // frame cost one refresh.
    fill->Report(CurrentFraction());
    textsDirty = true;
}

// A kill that joins a running wipe leaves the bar alone until its turn comes.
void LevelHpBarController::OnLevelKilled() {
    // Asked at the moment of the kill and remembered, because OnLevelChanged has to treat this
    // same kill alike.
    bankedKill = SurfaceRenderer::Instance && SurfaceRenderer::Instance->WillBankKill();
    if (bankedKill) return;
    killPending = true;
    fill->Kill();
}

void LevelHpBarController::OnLevelChanged() {
    RefreshTexts();
    // A banked kill refreshes the texts and ends here; OnChainBreak later plays the kill and the
    // arrival. The exchange clears the flag, so it counts for one change.
    if (std::exchange(bankedKill, false)) return;
    // A kill of its own brings the next fruit in with motion. A change without a kill lands in the
    // other branch, where number and bar are set without it.
    if (std::exchange(killPending, false)) {
        namePopAt = Time::Real();
        Arrive(DisplayLevel(), true);
    } else {
        number.Snap();
        Arrive(fruit->CurrentLevel(), false);
    }
}

void LevelHpBarController::OnChainBreak(Vec2, float, const LevelDef*) {
    fill->Kill();
    namePopAt = Time::Real();
    textsDirty = true;
    // Asks for the level to display at this moment, which during a wipe may not be the fruit's
    // current one.
    Arrive(DisplayLevel(), true);
}

void LevelHpBarController::Arrive(const LevelDef* level, bool animate) {
    HpBarFill::Arrival arrival;
    arrival.fraction = float(CurrentFraction());
    // Without a level or a surface the style falls back to Raw.
    arrival.style = level && level->surface ? level->surface->style : SurfaceStyle::Raw;
    arrival.boss = level && level->isBoss && !CrepeDimension::Active();
    arrival.cracked = fruit->CrackedStart();
    fill->Arrive(arrival, animate);
}

void LevelHpBarController::TellSignals() {
    HpBarSignals::State state;
    if (!fruit->InPreview() && !fruit->SeedMode() && !fruit->HomewardReturn()) {
        // A multiplier of 1 changes nothing, so the threshold stays 0 and no tooth is drawn.
        if (BoonSystem::ExecuteMult != 1) state.threshold = BoonSystem::ExecuteThreshold;
        // With 1000 hit points and a threshold of 0.05 this holds from 50 down to just above 0,
        // and not once the kill is under way.
        state.armed = state.threshold > 0 && !fruit->IsKilling() && fruit->CurrentHp() > 0 && fruit->CurrentHp() <= fruit->MaxHp() * double(state.threshold);
        const double left = double(BoonSystem::FrenzySeconds) - (Time::Now() - fruit->LastKillTime());
        // The share of time left: 4 seconds of frenzy and a kill 1 second ago give 3 / 4 = 0.75.
        if (BoonSystem::FrenzyMult != 1 && BoonSystem::FrenzySeconds > 0 && left > 0) state.frenzy = float(left / double(BoonSystem::FrenzySeconds));
    }
    // Sent in every case: in a preview, seed mode or a return home the untouched state clears both
    // signals.
    fill->Signals(state);
}

void LevelHpBarController::Update() {
    // The surface may not exist yet when this component is enabled, so it is looked for until
    // found.
    if (!hookedSurface && SurfaceRenderer::Instance) {
        hookedSurface = SurfaceRenderer::Instance;
        hookedSurface->OnChainBreak.Add(this, &LevelHpBarController::OnChainBreak);
    }
    const double now = Time::Real();
    // Nobody tells of a boss's last blow until its zoom ends.
    if (const bool killing = fruit->IsKilling(); killing != std::exchange(bossFalls, killing) && killing) OnHpChanged();
    // Compared from frame to frame, so the reward line follows even if no event of the fruit comes
    // with the change.
    if (const bool rewards = !Homeward::NoRewards(); rewards != std::exchange(rewarded, rewards)) textsDirty = true;
    if (std::exchange(textsDirty, false)) RefreshTexts();
    if (std::exchange(screenChanged, false)) FitName();  // the panels stand elsewhere
    number.Tick(Time::RealDelta());
    RefreshDps(now);
    // Signals go in before the fill's Tick and the offset is read after it, so the body moves by
    // this frame's values.
    TellSignals();
    fill->Tick(Time::RealDelta());
    if (const Vec2 offset = fill->Offset() + CrepeSlam::BarKick(); offset != body->AnchoredPosition()) body->SetAnchoredPosition(offset);
    // Alpha hides the line without touching its text or `rewardWidth`.
    rewardText->SetRenderAlpha(CrepeSlam::CoversUnderBar() ? 0 : 1);
    PopName(now);
    FadeUnderPointer();
}

void LevelHpBarController::FadeUnderPointer() {
    Vec2 at;
    bool inside = !TouchBrushes::HoverGone() && ScreenToLocal(GetNode(), PointerSource::ScreenPosition(), at);
    if (inside) {
        // Once inside, the area is 18 units larger, so a pointer resting on the edge doesn't make
        // the bar flicker. With a pad of 10 it fades within 10 and comes back beyond 28.
        const float pad = hoverPadPixels + (hoverInside ? HoverExitMargin : 0);
        // Heights count from the bar's top edge: up over the name line, down past the bar and the
        // reward.
        inside = std::abs(at.x) <= barWidth / 2 + pad && at.y <= pad + NameLineHeight && at.y >= -(pad + RewardLine + BarHeight + RewardGap);
    }
    hoverInside = inside;
    const float target = inside ? hoverMinAlpha : 1, speed = target < hoverAlpha ? hoverFadeSpeed : hoverRestoreSpeed;
    hoverAlpha = MoveTowards(hoverAlpha, target, speed * Time::RealDelta());
    // The veil multiplies the hover's alpha, so at 1 it hides the bar wherever the pointer is.
    group->SetAlpha(hoverAlpha * (1 - Veiled));
}

} // namespace Marrowvane
