/*
 * Checks how settings are bounded, stored, announced and passed on to the screen and the sound.
 * GameSettings keeps a copy of what Preferences holds, and ResetStatics drops it, so that the next
 * read comes from the store as after a new start. The fixture counts the calls of OnChanged. Tests
 * expect a phone unless they call Be, and TearDown puts the phone back.
 */
#include "engine/core/Preferences.h"
#include "engine/device/Device.h"
#include "engine/sound/Sound.h"
#include "platform/AudioMute.h"
#include "platform/DeviceTier.h"
#include "platform/GameSettings.h"
#include "platform/MobilePerf.h"

#include <gtest/gtest.h>

using namespace Marrowvane;

namespace {

int changes = 0;

class Settings : public testing::Test {
protected:
    void SetUp() override {
        changes = 0;
        GameSettings::OnChanged.Add(Count);
    }
    void TearDown() override {
        // OnChanged outlives the fixture, so the listener has to be taken out before the next
        // SetUp adds it again.
        GameSettings::OnChanged.Remove(Count);
        Be(DeviceForm::Phone);
    }
    static void Count() { ++changes; }
    static void Be(DeviceForm form) {
        // The profile changes first, then everything derived from it is dropped. A cache left out
        // here would still answer for the previous device.
        Device::EditProfile() = DeviceProfile::Of(form);
        DeviceTier::ResetCache();
        DisplayRate::ResetCache();
        GameSettings::ResetStatics();
    }
    // Writes past the setters, which would bound the value, and then drops the copy so that the
    // stored number is really read.
    static void Store(const char* key, int value) {
        Preferences::SetInt(key, value);
        GameSettings::ResetStatics();
    }
};

} // namespace

TEST_F(Settings, StoredValuesOutOfRangeAreMended) {
    // Steps such as shake go to the nearest end, 7 to 2 and -3 to 0, while a rate of 45 or a
    // preset of 3 gives way to a fixed choice. The cases share one store: calmSurface is still 1
    // when surfaceTier 0 arrives, and surfaceTier wins.
    const struct { const char* key; int stored; int (*read)(); int expected; } cases[] = {
        {"settings.frameCap", 9, GameSettings::FrameCapIndex, 5},
        {"settings.shake", 7, GameSettings::Shake, 2},
        {"settings.shake", -3, GameSettings::Shake, 0},
        {"settings.mobileFps", 45, GameSettings::MobileFps, 60},
        {"settings.perfPreset", 3, GameSettings::MobilePerfPreset, 1},
        {"settings.calmSurface", 1, GameSettings::SurfaceTierIndex, 2},
        {"settings.surfaceTier", 0, GameSettings::SurfaceTierIndex, 0},
        {"settings.fontStyle", -9, GameSettings::FontChoice, -1},
    };
    for (const auto& c : cases) {
        Store(c.key, c.stored);
        EXPECT_EQ(c.read(), c.expected) << c.key << " " << c.stored;
        EXPECT_EQ(Preferences::GetInt(c.key), c.stored) << "reading writes nothing back";
    }
    // Mending a value while reading it is no change and is not announced.
    EXPECT_EQ(changes, 0);
}

TEST_F(Settings, AChangeIsStoredAndToldOnce) {
    GameSettings::SetMasterVolume(1.5f);
    EXPECT_EQ(GameSettings::MasterVolume(), 1);
    GameSettings::SetMasterVolume(0.25f);
    EXPECT_EQ(Listener::Volume(), 0.25f);
    const int before = changes;
    GameSettings::SetMasterVolume(0.25f + 1e-8f);
    EXPECT_EQ(changes, before) << "a difference that nobody hears is none";

    GameSettings::SetMobileFps(60);  // what it already is: the player confirms the device's choice
    EXPECT_TRUE(Preferences::Has("settings.mobileFps"));
    GameSettings::SetMobileFps(45);
    EXPECT_EQ(GameSettings::MobileFps(), 60);
    // With the copy dropped, the volume can only come from the store, which proves that the setter
    // wrote it.
    GameSettings::ResetStatics();
    EXPECT_EQ(GameSettings::MasterVolume(), 0.25f);
}

TEST_F(Settings, TheQuietModeHasVolumesOfItsOwn) {
    GameSettings::SetMusicVolume(0.75f);
    GameSettings::SetAsmrMode(true);
    EXPECT_EQ(GameSettings::MusicVolume(), 0);
    // A setter writes to the mode in force, so 0.125 belongs to the quiet mode and the 0.75 from
    // before comes back with the normal one.
    GameSettings::SetMusicVolume(0.125f);
    GameSettings::SetAsmrMode(false);
    EXPECT_EQ(GameSettings::MusicVolume(), 0.75f);
    GameSettings::ResetToDefaults();
    // The reset came while the quiet mode was off, yet its 0.125 is gone too.
    GameSettings::SetAsmrMode(true);
    EXPECT_EQ(GameSettings::MusicVolume(), 0);
}

TEST_F(Settings, AWeakPhoneIsSpared) {
    // 2000 MB grade the phone as weak, and with no stored choice the grade picks the saver, which
    // halves the effects.
    Device::EditProfile().memoryMb = 2000;
    DeviceTier::ResetCache();
    EXPECT_EQ(GameSettings::MobilePerfPreset(), int(PerfPreset::Saver));
    EXPECT_EQ(GameSettings::EffectMultiplier(), 0.5f);
    GameSettings::SetMobileFps(60);
    EXPECT_EQ(Screen::FrameRate(), 60);
    // Resting caps the rate without touching the chosen 60, so leaving the saver brings it back at
    // once.
    GameSettings::SetMobileResting(true);
    EXPECT_EQ(Screen::FrameRate(), 30);
    GameSettings::SetMobilePerfPreset(int(PerfPreset::Quality));
    EXPECT_EQ(Screen::FrameRate(), 60) << "only the saver rests";
}

TEST_F(Settings, OnlyAFastDisplayShowsAHighRate) {
    GameSettings::SetMobileFps(120);
    EXPECT_EQ(GameSettings::EffectiveMobileFps(), 120);
    // The 90 Hz mode exists only at half the resolution, so it does not count, and the wish for
    // 120 ends at 60.
    Device::EditProfile().modes = {{2400, 1080, 60}, {1200, 540, 90}};
    DisplayRate::ResetCache();
    EXPECT_EQ(GameSettings::EffectiveMobileFps(), 60);
}

TEST_F(Settings, TheDesktopWindowFitsItsDisplay) {
    Be(DeviceForm::Desktop);
    const auto display = [](int width, int height) { Device::EditProfile().modes = {{width, height, 60}}; };
    display(2560, 1440);
    // The stored choice stays the same while the display shrinks. 1920 by 1080 fits into 2560 by
    // 1440, but on a display of just that size it gives way to 1280 by 720. The smallest display
    // still offers one size, so the list is not empty.
    Store("settings.resolution", 1);
    EXPECT_EQ(GameSettings::WindowSize(), PixelSize(1920, 1080));
    EXPECT_EQ(GameSettings::WindowSizes().size(), 2u);
    display(1920, 1080);
    EXPECT_EQ(GameSettings::WindowSize(), PixelSize(1280, 720));
    display(1280, 720);
    EXPECT_EQ(GameSettings::WindowSizes(), std::vector<PixelSize>{PixelSize(1280, 720)});

    display(3840, 2160);
    GameSettings::StepWindowSize(-1);
    EXPECT_EQ(GameSettings::ShownResolution(), PixelSize(3840, 2160)) << "nothing to step in full screen";
    GameSettings::SetFullscreen(false);
    GameSettings::SetWindowSize({1280, 720});
    // One step below the smallest size wraps round to the largest window for this display, 3200 by
    // 1800.
    GameSettings::StepWindowSize(-1);
    EXPECT_EQ(GameSettings::WindowSize(), PixelSize(3200, 1800));

    GameSettings::AdoptScreenMode(true);
    EXPECT_TRUE(GameSettings::Fullscreen());
    GameSettings::SetIdleCursorDrift(false);
    GameSettings::ResetToDefaults();
    EXPECT_FALSE(GameSettings::IdleCursorDrift());
    // The reset writes the defaults into the store, the phone's rate included, even on a desktop.
    EXPECT_EQ(Preferences::GetInt("settings.mobileFps"), 60);
}

TEST_F(Settings, OnlyAPhoneCanBeMuted) {
    AudioMute::Toggle();
    EXPECT_TRUE(GameSettings::Muted() && AudioMute::IsMuted());
    EXPECT_EQ(Listener::Volume(), 0);
    AudioMute::Toggle();
    EXPECT_EQ(Listener::Volume(), 1);
    Be(DeviceForm::Desktop);
    // None of the three ways to mute may work on a desktop.
    GameSettings::SetMuted(true);
    AudioMute::Toggle();
    AudioMute::HoldForRoute();
    EXPECT_FALSE(GameSettings::Muted() || AudioMute::IsMuted());
}
