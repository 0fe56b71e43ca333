#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The hand from the void that pounds cutlery into the fruit. Not built yet: abstract, so it never visits.
class VoidGrab : public Component {
public:
    static inline Ref<VoidGrab> Instance;
    virtual void AddSlamDamage(double damage) = 0;
};

} // namespace Marrowvane
