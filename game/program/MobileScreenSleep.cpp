#include "MobileScreenSleep.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "Scenes.h"
#include "input/PadCursor.h"
#include "platform/GameSettings.h"
#include "platform/MobilePerf.h"
#include "run/Homeward.h"
#include "settings/SettingsOverlay.h"
#include "settings/SettingsWindow.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "title/startup/BootLogo.h"
#include "transcend/TranscendCeremony.h"

namespace Marrowvane {

void MobileScreenSleep::Created() {
    MarkInput();
    lastMouse = Input::MousePosition();
}

// What counts as input also makes the battery worth another look.
void MobileScreenSleep::MarkInput() {
    lastInputAt = Time::Real();
    batteryReadAt = 0;
}

bool MobileScreenSleep::AnyInput() {
    constexpr float Moved = 1e-10f;
    bool any = Input::AnyHeld() || !Input::Touches().empty();
    if ((Input::MousePosition() - lastMouse).SqrLength() >= Moved) {
        lastMouse = Input::MousePosition();
        any = true;
    }
    if (PadCursor::Active()) {
        any |= PadCursor::Held() || (PadCursor::Brush() - lastPadBrush).SqrLength() >= Moved;
        lastPadBrush = PadCursor::Brush();
    }
    return any;
}

void MobileScreenSleep::Update() {
    if (AnyInput()) MarkInput();
    const bool cinematic = EndingSequence::Playing() || StoryPictureOverlay::IsOpen() || TranscendCeremony::Covering() || Homeward::Active();
    if (cinematic && !std::exchange(cinematicWas, cinematic)) MarkInput();
    cinematicWas = cinematic;

    const double now = Time::Real(), idle = now - lastInputAt;
    const bool menu = SettingsOverlay::PopupOpen() || SettingsWindow::IsOpen();
    const bool gameplay = IsGameplayScene(Scenes::Active());
    GameSettings::SetMobileResting(!menu && idle >= double(MobilePerf::RestAfterSeconds) && !cinematic && gameplay && !BootLogo::IsAutomation());

    if (idle >= IdleLimitSeconds && gameplay && !menu && now >= batteryReadAt) {
        charging = Device::Profile().charging;
        batteryReadAt = now + BatteryPollSeconds;
    }
    const SleepTimeout wanted = Decide(gameplay, menu, idle, charging);
    if (applied == wanted) return;
    applied = wanted;
    Screen::SetSleepAllowed(wanted == SleepTimeout::System);
}

void MobileScreenSleep::Destroyed() {
    GameSettings::SetMobileResting(false);
    Screen::SetSleepAllowed(true);
}

} // namespace Marrowvane
