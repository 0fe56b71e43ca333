#pragma once

#include <string>

namespace Marrowvane {

// Keeps the system's swipe for "back" off the lower ends of the screen's edges, so that a finger that sweeps over the field
// doesn't leave the game.
struct AndroidEdgeGuard {
    static void Tick(bool want);        // every frame; asks the system only when something changed
    static const std::string& State();  // for developers to read
    static void ResetStatics();
};

} // namespace Marrowvane
