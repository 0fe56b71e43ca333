/*
 * Edits the device profile and checks what Screen makes of it after the next frame: the size it
 * shows, the notice it sends and the window it allows. Start() brings a form into effect before it
 * begins counting, so the tests see just the changes they make themselves.
 */
#include "engine/core/Frame.h"
#include "engine/device/Device.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

int resizes = 0;
// A plain function, so that Remove() can be given the same thing that Add() was.
void CountResize() { ++resizes; }

struct ScreenTest : testing::Test {
    void SetUp() override { Device::Install(); }
    void TearDown() override {
        Screen::OnResized.Remove(CountResize);
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
        Frame::Step(0.02);
    }
    static void Start(DeviceForm form) {
        Device::EditProfile() = DeviceProfile::Of(form);
        Frame::Step(0.02);
        // Reset after the step, so that the change to the form's own size isn't counted.
        resizes = 0;
        // Start() runs several times within a test; removing first keeps the counter from being
        // registered twice.
        Screen::OnResized.Remove(CountResize);
        Screen::OnResized.Add(CountResize);
    }
};

} // namespace

TEST_F(ScreenTest, TellsOfEachNewSizeOnceAndKeepsTheLastValidOne) {
    Start(DeviceForm::Phone);
    Device::EditProfile().width = 2000;
    Device::EditProfile().height = 900;
    Frame::Step(0.02);
    Frame::Step(0.02);
    EXPECT_EQ(resizes, 1);
    Device::EditProfile().height = 0;  // minimised
    Frame::Step(0.02);
    EXPECT_EQ(Screen::Size(), Vec2(2000, 900));
    EXPECT_EQ(resizes, 1);
}

TEST_F(ScreenTest, ADesktopsPictureIsNeverNarrowerThanFiveToFour) {
    // The last number is the height shown. A desktop's height is at most 4/5 of its width: 960
    // gives 768 and 1080 gives 864, while 1280 by 1024 is exactly at the limit and stays. Phones
    // and tablets keep an upright screen.
    const struct { DeviceForm form; int width, height, shown; } cases[] = {
        {DeviceForm::Desktop, 1920, 1080, 1080}, {DeviceForm::Desktop, 1280, 1024, 1024}, {DeviceForm::Desktop, 960, 1080, 768},
        {DeviceForm::Desktop, 1080, 1920, 864},  {DeviceForm::Phone, 1080, 2400, 2400},   {DeviceForm::Tablet, 1600, 2560, 2560},
    };
    for (const auto& c : cases) {
        Start(c.form);
        Device::EditProfile().width = c.width;
        Device::EditProfile().height = c.height;
        Frame::Step(0.02);
        EXPECT_EQ(Screen::Size(), Vec2(float(c.width), float(c.shown)));
    }
}

TEST_F(ScreenTest, OnlyADesktopHasAWindow) {
    Start(DeviceForm::Phone);
    Screen::SetWindow(1280, 720, false);
    Frame::Step(0.02);
    EXPECT_EQ(Screen::Size(), Vec2(2400, 1080));

    Start(DeviceForm::Desktop);
    EXPECT_TRUE(Screen::FullScreen());
    Screen::SetWindow(1280, 720, false);
    EXPECT_EQ(Screen::Width(), 1920) << "a change waits for the next frame";
    Frame::Step(0.02);
    EXPECT_EQ(Screen::Size(), Vec2(1280, 720));
    EXPECT_FALSE(Screen::FullScreen());
    // The display keeps its own size while the window is smaller.
    EXPECT_EQ(Screen::Display().width, 1920);
    Screen::SetWindow(1920, 1080, true);
    Frame::Step(0.02);
    EXPECT_EQ(Screen::Size(), Vec2(1920, 1080));
}
