/*
 * Each late update fits a small picture to the main camera's view, collects the part that will be
 * seen in a mesh and paints the sky into the picture through that mesh. The same mesh then shows
 * the picture in the scene. The order matters: painting needs the area and the node's place from
 * Fit as well as the quads from FindSeen.
 */
#include "title/art/TitleBackgroundFitter.h"

#include "engine/picture/Drawing.h"
#include "platform/GameSettings.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitleFruitWaves.h"

namespace Marrowvane {

void TitleBackgroundFitter::Created() {
    sky = Material::Create("Marrowvane/TitleBackdrop");
    shown = Material::Create("Marrowvane/SpriteCopy");
    display = GetNode().Add<MeshRenderer>();
    seen = Mesh::Create();
    display->mesh = seen.Get();
    display->SetMaterial(shown);
    display->SetOrder(SortingOrder);
}

// As many of the title's pixels as the view holds, also those that it holds in part.
void TitleBackgroundFitter::Fit(const Camera* camera) {
    // Halved, rounded up and doubled, so the width is even: an aspect of 1.6 asks for 345.6 pixels
    // and gets 346.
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
    // The angle is added up step by step, so a new period changes the pace without a jump. A
    // period of zero or less leaves the rays where they are.
    if (const float turn = sky->GetFloat("_RayRotationPeriod"); turn > 0) rayAngle = Repeat(rayAngle + step * 2 * Pi / turn, 2 * Pi);
    Fit(camera);
    FindSeen();
    if (picture && Picture::DrawsThisFrame()) Paint();
}

// Above the waves and between their fruit. Nothing else is painted, nor shown.
void TitleBackgroundFitter::FindSeen() {
    seen->Clear();
    const bool sea = waves && waves->IsReady();
    // The node is scaled to the view, so the mesh spans -0.5 to 0.5. With the sea this quad covers
    // just the upper half, 0 to 0.5, and takes the picture from 0.5 upwards.
    const float bottom = sea ? 0 : -0.5f;
    seen->AddQuad({-0.5f, bottom, 1, 0.5f - bottom}, {0, bottom + 0.5f, 1, 0.5f - bottom}, {255, 255, 255});
    if (sea) TitleSeaView::Fill(*seen, waves->Seen().Open(), area.Size() * TitleLayout::PixelsPerUnit, true);
    seen->Changed();
}

void TitleBackgroundFitter::Paint() {
    sky->SetFloat("_UnscaledTime", Picture::ShaderClock(Time::Real()));
    sky->SetFloat("_TitleLightTime", lightClock);
    sky->SetFloat("_TitleRayAngle", rayAngle);
    DirectDrawing drawing(*picture);
    drawing.Projection(area);
    drawing.Draw(*seen, *sky, 0, GetNode().ToWorld());
}

} // namespace Marrowvane
