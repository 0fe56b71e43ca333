/*
 * Emits single glints at random places in the playfield, at a rate set by the surface style, the
 * tier and the motion setting. Update keeps the time of the next glint and Emit makes one; the
 * wait is drawn anew after each, so they don't fall into a beat.
 */
#include "effects/SurfaceGleams.h"

#include "platform/GameSettings.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = -880;

// A second, in the liveliest look.
float RateOf(SurfaceStyle style) {
    switch (style) {
        using enum SurfaceStyle;
        case Tanghulu: case Glass: return 0.5f;
        case Frozen: return 0.6f;
        case Gilded: return 1.4f;
        case Crystal: case Cosmic: return 0.8f;
        case Jelly: return 0.3f;
        case Nacre: return 0.7f;
        case Soda: return 0.25f;
        case Stained: return 0.4f;
        case Crepe: return 0.35f;
        default: return 0;
    }
}

Color ColorOf(SurfaceStyle style, const SurfaceTier& tier) {
    const bool vivid = tier.vividPalette;
    const float alpha = vivid ? 1 : 0.9f;
    // Only crystal takes a random hue. It stays pale: a vivid tier with a whiteFlash of 0.5 gets a
    // saturation of 0.25.
    if (style == SurfaceStyle::Crystal) return Color::FromHsv(Random::Value(), vivid ? 0.2f + 0.1f * Clamp01(tier.whiteFlash) : 0.18f, 1).WithAlpha(alpha);
    if (style == SurfaceStyle::Gilded) return vivid ? Color{1, 0.93f, 0.7f, alpha} : Color{1, 0.95f, 0.8f, alpha};
    return vivid ? Color{1, 1, 1, alpha} : Color{1, 0.98f, 0.94f, alpha};
}

} // namespace

void SurfaceGleams::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &SurfaceGleams::ClearAll);
    gleams = layers.Add(GetNode(), {"Gleams", SortingOrder, 16}, FxArt::Gleam());
}

void SurfaceGleams::ClearAll() {
    layers.Clear();
    // Without this a wait from before the reset would carry over.
    next = Time::Real();
}

void SurfaceGleams::Update() {
    constexpr float MotionFactors[] = {1, 0.5f, 0};
    const double now = Time::Real();
    const SurfaceTier& tier = SurfaceTier::Current();
    // Motion 0 gives the full rate, 1 half of it and 2 none; the clamp keeps other values inside
    // the table.
    const float rate = tier.gleam * RateOf(LevelController::StyleNow()) * MotionFactors[Clamp(GameSettings::Motion(), 0, 2)];
    // What was missed meanwhile isn't made up for.
    if (rate <= 0 || Time::Scale() <= 0) next = std::max(next, now);
    else if (now >= next) {
        // The branch above has ruled out a rate of zero. At a rate of 1.4 in a vivid tier the wait
        // is 0.5 to about 1.07 seconds.
        next = now + double((tier.vividPalette ? Random::Range(0.7f, 1.5f) : Random::Range(0.8f, 1.6f)) / rate);
        Emit();
    }
}

void SurfaceGleams::Emit() {
    const SurfaceTier& tier = SurfaceTier::Current();
    const Rect field = PlayfieldBounds::PlayfieldRect.Grown(-0.1f);
    const float x = Random::Range(field.Left(), field.Right());
    // The painted gleam is 7 texels wide, so at this size its texels match the field's, and
    // OnTexel puts its middle on one of them.
    const float size = 7 / FxArt::PixelsPerUnit;
    gleams->Emit({.position = FxArt::OnTexel({x, Random::Range(field.Bottom(), field.Top())}),
                  .life = tier.vividPalette ? 0.7f : 0.75f,
                  .size = {size, size},
                  .color = ColorOf(LevelController::StyleNow(), tier)});
}

} // namespace Marrowvane
