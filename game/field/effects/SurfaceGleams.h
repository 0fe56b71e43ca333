#pragma once

#include "Engine.h"
#include "effects/ParticleLayers.h"

namespace Marrowvane {

// Shiny fruit glints now and then.
class SurfaceGleams final : public Component {
public:
    static inline Ref<SurfaceGleams> Instance;
    void ClearAll();
    void Created() override;
    void Update() override;

private:
    void Emit();

    ParticleLayers layers;
    Ref<ParticleSystem> gleams;
    double next = 0;
};

} // namespace Marrowvane
