/*
 * Combines the saved mute setting with a temporary hold after an output change. HoldForRoute
 * enables a driver component, whose Update lowers the gain to zero and then disables itself;
 * Toggle ends the hold.
 */
#include "platform/AudioMute.h"

#include "engine/sound/Sound.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"

namespace Marrowvane {

bool AudioMute::Lives() { return Platform::IsMobile(); }
bool AudioMute::IsMuted() { return routeHeld || GameSettings::Muted(); }

float AudioMute::ListenerTarget() { return ListenerVolume(GameSettings::MasterVolume(), GameSettings::Muted(), routeGain); }
void AudioMute::ApplyListener() { ApplyListener(GameSettings::MasterVolume()); }
void AudioMute::ApplyListener(float master) { Listener::SetVolume(ListenerVolume(master, GameSettings::Muted(), routeGain)); }

void AudioMute::Toggle() {
    if (!Lives()) return;
    if (!IsMuted()) return GameSettings::SetMuted(true);
    // One press lifts both the hold and the setting.
    routeHeld = false;
    routeGain = 1;
    if (driver) driver->SetEnabled(false);
    if (GameSettings::Muted()) GameSettings::SetMuted(false);
    else SettingChanged();
}

void AudioMute::SettingChanged() {
    ApplyListener();
    Changed();
}

void AudioMute::HoldForRoute() {
    if (!Lives()) return;
    // Taken before the hold is set, so Changed is raised only when the answer of IsMuted changes.
    const bool wasMuted = IsMuted();
    routeHeld = true;
    if (!driver) {
        Node* node = Node::Create("[Audio] Mute");
        node->KeepOverLoads();
        driver = node->Add<AudioMute>();
    }
    driver->SetEnabled(true);
    if (!wasMuted) Changed();
}

void AudioMute::Update() {
    if (routeHeld && routeGain > 0) {
        // A step of 0.03 seconds takes 0.1 off the gain.
        routeGain = RouteGainStep(routeGain, Time::RealStep(0.1f));
        ApplyListener();
    }
    if (!routeHeld || routeGain <= 0) SetEnabled(false);
}

void AudioMute::ResetStatics() {
    routeHeld = false;
    routeGain = 1;
    driver = nullptr;
    Changed.Clear();
}

} // namespace Marrowvane
