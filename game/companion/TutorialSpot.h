#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The light that the tutorial throws on what it speaks of. So far it is off.
class TutorialSpot : public Component {
public:
    static bool Blocking() { return false; }  // nothing else can be pressed
};

} // namespace Marrowvane
