#include "title/menu/TitleButtonFeel.h"

namespace Marrowvane {

TitleButtonFeel* TitleButtonFeel::Attach(Node* node) {
    auto* feel = node->GetOrAdd<TitleButtonFeel>();
    feel->Collect();
    return feel;
}

void TitleButtonFeel::Collect() {
    Shade(false);
    control = Get<Button>();
    targets.clear();
    plates.clear();
    for (Graphic* graphic : GetNode().AllInChildren<Graphic>(true)) {
        if (&graphic->GetNode() == &GetNode()) continue;
        auto* motion = graphic->GetNode().GetOrAdd<MotionOffset>();
        targets.push_back(motion);
        if (!motion->IsText()) plates.push_back({graphic, graphic->GetColor()});
    }
    dirty = true;
}

void TitleButtonFeel::Retarget() {
    const bool live = Live(), down = live && pressed, over = live && hover && !pressed;
    glow.Target = over ? HoverBrighten : 0;
    lift.Target = (down ? -PressSink : over ? HoverLift : 0) * Pixel;
    Shade(pressed);
    dirty = true;
}

void TitleButtonFeel::Land() {
    lift.SnapToTarget();
    glow.SnapToTarget();
}

void TitleButtonFeel::Clicked() {
    glow.Value = ClickFlash;
    glow.Velocity = 0;
}

void TitleButtonFeel::Shade(bool on) {
    if (shaded == on) return;
    shaded = on;
    const float dark = on ? PressShade : 1;
    for (const Plate& plate : plates)
        if (plate.graphic) plate.graphic->SetColor(plate.color * Color{dark, dark, dark});
}

void TitleButtonFeel::Update() {
    if (hover && lift.Target != 0 && !Live()) Retarget();
    if (!dirty) return;
    lift.Step(Time::RealDelta());
    glow.Step(Time::RealDelta());
    Apply();
    dirty = !(lift.Resting() && glow.Resting());
}

void TitleButtonFeel::Apply() {
    const Vec2 up{0, RoundHalfUp(lift.Value / Pixel) * Pixel};
    for (const auto& target : targets)
        if (target) target->Set(up, 0, target->IsText() ? 0 : Clamp01(glow.Value));
}

void TitleButtonFeel::Disabled() {
    hover = pressed = false;
    Shade(false);
    lift = UiSpring(SpringPreset::Pop);
    glow = UiSpring(SpringPreset::Snap);
    Apply();
}

} // namespace Marrowvane
