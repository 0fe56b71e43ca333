#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The list of the run's boons on phones. So far it never opens.
class BoonListPopup : public Component {
public:
    static bool IsOpen() { return false; }
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
