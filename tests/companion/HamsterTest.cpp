#include "engine/picture/Camera.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "platform/GameSettings.h"
#include "progression/TranscendSystem.h"
#include "story/overlay/StoryRecord.h"
#include "tests/ui/hud/GameScreen.h"

#include <set>

namespace Marrowvane {
namespace {

class Hamster : public GameScreen {
protected:
    void SetUp() override {
        GameScreen::SetUp();
        HamsterCompanion::Petted.Add(It(), [this] { told += "petted "; });
        HamsterCompanion::Lifted.Add(It(), [this] { told += "lifted "; });
        HamsterCompanion::Landed.Add(It(), [this] { told += "landed "; });
        HamsterCompanion::Bumped.Add(It(), [this](int pieces) { told += "bumped ", knocked = pieces; });
        HamsterCompanion::PettedAway.Add(It(), [this] { told += "away "; });
    }
    static HamsterCompanion* It() { return HamsterCompanion::Instance; }
    static Node* Seat() { return It()->ArtRoot()->Find("Touch"); }
    static Vec2 Middle() { return It()->HamsterRect()->WorldRect().Centre(); }
    static void DragTo(Vec2 screen) {
        Point(Seat());
        Frame::Step(1 / 60.0);
        Input::Feed::Button(0, true);
        for (Vec2 at : {Middle() + Vec2{30, 0}, screen}) {
            Frame::Step(1 / 60.0);
            Input::Feed::MoveMouse(at);
        }
        Play(0.1);
    }
    std::string told;
    int knocked = -1;
};
INSTANTIATE_TEST_SUITE_P(, Hamster, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Hamster, BouncesWhenPetted) {
    const Vec2 seat = Middle();
    float highest = 0;
    HamsterCompanion::Petted.Add(It(), [&] {
        for (int i = 0; i < 10; ++i) It()->Update(), highest = std::max(highest, Middle().y);
    });
    Click(Seat());
    EXPECT_EQ(told, "petted ");
    EXPECT_GT(highest, seat.y);
    Play(2);
    EXPECT_EQ(Middle(), seat);
    It()->Scripted = true;
    Click(Seat());
    EXPECT_EQ(told, "petted ") << "not while somebody leads it";
}

TEST_P(Hamster, RunsHomeThroughTheCutlery) {
    const Vec2 seat = Middle(), field = Screen::Size() / 2;
    DragTo(field);
    EXPECT_TRUE(It()->Handled());
    EXPECT_LT(std::abs(Middle().x - field.x), 30);

    // A piece on its way home.
    CutleryInstance* piece = CutleryInstance::Active.at(0);
    Input::Feed::Button(0, false);
    Play(0.45);
    ASSERT_EQ(told, "lifted landed ");
    const Vec2 ahead = Camera::Main()->ScreenToWorld(Lerp(Middle() + It()->FeetFromCenterScreen(), seat + It()->FeetFromCenterScreen(), 0.2f));
    piece->ResetToIdle();
    piece->GetNode().SetPosition(ahead);
    Play(3);
    EXPECT_EQ(told, "lifted landed bumped ");
    EXPECT_EQ(knocked, 1);
    EXPECT_TRUE(It()->AtHome());
    EXPECT_EQ(Middle(), seat);
}

TEST_P(Hamster, FallsWhenTheHandIsLost) {
    DragTo(Screen::Size() / 2);
    Input::Feed::Focus(false);
    Play(0.1);
    Input::Feed::Focus(true);
    Play(5);
    EXPECT_TRUE(It()->AtHome());
    EXPECT_EQ(told, "lifted landed bumped ");
    EXPECT_EQ(knocked, 0);
}

TEST_P(Hamster, GoesWhereItIsLed) {
    std::string arrived;
    const Vec2 goal = Screen::Size() * 0.6f;
    It()->PlaceAtScreen(Screen::Size() * 0.5f);
    EXPECT_LT(Distance(Middle(), Screen::Size() * 0.5f), 1);
    It()->WalkToScreen({0, 0}, [&] { arrived += "never "; });
    It()->WalkToScreen(goal, [&] { arrived += "there "; }, true);
    Play(3);
    EXPECT_LT(Distance(Middle(), goal), 1);
    EXPECT_FALSE(It()->AtHome());
    It()->WalkHome([&] { arrived += "home"; });
    Play(15);
    EXPECT_EQ(arrived, "there home");
    EXPECT_TRUE(It()->AtHome());
    EXPECT_EQ(told, "");
}

// It breathes and hops for joy, but not for those who asked for less motion.
TEST_P(Hamster, IsStillWhereMotionIsUnwanted) {
    const auto looks = [&] {
        std::set<std::pair<const Sprite*, float>> seen;
        for (int i = 0; i < 600; ++i) {
            Play(0.1);
            if (!DiVirDialog::Visible()) seen.emplace(It()->HamsterImage()->GetSprite(), Middle().y);
        }
        return seen.size();
    };
    EXPECT_GT(looks(), 4u);
    GameSettings::SetMotion(2);
    Play(2);
    EXPECT_EQ(looks(), 1u);
}

TEST_P(Hamster, SpeaksByItself) {
    It()->Say("hamster.touch", 1);
    EXPECT_EQ(DiVirDialog::CurrentKey(), "hamster.touch");
    Play(1.5);
    EXPECT_TRUE(DiVirDialog::SpeechVisible()) << "nobody reads that in a second";
    Play(2);
    EXPECT_FALSE(DiVirDialog::Visible());
}

TEST_P(Hamster, LeavesAndComesBackAsLight) {
    TranscendSystem::State.cleared = {"c1", "c2", "c3", "c4"};
    Play(0.1);
    EXPECT_TRUE(HamsterCompanion::Departed());
    Click(Seat());
    EXPECT_EQ(told, "away ");
    It()->Say("hamster.touch", 1);
    EXPECT_FALSE(DiVirDialog::Visible());

    StoryRecord::SetDiVirV2(true);
    Play(0.1);
    EXPECT_FALSE(HamsterCompanion::Departed());
    ASSERT_TRUE(It()->HologramMaterial());
    EXPECT_EQ(It()->HamsterImage()->GetMaterial(), It()->HologramMaterial());
    Click(Seat());
    EXPECT_EQ(told, "away petted ");
}

// A hamster without all its pictures leaves the pot to the jam.
TEST(PlainPot, StandsInForAHamsterWithoutPictures) {
    Frame::Restart();
    Scenes::Load("SampleScene");
    const auto listener = [](Scene*) { FindFirst<HamsterCompanion>()->runSheet = nullptr; };
    Scenes::OnLoaded.Add(listener);
    Frame::Step(1 / 60.0);
    Scenes::OnLoaded.Remove(listener);
    EXPECT_FALSE(HamsterCompanion::Instance);
    auto* companion = FindFirst<HamsterCompanion>();
    ASSERT_TRUE(companion);
    EXPECT_FALSE(companion->ArtRoot()->Active());
    EXPECT_TRUE(companion->GetNode().Find("PotFrame")->Active());
}

} // namespace
} // namespace Marrowvane
