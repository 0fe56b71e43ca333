/*
 * Checks how the game behaves on a phone: how coarsely the world is drawn, what going to the
 * background or a low memory notice does, and when the screen may slow down and sleep. Most of the
 * tests move time with Frame::Step and feed notices or touches in between, then read global state
 * such as Time::Scale or Screen::FrameRate. Scenes with empty builders serve where only the name
 * of the scene matters.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "AppSwitchPause.h"
#include "MobileScreenSleep.h"
#include "Scenes.h"
#include "platform/GameSettings.h"
#include "platform/MobilePerf.h"
#include "platform/MobileRenderScale.h"

#include <gtest/gtest.h>

using namespace Marrowvane;

TEST(MobileRenderScale, DividesTheScreenEvenly) {
    // The screen counts as much as the level. 2402 / 4 leaves a rest, so level 2 falls back to 2
    // there, while 1920 by 1080 gets 3 at level 2. A width of 0 gives 1, so the result can still
    // be divided by.
    const struct { int level, width, height, divisor; } cases[] = {
        {0, 2400, 1080, 1}, {1, 2400, 1080, 2}, {2, 2400, 1080, 4},
        {2, 2402, 1080, 2},                      // not by 4: the next finer level
        {2, 1920, 1080, 3}, {1, 1920, 1080, 1},  // an odd scale has no half
        {2, 0, 1080, 1},
    };
    for (const auto& c : cases) EXPECT_EQ(MobileRenderScale::DivisorFor(c.level, c.width, c.height), c.divisor) << c.level << " " << c.width;
}

TEST(MobileRenderScale, OnlyTheGameSceneIsCoarse) {
    Scenes::Define("SampleScene", [] {});
    Scenes::Define("Kitchen", [] {});
    Scenes::Load("SampleScene");
    Frame::Step(0.02);
    EXPECT_EQ(Camera::worldDivisor, 2) << "an unknown phone plays with the performance preset";
    // The preset acts at once, with no frame in between. The divisor falls back to 1 only through
    // the change of scene, as the preset is still Saver in the kitchen.
    GameSettings::SetMobilePerfPreset(int(PerfPreset::Saver));
    EXPECT_EQ(Camera::worldDivisor, 4);
    Scenes::Load("Kitchen");
    Frame::Step(0.02);
    EXPECT_EQ(Camera::worldDivisor, 1);
}

TEST(AppSwitchPause, GameTimeStopsInTheBackground) {
    AppSwitchPause::Boot();
    // The second round shows that a return leaves nothing behind that would keep the next pause
    // from starting or ending.
    for (int round = 0; round < 2; ++round) {
        Input::Feed::Pause(true);
        Frame::Step(0.02);
        EXPECT_EQ(Time::Scale(), 0);
        Input::Feed::Pause(false);
        Frame::Step(0.02);
        EXPECT_EQ(Time::Scale(), 1);
    }
}

TEST(AppSwitchPause, FreesMemoryButNotWithEveryNotice) {
    AppSwitchPause::Boot();
    Scenes::Define("Saving", BuildSampleScene);
    Scenes::Load("Saving");
    Frame::Step(0.02);
    // Saving and unloading have gaps of their own. Counted from the first notice, the second comes
    // after about 0.5 seconds and gets neither, the third after 1.5 gets only the save, and the
    // fourth after 11.5 gets both.
    const struct { double wait; const char* told; } notices[] = {
        {20, "save on · world none · unload next frame"},
        {0.5, "save skip · world none · unload cooldown"},
        {1, "save on · world none · unload cooldown"},
        {10, "save on · world none · unload next frame"},
    };
    for (const auto& notice : notices) {
        Frame::Step(notice.wait);
        // The capture opens after the wait, so it holds only what this one notice causes.
        Log::Capture log;
        Input::Feed::LowMemory();
        Frame::Step(0.02);
        EXPECT_TRUE(log.Has(notice.told)) << notice.told;
    }
}

TEST(MobileScreenSleep, APhoneRestsAndSleepsWhenNobodyPlays) {
    Scenes::Define("SampleScene", [] {});
    Scenes::Load("SampleScene");
    Frame::Step(0.02);
    GameSettings::SetMobilePerfPreset(int(PerfPreset::Saver));
    GameSettings::SetMobileFps(60);
    Node::Create("sleep")->Add<MobileScreenSleep>();
    Frame::Step(0.02);
    EXPECT_FALSE(Screen::SleepAllowed());

    const auto pass = [](int seconds) { for (int i = 0; i < seconds; ++i) Frame::Step(1); };
    // Rest begins between the seventh and the ninth idle second, and a touch ends it within one
    // step.
    pass(7);
    EXPECT_EQ(Screen::FrameRate(), 60);
    pass(2);
    EXPECT_EQ(Screen::FrameRate(), 30);
    const int finger = Input::Feed::TouchBegin({5, 5});
    pass(1);
    EXPECT_EQ(Screen::FrameRate(), 60);
    Input::Feed::TouchEnd(finger);

    pass(620);
    EXPECT_FALSE(Screen::SleepAllowed()) << "on a charger the game stays on";
    Device::EditProfile().charging = false;
    // Six seconds are enough after unplugging, so the long idle time does not have to be spent
    // again.
    pass(6);
    EXPECT_TRUE(Screen::SleepAllowed());
    Device::EditProfile().charging = true;
}
