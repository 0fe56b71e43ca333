#pragma once

#include "game/Engine.h"
#include "game/run/GardenZones.h"

namespace Marrowvane {

// Small chips that name what a patch or a wave of the garden is worth. Not built yet: abstract, so there are none.
class GardenEffectChip : public Component {
public:
    static inline Ref<GardenEffectChip> Instance;
    virtual void ShowZone(GardenZoneKind kind, Vec2 at) = 0;
    virtual void ShowFizz(double factor) = 0;
    virtual void ClearAll() = 0;
};

} // namespace Marrowvane
