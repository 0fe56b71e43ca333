#pragma once

#include "Engine.h"
#include "effects/ParticleLayers.h"

namespace Marrowvane {

// Marks a touch: a thin ring and a few sparks where a piece is poked into a hop.
class PokeFx final : public Component {
public:
    static inline Ref<PokeFx> Instance;
    float ringSize = 0.602f, ringLifetime = 0.16f, sparkSpeed = 3.2f;
    int sparkCount = 4;
    Color color{1, 0.97f, 0.85f};

    void Emit(Vec2 at, float scale, bool withRing);
    void ClearAll() { layers.Clear(); }

    void Created() override;

private:
    Owned<Texture> dotPicture;
    ParticleLayers layers;
    Ref<ParticleSystem> rings, sparks;
};

} // namespace Marrowvane
