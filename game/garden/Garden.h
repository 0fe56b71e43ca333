#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The plants on the shelf. Not built yet: abstract, so there are none.
class Garden : public Component {
public:
    static inline Ref<Garden> Instance;
    virtual double LandingGoldPerSecond() const = 0;  // smoothed
};

} // namespace Marrowvane
