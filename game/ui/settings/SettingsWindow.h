#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The settings window. So far it never opens.
class SettingsWindow : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
