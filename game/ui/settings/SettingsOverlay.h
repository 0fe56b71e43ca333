#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The settings window and the pause menu. So far they never open.
class SettingsOverlay : public Component {
public:
    static bool PopupOpen() { return false; }  // the pause menu's popup
};

} // namespace Marrowvane
