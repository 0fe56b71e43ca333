// The look of a level. Its wipes stand in SurfaceWipe.cpp.

#include "surfaces/SurfaceRenderer.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "bonus/CrepeDimension.h"
#include "kit/SurfaceShader.h"
#include "pickups/JamShards.h"
#include "platform/GameSettings.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/FirstUseWarmup.h"

#include <numeric>
#include <set>

namespace Marrowvane {
namespace {

using namespace SurfaceShader;

constexpr int WidthWithoutRind = 32;
// Without a rind texture the scale is worked out as if one 32 texels wide were there, so the cell
// size stays finite.
int WidthOf(const Texture* rind) { return rind ? rind->Width() : WidthWithoutRind; }
// A cell is four rind texels, measured in world units: a texture 32 wide at 0.75 tiles per unit
// has 24 texels per unit, so a cell is 4 / 24, about 0.17. The lower limit of 1 keeps the division
// away from zero.
float PixelCellOf(const Texture* rind, float tilesPerUnit) { return 4 / std::max(float(WidthOf(rind)) * tilesPerUnit, 1.f); }
SurfaceStyle StyleOf(const SurfaceDef* surface) { return surface ? surface->style : SurfaceStyle::Raw; }
Color TintOf(const SurfaceDef* surface) { return surface ? surface->tint : Color::White(); }

// Stands in wherever no erosion mask is given. It is made at the first call and shared by all
// materials after that, so nobody may paint into it.
Texture* Untorn() {
    static Ref<Texture> black;
    if (!black) {
        // Of the same kind as torn ones (also in whether its sides are powers of two): some drivers make a program for each kind.
        Texture* made = Texture::Create(4, 3, TextureFormat::Rgba8, Filter::Bilinear);
        made->name = "Untorn";
        std::ranges::fill(made->Pixels(), Color32{0, 0, 0, 255});
        made->Apply();
        black = made;
    }
    return black;
}

// The texel size is taken from the mask that is really bound, after the null case is settled, so
// texture and size must be set together.
void SetMask(Material* target, Texture* mask) {
    if (!mask) mask = Untorn();
    target->SetTexture(ErosionMaskTex, mask);
    target->SetVector(MaskTexel, {1.f / float(mask->Width()), 1.f / float(mask->Height()), 0, 0});
}

// Sets what depends on the fruit and its style but not on the tier. SetTier adds the rest, and a
// material needs both before it shows a fruit properly.
void SetTextures(Material* target, Texture* rind, Texture* flesh, SurfaceStyle style, const SurfaceLooks::FruitStats& stats) {
    target->SetTexture(RindTex, rind);
    target->SetTexture(FleshTex, flesh);
    target->SetTexture(RindIdx, SurfaceLooks::PaletteIndexFor(rind));
    target->SetTexture(FleshIdx, SurfaceLooks::PaletteIndexFor(flesh));
    target->SetFloat(Style, float(style));
    target->SetVector(RindAvgLin, stats.rindAvgLinear);
    target->SetVector(FleshAvgLin, stats.fleshAvgLinear);
    target->SetFloat(FleshFlatten, stats.fleshFlatten);
}

// The part of a look that changes with the tier, kept apart so that RefreshTier can repeat it
// without touching the textures. The ramp is asked for by tier as well as by fruit and style, so
// it has to be fetched anew each time.
void SetTier(Material* target, const Texture* rind, const Texture* flesh, SurfaceStyle style, const SurfaceLooks::FruitStats& stats) {
    const SurfaceTierId tier = SurfaceTier::CurrentId();
    target->SetKeyword(SoftKeyword, tier == SurfaceTierId::C);
    SurfaceStyleVariant::Apply(target, int(style), false);
    target->SetTexture(RampTex, SurfaceLooks::RampFor(rind, flesh, style, tier, stats));
}

} // namespace

// --- Life ---

void SurfaceRenderer::Created() {
    AscensionSystem::OnRunReset.Add(this, &SurfaceRenderer::ClearAll);
    Instance = this;
    // Must come before the next line, for it is what sets underRenderer. The lower layer starts
    // hidden.
    MakeLayers();
    underRenderer->SetEnabled(false);
    // If the texel pass can't be set up, the camera hook is left out and the top renderer simply
    // keeps its own material.
    if (texelPass.Init()) Camera::OnBegin.Add(this, &SurfaceRenderer::OnBeginCamera);
}

// Both layers share one quad but have their own copy of the source material, so each can hold
// another fruit, mask and wipe. Without a source material the renderers are still made and the
// copies stay null, which is why the methods below test for them.
void SurfaceRenderer::MakeLayers() {
    // The quad is centred on the node: a size of 22 by 12 puts its corners at 11 and 6 to either
    // side.
    const Vec2 half = quadSize / 2;
    quad = Mesh::Create();
    quad->name = "SurfaceQuad";
    quad->vertices = {{Vec3{-half.x, -half.y}, {255, 255, 255}, {0, 0}}, {Vec3{half.x, -half.y}, {255, 255, 255}, {1, 0}},
                      {Vec3{-half.x, half.y}, {255, 255, 255}, {0, 1}}, {half, {255, 255, 255}, {1, 1}}};
    // Two triangles that share the edge from corner 1 to corner 2 and wind the same way round.
    quad->indices = {0, 2, 1, 2, 3, 1};
    quad->bounds = Rect::Around({}, quadSize);
    quad->Changed();

    const auto layer = [&](Node& node, const char* suffix, float under, int order, Owned<Material>& own) {
        if (surfaceMaterial) {
            own = surfaceMaterial->Copy();
            own->name = surfaceMaterial->name + suffix;
            own->SetFloat(Under, under);
            own->SetVector(Wipe, NoWipe);
            SetTileWorld(own);
            SetMask(own, nullptr);
        }
        auto* renderer = node.GetOrAdd<MeshRenderer>();
        renderer->mesh = quad.Get();
        renderer->SetMaterial(own);
        renderer->SetOrder(order);
        return renderer;
    };
    topRenderer = layer(GetNode(), " (Instance)", 0, sortingOrder, material);
    // One step lower in the order than the top, so with -1000 above it gets -1001 and shows where
    // the top is torn away.
    underRenderer = layer(*Node::Create("SurfaceUnder", &GetNode()), " (Under)", 1, sortingOrder - 1, underMaterial);
}

void SurfaceRenderer::Start() {
    SurfaceTier::ApplyGlobals();
    // Removing before adding keeps a handler from being registered twice if Start runs again.
    SurfaceTier::OnChanged.Remove(this, &SurfaceRenderer::OnTierChanged);
    SurfaceTier::OnChanged.Add(this, &SurfaceRenderer::OnTierChanged);
    GameSettings::OnChanged.Remove(this, &SurfaceRenderer::OnSettingsChanged);
    GameSettings::OnChanged.Add(this, &SurfaceRenderer::OnSettingsChanged);
    if (!fruit) return;
    fruit->OnLevelChanged.Add(this, &SurfaceRenderer::OnLevelChanged);
    // The event tells of changes, not of the level that is already there, so the first look is
    // applied by hand.
    OnLevelChanged();
    StartRoutine(PrewarmFruits());
    StartRoutine(PreparePrograms());
}

void SurfaceRenderer::LateUpdate() {
    Ripples.Update();
    Darken();
    const Rect& view = PlayfieldBounds::VisibleFieldFrac;
    const Vec4 now{view.x, view.y, view.width, view.height};
    // The shared value is set again when the visible part of the field differs from what was last
    // told, not in every frame.
    if (now == publishedView) return;
    publishedView = now;
    GlobalShaderValues().SetVector(SurfViewFrac, now);
}

// Only on the field: other pictures of a fruit keep their light.
void SurfaceRenderer::Darken() {
    // Steps even while the tier is dark, so the crowd's shade is up to date when the tier's full
    // darkness no longer overrides it. Both layers get the same value, or the wipe's edge would
    // show a jump in light.
    crowdShade.Step();
    const float dark = SurfaceTier::Dark() ? 1 : crowdShade.Dark();
    for (Material* layer : {material.Get(), underMaterial.Get()})
        if (layer) layer->SetFloat(DarkField, dark);
}

void SurfaceRenderer::Destroyed() {
    // PreparePrograms sets this flag and clears it much later, so it could be left standing if
    // this object goes in between.
    FirstUseWarmup::Preparing = false;
    SurfaceTier::OnChanged.Remove(this, &SurfaceRenderer::OnTierChanged);
    GameSettings::OnChanged.Remove(this, &SurfaceRenderer::OnSettingsChanged);
    AscensionSystem::OnRunReset.Remove(this, &SurfaceRenderer::ClearAll);
    if (fruit) fruit->OnLevelChanged.Remove(this, &SurfaceRenderer::OnLevelChanged);
}

// What the first sight of a later fruit would cost is paid ahead, one fruit and style a frame.
Routine SurfaceRenderer::PrewarmFruits() {
    if (!fruit || !fruit->levels) co_return;
    std::set<std::pair<const FruitDef*, SurfaceStyle>> seen;
    // Fruit and levels are tested again on each round because a frame passes between rounds and
    // they may be gone by then.
    for (int i = 0; fruit && fruit->levels && i < fruit->levels->Count(); ++i) {
        const LevelDef& level = fruit->levels->levels[std::size_t(i)];
        const SurfaceStyle style = StyleOf(level.surface);
        // Fruit and style count as a pair: the same fruit in a second style needs another ramp,
        // while a repeated pair is skipped without spending a frame.
        if (!level.fruit || !seen.insert({level.fruit, style}).second) continue;
        Texture *rind = level.fruit->rindTexture, *flesh = level.fruit->fleshTexture;
        const SurfaceLooks::FruitStats& stats = SurfaceLooks::StatsFor(*level.fruit);
        SurfaceLooks::PaletteIndexFor(rind);
        SurfaceLooks::PaletteIndexFor(flesh);
        SurfaceLooks::RampFor(rind, flesh, style, SurfaceTier::CurrentId(), stats);
        if (ErosionMask::Instance) ErosionMask::Instance->PrewarmAtlases(style);
        JamShards::Prewarm(level.fruit);
        co_await NextFrame();
    }
}

// --- Applying looks ---

void SurfaceRenderer::OnLevelChanged() {
    // The exchange stands first so that any level change uses up killArmed, even if a later
    // condition fails. Otherwise an old kill could let an unrelated change be banked.
    const bool mayChain = std::exchange(killArmed, false) && wiping && wipeMode == KillWipe && Chainable() && fruit->levels;
    if (mayChain) {
        BankLevel(fruit->LevelIndex());
        // A target of zero or more means that a chained wipe is already uncovering a level, so the
        // new one just waits in the chain.
        if (wipeTarget < 0) BeginChainBreak(false);
        return;
    }
    // A change that can't be banked outdates whatever was waiting. With no wipe running the top
    // layer takes the new look at once. During a wipe it goes to the lower layer, and lookPending
    // notes that the top still has to receive it.
    chain.clear();
    if (!wiping) {
        NoteChange();
        return ApplyLook(material, topLook);
    }
    wipeTarget = -1;
    ApplyLook(underMaterial, underLook);
    lookPending = true;
}

void SurfaceRenderer::ApplyLook(Material* target, LookInputs& look) {
    if (fruit) ApplyLookFor(target, look, fruit->CurrentLevel());
}

// With no material, level or fruit the old look stays as it is. The top's level is remembered in
// topDef, whatever textures end up being shown for it.
void SurfaceRenderer::ApplyLookFor(Material* target, LookInputs& look, const LevelDef* level) {
    if (!target || !level || !level->fruit) return;
    if (target == material) topDef = level;
    const FruitDef& shown = *level->fruit;
    Texture* rind = rindOverride ? rindOverride.Get() : shown.rindTexture.Get();
    Texture* flesh = fleshOverride ? fleshOverride.Get() : shown.fleshTexture.Get();
    const Color tint = TintOf(level->surface);
    // StatsFor belongs to the fruit's own textures, so a single override is enough to make the
    // averages be computed from the pair that is really shown.
    ApplyTextureLook(target, look, rind, flesh, tint * shown.rindTint, tint * shown.fleshTint, StyleOf(level->surface),
                     rindOverride || fleshOverride ? SurfaceLooks::ComputeStats(rind, flesh) : SurfaceLooks::StatsFor(shown));
}

// The tints go into the colours kept for others and are not handed to the material here. Those
// colours describe the top layer, so a look for the lower one returns before they are touched.
void SurfaceRenderer::ApplyTextureLook(Material* target, LookInputs& look, Texture* rind, Texture* flesh, Color rindTint, Color fleshTint,
                                       SurfaceStyle style, const SurfaceLooks::FruitStats& stats) {
    SetTextures(target, rind, flesh, style, stats);
    SetPixelCell(target, rind);
    SetTileWorld(target);
    // Stored before RefreshTier, which reads the look from here, now and again at each later
    // change of tier.
    look = {true, rind, flesh, style, stats};
    RefreshTier(target, look);
    if (target != material) return;
    currentRindColor = rindTint * stats.rindAvg;
    currentFleshColor = fleshTint * stats.fleshAvg;
}

void SurfaceRenderer::RefreshTier(Material* target, const LookInputs& look) {
    if (!target || !look.valid) return;
    SetTier(target, look.rind, look.flesh, look.style, look.stats);
    if (target != material) return;
    const auto& ramp = SurfaceLooks::RampColorsFor(look.rind, look.flesh, look.style, SurfaceTier::CurrentId(), look.stats);
    // Averages the luminance of the ramp's first eight colours in linear light and converts
    // afterwards: a sum of 2 gives 0.25, which becomes about 0.54 in sRGB. It is shared by all
    // shaders, so the top layer alone may set it.
    const float light = std::accumulate(ramp.begin(), ramp.begin() + 8, 0.f, [](float sum, Color c) { return sum + Luminance(c); }) / 8;
    GlobalShaderValues().SetFloat(FxFloorLumS, float(LinearToSrgb(light)));
}

// Works from the stored inputs, so no level is needed. A lower layer that has had no look yet is
// passed over.
void SurfaceRenderer::OnTierChanged() {
    RefreshTier(material, topLook);
    RefreshTier(underMaterial, underLook);
}

void SurfaceRenderer::SetPixelCell(Material* target, const Texture* rind) {
    target->SetFloat(PixelCell, PixelCellOf(rind, tilesPerUnit));
    // The shared value holds the quad's lower left corner and the texels per unit. It follows the
    // top layer, or the fruit waiting below would shift what others align to it.
    if (target != material) return;
    const Vec2 corner = GetNode().Position().XY() - quadSize / 2;
    GlobalShaderValues().SetVector(FruitTexel, {corner.x, corner.y, float(WidthOf(rind)) * tilesPerUnit, 0});
}

void SurfaceRenderer::SetTileWorld(Material* target) {
    const Vec2 corner = GetNode().Position().XY() - quadSize / 2;
    target->SetVector(TileWorld, {corner.x, corner.y, tilesPerUnit, 0});
}

void SurfaceRenderer::SetTilesPerUnit(float value) {
    // Zero and negative values become 0.01, so the scale stays positive.
    tilesPerUnit = std::max(value, 0.01f);
    for (Material* target : {material.Get(), underMaterial.Get()}) {
        if (!target) continue;
        SetTileWorld(target);
        // The rind is read back from each material, since the two layers may show fruits whose
        // textures differ in width.
        SetPixelCell(target, target->GetTexture(RindTex));
    }
}

// Puts the same plain pair on both layers, so a wipe shows no other fruit. It lasts until the next
// level change applies a look again.
void SurfaceRenderer::SetWorkbenchLook(Texture* rind, Texture* flesh) {
    const SurfaceLooks::FruitStats stats = SurfaceLooks::ComputeStats(rind, flesh);
    if (material) ApplyTextureLook(material, topLook, rind, flesh, Color::White(), Color::White(), SurfaceStyle::Raw, stats);
    if (underMaterial) ApplyTextureLook(underMaterial, underLook, rind, flesh, Color::White(), Color::White(), SurfaceStyle::Raw, stats);
}

void SurfaceRenderer::SetErosionMask(Texture* mask) {
    if (material) SetMask(material, mask);
}

void SurfaceRenderer::SetUnderErosionMask(Texture* mask) {
    if (underMaterial) SetMask(underMaterial, mask);
}

void SurfaceRenderer::SetUnderMaskRect(Rect rect) {
    if (underMaterial) underMaterial->SetVector(MaskRect, {rect.x, rect.y, rect.width, rect.height});
}

// The styles that may soon be seen, the nearest first: this level's and the next one on the road, that of the crepe dimension
// once it may open, and all that this save has reached, for the drawer shows them together and a new run leads past them again.
std::vector<int> SurfaceRenderer::StylesAhead() const {
    std::vector<int> styles;
    const auto add = [&](SurfaceStyle style) {
        // A style that is already listed keeps its earlier place, which preserves the order of
        // urgency.
        if (std::ranges::find(styles, int(style)) == styles.end()) styles.push_back(int(style));
    };
    add(CurrentStyle());
    if (!fruit || !fruit->levels) return styles;
    const LevelTable& road = *fruit->levels;
    const int now = std::max(0, fruit->LevelIndex()), reached = std::max(now, fruit->BestLevelIndex());
    // Walks on until a second style turns up: if this level and the next are Raw and the one after
    // is Frozen, the list becomes Raw, Frozen. The count of the road bounds the search when no
    // other style follows.
    for (int i = 1; i < road.Count() && styles.size() < 2; ++i)
        if (const LevelDef* level = road.Get(now + i)) add(StyleOf(level->surface));
    if (CrepeDimension::Unlocked()) add(SurfaceStyle::Crepe);
    for (int i = 0; i < std::min(reached + 1, road.Count()); ++i)
        if (const LevelDef* level = road.Get(i)) add(StyleOf(level->surface));
    return styles;
}

// Prepares the styles ahead one after another, then sleeps until the level or the soft tier
// changes and starts over. Preparing is raised before the loop, so it covers the first round and
// not the later ones.
Routine SurfaceRenderer::PreparePrograms() {
    constexpr std::size_t urgent = 2;  // the others come after what else play begins with
    const auto soft = [] { return SurfaceTier::CurrentId() == SurfaceTierId::C; };
    FirstUseWarmup::Preparing = true;
    for (;;) {
        // Level and tier are noted before the long waits. If either changes meanwhile, the wait at
        // the end passes at once and the new list is made.
        const int level = fruit ? fruit->LevelIndex() : 0;
        const auto styles = StylesAhead();
        const bool wasSoft = soft();
        for (std::size_t i = 0; i < styles.size(); ++i) {
            if (i == urgent) co_await FirstUseWarmup::Others();
            co_await FirstUseWarmup::Surface(material.Get(), quad.Get(), styles[i], wasSoft);
        }
        co_await FirstUseWarmup::Others();
        FirstUseWarmup::Preparing = false;
        co_await Until([this, level, wasSoft, soft] { return (fruit && fruit->LevelIndex() != level) || soft() != wasSoft; });
    }
}

// Takes the tier as an argument because it isn't the current one yet. Unlike PreparePrograms it
// starts all styles at once.
void SurfaceRenderer::WarmTierVariants(bool calm) {
    if (!SurfaceStyleVariant::Enabled()) return;
    for (int style : StylesAhead()) StartRoutine(FirstUseWarmup::Surface(material.Get(), quad.Get(), style, calm));
}

// --- For others ---

void SurfaceRenderer::LevelColors(const LevelDef* level, Color& rind, Color& flesh) const {
    rind = currentRindColor;
    flesh = currentFleshColor;
    // With an override every level shows the same textures, so the present colours are the right
    // answer for any of them.
    if (!level || !level->fruit || rindOverride || fleshOverride) return;
    const SurfaceLooks::FruitStats& stats = SurfaceLooks::StatsFor(*level->fruit);
    const Color tint = TintOf(level->surface);
    rind = tint * (stats.rindAvg * level->fruit->rindTint);
    flesh = tint * (stats.fleshAvg * level->fruit->fleshTint);
}

// Sets the values directly instead of going through SetPixelCell and RefreshTier, which place the
// tiles by this node and serve the layers. No shared shader value is changed, so a preview can't
// disturb the field. Wipe, dent and mask are reset so that the whole fruit shows.
void SurfaceRenderer::ConfigurePreview(Material* target, const FruitDef* shown, const SurfaceDef* surface, Rect quadWorld) const {
    if (!target || !shown) return;
    const SurfaceLooks::FruitStats& stats = SurfaceLooks::StatsFor(*shown);
    Texture *rind = shown->rindTexture, *flesh = shown->fleshTexture;
    SetTextures(target, rind, flesh, StyleOf(surface), stats);
    target->SetFloat(PixelCell, PixelCellOf(rind, tilesPerUnit));
    target->SetVector(TileWorld, {quadWorld.x, quadWorld.y, tilesPerUnit, 0});
    target->SetFloat(Under, 0);
    target->SetVector(Wipe, NoWipe);
    target->SetVector(KillPinch, {});
    SetMask(target, nullptr);
    target->SetVector(MaskRect, {quadWorld.x, quadWorld.y, quadWorld.width, quadWorld.height});
    SetTier(target, rind, flesh, StyleOf(surface), stats);
}

bool SurfaceRenderer::CanPreview(const SurfaceDef* surface) {
    return FirstUseWarmup::SurfaceReady(int(StyleOf(surface)), SurfaceTier::CurrentId() == SurfaceTierId::C);
}

// The pointer leads to a ramp held elsewhere, so the caller doesn't own it. It is null when there
// is no fruit.
const SurfaceRamps::Ramp16* SurfaceRenderer::PreviewRamp(const FruitDef* shown, const SurfaceDef* surface) const {
    if (!shown) return nullptr;
    return &SurfaceLooks::RampColorsFor(shown->rindTexture, shown->fleshTexture, StyleOf(surface), SurfaceTier::CurrentId(), SurfaceLooks::StatsFor(*shown));
}

// An override with a rind texture comes first, then the top layer's look, else a palette marked
// invalid. The lower layer is left out, so during a wipe the bits match the fruit being torn away.
SurfaceRenderer::DebrisPalette SurfaceRenderer::CurrentDebrisPalette() const {
    const auto of = [](const Texture* rind, const Texture* flesh, SurfaceStyle style, const SurfaceLooks::FruitStats& stats) {
        const Vec4& light = stats.fleshAvgLinear;
        return DebrisPalette{true, style, stats.rindAvg, stats.fleshAvg, {light.x, light.y, light.z, light.w},
                             SurfaceLooks::RampColorsFor(rind, flesh, style, SurfaceTier::CurrentId(), stats)};
    };
    if (debrisFruit && debrisFruit->rindTexture.Get())
        return of(debrisFruit->rindTexture, debrisFruit->fleshTexture, StyleOf(debrisSurface), SurfaceLooks::StatsFor(*debrisFruit));
    if (topLook.valid) return of(topLook.rind, topLook.flesh, topLook.style, topLook.stats);
    return {};
}

// --- Drawing ---

// The main camera sees the fruit texel by texel where it can; all others see it at their own resolution.
void SurfaceRenderer::OnBeginCamera(Camera* camera) {
    if (!topRenderer || !camera) return;
    bool active = false;
    if (camera->main && topRenderer->ActiveAndEnabled() && ActiveAndEnabled()) {
        const bool rippling = Ripples.Live();
        // The lower material is handed over just while its renderer is enabled, so the pass spends
        // nothing on a hidden layer.
        active = texelPass.Render(*camera, {quad, material, underRenderer->EnabledSelf() ? underMaterial.Get() : nullptr, GetNode().ToWorld(), rippling, Drift()});
    }
    // Other cameras leave this alone, or the last one to draw would decide what TexelPassActive
    // reports.
    if (camera->main) texelPassActive = active;
    // The one top renderer serves all cameras, so its material is chosen anew for each: the pass's
    // picture where it was made, else the fruit itself. That picture was given the lower layer
    // too, so the lower renderer is held off meanwhile.
    Material* shown = active ? texelPass.View() : material.Get();
    if (topRenderer->GetMaterial() != shown) topRenderer->SetMaterial(shown);
    underRenderer->forceOff = active;
}

} // namespace Marrowvane
