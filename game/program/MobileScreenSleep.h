#pragma once

#include "Engine.h"

#include <optional>

namespace Marrowvane {

// Lets a phone rest: its frame rate after some seconds without a touch, its screen after ten minutes on battery.
class MobileScreenSleep final : public Component {
public:
    static constexpr double IdleLimitSeconds = 600, BatteryPollSeconds = 5;

    void MarkInput();

    enum class SleepTimeout { Never, System };
    static SleepTimeout Decide(bool gameplay, bool menuOpen, double idleSeconds, bool charging) {
        return gameplay && !menuOpen && (idleSeconds < IdleLimitSeconds || charging) ? SleepTimeout::Never : SleepTimeout::System;
    }

    void Created() override;
    void Update() override;
    void Paused(bool paused) override { if (!paused) MarkInput(); }
    void Focused(bool focused) override { if (focused) MarkInput(); }
    void Destroyed() override;

private:
    bool AnyInput();

    double lastInputAt = 0, batteryReadAt = 0;
    bool cinematicWas = false, charging = false;
    std::optional<SleepTimeout> applied;  // none before the first decision
    Vec2 lastMouse, lastPadBrush;
};

} // namespace Marrowvane
