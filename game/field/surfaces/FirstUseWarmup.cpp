/*
 * Draws each needed material once into a tiny texture ahead of time, so that the driver's work
 * doesn't fall into play. Surface and Others are routines that go through their lists and, before
 * each entry, either go on at once behind the curtain or wait for a Turn. Each drawing runs
 * through Make, which records its key in `done` and the time it took; the pacing of both routines
 * rests on these shared values. Keys outlive the routines, so a second run skips what is there,
 * until ResetStatics.
 */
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
double spentInFrame = 0;

// Several are made in one frame only behind the curtain, and only as long as that is quick: most drivers know them from the last
// time.
bool AtOnce() {
    // Seconds, checked before each one and not during it: after two of 10 ms a third may still
    // start, and the frame then ends up longer.
    constexpr double mostInAFrame = 0.025;
    return Moment::Is(Moment::CurtainClosed) && Picture::DrawsThisFrame() && (lastMadeFrame != Time::Frame() || spentInFrame < mostInAFrame);
}

// True when the next program may be made.
class Turn {
public:
    // Has state: it counts the calls in a row without landings or a wipe, so each wait needs a
    // fresh Turn. The count goes on in frames that aren't drawn, before the early return.
    bool operator()() {
        constexpr int quietFrames = 30;
        constexpr double longestWait = 1;
        const bool still = IntensityDirector::LandingsPerSecond() < 0.1f && !(SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping());
        quiet = still ? quiet + 1 : 0;
        if (!Picture::DrawsThisFrame() || lastMadeFrame == Time::Frame()) return false;
        const bool nothingMoves = Picture::LastFrame().drawCalls == 0;
        // Any one of these is enough. The last keeps a busy game from putting things off forever.
        return Moment::Is(Moment::CurtainClosed) || nothingMoves || quiet > quietFrames || Time::Real() - lastMade >= longestWait;
    }
private:
    int quiet = 0;
};

template <class Draw> void Make(const std::string& key, const Draw& draw) {
    const double began = Time::Stopwatch();
    // Entered before drawing and whatever comes of it. A material that can't be loaded or a target
    // that can't be made counts as done, or Others would try it without end.
    done.insert(key);
    draw();
    // The exchange stores this frame and returns the former one; the sum starts anew only when
    // they differ.
    if (std::exchange(lastMadeFrame, Time::Frame()) != Time::Frame()) spentInFrame = 0;
    spentInFrame += Time::Stopwatch() - began;
    lastMade = Time::Real();
}

// The target's format is a parameter because drivers may build a separate program for each format.
// The size doesn't matter, so it is kept small.
void DrawOnce(Material& material, const Mesh& quad, TextureFormat format, int pass = 0, bool likeScreen = false) {
    Owned<Texture> target = Texture::CreateTarget(16, 16, format);
    if (!target) return;
    target->likeScreen = likeScreen;
    DirectDrawing drawing(*target);
    drawing.Clear(Color::Clear());
    drawing.Draw(quad, material, pass);
}

// No real pass has this number, so the key for the screen, such as "3 true -1", can't clash with
// that of pass 0.
constexpr int OnScreen = -1;  // in place of a pass
std::string SurfaceKey(int style, bool soft, int pass) { return fmt::format("{} {} {}", style, soft, pass); }

// What else is first drawn in the middle of play, the soonest first. The cloth of the ascension has a program for each kind of
// piece, and one for the ground.
struct Look {
    const char* material;
    Picture::DrawnOn what = Picture::DrawnOn::Meshes;
    int mode = -1, pass = 0;  // of the cloth
};
using enum Picture::DrawnOn;
constexpr Look Looks[] = {
    {"Materials/FxSdf", Particles}, {"Materials/UIAdditive"}, {"Materials/UIDitherFade"}, {"Materials/HoneyRibbon"},
    {"Marrowvane/SpriteClipBottom", Sprites}, {"Marrowvane/SpriteSolidClipBottom", Sprites}, {"Marrowvane/SpriteLight", Sprites},
    {"Materials/CrepeBorder"}, {"Marrowvane/LegendTint"}, {"Marrowvane/LegendRage"}, {"Marrowvane/LegendRipple"},
    {"Materials/AscendFabric", Meshes, 0, 0}, {"Materials/AscendFabric", Meshes, 1, 0}, {"Materials/AscendFabric", Meshes, 2, 0},
    {"Materials/AscendFabric", Meshes, 3, 0}, {"Materials/AscendFabric", Meshes, 0, 1},
};

// Begins with the material's name, while a surface's key begins with a number, so both kinds can
// share `done`.
std::string KeyOf(const Look& look) { return fmt::format("{} {} {} {}", look.material, int(look.what), look.mode, look.pass); }
bool Missing(const Look& look) { return !done.contains(KeyOf(look)); }

} // namespace

// The references are taken by value, as the routine goes on after its caller has returned.
Routine FirstUseWarmup::Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft) {
    const Owned<Texture> mask = Texture::Create(4, 3, TextureFormat::Rgba8, Filter::Bilinear);  // drivers tell kinds of textures apart
    const auto look = [&] {
        Material* copy = surface->Copy();
        copy->SetTexture(SurfaceShader::ErosionMaskTex, mask);
        copy->SetFloat(SurfaceShader::Style, float(style));
        copy->SetKeyword(SurfaceShader::SoftKeyword, soft);
        SurfaceStyleVariant::Apply(copy, style, soft);
        return copy;
    };
    // While it is wiped away and while it isn't.
    for (const int pass : {0, SurfaceShader::StillPass}) {
        const std::string key = SurfaceKey(style, soft, pass);
        if (done.contains(key)) continue;
        if (!AtOnce()) co_await Until(Turn());
        // Either may have been destroyed during the wait, so this has to follow it and come before
        // the copy.
        if (!surface || !quad) co_return;
        const Owned<Material> copy = look();
        Make(key, [&] { DrawOnce(*copy, *quad, TexelPass::Format(), pass); });
    }

    // Where a kill dents it, the fruit is drawn on the screen itself. Not on phones.
    const std::string key = SurfaceKey(style, soft, OnScreen);
    // Asked only after the two passes, so on phones the routine ends here with both of them made.
    if (Platform::IsMobile() || done.contains(key)) co_return;
    if (!AtOnce()) co_await Until(Turn());
    if (!surface || !quad) co_return;
    const Owned<Material> copy = look();
    Make(key, [&] { DrawOnce(*copy, *quad, TextureFormat::Rgba8, 0, true); });
}

bool FirstUseWarmup::SurfaceReady(int style, bool soft) {
    // Without a picture, or under a script, nobody should wait for a program that may not come.
    const bool nobodyWaits = !Picture::Available() || Script::Running();
    // Only the first pass counts; the still one and the one for the screen may be missing yet.
    return nobodyWaits || done.contains(SurfaceKey(style, soft, 0));
}

// Makes the first missing entry of Looks. False means that nothing was made: either this frame
// isn't drawn or no entry is left.
bool FirstUseWarmup::OneOfOthers() {
    if (!Picture::DrawsThisFrame()) return false;
    const auto next = std::ranges::find_if(Looks, Missing);
    if (next == std::end(Looks)) return false;
    Make(KeyOf(*next), [&] {
        const auto* source = Assets::Load<Material>(next->material);
        if (!source) return;
        const Owned<Material> copy = source->Copy();
        // Entries without a mode need no textures or quad from here.
        if (next->mode < 0) return Picture::WarmUp(*copy, next->what);
        copy->SetInt("_Mode", next->mode);
        const Owned<Texture> piece = Texture::Create(3, 5);
        for (const char* texture : {"_MainTex", "_IdTex", "_PotTex"}) copy->SetTexture(texture, piece);
        const Owned<Mesh> quad = Mesh::Create();
        quad->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
        DrawOnce(*copy, *quad, TextureFormat::Rgba8, next->pass);
    });
    return true;
}

Routine FirstUseWarmup::Others() {
    // Asked anew each time, because OneOfOthers may be called from elsewhere during a wait. Both
    // ways past the next line require a drawn frame, so each round makes one and the loop ends.
    while (std::ranges::any_of(Looks, Missing)) {
        if (!AtOnce()) co_await Until(Turn());
        OneOfOthers();
    }
    Done();
}

// In frames that aren't drawn no program can be made, so the curtain isn't held for them; it could
// otherwise stay closed for good.
bool FirstUseWarmup::KeepsCurtain() { return Preparing && Picture::DrawsThisFrame(); }

// The time spent in the frame needs no reset: with lastMadeFrame at -1, the next Make sets it to
// zero.
void FirstUseWarmup::ResetStatics() {
    done.clear();
    lastMade = 0;
    lastMadeFrame = -1;
    Preparing = false;
}

} // namespace Marrowvane
