// How a node of the skill tree shows its state, and how it moves.

#include "ascension/tree/SkillTreeNodeView.h"

#include "engine/canvas/Pointer.h"
#include "audio/AudioPool.h"
#include "hud/KitchenStripController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"
#include "progression/SkillTreeDef.h"

namespace Marrowvane {

namespace {

constexpr float DenySeconds = 0.28f, PunchSeconds = 0.32f, SproutStagger = 0.06f, BreathSeconds = 1.4f, BreathCycles = 6;
constexpr Color PlateAffordable{0.13f, 0.3f, 0.25f}, PlatePoor{0.1f, 0.13f, 0.15f}, FramePoor{0.34f, 0.4f, 0.42f}, FrameMaxed{1, 0.8f, 0.28f};
constexpr float PoorIconAlpha = 0.5f;

struct Look { Color plate, frame, icon; };
Look LookOf(TreeNodeState state) {
    switch (state) {
        case TreeNodeState::Adjacent: return {{0.18f, 0.16f, 0.15f}, {0.32f, 0.3f, 0.27f}, Color::White().WithAlpha(0.45f)};
        case TreeNodeState::Maxed: return {{0.32f, 0.27f, 0.16f}, FrameMaxed, Color::White()};
        case TreeNodeState::Past: return {{0.17f, 0.15f, 0.12f}, {0.55f, 0.46f, 0.3f}, Color::White().WithAlpha(0.9f)};
        default: return {{0.15f, 0.22f, 0.25f}, {0.52f, 0.64f, 0.66f}, Color::White()};
    }
}

// Nodes that appear in one frame begin one after the other.
struct { std::int64_t frame = -1; int count = 0; } sprouts;

float Since(double start, double now) { return float(now - start); }

} // namespace

// --- What it is told ---

void SkillTreeNodeView::Refresh(State newState, int newLevel, bool sproutOk) {
    const bool changed = !known || newState != state || newLevel != level;
    const bool appears = known && state == State::Hidden && newState != State::Hidden;
    known = true;
    state = newState;
    level = newLevel;
    if (state != State::Hidden && !body) BuildLooks();
    GetNode().SetActive(state != State::Hidden);
    if (appears && sproutOk && state != State::Past) StartSprout();
    if (!changed || state == State::Hidden) return;

    restApplied = false;
    const bool dashed = state == State::Adjacent;
    frame->SetSprite(dashed ? PixelSprites::SocketDashed() : PixelSprites::Socket());
    frame->SetType(dashed ? Image::Type::Tiled : Image::Type::Sliced);
    frame->SetHollow(dashed);
    const Look look = LookOf(state);
    plate->SetColor(look.plate);
    frame->SetColor(look.frame);
    frameTint = look.frame;
    SetIconTint(look.icon);
    if (star) star->GetNode().SetActive(state != State::Past && level == 0);
}

void SkillTreeNodeView::SetAffordable(bool value, bool visualNext, double progress) {
    if (!body) return;
    value = value && state == State::Open;
    if (value != affordable) {
        if (value) affordableSince = Time::Real();
        restApplied = false;
    }
    affordable = value;
    buyDot->GetNode().SetActive(value);
    if (state != State::Open) return;
    if (value) buyDot->SetColor(visualNext ? UiKit::EffectInk : FrameAffordable);
    frameTint = value ? FrameAffordable : FramePoor;
    plate->SetColor(value ? PlateAffordable : PlatePoor);
    SetIconTint(Color::White().WithAlpha(value ? 1 : PoorIconAlpha));
    if (!value) FillGauge(progress);
}

// Grows in whole texels inside a border of one.
void SkillTreeNodeView::FillGauge(double progress) {
    if (!gauge) BuildGauge();
    const float ratio = Clamp01(float(progress));
    if (Approximately(ratio, gaugeRatio)) return;
    gaugeRatio = ratio;
    const float room = gauge->GetNode().Size().x - 2 * UiMotion::Texel, width = UiMotion::SnapDown(ratio * room);
    gaugeFill->GetNode().SetSizeDelta({ratio > 0 ? std::max(width, UiMotion::Texel) : 0, 6});
}

void SkillTreeNodeView::SetIconTint(Color tint) {
    for (const auto& part : icon) part->SetColor(tint);
}

void SkillTreeNodeView::SetHovered(bool value) {
    hovered = value;
    if (bracket) bracket->GetNode().SetActive(value);
    RetargetLift();
}

void SkillTreeNodeView::RetargetLift() {
    lift.Target = pressed ? -3 : hovered ? 6 : 0;
    glow.Target = hovered && !pressed ? 1 : 0;
    restApplied = false;
}

void SkillTreeNodeView::Punch(float delay) {
    if (!punchAt) punchAt = Time::Real() + double(std::max(0.f, delay));
}

void SkillTreeNodeView::Deny(bool strong) {
    denyStart = Time::Real();
    denyAmplitude = strong ? 6 : 3;
}

// --- Appearing ---

void SkillTreeNodeView::StartSprout() {
    if (sprouts.frame != Time::Frame()) sprouts = {Time::Frame(), 0};
    sproutStart = Time::Real() + double(SproutStagger * float(sprouts.count++));
    sproutQueued = sprouting = true;
    sproutSounded = restApplied = false;
    sproutSpring = UiSpring(SpringPreset::Pop);
    sproutSpring.Target = 1;
    SetScale(0, 1);
}

void SkillTreeNodeView::SetSproutDelay(float delay) {
    sproutStart = Time::Real() + double(std::max(0.f, delay));
    sproutQueued = false;
}

void SkillTreeNodeView::SetScale(float bodyScale, float rest) {
    if (std::abs(body->LocalScale().x - bodyScale) > 0.0005f) body->SetLocalScale(bodyScale);
    shadow->SetEnabled(bodyScale > 0.1f);
    if (std::abs(shadow->GetNode().LocalScale().x - rest) > 0.0005f) shadow->GetNode().SetLocalScale(rest);
}

// --- A frame ---

bool SkillTreeNodeView::Breathing(double now) const {
    return affordable && !UiMotion::Reduced() && Since(affordableSince, now) < BreathSeconds * BreathCycles;
}

bool SkillTreeNodeView::Idle(double now) const {
    return !Breathing(now) && !hovered && !pressed && lift.Resting() && glow.Resting() && juice.Resting() && !punchAt
        && Since(punchStart, now) >= PunchSeconds && !sprouting && Since(denyStart, now) >= DenySeconds;
}

void SkillTreeNodeView::Update() {
    if (!body) return;
    const double now = Time::Real();
    const bool idle = Idle(now);
    if (idle && restApplied) return;
    restApplied = idle;
    const float dt = UiMotion::FrameStep();
    if (punchAt && now >= *punchAt) FirePunch(now);
    else juice.Step(dt);
    lift.Step(dt);
    glow.Step(dt);
    ApplyPunch();
    ApplyFrameColor(now);
    ApplySparks(now);
    ApplyScale(now, dt);
    ApplyPlace(now);
}

void SkillTreeNodeView::FirePunch(double now) {
    punchAt.reset();
    juice = UiSpring(SpringPreset::Juice);
    juice.Value = UiMotion::Off() ? 0 : UiMotion::Impulse(true);
    punchStart = now;
    kickSign = -kickSign;
    UiMotion::ClaimProtagonist(0.5f);
}

void SkillTreeNodeView::ApplyPunch() {
    const float squash = UiMotion::Snap(juice.Value * 6), kick = UiMotion::Snap(juice.Value * 4.2f * kickSign);
    plateFx->Set({}, squash, 0, squash);
    frameFx->Set({}, squash, 0, squash);
    for (const auto& part : iconFx) part->Set({kick, 0}, 0, 0);
}

void SkillTreeNodeView::ApplyFrameColor(double now) {
    Color base = state == State::Maxed ? FrameMaxed : affordable ? FrameAffordable : frameTint;
    if (Breathing(now)) base = Lerp(base, Color::White(), (0.5f - 0.5f * std::cos(2 * Pi * Since(affordableSince, now) / BreathSeconds)) * 0.3f);
    const float punch = Since(punchStart, now) / PunchSeconds;
    const float flash = punch < 1 ? (1 - punch) * (GameSettings::ReduceFlashing() ? 0.3f : 0.85f) : 0;
    frame->SetColor(Lerp(base, Color::White(), Clamp01(std::max(flash, glow.Value * 0.24f))));
}

// Four specks of jam fly out of the corners.
void SkillTreeNodeView::ApplySparks(double now) {
    const float punch = Since(punchStart, now) / PunchSeconds;
    const bool fly = punch < 1 && !UiMotion::Off();
    if (fly && !sparks[0]) BuildSparks();
    if (!sparks[0]) return;
    const float radius = 30 * punch + 0.55f * size, diagonal = UiMotion::Snap(radius * std::sqrt(0.5f));
    for (std::size_t i = 0; i < sparks.size(); ++i) {
        sparks[i]->SetEnabled(fly);
        if (!fly) continue;
        sparks[i]->GetNode().SetAnchoredPosition({i == 0 || i == 3 ? diagonal : -diagonal, i < 2 ? diagonal : -diagonal});
        sparks[i]->SetColor(KitchenStripController::JamColor.WithAlpha(1 - punch));
    }
}

void SkillTreeNodeView::ApplyScale(double now, float dt) {
    const float rest = state == State::Past ? PastScale : 1;
    if (!sprouting) return SetScale(rest, rest);
    if (now < sproutStart) return SetScale(0, rest);
    if (!sproutSounded && AudioPool::Instance) AudioPool::Instance->PlaySprout();
    sproutSounded = true;
    SetScale(rest * std::max(0.f, sproutSpring.Step(dt)), rest);
    sprouting = !sproutSpring.Resting();
}

void SkillTreeNodeView::ApplyPlace(double now) {
    const float deny = Since(denyStart, now) / DenySeconds;
    const float wobble = deny < 1 ? UiMotion::Snap((1 - deny) * std::sin(4 * Pi * deny) * denyAmplitude) : 0;
    const Vec2 place{wobble, UiMotion::Snap(lift.Value)};
    if (body->AnchoredPosition() != place) body->SetAnchoredPosition(place);
}

// Hidden, or its whole window closed: it will stand at rest when it is seen again.
void SkillTreeNodeView::Disabled() {
    pressed = sprouting = false;
    sproutStart = denyStart = punchStart = Time::LongAgo;
    punchAt.reset();
    lift = UiSpring(SpringPreset::Pop);
    glow = UiSpring(SpringPreset::Snap);
    juice = UiSpring(SpringPreset::Juice);
    if (hovered) SetHovered(false);
    restApplied = false;
    if (body) {
        ApplyPunch();
        const float rest = state == State::Past ? PastScale : 1;
        SetScale(rest, rest);
        body->SetAnchoredPosition({});
    }
    OnHoverExit(this);
}

// --- Pointers ---

int SkillTreeNodeView::TouchIdOf(const PointerEvent& event) { return event.touch > 0 ? event.touch : -1; }

void SkillTreeNodeView::PointerClick(PointerEvent& event) {
    if (event.button != 0 || event.wasDragged) return;
    eventTouchId = TouchIdOf(event);
    OnClicked(this);
}

void SkillTreeNodeView::PointerDown(PointerEvent& event) {
    if (event.button != 0) return;
    pressed = true;
    RetargetLift();
    lift.SnapToTarget();  // it sinks at once; only the release springs
    eventTouchId = TouchIdOf(event);
    OnPressed(this);
}

void SkillTreeNodeView::PointerUp(PointerEvent&) {
    pressed = false;
    RetargetLift();
}

void SkillTreeNodeView::PointerEnter(PointerEvent&) { OnHoverEnter(this); }

void SkillTreeNodeView::PointerExit(PointerEvent&) {
    pressed = false;
    RetargetLift();
    OnHoverExit(this);
}

} // namespace Marrowvane
