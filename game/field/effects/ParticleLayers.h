#pragma once

#include "engine/picture/Particles.h"
#include "Engine.h"
#include "effects/art/FxArt.h"

#include <span>
#include <vector>

namespace Marrowvane {

// The particles of one effect: a layer for each picture, below the effect's node. They go on while game time stands still, and
// fade out in the last quarter of their life.
class ParticleLayers {
public:
    struct Look {
        const char* name;
        int order;
        int capacity;
        float gravity = 0;
        float drag = 0;  // above 0, they also brake by themselves
    };
    ParticleSystem* Add(Node& node, const Look& look, Texture* picture);
    // Plays a sheet once in a particle's life, a row of it picked by chance. Ticks: how long each frame shows, else all alike.
    ParticleSystem* Add(Node& node, const Look& look, const FxArt::Sheet& sheet, std::span<const int> ticks = {});
    void Clear();

private:
    std::vector<Ref<ParticleSystem>> layers;
    std::vector<Owned<Material>> materials;
};

} // namespace Marrowvane
