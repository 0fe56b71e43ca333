/*
 * Draws materials once into a small hidden target, so that the driver prepares their programs
 * before the game needs them. Both routines wait for a calm stretch before each draw and share one
 * set of finished keys, so nothing is prepared twice. Windows ends by preloading the ceremony's
 * sounds.
 */
#include "game/surfaces/FirstUseWarmup.h"

#include "engine/core/Assets.h"
#include "engine/picture/Drawing.h"
#include "game/platform/IntensityDirector.h"
#include "game/platform/Platform.h"
#include "game/surfaces/SurfaceRenderer.h"
#include "game/surfaces/SurfaceShader.h"
#include "game/transcend/TranscendCeremonySounds.h"

#include <set>

namespace Marrowvane {
namespace {

// Keys are entered before the wait, so a second routine started meanwhile skips them.
std::set<std::string> done;

// True once nothing has landed and no fruit was wiped away for a while of drawn frames.
class Quiet {
public:
    // It takes 31 calm checks in a row, and a single busy one starts the count again. Each wait
    // gets a new Quiet, so the draws are spread out.
    bool operator()() {
        const bool calm = Picture::DrawsThisFrame() && IntensityDirector::LandingsPerSecond() < 0.1f && !(SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping());
        frames = calm ? frames + 1 : 0;
        return frames > 30;
    }
private:
    int frames = 0;
};

void DrawOnce(Material& material, const Mesh& quad, TextureFormat format, int pass = 0) {
    Owned<Texture> target = Texture::CreateTarget(16, 16, format);
    if (!target) return;
    DirectDrawing drawing(*target);
    drawing.Clear(Color::Clear());
    drawing.Draw(quad, material, pass);
}

} // namespace

Routine FirstUseWarmup::Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft) {
    // On the screen itself, and in the small picture of its texels, while it is wiped away and while it isn't: drivers make a
    // program for each.
    const bool floats = !Platform::IsMobile() && Texture::Supports(TextureFormat::RgbaFloat, true);
    const TextureFormat texels = floats ? TextureFormat::RgbaFloat : TextureFormat::RgbaHalf;
    struct Way { TextureFormat format; int pass; };
    // Format and pass are both part of the key, since each pair is prepared separately.
    for (const Way way : {Way{texels, 0}, Way{TextureFormat::Rgba8, 0}, Way{texels, SurfaceShader::StillPass}}) {
        if (!done.insert(fmt::format("{} {} {} {}", style, soft, int(way.format), way.pass)).second) continue;
        co_await Until(Quiet());
        // Checked after the wait, because either may have gone in the meantime.
        if (!surface || !quad) co_return;
        // The style and keyword are set on a copy, so the surface in use doesn't change.
        Owned<Material> copy = surface->Copy();
        copy->SetFloat(SurfaceShader::Style, float(style));
        copy->SetKeyword(SurfaceShader::SoftKeyword, soft);
        SurfaceStyleVariant::Apply(copy, style, soft);
        DrawOnce(*copy, *quad, way.format, way.pass);
    }
}

Routine FirstUseWarmup::Windows(Ref<Mesh> quad) {
    for (const char* path : {"Materials/AscendFabric", "Materials/UIAdditive", "Materials/UIDitherFade"}) {
        if (!done.insert(path).second) continue;
        co_await Until(Quiet());
        const auto* source = Assets::Load<Material>(path);
        // A missing material is passed over and the next one still gets its turn.
        if (!source || !quad) continue;
        Owned<Material> copy = source->Copy();
        DrawOnce(*copy, *quad, TextureFormat::Rgba8);
    }
    TranscendCeremonySounds::Preload();
}

void FirstUseWarmup::ResetStatics() { done.clear(); }

} // namespace Marrowvane
