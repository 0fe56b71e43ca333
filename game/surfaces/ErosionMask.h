#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Where the fruit's skin is torn. Not built yet: abstract, so it stays whole.
class ErosionMask : public Component {
public:
    static inline Ref<ErosionMask> Instance;
    virtual void Stamp(Vec2 at, float damageFraction) = 0;
    virtual float Intensity(float damageFraction) const = 0;
};

} // namespace Marrowvane
