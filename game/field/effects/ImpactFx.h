#pragma once

#include "Engine.h"
#include "effects/ParticleLayers.h"

namespace Marrowvane {

// Chunks of fruit and a short flash where something hits it hard.
class ImpactFx final : public Component {
public:
    static inline Ref<ImpactFx> Instance;
    int sortingOrder = 600;
    bool punchEnabled = true;

    // Intensities from 0 to 1.
    void Emit(Vec2 at, float intensity = 0.6f, Color rind = {}, Color flesh = {});
    void ClearNow() { layers.Clear(); }

    void Created() override;

private:
    void Punch(Vec2 at, float size);

    ParticleLayers layers;
    Ref<ParticleSystem> smallChips, largeChips, smallPunch, largePunch;
};

} // namespace Marrowvane
