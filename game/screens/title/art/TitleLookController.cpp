/*
 * Loads the look of the title and hands it to the waves, the logo and the sky's material, each of
 * which may be missing. Applying again replaces the earlier look, as values are set and not added
 * up.
 */
#include "title/art/TitleLookController.h"

#include "engine/core/Assets.h"
#include "engine/picture/Material.h"
#include "title/art/TitleBackgroundFitter.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitleFruitWaves.h"

namespace Marrowvane {

TitleLookSettings TitleLookController::DefaultSettings() {
    TitleLookSettings settings;
    Assets::LoadRecord("TitleLookDefaults", settings);
    return settings.SanitizedCopy();
}

void TitleLookController::Created() {
    // Kept before the first look is applied, so that each offset starts from the same place.
    if (logo) authoredLogoPosition = logo->LocalPosition();
    ApplySettings(DefaultSettings());
}

void TitleLookController::ApplySettings(const TitleLookSettings& value) {
    current = value.SanitizedCopy();
    if (waves) waves->ApplySettings(current.waves);
    if (logo) logo->SetLocalPosition(authoredLogoPosition + Vec3(Vec2{current.logoX, current.logoLift} / TitleLayout::PixelsPerUnit));
    Material* material = background ? background->Sky() : nullptr;
    if (!material) return;
    material->SetColor("_RayColor", current.rayColor);
    material->SetFloat("_RayStrength", current.rayStrength);
    material->SetFloat("_RayLength", current.rayLength);
    material->SetFloat("_RayWidth", current.rayWidth);
    material->SetFloat("_RaySway", current.raySway);
    material->SetFloat("_RaySpread", 360);
    // TitleBackgroundFitter reads this back from the material to turn the rays.
    material->SetFloat("_RayRotationPeriod", current.rayRotationPeriod);
    material->SetFloat("_GlowStrength", current.glowStrength);
    // The rays move with the logo, but their y counts downwards: a lift of 10 takes an origin at
    // 80 to 70.
    material->SetVector("_RayOrigin", {current.rayOrigin.x + current.logoX, current.rayOrigin.y - current.logoLift, 0, 0});
    material->SetColor("_BaseColor", current.baseColor);
    material->SetColor("_TopColor", current.topColor);
    material->SetColor("_BottomColor", current.bottomColor);
    material->SetColor("_PatternColor", current.patternColor);
    material->SetFloat("_PatternOpacity", current.showPattern ? current.patternOpacity : 0);
    material->SetFloat("_PatternSpeed", current.patternSpeed);
}

} // namespace Marrowvane
