/*
 * Throws chunks of fruit and a short flash where something hits. Created sets up two layers of
 * chips and two of flashes, and clears them when a run is reset. Emit looks up how the surface of
 * the current level splinters, derives count, speed and life from the intensity, and then rolls
 * each chunk on its own. Created has to run before Emit, which uses the layers without checking
 * them.
 */
#include "effects/ImpactFx.h"

#include "platform/FieldScale.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"

namespace Marrowvane {
namespace {

// How what covers the fruit splinters.
struct Splinters {
    Color tint;
    // Shares from 0 to 1: how far a chunk's colour moves to the tint, and how far to a random hue.
    float tintAmount = 0, rainbow = 0;
    float speed = 1, size = 1, count = 1;
    // Scales the measure by which Punch chooses between its two flashes.
    float punch = 1;
};

// A style without a row gets the plain defaults: no tint and every factor 1. Both results are
// static, so the reference stays valid.
const Splinters& SplintersOf(SurfaceStyle style) {
    using enum SurfaceStyle;
    struct Row { SurfaceStyle style; Splinters splinters; };
    static const Row rows[] = {
        //         tint                   amount rainbow speed  size   count
        {Tanghulu, {{1, 1, 1},             0.5f,  0,      1.4f,  0.6f,  1.4f}},
        {Frozen,   {{0.85f, 0.95f, 1},     0.5f,  0,      1.4f,  0.6f,  1.4f}},
        {Glass,    {{1, 1, 1},             0.5f,  0,      1.4f,  0.6f,  1.4f}},
        {Wax,      {{1, 1, 1},             0,     0,      0.6f,  1,     0.5f, 0.4f}},
        {Gilded,   {{1, 0.9f, 0.45f},      0.6f,  0,      1.2f,  0.8f,  1}},
        {Stone,    {{0.55f, 0.55f, 0.53f}, 0.6f,  0,      0.8f,  1.3f,  1}},
        {Crystal,  {{1, 1, 1},             0,     0.62f,  1.45f, 0.72f, 1.4f}},
        {Cosmic,   {{0.72f, 0.62f, 1},     0.65f, 0,      0.9f,  0.55f, 1.5f}},
    };
    for (const Row& row : rows)
        if (row.style == style) return row.splinters;
    static const Splinters plain;
    return plain;
}

constexpr float Texel = 1 / FxArt::PixelsPerUnit;
constexpr int LargePunchPixels = 9;
constexpr float PunchSeconds = 0.08f;

} // namespace

void ImpactFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &ImpactFx::ClearNow);

    constexpr float Drag = 1.6f;
    smallChips = layers.Add(GetNode(), {"ChipsSmall", sortingOrder, 6000, 0, Drag}, FxArt::Chips(false));
    largeChips = layers.Add(GetNode(), {"ChipsLarge", sortingOrder, 3000, 0, Drag}, FxArt::Chips(true));
    smallPunch = layers.Add(GetNode(), {"PunchSmall", sortingOrder + 1, 1000, 0, Drag}, FxArt::PunchSmall());
    largePunch = layers.Add(GetNode(), {"PunchLarge", sortingOrder + 1, 500, 0, Drag}, FxArt::Pop(LargePunchPixels, {}, {0.8f, 0.8f, 0.8f}, "punch"));
    for (ParticleSystem* layer : {smallChips.Get(), largeChips.Get(), smallPunch.Get(), largePunch.Get()}) {
        layer->realTime = false;
        layer->dampening = 0.12f;
        // Chunks and flashes end at alpha 0, so that they fade out rather than vanish.
        layer->colorOverLife.keys = {{0, {}}, {0.55f, {}}, {1, Color::White().WithAlpha(0)}};
    }
    for (ParticleSystem* chips : {smallChips.Get(), largeChips.Get()}) chips->frames = ParticleSystem::Frames::RandomOne;
}

void ImpactFx::Punch(Vec2 at, float size) {
    // The size only picks one of two pictures, 3 or 9 texels wide. At field scale 1 and intensity
    // 0.6 it is 0.256 and takes the large one; Wax multiplies that by 0.4, gets about 0.10 and
    // takes the small one.
    const bool large = size > 0.12f;
    const float edge = (large ? LargePunchPixels : 3) * Texel;
    (large ? largePunch : smallPunch)->Emit({.position = at, .life = PunchSeconds, .size = {edge, edge}});
}

void ImpactFx::Emit(Vec2 at, float intensity, Color rind, Color flesh) {
    const Splinters& splinters = SplintersOf(LevelController::StyleNow());
    const float i = Clamp01(intensity), field = FieldScale::Value();
    if (punchEnabled && !GameSettings::ReduceFlashing()) Punch(at, field * splinters.punch * Lerp(0.1f, 0.36f, i));

    // A crowded screen thins the chunks, down to 35 percent at density 1.
    const float crowded = Lerp(1.f, 0.35f, IntensityDirector::Density());
    // At intensity 0.6 the range gives 9.6. With no crowding and a multiplier of 1 that makes 10
    // chunks of Stone, or 13 of Glass with its count of 1.4.
    const int count = RoundToInt(splinters.count * Lerp(3.f, 14.f, i) * crowded * GameSettings::EffectMultiplier());
    // At field scale and size 1 the share is 0.2 for the weakest hit and reaches 1 before the
    // strongest. A size of 0.6 brings the weakest hit below zero, which is cut to 0: no large
    // chunks.
    const float largeShare = Clamp01((field * splinters.size * Lerp(0.06f, 0.22f, i) - 0.04f) / 0.1f);
    const float speed = field * splinters.speed * Lerp(1.2f, 4.5f, i), life = Lerp(0.25f, 0.6f, i);
    for (int chunk = 0; chunk < count; ++chunk) {
        Color color = Random::Value() < 0.25f ? flesh : rind;
        // A chunk is made either clearly darker or clearly lighter; the gap between keeps chunks
        // from blending into the fruit. The lighter factor can exceed 1, hence the limit on each
        // channel below.
        const float light = Random::Value() < 0.5f ? Random::Range(0.4f, 0.7f) : Random::Range(1.1f, 1.45f);
        color = {std::min(1.f, color.r * light), std::min(1.f, color.g * light), std::min(1.f, color.b * light)};
        // The tint comes after the light, so its share of the colour is the same on dark and
        // bright chunks.
        color = Lerp(color, splinters.tint, splinters.tintAmount);
        if (splinters.rainbow > 0) color = Lerp(color, Color::FromHsv(Random::Value(), 0.55f, 1), splinters.rainbow);

        const Vec2 way = Random::Direction();
        const float pace = speed * Random::Range(0.4f, 1.2f), lasts = life * Random::Range(0.7f, 1.3f);
        const bool large = Random::Value() < largeShare * Random::Range(0.55f, 1.5f);
        ParticleSystem& chips = large ? *largeChips : *smallChips;
        // Starts a little way out along its flight, so the chunks do not all begin in one point.
        chips.Emit({.position = at + way * (field * 0.08f), .velocity = way * pace, .life = lasts, .size = {5 * Texel, 5 * Texel}, .color = color});
    }
}

} // namespace Marrowvane
