#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Honey time. So far no jar ever falls; these are its factors on landings.
class HotTime : public Component {
public:
    static bool Active() { return false; }
    static float Remaining() { return 0; }  // the share of it that is left
    static double GoldMultiplier() { return 1; }
    static double DamageMultiplier() { return 1; }
};

} // namespace Marrowvane
