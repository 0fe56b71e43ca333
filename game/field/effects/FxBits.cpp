/*
 * Emits small particles into a handful of layers that all callers share. Created makes the layers
 * for mines, smoke, chips and sparks and ties ClearAll to the reset of a run, while rings and
 * specks get theirs when first asked for. Scatter, RingAt and Speck turn their requests into
 * single calls of Emit, and MineBlast puts a whole explosion together from them.
 */
#include "effects/FxBits.h"

#include "run/AscensionSystem.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

static constexpr int PopSize = 32;
// The side of one field pixel in world units; sizes given in pixels are multiplied by it.
static constexpr float PixelSize = 1 / FxArt::PixelsPerUnit;

void FxBits::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &FxBits::ClearAll);
    minePop = layers.Add(GetNode(), {"MinePop", 668, 64}, FxArt::Pop(PopSize, {1, 0.97f, 0.82f}, {1, 0.56f, 0.22f}, "mine"));
    smoke = layers.Add(GetNode(), {"Smoke", 612, 1500, 0, 1.4f}, FxArt::Puff());
    chips = layers.Add(GetNode(), {"Chips", 626, 1500, 1.1f, 1.4f}, FxArt::Chip());
    sparks = layers.Add(GetNode(), {"Sparks", 660, 1500, 0.35f, 1.4f}, FxArt::Spark());
}

void FxBits::Emit(ParticleSystem* layer, Vec2 at, float size, float life, Color color, Vec2 velocity) {
    // A layer that does not exist yet is passed over, so calls before Created emit nothing.
    if (layer) layer->Emit({.position = at, .velocity = velocity, .life = life, .size = {size, size}, .color = color});
}

void FxBits::Scatter(ParticleSystem* layer, Vec2 at, int count, const Throw& how) {
    for (int i = 0; i < count; ++i) {
        const Vec2 way = Random::Direction();
        const float speed = Random::Range(how.speedMin, how.speedMax), lift = Random::Range(0.6f, 1.2f), life = Random::Range(how.lifeMin, how.lifeMax);
        const Color color = Random::Value() < 0.5f ? how.a : how.b;
        // The vertical part is flattened to 0.45 and then lifted. Straight up at speed 4, with
        // lift 1 and upward 2.4, gives 1.8 + 2.4 = 4.2.
        Emit(layer, at, how.pixels * PixelSize, life, color, {way.x * speed, way.y * speed * 0.45f + lift * how.upward});
    }
}

void FxBits::MineBlast(Vec2 at, float radius, Color ground) {
    constexpr Color Soft{1, 0.86f, 0.62f}, Soot{0.18f, 0.12f, 0.1f};
    const Color light = SurfaceRenderer::Instance ? SurfaceRenderer::Instance->Crowd().Light() : Color::White();
    // With reduced flashing the white pop gives way to a blend of ground and soft yellow, dimmed
    // by the light of the scene.
    Emit(minePop, at, PopSize * PixelSize, 0.13f, GameSettings::ReduceFlashing() ? Lerp(ground, Soft, 0.5f) * light : Color::White());
    RingAt(at, RoundToInt(2 * radius * FxArt::PixelsPerUnit), 0.24f, Soft.WithAlpha(0.9f) * light);

    const Color dark = Lerp(ground, Soot, 0.55f);
    // Each number goes through Count, so a low effect setting thins the blast and 0 leaves just
    // the pop and the ring.
    Scatter(chips, at, Count(9), {1.6f, 4.2f, 2.4f, 0.4f, 0.65f, {0.2f, 0.16f, 0.18f}, {0.34f, 0.28f, 0.3f}, 3});
    Scatter(chips, at, Count(8), {1.2f, 3.2f, 1.8f, 0.35f, 0.6f, dark, Lerp(dark, Color::White(), 0.25f), 3});
    Scatter(sparks, at, Count(14), {2.5f, 6.5f, 1.2f, 0.18f, 0.38f, {1, 0.72f, 0.28f}, {1, 0.95f, 0.6f}, 2});
    for (int puff = Count(4); puff > 0; --puff) {
        const Vec2 offset = Random::InUnitDisc() * 0.35f;
        const float life = Random::Range(0.55f, 0.85f);
        Emit(smoke, at + offset, 0.25f, life, {0.42f, 0.38f, 0.4f, 0.75f}, {offset.x * 0.8f, Random::Range(0.35f, 0.7f)});
    }
}

ParticleSystem* FxBits::RingLayer(int diameterPixels) {
    // The limited size is the key, so all diameters below 16 share one layer, as do all above 256.
    const int size = RingSize(diameterPixels);
    Ref<ParticleSystem>& ring = rings[size];
    if (ring) return ring;
    ring = layers.Add(GetNode(), {"Ring", 640, 64}, FxArt::Ring(size));
    ring->hollow = true;
    return ring;
}

void FxBits::RingAt(Vec2 at, int diameterPixels, float life, Color color) {
    // Setting the lowest bit makes an even size odd: 40 is drawn 41 pixels wide, 41 stays.
    Emit(RingLayer(diameterPixels), at, float(RingSize(diameterPixels) | 1) * PixelSize, life, color);
}

void FxBits::Speck(Vec2 at, Vec2 velocity, float life, Color color, float pixels) {
    // Made on first use, so that a game without specks carries no layer for them.
    if (!specks) {
        specks = layers.Add(GetNode(), {"Specks", 807, 400}, FxArt::Chip());
        specks->colorOverLife = {{{0, {}}, {0.5f, Color::White().WithAlpha(0.6f)}, {0.8f, Color::White().WithAlpha(0.3f)}}, true};
    }
    Emit(specks, at, pixels * PixelSize, life, color, velocity);
}

} // namespace Marrowvane
