/*
 * Tries the title menu, first its rules and then its buttons. PickSlot and OnBack are static and
 * get plain numbers. The TitleMenu tests load the scene for a given device and find its
 * controller; after that a change of the device's profile reaches the buttons through the frames
 * that follow, and a change of the save slots through RefreshContinue. The profile is shared, so
 * the fixture puts a phone back after each test.
 */
#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "settings/SaveSlotPanel.h"
#include "settings/SettingsWindow.h"
#include "title/menu/TitleBackToQuit.h"
#include "title/menu/TitleContinue.h"
#include "title/menu/TitleSceneController.h"
#include "title/transition/TiledSceneTransition.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(TitleContinue, TakesTheLastSlotOrTheOneSavedLast) {
    constexpr auto none = TitleContinue::Unreadable;
    struct Case { int last; std::int64_t saved[3]; int picked; };
    // The last slot wins if it can be read, even against the newer 9 in slot 3. Otherwise the
    // newest save wins, and of two equal ones the lower slot. A last slot of 9 doesn't exist and
    // counts as unreadable; with nothing to read the answer is 0.
    for (const Case& c : {Case{2, {5, 1, 9}, 2}, Case{2, {5, none, 9}, 3}, Case{2, {7, none, 7}, 1}, Case{9, {1, none, none}, 1}, Case{1, {none, none, none}, 0}})
        EXPECT_EQ(TitleContinue::PickSlot(c.last, [&](int slot) { return c.saved[slot - 1]; }), c.picked);
    EXPECT_EQ(TitleContinue::PickSlot(1, {}), 0);
}

TEST(TitleBackToQuit, QuitsAtTheSecondPress) {
    using Press = TitleBackToQuit::BackPress;
    double armed = -1;
    EXPECT_EQ(TitleBackToQuit::OnBack(10, armed), Press::Armed);
    // A press 0.1 seconds after the first is taken for a bounce, at 0.3 it quits, and after 2.5 it
    // only arms again. The variable armed carries the state between calls and starts at -1 for
    // none.
    EXPECT_EQ(TitleBackToQuit::OnBack(10.1, armed), Press::Ignored);
    EXPECT_EQ(TitleBackToQuit::OnBack(10.3, armed), Press::Quit);
    EXPECT_EQ(TitleBackToQuit::OnBack(20, armed), Press::Armed);
    EXPECT_EQ(TitleBackToQuit::OnBack(22.5, armed), Press::Armed) << "too late";
}

struct TitleMenu : testing::Test {
    void Open(DeviceForm form, int width, int height) {
        // Of replaces the whole profile, so the size has to be set after it, and a safe area left
        // by an earlier test is gone as well.
        Device::EditProfile() = DeviceProfile::Of(form);
        Device::EditProfile().width = width;
        Device::EditProfile().height = height;
        Frame::Restart();
        Scenes::Load("TitleScene");
        for (int i = 0; i < 3; ++i) Frame::Step(0.02);
        menu = FindFirst<TitleSceneController>();
        ASSERT_TRUE(menu);
    }
    void TearDown() override { Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone); }
    static float X(Button* button) { return button->GetNode().AnchoredPosition().x; }
    Ref<TitleSceneController> menu;
};

TEST_F(TitleMenu, ButtonsMoveInOnANarrowScreen) {
    Open(DeviceForm::Desktop, 1920, 1080);
    const float start = X(menu->startButton), quit = X(menu->quitButton);
    EXPECT_FALSE(menu->ContinueButton()) << "only phones have it";
    Open(DeviceForm::Desktop, 1500, 1080);
    // 1500 is 420 less than 1920, and each side gives half of it.
    EXPECT_EQ(X(menu->startButton), start - 210);
    EXPECT_EQ(X(menu->quitButton), quit + 210);
}

TEST_F(TitleMenu, ButtonsOfANearlySquareScreenNeverMeet) {
    Open(DeviceForm::Phone, 2400, 1080);
    // Without a save the button is hidden, but the row is tightest with all four.
    menu->ContinueButton()->GetNode().SetActive(true);
    Device::EditProfile().width = 2440, Device::EditProfile().height = 2268;  // unfolded
    for (int i = 0; i < 3; ++i) Frame::Step(0.02);
    const Button* row[] = {menu->quitButton, menu->ContinueButton(), menu->optionsButton, menu->startButton};
    for (int i = 1; i < 4; ++i) EXPECT_GT(row[i]->GetNode().WorldRect().Left(), row[i - 1]->GetNode().WorldRect().Right());
    for (const Button* button : row) EXPECT_EQ(button->GetNode().InChildren<Label>(true)->Size(), row[0]->GetNode().InChildren<Label>(true)->Size());
}

TEST_F(TitleMenu, ButtonsStandAboveTheHomeBar) {
    Open(DeviceForm::Phone, 2400, 1080);
    const float place = menu->startButton->GetNode().AnchoredPosition().y;
    // The safe area begins 17 above the buttons' usual height; they rise by 20, a little more than
    // needed.
    Device::EditProfile().safeArea = {0, place + 17, 2400, 1080 - place - 17};
    for (int i = 0; i < 3; ++i) Frame::Step(0.02);
    EXPECT_EQ(menu->startButton->GetNode().AnchoredPosition().y, place + 20);
    EXPECT_EQ(menu->quitButton->GetNode().AnchoredPosition().y, place + 20);
}

TEST_F(TitleMenu, OnlyTheLikeliestButtonIsRed) {
    const auto plate = [](const Button* button) { return button->GetNode().Find("Plate")->Get<Image>()->GetSprite(); };
    Open(DeviceForm::Phone, 2400, 1080);
    const Sprite *red = plate(menu->startButton), *brown = plate(menu->optionsButton);
    ASSERT_NE(red, brown);
    // A save to go on with makes Continue the likeliest, and the red plate passes to it from the
    // start button; Delete gives it back.
    SaveStore::Set(SaveSlots::KeyFor(1), R"({"version": 27, "lastSavedUtcTicks": 5})");
    menu->RefreshContinue();
    EXPECT_EQ(plate(menu->ContinueButton()), red);
    EXPECT_EQ(plate(menu->startButton), brown);
    SaveSlots::Delete(1);
    menu->RefreshContinue();
    EXPECT_EQ(plate(menu->startButton), red);
}

// The second tap on "Back" may land on a button of the title. The other buttons answer whoever is quick.
TEST_F(TitleMenu, WhoClosesAWindowTwicePressesNothingBelowIt) {
    Open(DeviceForm::Phone, 2400, 1080);
    const auto tap = [](Vec2 place) {
        const int finger = Input::Feed::TouchBegin(place);
        Frame::Step(0.05);
        Input::Feed::TouchEnd(finger);
        Frame::Step(0.05);
    };
    const Vec2 play = menu->startButton->GetNode().WorldRect().Centre(), settings = menu->optionsButton->GetNode().WorldRect().Centre();
    for (const bool beside : {false, true}) {
        tap(play);
        ASSERT_TRUE(SaveSlotPanel::IsOpen());
        Frame::Step(0.6);
        tap(play);  // the ground beside the window
        ASSERT_FALSE(SaveSlotPanel::IsOpen());
        // This tap follows right after the closing. On the place of the tap that closed the window
        // it does nothing, while on another button it works. The 0.6 seconds at the end of the
        // round let that guard run out before the next one.
        tap(beside ? settings : play);
        EXPECT_FALSE(SaveSlotPanel::IsOpen());
        EXPECT_EQ(SettingsWindow::IsOpen(), beside);
        SettingsWindow::CloseIfOpen();
        Frame::Step(0.6);
    }
}

TEST_F(TitleMenu, StartsTheChosenSlot) {
    Open(DeviceForm::Phone, 2400, 1080);
    EXPECT_FALSE(menu->ContinueButton()->GetNode().ActiveSelf()) << "nothing was ever saved";
    menu->LoadGameplay(3);
    EXPECT_EQ(SaveSlots::Current(), 3);
    EXPECT_TRUE(TiledSceneTransition::IsRunning());
}

} // namespace
} // namespace Marrowvane
