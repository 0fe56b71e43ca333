#pragma once

#include "Engine.h"

namespace Marrowvane {

// What a phone's system asks of the game: game time stops in the background, and memory is freed when the system runs short.
class AppSwitchPause final : public Component {
public:
    static constexpr double LowMemorySaveCooldown = 1, LowMemoryUnloadCooldown = 10;

    static void Boot();
    static void HandleLowMemory();
    static bool WorldInUse();  // the kept void world is needed now
    static bool TakeSlot(double now, double& nextAt, double cooldown);

    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Destroyed() override;

private:
    bool holding = false;
};

} // namespace Marrowvane
