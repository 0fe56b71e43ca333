// How large a finger is on this screen.

#include "input/TouchBrushes.h"

#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "effects/BossZoomFx.h"
#include "progression/SkillTreeSystem.h"

namespace Marrowvane {
namespace {

constexpr float MmPerInch = 25.4f;

// UpdateScale fills this each frame. The values here answer whoever asks before its first run.
struct Scale {
    float unitsPerMm = 0.154f, pixelsPerMm = 18, fingerRadius = 0.69f, delta = 0, hitRadius = 0.69f;
    bool circle = false;
};
Scale scale;

// A density of 1 or less counts as not told and is replaced by the estimate from the screen's
// size.
float DensityOf(float dpi, int width, int height) { return dpi > 1 ? dpi : TouchBrushes::FallbackDpi(width, height); }

} // namespace

float TouchBrushes::UnitsPerMmFor(float halfHeight, int pixelHeight, float dpi, int screenW, int screenH) {
    // World units per pixel times pixels per millimetre. A half height of 5 on 1080 pixels at 254
    // dpi gives 10 / 1080 * 10, about 0.093. The lower bound of 1 keeps an empty picture from
    // dividing by zero.
    return 2 * halfHeight / float(std::max(1, pixelHeight)) * (DensityOf(dpi, screenW, screenH) / MmPerInch);
}

void TouchBrushes::UpdateScale() {
    const Camera* camera = Camera::Main();
    const int width = Screen::Width(), height = Screen::Height();
    // Zoom is a divisor below, hence its lower bound.
    const float halfHeight = camera ? camera->halfHeight : 5, zoom = std::max(BossZoomFx::ZoomFactor(camera), 1e-4f);
    const int pixelHeight = camera ? RoundToInt(camera->PixelRect().height) : height;
    scale.unitsPerMm = UnitsPerMmFor(halfHeight, pixelHeight, Screen::Density(), width, height);
    scale.pixelsPerMm = DensityOf(Screen::Density(), width, height) / MmPerInch;
    scale.fingerRadius = Tune.fingerMm * scale.unitsPerMm;

    // The ring grows by what is missing to its least size. The boss' zoom doesn't change that.
    constexpr float BaseClickRadius = 0.3f;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    // Dividing by the zoom gives the units per millimetre of the view at rest. Only the ring's
    // growth uses it; the finger's radius follows the zoomed view.
    const float restUnitsPerMm = UnitsPerMmFor(halfHeight / zoom, pixelHeight, Screen::Density(), width, height);
    // At 0.1 units per millimetre a ring of 7 mm needs 0.7, so 0.4 is added to the base of 0.3. A
    // ring already large enough gets 0.
    scale.delta = DeltaUnits(restUnitsPerMm, Tune.ringMm, BaseClickRadius);
    if (Redesign() && tree && tree->CircleNodeOwned()) scale.delta += std::max(0.f, Tune.ringNodeMm) * restUnitsPerMm;
    scale.circle = tree && tree->CursorCircleUnlocked();
    // The circle is set only when there is a tree, so the pointer is valid in that branch.
    scale.hitRadius = scale.circle ? tree->ClickRadius() + scale.delta : scale.fingerRadius;
}

float TouchBrushes::UnitsPerMm() { return scale.unitsPerMm; }
float TouchBrushes::PixelsPerMm() { return scale.pixelsPerMm; }
// Gives 0 instead of a huge number when the scale is next to nothing.
float TouchBrushes::MmPerUnit() { return scale.unitsPerMm > 1e-5f ? 1 / scale.unitsPerMm : 0; }
float TouchBrushes::FingerRadius() { return scale.fingerRadius; }
float TouchBrushes::Delta() { return scale.delta; }
float TouchBrushes::HitRadius() { return scale.hitRadius; }
bool TouchBrushes::Circle() { return scale.circle; }

int TouchBrushes::CircleNodeRingPercent() { return RoundToInt(std::max(0.f, Tune.ringNodeMm) / std::max(0.1f, Tune.ringMm) * 100); }

// The values fill the marks by position alone, so a new setting needs its mark and its argument at
// the same place in both lists.
std::string TouchTuning::Summary() const {
    const auto number = [](float value) { return Text::Number(double(value), "0.##"); };
    return fmt::format("n{} rc{} ring{} hz{} hg{} tap{}/{} rim{} lift{} hs{} eg{} cr{} cm{} ti{} v{} d{} tr{} rn{}", fingers,
                       number(fingerMm), number(ringMm), Text::Number(double(hapticMs), "0"), Text::Number(double(hapticGain), "0.#"),
                       number(tapSeconds), number(tapMm), int(rimPoke), number(liftMm), hapticStyle, int(edgeGuard), int(redesign),
                       cursorMode, number(idleWait), number(driftSpeed), number(driftDistance), number(driftRest), number(ringNodeMm));
}

} // namespace Marrowvane
