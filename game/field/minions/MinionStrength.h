#pragma once

#include "Engine.h"

namespace Marrowvane {

// What a minion is capable of, with all that the player owns.
struct MinionStrength {
    float crowd = 1;          // how much faster each one works where the field has no room for all
    bool isSuper = false;     // the giant one of a boon: larger and faster, and never tired

    float MoveSpeed() const;  // as a factor, as the next
    float AttackSpeed() const;
    static int Stamina();     // blows until it rests
    float RestSeconds() const;
};

} // namespace Marrowvane
