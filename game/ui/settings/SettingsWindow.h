#pragma once

#include "game/Engine.h"

namespace Engine { class Canvas; }

namespace Marrowvane {

// The settings window. So far it never opens.
class SettingsWindow : public Component {
public:
    static SettingsWindow* Open(Canvas*) { return nullptr; }
    static bool IsOpen() { return false; }
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
