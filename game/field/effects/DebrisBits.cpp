/*
 * Packs the look of a bit into one number and emits it into one of four particle layers. Build
 * must come first, as the other methods of DebrisBits use the layers it makes. Throw draws random
 * values for each bit and hands them to Emit, which picks the layer by ofKill and by whether the
 * shape floats.
 */
#include "effects/DebrisBits.h"

#include "engine/core/Assets.h"

namespace Marrowvane {

// From the lowest bit: shape 5, flags 4, stretch 5, turn 2, spin 5, flutter 2. These 23 bits fit a
// float exactly, and ldexp only moves the exponent, so nothing is lost. A stretch of 0.5 is stored
// as 10, a spin of 2 as 4. A new shape must stay below 32.
float BitLook::Code() const {
    const auto field = [](float value, int most) { return Clamp(int(RoundHalfUp(value)), 0, most); };
    const int motion = field(stretch * 20, 31) << 9 | turn << 14 | field(spin * 2, 31) << 16 | flutter << 21;
    const int code = int(shape) | flags << 5 | motion;
    return std::ldexp(float(code), -20);
}

bool BitLook::Floats() const {
    switch (shape) {
        using enum BitShape;
        case Thread: case GoldLeaf: case Star: case Pearl: case Bubble: case Ember: case Sprinkle: return true;
        default: return false;
    }
}

void DebrisBits::Build(Node& node) {
    struct Layer { const char* name; int order; float drag; int capacity; };
    constexpr Layer Layers[] = {
        {"LandHard", 600, 9.27f, 4000},
        {"LandSoft", 600, 2.2f, 2000},
        {"KillHard", 646, 9.27f, 6000},
        {"KillSoft", 646, 2.2f, 3000},
    };
    if (const Material* look = Assets::Load<Material>("Materials/FxSdf")) material = look->Copy();
    else Log::Error("SurfaceDebris: Materials/FxSdf도 Marrowvane/FxSdf 셰이더도 없다 — 재질 파편이 안 그려진다. 템플릿을 되살릴 것.");
    // The order of Layers is the index that Emit computes: landings before kills, and in each the
    // thrown before the floating.
    for (std::size_t i = 0; i < layers.size(); ++i) {
        auto* layer = Node::Create(Layers[i].name, &node)->Add<ParticleSystem>();
        layer->SetOrder(Layers[i].order);
        layer->SetMaterial(material);
        layer->drag = Layers[i].drag;
        layer->capacity = Layers[i].capacity;
        layer->realTime = layer->custom = true;
        layer->forceOff = !material;
        layers[i] = layer;
    }
}

void DebrisBits::Emit(const BitLook& look, Vec2 at, Vec2 velocity, float size, float life, Color color, float alpha) {
    // Pace scales the velocity but not the life, so a slower bit also ends up nearer.
    layers[std::size_t(ofKill * 2 + look.Floats())]->Emit({
        .position = {at, look.Code()},
        .velocity = velocity * pace,
        .life = life,
        .size = {size, size},
        .color = color.WithAlpha(alpha),
    });
}

void DebrisBits::Throw(Vec2 at, int count, const BitThrow& how, std::span<const Color> colors) {
    for (int i = 0; i < count; ++i) {
        const float angle = Random::Range(0.f, 2 * Pi), speed = Random::Range(how.speed.x, how.speed.y);
        // Squash flattens the circle of directions first; drift is added afterwards and stays
        // whole.
        const Vec2 velocity = Vec2{std::cos(angle), std::sin(angle)} * speed * how.squash + how.drift;
        const float x = Random::Range(-1.f, 1.f), y = Random::Range(-1.f, 1.f);
        const float share = Random::Value();
        const float size = how.twoSizes ? (share < 0.5f ? how.size.x : how.size.y) : LerpUnclamped(how.size.x, how.size.y, share);
        const float life = Random::Range(how.life.x, how.life.y);
        // Needs at least one colour, since an index is drawn for each bit.
        const Color color = colors[std::size_t(Random::Range(0, int(colors.size())))];
        Emit(how.look, at + how.offset + how.scatter * Vec2{x, y}, velocity, size, life, color, how.alpha);
    }
}

void DebrisBits::Clear() {
    for (const auto& layer : layers) layer->Clear();
}

int DebrisBits::Count() const {
    int count = 0;
    for (const auto& layer : layers) count += layer->Count();
    return count;
}

} // namespace Marrowvane
