#include "game/surfaces/FirstUseWarmup.h"

#include "engine/core/Assets.h"
#include "engine/picture/Drawing.h"
#include "game/platform/IntensityDirector.h"
#include "game/platform/Platform.h"
#include "game/surfaces/SurfaceRenderer.h"
#include "game/surfaces/SurfaceShader.h"

#include <set>

namespace Marrowvane {
namespace {

std::set<std::string> done;

// True once nothing has landed and no fruit was wiped away for a while of drawn frames.
class Quiet {
public:
    bool operator()() {
        const bool calm = Picture::DrawsThisFrame() && IntensityDirector::LandingsPerSecond() < 0.1f && !(SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping());
        frames = calm ? frames + 1 : 0;
        return frames > 30;
    }
private:
    int frames = 0;
};

void DrawOnce(Material& material, const Mesh& quad, TextureFormat format) {
    Owned<Texture> target = Texture::CreateTarget(16, 16, format);
    if (!target) return;
    DirectDrawing drawing(*target);
    drawing.Clear(Color::Clear());
    drawing.Draw(quad, material);
}

} // namespace

Routine FirstUseWarmup::Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft) {
    // The small picture of its texels, and the screen itself: drivers make a program for each.
    const bool floats = !Platform::IsMobile() && Texture::Supports(TextureFormat::RgbaFloat, true);
    for (TextureFormat format : {TextureFormat::Rgba8, floats ? TextureFormat::RgbaFloat : TextureFormat::RgbaHalf}) {
        if (!done.insert(fmt::format("{} {} {}", style, soft, int(format))).second) continue;
        co_await Until(Quiet());
        if (!surface || !quad) co_return;
        Owned<Material> copy = surface->Copy();
        copy->SetFloat(SurfaceShader::Style, float(style));
        copy->SetKeyword(SurfaceShader::SoftKeyword, soft);
        SurfaceStyleVariant::Apply(copy, style, soft);
        DrawOnce(*copy, *quad, format);
    }
}

Routine FirstUseWarmup::Windows(Ref<Mesh> quad) {
    for (const char* path : {"Materials/AscendFabric", "Materials/UIAdditive", "Materials/UIDitherFade"}) {
        if (!done.insert(path).second) continue;
        co_await Until(Quiet());
        const auto* source = Assets::Load<Material>(path);
        if (!source || !quad) continue;
        Owned<Material> copy = source->Copy();
        DrawOnce(*copy, *quad, TextureFormat::Rgba8);
    }
}

void FirstUseWarmup::ResetStatics() { done.clear(); }

} // namespace Marrowvane
