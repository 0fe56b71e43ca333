/*
 * Stretches the backdrop over the camera's view on each late update and hands its shader the
 * clocks and the angle of the rays.
 */
#include "game/title/art/TitleBackgroundFitter.h"

#include "engine/picture/Drawing.h"
#include "game/platform/GameSettings.h"

namespace Marrowvane {

void TitleBackgroundFitter::Created() {
    camera = Camera::Main();
    quad = Get<MeshRenderer>();
    Fit();
}

void TitleBackgroundFitter::Fit() {
    if (!camera) return;
    const Rect view = camera->WorldView();
    GetNode().SetPosition({view.Centre(), GetNode().Position().z});
    GetNode().SetLocalScale(view.Size());
}

void TitleBackgroundFitter::LateUpdate() {
    static const ShaderId unscaledTime("_UnscaledTime"), lightTime("_TitleLightTime"), angle("_TitleRayAngle"), period("_RayRotationPeriod");
    constexpr float motionFactors[] = {1, 0.5f, 0};
    Fit();
    // Motion 0 gives full speed, 1 half and 2 none; other values are clamped into that range.
    const float step = std::max(Time::RealDelta(), 0.f) * motionFactors[Clamp(GameSettings::Motion(), 0, 2)];
    lightClock += step;
    // The angle is summed up step by step, so a changed setting or period alters the speed without
    // a jump. A period of zero or less leaves the rays where they are.
    if (const float turn = quad->GetMaterial()->GetFloat(period); turn > 0) rayAngle = Repeat(rayAngle + step * 2 * Pi / turn, 2 * Pi);
    quad->Values().SetFloat(unscaledTime, Picture::ShaderClock(Time::Real()));
    quad->Values().SetFloat(lightTime, lightClock);
    quad->Values().SetFloat(angle, rayAngle);
}

} // namespace Marrowvane
