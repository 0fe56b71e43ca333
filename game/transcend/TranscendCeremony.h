#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The journey into the void and back. So far nobody sets out.
class TranscendCeremony : public Component {
public:
    static bool Active() { return false; }
    static bool Covering() { return false; }       // it fills the screen
    static bool HushesScene() { return false; }    // the scene's sounds are silent
    static bool SilencesMusic() { return false; }
};

} // namespace Marrowvane
