#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The burst of a killed fruit. Not built yet: abstract, so it falls quietly.
class LevelBurstFx : public Component {
public:
    static inline Ref<LevelBurstFx> Instance;
    virtual void Burst(Rect field, Vec2 origin, Color rind, Color flesh, bool firstEver, bool rare) = 0;
};

} // namespace Marrowvane
