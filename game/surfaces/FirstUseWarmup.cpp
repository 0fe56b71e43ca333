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

constexpr const char* Materials[] = {"Materials/AscendFabric", "Materials/UIAdditive", "Materials/UIDitherFade", "Materials/SurfaceTexelView"};

std::set<std::string> done;

// True once nobody has landed and nothing was wiped for a second of drawn frames.
class Quiet {
public:
    bool operator()() {
        const bool calm = Picture::DrawsThisFrame() && IntensityDirector::LandingsPerSecond() < 0.1f && !(SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping());
        frames = calm ? frames + 1 : 0;
        return frames > 60;
    }
private:
    int frames = 0;
};

// As the texel pass draws the fruit; everything else goes onto plain pictures.
TextureFormat FormatOfFruit() {
    return !Platform::IsMobile() && Texture::Supports(TextureFormat::RgbaFloat, true) ? TextureFormat::RgbaFloat : TextureFormat::RgbaHalf;
}

void DrawOnce(Material& material, const Mesh& quad, TextureFormat format) {
    Owned<Texture> target = Texture::CreateTarget(16, 16, format);
    if (!target) return;
    DirectDrawing drawing(*target);
    drawing.Clear(Color::Clear());
    drawing.Draw(quad, material);
}

} // namespace

Routine FirstUseWarmup::Run(Ref<Material> surface, Ref<Mesh> quad, std::vector<int> styles, bool soft) {
    for (const char* path : Materials) {
        if (!done.insert(path).second) continue;
        co_await Until(Quiet());
        const auto* source = Assets::Load<Material>(path);
        if (!source || !quad) continue;
        Owned<Material> copy = source->Copy();
        DrawOnce(*copy, *quad, TextureFormat::Rgba8);
    }
    for (int style : styles) {
        if (!done.insert(fmt::format("{} {}", style, soft)).second) continue;
        co_await Until(Quiet());
        if (!surface || !quad) co_return;
        Owned<Material> copy = surface->Copy();
        copy->SetFloat(SurfaceShader::Style, float(style));
        copy->SetKeyword(SurfaceShader::SoftKeyword, soft);
        SurfaceStyleVariant::Apply(copy, style, soft);
        DrawOnce(*copy, *quad, FormatOfFruit());
    }
}

void FirstUseWarmup::ResetStatics() { done.clear(); }

} // namespace Marrowvane
