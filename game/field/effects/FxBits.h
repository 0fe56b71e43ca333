#pragma once

#include "Engine.h"
#include "effects/ParticleLayers.h"
#include "platform/GameSettings.h"

#include <map>

namespace Marrowvane {

// Small, cheap bits that many effects throw: chips, sparks, smoke, specks, rings. They all share a few layers.
class FxBits final : public Component {
public:
    static inline Ref<FxBits> Instance;

    // So many, by the player's taste.
    static int Count(float n) { return std::max(0, RoundToInt(GameSettings::EffectMultiplier() * n)); }

    // A handful thrown up from a point. Speeds and the push upwards are units a second, sizes pixels of the field.
    struct Throw {
        float speedMin, speedMax, upward, lifeMin, lifeMax;
        Color a, b;  // each bit takes one of them
        float pixels;
    };
    void Scatter(ParticleSystem* layer, Vec2 at, int count, const Throw& how);
    void MineBlast(Vec2 at, float radius, Color ground);
    void RingAt(Vec2 at, int diameterPixels, float life, Color color);
    void PrewarmRing(int diameterPixels) { RingLayer(diameterPixels); }
    void Speck(Vec2 at, Vec2 velocity, float life, Color color, float pixels);

    ParticleSystem* Chips() const { return chips; }
    ParticleSystem* Sparks() const { return sparks; }
    ParticleSystem* Smoke() const { return smoke; }
    void ClearAll() { layers.Clear(); }

    void Created() override;

private:
    static void Emit(ParticleSystem* layer, Vec2 at, float size, float life, Color color, Vec2 velocity = {});
    static int RingSize(int diameterPixels) { return Clamp(diameterPixels, 16, 256); }
    ParticleSystem* RingLayer(int diameterPixels);

    ParticleLayers layers;
    Ref<ParticleSystem> minePop, chips, sparks, smoke, specks;
    std::map<int, Ref<ParticleSystem>> rings;  // by diameter
};

} // namespace Marrowvane
