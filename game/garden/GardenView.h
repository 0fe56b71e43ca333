#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The garden's shelf on the screen. Not built yet: abstract, so there is none.
class GardenView : public Component {
public:
    static inline Ref<GardenView> Instance;
    virtual int TryLaunchTicket(Vec2 from, int count) = 0;
};

} // namespace Marrowvane
