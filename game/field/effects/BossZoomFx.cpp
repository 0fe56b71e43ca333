/*
 * Holds back a boss's explosion until the camera has zoomed out, then runs it and zooms home. Play
 * stores the callback and picks the course by the real time since the last explosion. Update then
 * steps through Out, Hold and In, or through Punch alone, and Finish puts the camera back. Out and
 * Hold run on real time while this object holds a pause on TimeDirector, so leaving them must go
 * through Resume.
 */
#include "effects/BossZoomFx.h"

#include "engine/core/Ease.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

constexpr float FastSeconds = 4, FullSeconds = 20;  // since the last boss: only a nudge, the whole zoom
constexpr float LeastTiming = 0.3f, LeastAmplitude = 0.35f, QuickestIn = 0.25f;
constexpr float PunchOutwards = 0.05f, PunchIn = 0.05f, PunchOut = 0.15f, MobileZoomOut = 1.4f;

constexpr Vec2 WidestView{28, 16};  // farther away a boss would be lost in it

// The view stays on the fruit.
float WithinFruit(float size, float rest, const Camera& camera) {
    const SurfaceRenderer* surface = SurfaceRenderer::Instance;
    if (!surface) return size;
    const Vec2 half = Vec2{std::min(surface->quadSize.x, WidestView.x), std::min(surface->quadSize.y, WidestView.y)} / 2;
    // With a surface of 28 by 16 or more and an aspect of 16:9, the width allows 14 / 1.78 =
    // 7.875, less than the 8 of the height, so the limit is 7.825. The outer max keeps the range
    // valid when the camera rests beyond that limit.
    return Clamp(size, rest, std::max(rest, std::min(half.y, half.x / std::max(camera.Aspect(), 0.01f)) - 0.05f));
}

} // namespace

void BossZoomFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &BossZoomFx::Cancel);
    UiScale::CameraMoves.Add(this, &BossZoomFx::MoveBaseSize);
}

void BossZoomFx::Play(std::function<void()> explode, bool firstSight) {
    if (IsPlaying() || !ActiveAndEnabled() || !Camera::Main()) {
        lastExplosion = Time::Real();
        return explode();
    }
    explosion = std::move(explode);
    camera = Camera::Main();
    baseSize = camera->halfHeight;
    const float since = float(std::min(Time::Real() - lastExplosion, 1e6));
    if (since <= FastSeconds && !firstSight) {
        Begin(Phase::Punch);
        return Explode();
    }
    // 12 seconds after the last one, whole is 0.5: timing 0.65, amplitude 0.675, and with the
    // default of 0.4 the way in takes 0.325 seconds.
    const float whole = firstSight ? 1 : SmoothStep(0, 1, (since - FastSeconds) / (FullSeconds - FastSeconds));
    BeginZoom(Lerp(LeastTiming, 1.f, whole), Lerp(QuickestIn, zoomInSeconds, whole), Lerp(LeastAmplitude, 1.f, whole));
}

void BossZoomFx::BeginZoom(float timing, float inwards, float amplitude) {
    out = zoomOutSeconds * timing;
    hold = holdSeconds * timing;
    in = inwards;
    const float wanted = WithinFruit(UiScale::Active() ? baseSize * MobileZoomOut : zoomOutSize, baseSize, *camera);
    // With a shake multiplier of 0 the target equals the base: the view stays still, but the pause
    // and the delay remain.
    target = Lerp(baseSize, wanted, amplitude * GameSettings::ShakeMultiplier());
    TimeDirector::Pause(this);
    Begin(Phase::Out);
}

void BossZoomFx::Explode() {
    lastExplosion = Time::Real();
    if (const auto explode = std::exchange(explosion, nullptr)) explode();
}

void BossZoomFx::Update() {
    if (phase == Phase::Idle) return;
    if (!camera) return Finish();
    elapsed += Time::RealDelta();
    float& size = camera->halfHeight;
    switch (phase) {
        case Phase::Out:
            size = Lerp(baseSize, target, Ease::OutCubic(Clamp01(elapsed / out)));
            if (elapsed >= out) Begin(Phase::Hold);
            break;
        case Phase::Hold:
            if (elapsed < hold) break;
            TimeDirector::Resume(this);
            // In begins before the burst. Should the callback lead to Cancel, the phase ends up
            // Idle, and a Begin after it would set it going again.
            Begin(Phase::In);
            Explode();
            break;
        case Phase::In:
            size = SmoothStep(target, baseSize, elapsed / in);
            if (elapsed >= in) Finish();
            break;
        default: {
            // Rises to 1 in 0.05 seconds and falls back in 0.15. At 0.125 it is 0.5, which OutQuad
            // makes 0.75: at full shake the view is 3.75% larger.
            const float back = elapsed < PunchIn ? elapsed / PunchIn : 1 - Clamp01((elapsed - PunchIn) / PunchOut);
            size = baseSize * (1 + PunchOutwards * GameSettings::ShakeMultiplier() * Ease::OutQuad(back));
            if (elapsed >= PunchIn + PunchOut) Finish();
        }
    }
}

void BossZoomFx::Finish() {
    TimeDirector::Resume(this);
    if (camera && baseSize > 0) camera->halfHeight = baseSize;
    phase = Phase::Idle;
    // Its camera went away: the boss falls all the same.
    if (explosion) Explode();
}

void BossZoomFx::Cancel() {
    // Dropped first, because Finish would run a callback that is still waiting.
    explosion = nullptr;
    if (IsPlaying()) Finish();
}

// The screen changed while it plays.
void BossZoomFx::MoveBaseSize(UiScale::CameraRested& rested) {
    if (!IsPlaying() || !camera) return;
    // Needs the old base, so it comes before the exchange. If the rest goes from 5 to 6, a target
    // of 7 becomes 8.4. The event gets back the height the camera has at this moment of the zoom.
    if (baseSize > 0) target *= rested.halfHeight / baseSize;
    baseSize = std::exchange(rested.halfHeight, camera->halfHeight);
}

float BossZoomFx::ZoomFactor(const Camera* camera) {
    const BossZoomFx* zoom = Instance;
    return zoom && camera && zoom->IsPlaying() && zoom->camera == camera && zoom->baseSize > 0 ? camera->halfHeight / zoom->baseSize : 1;
}

} // namespace Marrowvane
