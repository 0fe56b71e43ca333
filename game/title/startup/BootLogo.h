#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The studio's logo at the start. So far it never shows.
class BootLogo : public Component {
public:
    static bool HoldsMusic() { return false; }
    static bool IsAutomation();  // a run that nobody watches
};

} // namespace Marrowvane
