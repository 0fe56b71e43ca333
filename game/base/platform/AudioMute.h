#pragma once

#include "Engine.h"

namespace Marrowvane {

// The phone's mute button, and the volume of the listener. When the output changes, as when headphones are pulled out, all
// sound fades and stays off until the player presses the button. The component runs that fade.
class AudioMute final : public Component {
public:
    static constexpr float RouteFadeSeconds = 0.3f;

    static bool Lives();    // only phones have the button
    static bool IsMuted();  // by the button or by a changed output
    static bool RouteHeld() { return routeHeld; }
    static float RouteGain() { return routeGain; }
    static inline Event<> Changed;  // what the button shows may have changed

    static void Toggle();
    static void HoldForRoute();  // the output device changed
    static void SettingChanged();

    static constexpr float ListenerVolume(float master, bool muted, float route) { return muted ? 0 : master * route; }
    static float ListenerTarget();
    static void ApplyListener();
    static void ApplyListener(float master);
    static float RouteGainStep(float gain, float dt) { return std::max(gain - std::max(dt, 0.f) / RouteFadeSeconds, 0.f); }

    static void ResetStatics();
    void Update() override;

private:
    static inline bool routeHeld = false;
    static inline float routeGain = 1;
    static inline Ref<AudioMute> driver;
};

} // namespace Marrowvane
