/*
 * Throws bits in the colours of the current surface, a few for a landing and a planned wave for a
 * kill. Both paths need a good colour reading first and do nothing when the effect setting is
 * zero; a run reset drops planned and flying bits alike.
 */
#include "effects/SurfaceDebris.h"

#include "effects/LandingDebris.h"
#include "platform/FieldScale.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

void SurfaceDebris::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &SurfaceDebris::ClearNow);
    bits.Build(GetNode());
}

void SurfaceDebris::ClearNow() {
    kills.Clear();
    bits.Clear();
}

bool SurfaceDebris::ReadColors() {
    // Landings of one frame share a reading. A failed one isn't noted, so the next call tries
    // again.
    if (readFrame == Time::Frame()) return true;
    if (!colors.Read()) return false;
    readFrame = Time::Frame();
    return true;
}

void SurfaceDebris::Landing(Vec2 at, float intensity) {
    if (LevelController::Instance && LevelController::Instance->SeedMode()) return;
    const float hard = Clamp01(intensity), density = Clamp01(IntensityDirector::Density());
    if (SurfaceRenderer* renderer = SurfaceRenderer::Instance; renderer && renderer->CurrentStyle() == SurfaceStyle::Jelly && (hard > 0.12f || density < 0.3f))
        renderer->PushRipple(at, (0.8f * hard + 0.5f) / (2.5f * density + 1));
    // In a storm most landings throw nothing: their bits would bury what lands.
    constexpr float Storm = 300;
    // The chance to skip grows with the number of bits from landings: at 150 about half are
    // skipped, from 300 on practically all.
    if (Random::Value() * Storm < float(bits.FromLandings())) return;
    if (!(GameSettings::EffectMultiplier() > 0) || !ReadColors()) return;
    bits.ofKill = false;
    bits.pace = FieldScale::Value();
    LandingDebris(bits, colors, at, hard).Throw();
}

void SurfaceDebris::Kill(Vec2 origin, float delay, bool rapid, float speed) {
    readFrame = -1;  // the fruit may be another one by now
    if (GameSettings::EffectMultiplier() > 0 && ReadColors()) kills.Plan(colors, origin, delay, rapid, speed);
}

} // namespace Marrowvane
