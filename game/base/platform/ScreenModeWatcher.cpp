/*
 * A single node, kept over scene loads, compares the screen mode with the last one seen and tells
 * the settings only when it differs.
 */
#include "platform/ScreenModeWatcher.h"

#include "engine/device/Device.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

void ScreenModeWatcher::Ensure() {
    if (instance) return;
    Node* node = Node::Create("ScreenModeWatcher");
    node->KeepOverLoads();
    instance = node->Add<ScreenModeWatcher>();
}

// Starts from the present mode, so that alone isn't reported as a change.
void ScreenModeWatcher::Created() { lastSeen = Screen::FullScreen(); }

void ScreenModeWatcher::Update() {
    const bool now = Screen::FullScreen();
    if (std::exchange(lastSeen, now) != now) GameSettings::AdoptScreenMode(now);
}

} // namespace Marrowvane
