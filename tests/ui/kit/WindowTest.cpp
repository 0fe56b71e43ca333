// The builders of windows, and what moves in them.

#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "hud/HudTip.h"
#include "kit/CounterText.h"
#include "kit/PixelSprites.h"
#include "kit/RunningBorder.h"
#include "kit/RuntimeSheet.h"
#include "kit/UiHush.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

class WindowTest : public testing::Test {
protected:
    void SetUp() override {
        Device::EditProfile() = {};
        Device::EditProfile().form = DeviceForm::Desktop;
        Device::EditProfile().width = 1920;
        Device::EditProfile().height = 1080;
        UiScale::ResetState();
        host = Node::CreateRect("Window");
        UiKit::MakeOverlayCanvas(host, 0, true);
    }
    void TearDown() override {
        Device::EditProfile() = {};
        UiScale::ResetState();
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame::Step(1 / 60.0);
    }
    Node* host;
};

TEST_F(WindowTest, AButtonLiftsSinksAndClicks) {
    int clicks = 0;
    Button* button = UiKit::MakeButton(host, "Buy", [&] { ++clicks; }, UiKit::ButtonKind::Primary);
    button->GetNode().SetSizeDelta({300, 90});
    auto* motion = button->GetNode().Get<MotionOffset>();
    Input::Feed::MoveMouse({960, 540});
    Frames(60);
    EXPECT_EQ(motion->Offset().y, 6);
    Input::Feed::Button(0, true);
    Frames(1);
    EXPECT_EQ(motion->Offset().y, -3) << "the press lands at once";
    Input::Feed::Button(0, false);
    Frames(1);
    EXPECT_EQ(clicks, 1);
    button->SetInteractable(false);
    Frames(60);
    EXPECT_EQ(motion->Offset().y, 0);
}

// The first press opened the window; the second one was meant for the same button.
TEST_F(WindowTest, WhoPressesTwicePressesNothingInAWindowThatJustOpened) {
    int clicks = 0;
    Button* open = UiKit::MakeButton(host, "Open", [&] {
        Node* panel = UiKit::MakePanel(host, "Panel", 900, {}, 0);
        Button* inside = UiKit::MakeButton(panel, "Delete", [&] { ++clicks; }, UiKit::ButtonKind::Danger);
        inside->GetNode().Get<LayoutElement>()->preferredHeight = 300;
    }, UiKit::ButtonKind::Primary);
    open->GetNode().SetSizeDelta({300, 90});
    const auto click = [&](Vec2 at) {
        Input::Feed::MoveMouse(at);
        for (const bool down : {true, false}) Input::Feed::Button(0, down);
        Frames(1);
        return clicks;
    };
    constexpr Vec2 same{960, 540}, elsewhere{1200, 540};
    click(same);
    EXPECT_EQ(click(same), 0);
    EXPECT_EQ(click(elsewhere), 1) << "a quick hand isn't held up";
    Frames(30);
    EXPECT_EQ(click(same), 2);
}

TEST_F(WindowTest, ALineShrinksUntilItFits) {
    Label* line = UiKit::MakeLine(host, "A rather long line of text", TextRole::Heading, TextAnchor::MiddleLeft, UiKit::BodyInk);
    const float wide = line->PreferredWidth();
    UiKit::FitLine(line, wide, {TextRole::Small});
    EXPECT_EQ(line->Size(), float(UiFonts::Size(TextRole::Heading)));
    UiKit::FitLine(line, wide - 1, {TextRole::Small, TextRole::Caption});
    EXPECT_EQ(line->Size(), float(UiFonts::Size(TextRole::Small)));
    UiKit::FitLine(line, 60, {TextRole::Caption});
    EXPECT_TRUE(line->Wraps());
    for (auto [seconds, text] : {std::pair{-5.0, "0:00"}, {59.9, "0:59"}, {3599.0, "59:59"}, {3600.0, "1:00:00"}, {90061.0, "25:01:01"}})
        EXPECT_EQ(UiKit::Clock(seconds), text);
}

TEST_F(WindowTest, ACounterRollsWithoutPassingItsTarget) {
    Label* label = UiKit::MakeText(host, "", TextRole::Number, TextAnchor::MiddleLeft, UiKit::GoldInk);
    auto* counter = label->GetNode().Add<CounterText>();
    counter->SetPrefix("x");
    counter->Set(1500);
    EXPECT_EQ(label->GetText(), "x1.5K");
    for (double target : {2e6, 30.0}) {
        const bool rising = target > counter->Shown();
        counter->Set(target);
        double last = counter->Shown();
        for (int i = 0; i < 300; ++i) {
            Frames(1);
            EXPECT_TRUE(rising ? counter->Shown() >= last && last <= target : counter->Shown() <= last && last >= target);
            last = counter->Shown();
        }
        EXPECT_EQ(counter->Shown(), target);
    }
    EXPECT_EQ(label->GetText(), "x30");
    // Every digit has the room of the widest.
    counter->Jump(111);
    const float narrow = counter->PreferredWidth();
    counter->Jump(888);
    EXPECT_FLOAT_EQ(counter->PreferredWidth(), narrow);
}

TEST_F(WindowTest, ATipOpensAfterARestAndStaysOnTheScreen) {
    Node* anchor = Node::CreateRect("Anchor", host);
    anchor->SetAnchor({1, 0.5f});
    anchor->SetPivot({1, 0.5f});
    anchor->SetSizeDelta({60, 60});
    HudTip::Show(anchor, anchor, HudTip::Side::Right, "Title", "What it does");
    Frames(5);
    Node* plate = HudTip::Instance->GetNode().Find("Plate");
    EXPECT_FALSE(plate->ActiveSelf());
    Frames(20);
    EXPECT_TRUE(plate->ActiveSelf());
    EXPECT_TRUE(HudTip::IsShowing(anchor));
    EXPECT_LE(plate->WorldRect().Right(), 1860) << "no room on the right";
    HudTip::Hide(anchor);
    Frames(10);
    EXPECT_FALSE(plate->ActiveSelf());
}

TEST_F(WindowTest, ABorderRunsAndASheetFillsItsPages) {
    Node* target = Node::CreateRect("Target", host);
    target->SetSizeDelta({90, 30});
    auto* border = RunningBorder::Attach(target);
    border->Running = true;
    const auto shown = [&] {
        int count = 0;
        for (Image* dash : border->GetNode().AllInChildren<Image>()) count += dash->EnabledSelf();
        return count;
    };
    Frames(2);
    EXPECT_GE(shown(), RunningBorder::Pieces);
    border->Running = false;
    Frames(1);
    EXPECT_EQ(shown(), 0);

    RuntimeSheet sheet("Sheet", 64);
    const std::vector<Color32> block(40 * 10, Color32(1, 2, 3));
    Sprite* first = sheet.Add(block, 40, 10, {0.5f, 0.5f}, 100, "a");
    Sprite* second = sheet.Add(block, 40, 10, {0.5f, 0.5f}, 100, "b");
    Sprite* large = sheet.Add(std::vector<Color32>(100), 100, 1, {0.5f, 0.5f}, 100, "c");
    EXPECT_EQ(first->PixelRect(), Rect(1, 1, 40, 10));
    EXPECT_EQ(second->PixelRect(), Rect(1, 13, 40, 10));
    EXPECT_NE(large->GetTexture(), first->GetTexture());
    EXPECT_EQ(first->GetTexture()->Pixel(0, 0), Color32(1, 2, 3)) << "the margin repeats the block's edge";
}

TEST_F(WindowTest, ADissolvedNodeStaysGone) {
    Node* root = Node::CreateRect("Root", host);
    root->Add<Image>();
    int done = 0;
    DitherDissolve::Run(root, 0.2f, [&] { ++done; });
    Frames(30);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(root->Get<CanvasGroup>()->Alpha(), 0);
    DitherDissolve::Run(root, 0.2f, [&] { ++done; });
    EXPECT_EQ(done, 2);
}

} // namespace
} // namespace Marrowvane
