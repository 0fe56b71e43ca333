#pragma once

#include "engine/picture/Particles.h"
#include "Engine.h"

#include <array>
#include <span>

namespace Marrowvane {

// What a bit of debris looks like and how it moves by itself. The shader "Marrowvane/FxSdf" draws them by these numbers.
enum class BitShape {
    Drop = 1, Chunk, Shard, Frost, Puff, Thread, GoldLeaf, Stone, Prism, Star,
    Square, Ring, Blob, Pearl, Flake, Flash, Glow, Bubble, Ember, Sprinkle,
};
struct BitLook {
    // On the field's texels; swells and fades; blinks; bounces over the ground.
    enum Flags { Snap = 1, Grow = 2, Twinkle = 4, Hop = 8 };
    enum Turn { Upright, AnyWay, AlongWay, Tilted };
    enum Flutter { None, Calm, Lively };

    BitShape shape;
    int flags = Snap;
    Turn turn = Upright;
    float spin = 0;     // turns a second, 0 to 15
    float stretch = 0;  // along its way, 0 to 1.5
    Flutter flutter = None;

    float Code() const;  // all of it in one number
    bool Floats() const;  // through the air instead of being thrown
};

// A handful of them. Lengths are world units, pairs the least and the most.
struct BitThrow {
    BitLook look;
    Vec2 speed;           // in all directions
    Vec2 size, life;
    float alpha = 1;
    Vec2 squash{1, 1}, drift;  // of the velocity, and what is added to it
    Vec2 scatter, offset;      // of the place
    bool twoSizes = false;     // the least or the most, nothing between
    static Vec2 Around(float speed) { return {0.4f * speed, 1.2f * speed}; }
};

// The layers in which all debris flies: landings below, kills above, and in each what is thrown and what floats.
class DebrisBits {
public:
    void Build(Node& node);
    void Emit(const BitLook& look, Vec2 at, Vec2 velocity, float size, float life, Color color, float alpha);
    void Throw(Vec2 at, int count, const BitThrow& how, std::span<const Color> colors);  // each takes one of the colours
    void Clear();
    int Count() const;
    int FromLandings() const { return layers[0]->Count() + layers[1]->Count(); }

    bool ofKill = false;
    float pace = 1;

private:
    Owned<Material> material;
    std::array<Ref<ParticleSystem>, 4> layers;  // landing thrown, landing floating, kill thrown, kill floating
};

} // namespace Marrowvane
