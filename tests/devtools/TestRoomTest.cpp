// A developer's visit to the test room leaves the run as it was.

#include "game/devtools/testroom/TestPanel.h"
#include "game/devtools/testroom/TestRoom.h"
#include "game/garden/Garden.h"
#include "game/persistence/SaveSystem.h"
#include "game/progression/RelicSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/surfaces/SurfaceTier.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class TestRoomTest : public GameScreen {
protected:
    void TearDown() override {
        if (TestRoom::IsOpen()) TestRoom::Toggle();
        GameScreen::TearDown();
    }
    static void Press(std::string_view caption) {
        Node* root = UiPanel();
        ASSERT_TRUE(root);
        for (Button* button : root->AllInChildren<Button>())
            if (const auto* label = button->GetNode().InChildren<Label>(); label && label->GetText() == caption) return button->OnClick();
        FAIL() << "no button " << caption;
    }
    static Node* UiPanel() {
        for (Canvas* canvas : Canvas::All())
            if (Node* panel = canvas->GetNode().Find("TestRoomPanel")) return panel;
        return nullptr;
    }
    static void Tap(Engine::Key key) {
        Input::Feed::Press(key, true);
        Frame::Step(1 / 60.0);
        Input::Feed::Press(key, false);
        Frame::Step(1 / 60.0);
    }
};

INSTANTIATE_TEST_SUITE_P(, TestRoomTest, testing::Values(DeviceForm::Phone, DeviceForm::Desktop), [](const auto& form) { return form.param == DeviceForm::Phone ? "Phone" : "Desktop"; });

TEST_P(TestRoomTest, TheRunIsAsItWas) {
    LevelController& level = *LevelController::Instance;
    level.LoadState(5, 0);
    level.TakeDamage(level.MaxHp() / 4);
    HaveGold(1000);
    AscensionSystem::Instance->LoadState(77, false, 2);
    const double hp = level.CurrentHp();
    const int tickets = RelicSystem::Instance->Tickets();

    TestRoom::Toggle();
    ASSERT_TRUE(TestRoom::IsOpen());
    EXPECT_TRUE(SaveSystem::Suspended);
    EXPECT_EQ(level.MaxHp(), 20000);
    for (const char* press : {"유물 전부 +1", "티켓 +10", "+10", "강타 ×5", "보스 처치: 끔", "처치"}) {
        Press(press);
        Play(0.3);
    }
    Play(3);
    EXPECT_GT(RelicSystem::Instance->TotalOwned(), 0);

    TestRoom::Toggle();
    Play(0.1);
    EXPECT_FALSE(UiPanel());
    EXPECT_FALSE(SaveSystem::Suspended);
    EXPECT_EQ(level.LevelIndex(), 5);
    EXPECT_EQ(level.CurrentHp(), hp);
    EXPECT_EQ(EconomyManager::Instance->Gold(), 1000);
    EXPECT_EQ(AscensionSystem::Instance->Jam(), 77);
    EXPECT_EQ(RelicSystem::Instance->Tickets(), tickets);
    EXPECT_EQ(RelicSystem::Instance->TotalOwned(), 0);
}

TEST_P(TestRoomTest, KeysTryLooksAndHideThePanel) {
    TestRoom::Toggle();
    Tap(Key::Digit2);
    EXPECT_EQ(SurfaceTier::Override(), SurfaceTierId::B);
    const bool dark = SurfaceTier::Dark();
    Tap(Key::Keypad4);
    EXPECT_NE(SurfaceTier::Dark(), dark);
    Tap(Key::H);
    EXPECT_FALSE(UiPanel()->ActiveSelf());
    Tap(Key::H);
    EXPECT_TRUE(UiPanel()->ActiveSelf());
    Press("나가기 (복원)");
    EXPECT_FALSE(TestRoom::IsOpen());
    EXPECT_FALSE(SurfaceTier::Override());
    EXPECT_EQ(SurfaceTier::Dark(), dark);
}

TEST(TestPanel, AKnobStepsFromTheNearestValue) {
    EXPECT_EQ(TestPanel::Step({0.45f, 0.5f, 0.6f, 0.7f, 0.8f, 1}, 1, 1), 0.45f);
    EXPECT_EQ(TestPanel::Step({0.45f, 0.5f, 0.6f, 0.7f, 0.8f, 1}, 0.62f, -1), 0.5f);
    EXPECT_EQ(TestPanel::Step({0, 1}, 0.5f, 1), 1);
    EXPECT_EQ(TestPanel::Step({0, 1}, 0, -1), 1);
    EXPECT_EQ(TestPanel::Shortened(std::string(46, 'a')), std::string(46, 'a'));
    EXPECT_EQ(TestPanel::Shortened(std::string(47, 'a')), std::string(44, 'a') + "…");
}

} // namespace
} // namespace Marrowvane
