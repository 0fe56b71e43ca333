#include "hud/LevelNumber.h"

#include "hud/LevelHpBarController.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr Color Ink{0.62f, 0.93f, 1};
constexpr float Kick = 220, LeastLift = 6, MostLift = 15, FullHeat = 8;

} // namespace

void LevelNumber::Build(Node* bar) {
    text = UiKit::MakeText(bar, {}, TextRole::Small, TextAnchor::LowerLeft, Ink);
    UiFonts::Outline(text, LevelHpBarController::TextOutline, TextRole::Small);
    Node& node = text->GetNode();
    node.name = "LevelNumber";
    node.SetAnchor({0, 1});
    node.SetPivot({0, 0});
    node.SetAnchoredPosition({Left, 0});
    text->SetEnabled(false);
}

// Its room is that of the widest number with as many digits, so that the name beside it stands still.
bool LevelNumber::SetTarget(int level) {
    target = level;
    const std::string widest = level < 1 ? "" : std::string(std::to_string(level).size(), '8');
    if (int(widest.size()) == digits) return false;
    digits = int(widest.size());
    const float room = widest.empty() ? 0 : UiMotion::SnapUp(text->Measure(Loc::F("level.number", widest)).x);
    text->GetNode().SetSizeDelta({std::max(room, 1.f), LevelHpBarController::NameLineHeight});
    width = digits > 0 ? room + Gap : 0;
    return true;
}

void LevelNumber::Tick(float dt) {
    if (text->EnabledSelf() != (target > 0)) text->SetEnabled(target > 0);
    if (target < 1) {
        shown = -1;
        snap = true;
        return;
    }
    heat *= std::exp(-dt / 0.35f);
    roll.Target = float(target);
    if (std::exchange(snap, false) || shown < 0) {
        roll.SnapToTarget();
        lift.SnapToTarget();
        flash.SnapToTarget();
    } else if (std::abs(roll.Value - roll.Target) <= 1.01f) {
        roll.SnapToTarget();  // a single level never rolls
    } else {
        roll.Step(dt);
    }
    if (const int next = RoundToInt(roll.Value); next != shown) Write(next);
    MoveAndColor(dt);
}

void LevelNumber::Write(int level) {
    const int steps = shown < 0 ? 0 : std::abs(level - shown);
    shown = level;
    text->SetText(Loc::F("level.number", level));
    if (steps == 0) return;
    heat += float(steps);
    lift.Kick(Kick * (1 - 0.4f * Clamp01(heat / FullHeat)) * UiMotion::Impulse(true));
    flash = UiSpring(SpringPreset::Snap, 1);
    flash.Target = 0;
    jitter = -jitter;
}

void LevelNumber::MoveAndColor(float dt) {
    const float hot = Clamp01(heat / FullHeat), highest = LeastLift + (MostLift - LeastLift) * hot;
    lift.Step(dt);
    if (lift.Value > highest) {
        lift.Value = highest;
        lift.Velocity = std::min(lift.Velocity, 0.f);
    }
    lift.Value = std::max(lift.Value, -UiMotion::Texel);
    const bool shakes = hot >= 0.15f && !UiMotion::Reduced() && !lift.Resting() && jitter <= 0;
    const Vec2 place{Left - (shakes ? UiMotion::Texel * Round(1 + hot) : 0), UiMotion::Snap(lift.Value)};
    if ((place - text->GetNode().AnchoredPosition()).SqrLength() > 1e-10f) text->GetNode().SetAnchoredPosition(place);

    flash.Step(dt);
    const float white = GameSettings::ReduceFlashing() ? 0 : Clamp01(std::max(flash.Value, 0.8f * hot));
    text->SetColor(Color32(Lerp(Ink, Color::White(), white < 1 / 255.f ? 0 : white)));
}

} // namespace Marrowvane
