/*
 * Lays a tinted veil over the table that is clear in the middle and closes towards the corners.
 * The lighting stage picks the tint, and each frame the shown colour moves a little nearer to it.
 * The veil is switched off while it is too faint to see, and otherwise sized to the camera's view.
 */
#include "effects/TableAmbience.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "progression/SkillTreeSystem.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

// White, with a hole in its middle that closes softly.
static Texture* PaintLamp() {
    constexpr int Size = 128;
    // Distances are shares of the half width: up to 0.25 is clear, 0.625 is half closed, and from
    // 1 on, as in the corners, it is full. This leans on SmoothStep clamping what lies outside 0
    // to 1.
    constexpr float Middle = float(Size - 1) / 2, Clear = 0.25f;
    Texture* lamp = Texture::Create(Size, Size, TextureFormat::Rgba8, Filter::Bilinear);
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x)
            lamp->Pixels()[std::size_t(y * Size + x)] = Color::White().WithAlpha(
                SmoothStep(0, 1, (Distance({float(x), float(y)}, {Middle, Middle}) / Middle - Clear) / (1 - Clear)));
    lamp->Apply();
    return lamp;
}

// Nobody sees the difference.
static bool Near(Color a, Color b) {
    constexpr float Step = 1.f / 512;
    return std::abs(a.r - b.r) < Step && std::abs(a.g - b.g) < Step && std::abs(a.b - b.b) < Step && std::abs(a.a - b.a) < Step;
}

TableAmbience::TableAmbience() = default;
TableAmbience::~TableAmbience() = default;

void TableAmbience::Created() {
    picture = PaintLamp();
    // As many pixels to the unit as the picture is wide, so the local scale set in Update is the
    // size in world units.
    lamp = Sprite::Create(picture, {0.5f, 0.5f}, float(picture->Width()));
    veil = Node::Create("Lighting", &GetNode())->Add<SpriteRenderer>();
    veil->SetSprite(lamp);
    veil->SetOrder(tintSortingOrder);
    veil->SetEnabled(false);
    shown = stageTint[0];
}

int TableAmbience::Stage() const { return SkillTreeSystem::Instance ? Clamp(SkillTreeSystem::Instance->LightingStage(), 0, int(stageTint.size()) - 1) : 0; }

void TableAmbience::Update() {
    constexpr float Overhang = 1.2f, Invisible = 0.004f;
    const Color& wanted = stageTint[std::size_t(Stage())];
    // Each frame covers a share of what is left, so the fade slows down and would never quite
    // arrive without the next line. The lower bound keeps a fadeSeconds of 0 from dividing by
    // zero.
    shown = Lerp(shown, wanted, Clamp01(Time::RealDelta() / std::max(fadeSeconds, 0.05f)));
    if (Near(shown, wanted)) shown = wanted;  // it arrives, so that a picture can stand still
    const bool visible = shown.a > Invisible;
    if (veil->EnabledSelf() != visible) veil->SetEnabled(visible);
    if (!visible) return;

    const Camera* camera = Camera::Main();
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const Vec2 size = (camera ? Vec2{2 * camera->halfHeight * camera->Aspect(), 2 * camera->halfHeight} : field.Size()) * Overhang;
    veil->color = shown;
    veil->GetNode().SetPosition(field.Centre());
    veil->GetNode().SetLocalScale(size);
}

} // namespace Marrowvane
