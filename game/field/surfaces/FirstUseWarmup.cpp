#include "surfaces/FirstUseWarmup.h"

#include "engine/core/Assets.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Particles.h"
#include "engine/picture/Renderer.h"
#include "engine/script/Script.h"
#include "kit/SurfaceShader.h"
#include "platform/IntensityDirector.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "surfaces/SurfaceRenderer.h"

#include <set>

namespace Marrowvane {
namespace {

std::set<std::string> done;
double lastMade = 0;              // real time
std::int64_t lastMadeFrame = -1;

// True when the next program may be made.
class Turn {
public:
    bool operator()() {
        constexpr int quietFrames = 30;
        constexpr double longestWait = 1;
        const bool still = IntensityDirector::LandingsPerSecond() < 0.1f && !(SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping());
        quiet = still ? quiet + 1 : 0;
        if (!Picture::DrawsThisFrame() || lastMadeFrame == Time::Frame()) return false;
        if (!Moment::Is(Moment::CurtainClosed) && quiet <= quietFrames && Time::Real() - lastMade < longestWait) return false;
        lastMade = Time::Real();
        lastMadeFrame = Time::Frame();
        return true;
    }
private:
    int quiet = 0;
};

void DrawOnce(Material& material, const Mesh& quad, TextureFormat format, int pass = 0) {
    Owned<Texture> target = Texture::CreateTarget(16, 16, format);
    if (!target) return;
    DirectDrawing drawing(*target);
    drawing.Clear(Color::Clear());
    drawing.Draw(quad, material, pass);
}

// Drawn by the camera itself, where drivers may want another program than for a target.
Routine ShowOnce(Ref<Node> node) {
    co_await NextFrame();
    co_await NextFrame();
    Destroy(node);
}

constexpr int OnScreen = -1;  // in place of a pass
std::string SurfaceKey(int style, bool soft, TextureFormat format, int pass) { return fmt::format("{} {} {} {}", style, soft, int(format), pass); }

// What windows and ceremonies are drawn with. The cloth of the ascension has a program for each kind of piece, around the pot
// and above it, and one for the ground.
struct Look { const char* material; int mode, pass; };
constexpr Look WindowLooks[] = {
    {"Materials/UIAdditive", 0, 0}, {"Materials/UIDitherFade", 0, 0},
    {"Materials/AscendFabric", 0, 0}, {"Materials/AscendFabric", 1, 0}, {"Materials/AscendFabric", 2, 0}, {"Materials/AscendFabric", 3, 0},
    {"Materials/AscendFabric", 0, 1}, {"Materials/AscendFabric", 1, 1}, {"Materials/AscendFabric", 2, 1}, {"Materials/AscendFabric", 3, 1},
    {"Materials/AscendFabric", 0, 2},
};

std::string KeyOf(const Look& look) { return fmt::format("{} {} {}", look.material, look.mode, look.pass); }
bool Missing(const Look& look) { return !done.contains(KeyOf(look)); }

} // namespace

Routine FirstUseWarmup::Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft) {
    const auto look = [&] {
        Material* copy = surface->Copy();
        copy->SetFloat(SurfaceShader::Style, float(style));
        copy->SetKeyword(SurfaceShader::SoftKeyword, soft);
        SurfaceStyleVariant::Apply(copy, style, soft);
        return copy;
    };
    // In small previews, whose masks are of another kind, and in the picture of the field's texels, while it is wiped away and
    // while it isn't: drivers make a program for each.
    const bool floats = !Platform::IsMobile() && Texture::Supports(TextureFormat::RgbaFloat, true);
    const TextureFormat texels = floats ? TextureFormat::RgbaFloat : TextureFormat::RgbaHalf;
    struct Way { TextureFormat format; int pass; };
    for (const Way way : {Way{TextureFormat::Rgba8, 0}, Way{texels, 0}, Way{texels, SurfaceShader::StillPass}}) {
        const std::string key = SurfaceKey(style, soft, way.format, way.pass);
        if (done.contains(key)) continue;
        co_await Until(Turn());
        if (!surface || !quad) co_return;
        const Owned<Material> copy = look();
        const Owned<Texture> previewMask = Texture::Create(3, 5);
        if (way.format == TextureFormat::Rgba8) copy->SetTexture(SurfaceShader::ErosionMaskTex, previewMask.Get());
        DrawOnce(*copy, *quad, way.format, way.pass);
        done.insert(key);
    }

    // Where a kill dents it, the fruit is drawn on the screen itself. Not on phones.
    if (Platform::IsMobile() || done.contains(SurfaceKey(style, soft, texels, OnScreen))) co_return;
    co_await Until(Turn());
    if (!surface || !quad) co_return;
    done.insert(SurfaceKey(style, soft, texels, OnScreen));
    const Owned<Material> copy = look();
    Node* node = Node::Create("SurfaceWarmup");
    node->SetLocalScale({0, 0});
    auto* renderer = node->Add<MeshRenderer>();
    renderer->mesh = quad;
    renderer->SetMaterial(copy);
    co_await ShowOnce(node);
}

Routine FirstUseWarmup::Debris() {
    if (done.contains("debris")) co_return;
    co_await Until(Turn());
    done.insert("debris");
    // Particles are drawn as no mesh is, so it takes one of them; it has no size.
    Node* node = Node::Create("DebrisWarmup");
    auto* particles = node->Add<ParticleSystem>();
    particles->SetMaterial(Assets::Load<Material>("Materials/FxSdf"));
    particles->custom = true;
    particles->capacity = 1;
    particles->Emit({.size = {0, 0}});
    co_await ShowOnce(node);
}

bool FirstUseWarmup::SurfaceReady(int style, bool soft) {
    const bool nobodyWaits = !Picture::Available() || Script::Running();
    return nobodyWaits || done.contains(SurfaceKey(style, soft, TextureFormat::Rgba8, 0));
}

bool FirstUseWarmup::OneForWindows() {
    if (!Picture::DrawsThisFrame()) return false;
    const auto next = std::ranges::find_if(WindowLooks, Missing);
    if (next == std::end(WindowLooks)) return false;
    done.insert(KeyOf(*next));
    const auto* source = Assets::Load<Material>(next->material);
    if (!source) return true;
    const Owned<Material> copy = source->Copy();
    copy->SetInt("_Mode", next->mode);
    const Owned<Mesh> quad = Mesh::Create();
    quad->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    DrawOnce(*copy, *quad, TextureFormat::Rgba8, next->pass);
    return true;
}

Routine FirstUseWarmup::Windows() {
    while (std::ranges::any_of(WindowLooks, Missing)) {
        co_await Until(Turn());
        OneForWindows();
    }
    Done();
}

void FirstUseWarmup::ResetStatics() {
    done.clear();
    lastMade = 0;
    lastMadeFrame = -1;
}

} // namespace Marrowvane
