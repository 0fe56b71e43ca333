/*
 * Makes a material for an effect by copying a shared template, so that the new name and texture
 * don't change the template; without one it logs an error and copies the default sprite material.
 */
#include "effects/art/EffectMaterials.h"

#include "engine/core/Assets.h"

namespace Marrowvane {

Material* EffectMaterials::UnlitTransparent(std::string name, Texture* texture) {
    const Material* look = Assets::Load<Material>("Materials/EffectUnlitTransparent");
    if (!look) {
        Log::Error("[EffectMaterials] Materials/EffectUnlitTransparent 템플릿도 파티클 셰이더도 없다 - 기본 스프라이트 셰이더로 그린다. 템플릿을 되살릴 것.");
        look = Material::DefaultSprite();
    }
    Material* material = look->Copy();
    material->name = std::move(name);
    material->SetTexture("_MainTex", texture);
    return material;
}

} // namespace Marrowvane
