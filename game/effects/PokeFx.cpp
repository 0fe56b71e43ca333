/*
 * Draws a short burst of sparks, and a ring on request, with two particle layers whose pictures
 * are painted in code. Created paints them, builds the layers and sets how a particle changes over
 * its life, so it has to run before Emit. Emit then supplies only what differs from burst to
 * burst: place, size, speed and colour.
 */
#include "game/effects/PokeFx.h"

#include "game/platform/FieldScale.h"
#include "game/run/AscensionSystem.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = 790;

// A soft ring at four fifths of the radius.
Texture* PaintRing() {
    constexpr int Size = 64;
    constexpr float Middle = float(Size - 1) / 2;
    Texture* ring = Texture::Create(Size, Size, TextureFormat::Rgba8, Filter::Bilinear);
    ring->name = "PokeRing";
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            // Measured in half widths: 0 at the centre, 1 at the middle of an edge. Opacity is
            // full at 0.8 and falls evenly to nothing 0.14 to either side, so 0.73 gives half, and
            // the ring ends at 0.94, before it meets the edge.
            const float distance = Distance({float(x), float(y)}, {Middle, Middle}) / Middle;
            ring->Pixels()[std::size_t(y * Size + x)] = Color::White().WithAlpha(Clamp01(1 - std::abs(distance - 0.8f) / 0.14f));
        }
    ring->Apply();
    return ring;
}

Texture* PaintDot() {
    Texture* dot = Texture::Create(8, 8);
    dot->name = "PokeDot";
    for (Color32& pixel : dot->Pixels()) pixel = {255, 255, 255};
    dot->Apply();
    return dot;
}

} // namespace

void PokeFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &PokeFx::ClearAll);
    ringPicture = PaintRing(), dotPicture = PaintDot();
    rings = layers.Add(GetNode(), {"PokeRing", SortingOrder, 32}, ringPicture);
    rings->sizeOverLife = {{{0, 0.35f}, {1, 1}}, true};
    sparks = layers.Add(GetNode(), {"PokeSparks", SortingOrder, 128, 0, 6}, dotPicture);
    sparks->sizeOverLife = {{{0, 1}, {1, 0.2f}}, true};
    for (ParticleSystem* layer : {rings.Get(), sparks.Get()}) layer->colorOverLife.keys = {{0, {}}, {0.5f, Color::White().WithAlpha(0.9f)}, {1, Color::White().WithAlpha(0)}};
}

void PokeFx::Emit(Vec2 at, float scale, bool withRing) {
    const float size = FieldScale::Value() * scale;
    if (withRing) rings->Emit({.position = at, .life = ringLifetime, .size = {size * ringSize, size * ringSize}, .color = color});
    // One random turn for the whole burst keeps the sparks evenly spaced while bursts differ: four
    // sparks would stand 90 degrees apart.
    const float start = Random::Range(0.f, Pi / 2);
    for (int i = 0; i < sparkCount; ++i) {
        const float angle = start + float(i) * 2 * Pi / float(sparkCount);
        sparks->Emit({.position = at, .velocity = Vec2{std::cos(angle), std::sin(angle)} * (size * sparkSpeed), .life = 0.18f, .size = {size * 0.09f, size * 0.09f}, .color = color});
    }
}

} // namespace Marrowvane
