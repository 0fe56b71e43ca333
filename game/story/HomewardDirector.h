#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The way home at the end of the game. So far nobody leaves.
class HomewardDirector : public Component {
public:
    static bool Active() { return false; }
    static bool DiVirLeft() { return false; }   // the hamster is on its way, and its pot is empty
    static bool SilencesMusic() { return false; }
    static bool Quiet() { return false; }       // past its opening
    static bool NoRewards() { return false; }
    static bool DrivesHops() { return false; }
    static double ReturnLandingDamage() { return 0; }
};

} // namespace Marrowvane
