#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The journey into the void and back. So far nobody sets out.
class TranscendCeremony : public Component {
public:
    static bool Covering() { return false; }  // it fills the screen
};

} // namespace Marrowvane
