/*
 * Moves a mouse over a button and checks which picture GameCursor shows, with which hotspot, and
 * whether it is seen at all. The fixture sets up a desktop and a button of 200 by 100 in the
 * middle of the screen, and Point() puts the mouse beside or on it. The cursor follows only when a
 * frame runs, so each change is followed by Play() before Shown() is read.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Texture.h"
#include "input/GameCursor.h"
#include "input/TouchBrushes.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

class PointingHand : public testing::Test {
protected:
    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
        GameCursor::Boot();
        Node* node = Node::CreateRect("Button", &Canvas::Make("Window", 0)->GetNode());
        node->SetSizeDelta({200, 100});
        node->Add<Image>();
        button = node->Add<Button>();
        Point(100);
    }
    void TearDown() override { Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone); }
    static void Point(float fromMiddle) {
        Input::Feed::MoveMouse({float(Screen::Width()) / 2 + fromMiddle, float(Screen::Height()) / 2});
        Play(0.02);
    }
    // Steps of 0.02 seconds. The small limit stops rounding from adding a frame, so 0.18 is nine
    // frames.
    static void Play(double seconds) { for (; seconds > 1e-6; seconds -= 0.02) Frame::Step(0.02); }
    static std::string Shown() { return Cursor::Current().image ? Cursor::Current().image->name : "none"; }
    Button* button = nullptr;
};

TEST_F(PointingHand, WigglesOverWhatCanBeClicked) {
    Point(400);
    // Beside the button half a second changes nothing: the first picture stays.
    Play(0.5);
    EXPECT_EQ(Shown(), "cursor_normal_0");
    EXPECT_EQ(Cursor::Current().hotspot, Vec2(19, 5));
    Point(0);
    // The pictures are read 0.02, 0.20, 0.38, 0.56 and 0.74 seconds after the mouse arrives, and
    // the fifth is the first one again.
    for (const char* frame : {"cursor_normal_0", "cursor_normal_1", "cursor_normal_2", "cursor_normal_3", "cursor_normal_0"}) {
        EXPECT_EQ(Shown(), frame);
        Play(0.18);
    }
    Input::Feed::Button(0, true);
    Play(0.02);
    EXPECT_EQ(Shown(), "cursor_pressed_0");
    Input::Feed::Button(0, false);
    Play(0.02);
    EXPECT_EQ(Shown(), "cursor_normal_0");
    button->SetInteractable(false);
    // The mouse hasn't moved, but the button can't be clicked any more. In 0.3 seconds a wiggling
    // hand would have gone on to another picture.
    Play(0.3);
    EXPECT_EQ(Shown(), "cursor_normal_0");
    EXPECT_FALSE(GameCursor::OverActionable);
}

TEST_F(PointingHand, TakesASickleAndHidesWhenAsked) {
    Texture* sickle = Texture::Create(32, 32);
    GameCursor::SetHarvest(sickle, {16, 16});
    Play(0.02);
    EXPECT_EQ(Cursor::Current().image, sickle);
    EXPECT_EQ(Cursor::Current().hotspot, Vec2(16, 16));
    GameCursor::SetHarvest(nullptr, {});
    GameSettings::SetSoftwareCursor(false);
    Play(0.02);
    EXPECT_EQ(Shown(), "cursor_normal_0");
    // The picture stays the same; only who draws it changes.
    EXPECT_FALSE(Cursor::Current().drawnByProgram);
    GameSettings::SetSoftwareCursor(true);
    GameCursor::Hidden = true;
    Play(0.02);
    EXPECT_FALSE(Cursor::Visible());
    // The flag and the setting above outlive the test, so both are put back.
    GameCursor::Hidden = false;
    Play(0.02);
    EXPECT_TRUE(Cursor::Visible());
}

} // namespace
} // namespace Marrowvane
