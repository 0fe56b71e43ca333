#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The settings window. So far it never opens.
class SettingsWindow : public Component {
public:
    static bool IsOpen() { return false; }
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
