/*
 * Decides how the shadows under the pieces look and how far they may shrink and fade. Legibility
 * turns the number of active pieces into a value from 0 to 1, from which the header's minimum
 * scale and alpha are blended. The look is a white quad with the ground material, or a plain
 * circle when that material can't be loaded.
 */
#include "cutlery/CutleryShadow.h"

#include "engine/core/Assets.h"
#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "kit/FruitGrid.h"
#include "kit/UiSprites.h"

namespace Marrowvane {
namespace {

constexpr float QuadPad = 2;

std::int64_t legibilityFrame = -1;
float legibility = 0;
Ref<Material> groundMaterial;
bool groundMaterialChecked = false;
Ref<Sprite> groundQuad;

} // namespace

void CutleryShadow::Init() {
    CurrentMode = Mode::ByCount;
    SizeFromSpriteHeight = true;
    SoloScale = 0.72f;
    SoloAlphaFraction = 0.9f;
    CrowdScale = 0.35f;
    CrowdAlphaFraction = 0.2f;
    SoloCount = 6;
    CrowdCount = 40;
    legibilityFrame = -1;
}

float CutleryShadow::Legibility() {
    if (CurrentMode != Mode::ByCount) return CurrentMode == Mode::Always ? 1 : 0;
    // Many pieces may ask in one frame; the logarithms are worked out once for all of them.
    if (legibilityFrame == Time::Frame()) return legibility;
    legibilityFrame = Time::Frame();
    // The crowd stays at least a tenth above solo, so the divisor below can't be zero. With 6 and
    // 40, 15 pieces give about 0.52.
    const float solo = std::max(SoloCount, 1.f), crowd = std::max(CrowdCount, 1.1f * solo);
    const float pieces = std::max(float(CutleryInstance::Active.size()), 1.f);
    return legibility = 1 - Clamp01(std::log(pieces / solo) / std::log(crowd / solo));
}

Material* CutleryShadow::GroundMaterial() {
    if (!groundMaterialChecked) {
        // Set before loading, so a missing material is looked for and warned about just once.
        groundMaterialChecked = true;
        groundMaterial = Assets::Load<Material>("Materials/GroundShadow");
        if (!groundMaterial) Log::Warning("CutleryShadow: Materials/GroundShadow가 없어 옛 원 그림자를 쓴다.");
    }
    return groundMaterial;
}

Sprite* CutleryShadow::GroundQuad() {
    if (groundQuad) return groundQuad;
    Texture* texture = Texture::Create(4, 4);
    texture->name = "GroundShadowQuad";
    std::ranges::fill(texture->Pixels(), Color32{255, 255, 255, 255});
    texture->Apply();
    groundQuad = Sprite::Create(texture, {0.5f, 0.5f}, 4);
    return groundQuad;
}

void CutleryShadow::ApplyLook(SpriteRenderer* renderer) {
    if (!renderer) return;
    renderer->SetSprite(GroundMaterial() ? GroundQuad() : UiSprites::Circle());
    if (GroundMaterial()) renderer->SetMaterial(GroundMaterial());
}

Vec2 CutleryShadow::QuadScale(const Sprite* sprite, float width, float height) {
    if (!sprite) return {1, 1};
    // The material draws the shadow over half the quad's width, so the quad must be twice as
    // large; the circle fills its sprite.
    const float pad = sprite == groundQuad.Get() ? QuadPad : 1;
    const Vec2 size = sprite->Bounds().Size();
    return {width * pad / std::max(size.x, 0.01f), height * pad / std::max(size.y, 0.01f)};
}

Vec2 CutleryShadow::OnTexel(Vec2 world) { return FruitGrid::Now().Middle(world); }

} // namespace Marrowvane
