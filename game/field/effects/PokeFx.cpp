/*
 * Sets up two particle layers once, in Created, and throws out a burst with each Emit: a ring if
 * asked for, and sparks in evenly spread directions. Sizes and spark speed follow the field's
 * scale. Created has to come first, as it fills the references that Emit uses.
 */
#include "effects/PokeFx.h"

#include "platform/FieldScale.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = 790;
constexpr int RingPixels = 13;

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
    dotPicture = PaintDot();
    rings = layers.Add(GetNode(), {"PokeRing", SortingOrder, 32}, FxArt::Ring(RingPixels));
    sparks = layers.Add(GetNode(), {"PokeSparks", SortingOrder, 128, 0, 6}, dotPicture);
    sparks->sizeOverLife = {{{0, 1}, {1, 0.2f}}, true};
    for (ParticleSystem* layer : {rings.Get(), sparks.Get()}) {
        // Replaces the keys that Add has set, so these fade from the middle of their life and not
        // from its last quarter.
        layer->colorOverLife.keys = {{0, {}}, {0.5f, Color::White().WithAlpha(0.9f)}, {1, Color::White().WithAlpha(0)}};
    }
}

void PokeFx::Emit(Vec2 at, float scale, bool withRing) {
    const float size = FieldScale::Value() * scale;
    // Texel by texel at the field's usual scale.
    if (withRing) rings->Emit({.position = at, .life = ringLifetime, .size = {size * ringSize, size * ringSize}, .color = color});
    // With four sparks, 90 degrees apart, a random start within a quarter turn already covers
    // every way the cross can lie.
    const float start = Random::Range(0.f, Pi / 2);
    for (int i = 0; i < sparkCount; ++i) {
        const float angle = start + float(i) * 2 * Pi / float(sparkCount);
        sparks->Emit({.position = at, .velocity = Vec2{std::cos(angle), std::sin(angle)} * (size * sparkSpeed), .life = 0.18f,
                      .size = {size * 0.09f, size * 0.09f}, .color = color});
    }
}

} // namespace Marrowvane
