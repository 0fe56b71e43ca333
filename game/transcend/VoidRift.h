#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The rift in the field. So far it never opens.
class VoidRift : public Component {
public:
    static bool IsOut() { return false; }
    static float ZoneMultiplier(Vec2) { return 1; }  // of landings at that point
};

} // namespace Marrowvane
