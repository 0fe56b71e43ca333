#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The burst under something heavy. Not built yet: abstract, so there is none.
class ImpactFx : public Component {
public:
    static inline Ref<ImpactFx> Instance;
    virtual void Emit(Vec2 at, float intensity, Color rind, Color flesh) = 0;
};

} // namespace Marrowvane
