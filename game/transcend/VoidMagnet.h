#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The magnet from the void, which draws hops to itself. So far nobody places one.
class VoidMagnet : public Component {
public:
    static bool Redirect(Vec2 from, Vec2& target) {
        (void)from, (void)target;
        return false;
    }
};

} // namespace Marrowvane
