#pragma once

#include "Engine.h"

namespace Marrowvane {

// Tells the settings when something else switched between full screen and window.
class ScreenModeWatcher final : public Component {
public:
    static void Ensure();
    void Created() override;
    void Update() override;

private:
    static inline Ref<ScreenModeWatcher> instance;
    bool lastSeen = false;
};

} // namespace Marrowvane
