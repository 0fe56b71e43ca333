#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Bits that a landing throws up. Not built yet: abstract, so there are none.
class SurfaceDebris : public Component {
public:
    static inline Ref<SurfaceDebris> Instance;
    virtual void Landing(Vec2 at, float intensity) = 0;
    virtual void Kill(Vec2 origin, float delay, bool rapid, float speed) = 0;  // along the wipe of a fallen fruit
};

} // namespace Marrowvane
