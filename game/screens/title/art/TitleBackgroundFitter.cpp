#include "title/art/TitleBackgroundFitter.h"

#include "engine/picture/Drawing.h"
#include "platform/GameSettings.h"
#include "title/art/TitleLayout.h"

namespace Marrowvane {

void TitleBackgroundFitter::Created() {
    quad = Mesh::Create();
    quad->AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    quad->Changed();
    sky = Material::Create("Marrowvane/TitleBackdrop");
    shown = Material::DefaultSprite()->Copy();
    display = GetNode().Add<MeshRenderer>();
    display->mesh = quad.Get();
    display->SetMaterial(shown);
    display->SetOrder(SortingOrder);
}

// As many of the title's pixels as the view holds, also those that it holds in part.
void TitleBackgroundFitter::Fit(const Camera* camera) {
    const int width = CeilToInt(camera->Aspect() * TitleLayout::ReferenceHeight / 2) * 2, height = TitleLayout::ReferenceHeight;
    if (!picture) {
        picture = Texture::CreateTarget(width, height);
        if (!picture) return;
        shown->SetTexture("_MainTex", picture);
    } else if (picture->Width() != width) {
        picture->Resize(width, height);
    }
    const Vec2 size = Vec2{float(width), float(height)} / TitleLayout::PixelsPerUnit, centre = camera->GetNode().Position().XY();
    area = {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
    GetNode().SetPosition({centre, GetNode().Position().z});
    GetNode().SetLocalScale(size);
}

void TitleBackgroundFitter::LateUpdate() {
    constexpr float motionFactors[] = {1, 0.5f, 0};
    const Camera* camera = Camera::Main();
    if (!camera || !sky) return;
    const float step = std::max(Time::RealDelta(), 0.f) * motionFactors[Clamp(GameSettings::Motion(), 0, 2)];
    lightClock += step;
    if (const float turn = sky->GetFloat("_RayRotationPeriod"); turn > 0) rayAngle = Repeat(rayAngle + step * 2 * Pi / turn, 2 * Pi);
    Fit(camera);
    if (picture && Picture::DrawsThisFrame()) Paint();
}

void TitleBackgroundFitter::Paint() {
    sky->SetFloat("_UnscaledTime", Picture::ShaderClock(Time::Real()));
    sky->SetFloat("_TitleLightTime", lightClock);
    sky->SetFloat("_TitleRayAngle", rayAngle);
    DirectDrawing drawing(*picture);
    drawing.Projection(area);
    drawing.Draw(*quad, *sky, 0, GetNode().ToWorld());
}

} // namespace Marrowvane
