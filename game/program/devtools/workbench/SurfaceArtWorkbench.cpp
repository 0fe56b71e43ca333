/*
 * Holds the state of the workbench and passes it on to the fruit's renderer and its erosion mask.
 * Chosen pictures are copied into textures of their own and laid on the surface, while clicks are
 * turned into stamps on the mask. Changes to pictures, scale, strength and status raise OnChanged,
 * by which a panel can follow along.
 */
#include "devtools/workbench/SurfaceArtWorkbench.h"

#include "engine/picture/Camera.h"
#include "input/PointerSource.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

#include <stdexcept>

namespace Marrowvane {

void SurfaceArtWorkbench::Start() { SetTextureScale(textureScale); }

void SurfaceArtWorkbench::Say(std::string words) {
    status = std::move(words);
    OnChanged();
}

void SurfaceArtWorkbench::SetSources(WorkbenchImage newRind, WorkbenchImage newFlesh) {
    rind = std::move(newRind);
    flesh = std::move(newFlesh);
    RefreshTextures();
}

void SurfaceArtWorkbench::RefreshTextures() {
    try {
        // Both copies are made before anything is replaced, so a failure in either leaves the old
        // look and the old textures.
        Owned<Texture> newRind = rind.Copy(), newFlesh = flesh.Copy();
        if (surface) surface->SetWorkbenchLook(newRind, newFlesh);
        // The old textures are let go only now, when the surface has been given the new ones.
        rindCopy = std::move(newRind);
        fleshCopy = std::move(newFlesh);
        Say("이미지 적용 완료 · 기존 파임 유지");
    } catch (const std::runtime_error& error) {
        Say(std::string("이미지를 적용할 수 없습니다: ") + error.what());
    }
}

// Larger pictures: fewer tiles on the same fruit.
void SurfaceArtWorkbench::SetTextureScale(float scale) {
    textureScale = Clamp(scale, SmallestScale, LargestScale);
    // Scale 2 with a baseline of 0.33 gives 0.165 tiles per unit, so each tile is twice as wide.
    if (surface) surface->SetTilesPerUnit(baselineTilesPerUnit / textureScale);
    OnChanged();
}

void SurfaceArtWorkbench::SetErosionStrength(float strength) {
    erosionStrength = Clamp01(strength);
    OnChanged();
}

void SurfaceArtWorkbench::StampAt(Vec2 world) {
    if (erosion && erosionStrength > 0) erosion->Stamp(world, erosion->DamageFractionForIntensity(erosionStrength));
}

void SurfaceArtWorkbench::ClearSurface() {
    if (erosion) erosion->Clear();
    Say("파임을 초기화했습니다.");
}

void SurfaceArtWorkbench::Update() {
    if (ignoresClicks || !camera || !surface || !PointerSource::Down() || PointerSource::OverUI()) return;
    const Vec2 at = camera->ScreenToWorld(PointerSource::ScreenPosition()), away = surface->GetNode().ToLocal(at);
    // The bounds are tested in the surface's own space, around its middle: a width of 28 allows x
    // from -14 to 14. The stamp itself takes the world position.
    if (std::abs(away.x) <= surface->quadSize.x / 2 && std::abs(away.y) <= surface->quadSize.y / 2) StampAt(at);
}

} // namespace Marrowvane
