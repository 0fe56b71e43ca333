/*
 * Moves the camera to a remembered rest position plus a random offset that shrinks with time.
 * Begin starts or renews a shake, Step has to be called repeatedly to move it, and Stop restores
 * the rest position.
 */
#include "effects/CameraShake.h"

#include "engine/picture/Camera.h"
#include "platform/GameSettings.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

void CameraShake::Begin(float amplitude, float seconds, FxWeight weight) {
    amplitude *= GameSettings::ShakeMultiplier();
    if (!(amplitude > 0.0001f)) return;
    amplitude = fatigue.Tire(amplitude, weight);
    if (amplitude <= 0) return;

    if (!camera) camera = Camera::Main();
    // During a shake the position contains an offset, so the base is taken only at its start.
    if (camera && !shaking) base = camera->GetNode().Position();
    // A weaker shake doesn't lower a running peak, but it restarts the clock and sets its own
    // duration.
    peak = std::max(amplitude, shaking ? peak : 0);
    duration = std::max(seconds, 0.05f);
    start = Time::Real();
    shaking = true;
}

// A crowd that trembles flickers everywhere. Where flashes are reduced, it hardly does.
static float Calm() {
    constexpr float Least = 0.15f;
    return SurfaceRenderer::Instance ? Lerp(1.f, Least, SurfaceRenderer::Instance->Crowd().Now()) : 1;
}

void CameraShake::Step() {
    if (!shaking || !camera) return;
    const float t = float(Time::Real() - start) / duration;
    if (t >= 1) return Stop();
    // Halfway through, a quarter of the peak is left.
    offset = Random::InUnitDisc() * (peak * (1 - t) * (1 - t) * Calm());
    camera->GetNode().SetPosition(base + Vec3(offset));
}

void CameraShake::Stop() {
    if (shaking && camera) camera->GetNode().SetPosition(base);
    offset = {};
    shaking = false;
}

} // namespace Marrowvane
