// A developer's visit to the test room leaves the run as it was.

#include "engine/sound/Sound.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "cutlery/CutleryInstance.h"
#include "devtools/testroom/TestPanel.h"
#include "devtools/testroom/TestRoom.h"
#include "persistence/SaveSystem.h"
#include "run/AscensionSystem.h"
#include "surfaces/SurfaceTier.h"
#include "tests/ui/hud/GameScreen.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

// Opens the test room over a running game, uses it as a developer would, by button captions and
// keys, and checks that closing it brings the run back. The comparison rests on Run, which turns
// the save record into text before, during and after a visit. TestRoom::Toggle both opens and
// closes the room, and saving is suspended in between. The tests with TEST_P run once as a phone
// and once as a desktop.
class TestRoomTest : public GameScreen {
protected:
    void TearDown() override {
        // A failed ASSERT leaves a test with the room still open. It has to close first, while the
        // game it restores is still there.
        if (TestRoom::IsOpen()) TestRoom::Toggle();
        GameScreen::TearDown();
    }
    // The panel is looked up anew at each press, and the caption must match the button's first
    // label entirely. A failure here ends only this helper; the test goes on.
    static void Press(std::string_view caption) {
        Node* root = UiPanel();
        ASSERT_TRUE(root);
        for (Button* button : root->AllInChildren<Button>())
            if (const auto* label = button->GetNode().InChildren<Label>(); label && label->GetText() == caption) return button->OnClick();
        FAIL() << "no button " << caption;
    }
    // All that a save would hold, but for the time.
    static std::string Run() {
        SaveData data = SaveSystem::Instance->Record();
        // Both times move on by themselves, so two records of the same run would differ.
        data.totalPlaytimeSeconds = 0;
        data.lastSavedUtcTicks = 0;
        std::string text;
        WriteRecord(text, data, true);
        return text;
    }
    // Null when no canvas holds the panel, which is how the tests see that it is gone. A hidden
    // panel is still found.
    static Node* UiPanel() {
        for (Canvas* canvas : Canvas::All())
            if (Node* panel = canvas->GetNode().Find("TestRoomPanel")) return panel;
        return nullptr;
    }
    // A frame passes with the key down and another with it up, so that a second tap of the same
    // key counts as a new press.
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
    UpgradeSystem& upgrades = *UpgradeSystem::Instance;
    // The state differs from a fresh run in level, health, ascension, gold and upgrades, so that a
    // visit which merely started the game over would be noticed.
    level.LoadState(5, 0);
    level.TakeDamage(level.MaxHp() / 4);
    AscensionSystem::Instance->LoadState(77, false, 2);
    const CutleryDef* fork = upgrades.Table()->Get(0);
    HaveGold(1e6);
    EXPECT_EQ(upgrades.TryPurchase(UpgradeSystem::Track::Count, fork, 4), 4);
    EXPECT_GT(upgrades.TryPurchase(UpgradeSystem::Track::Gold, fork, 3), 0);
    Play(2);

    const struct { const char* name; std::vector<const char*> presses; double seconds; } visits[] = {
        {"nothing", {}, 0},
        {"a busy field", {"유물 전부 +1", "티켓 +10", "+100", "강타 ×5", "보스 처치: 끔", "자동 던지기", "전부 수확", "처치"}, 3},
        {"an ascension", {"+10", "자동 던지기", "환생 연출 재생"}, 20},
    };
    // The visits follow one another in the same run, so each also starts from what the one before
    // gave back.
    for (const auto& visit : visits) {
        const std::string before = Run();
        // The pieces on the field are counted apart from the record.
        const std::size_t pieces = CutleryInstance::Active.size();
        TestRoom::Toggle();
        ASSERT_TRUE(TestRoom::IsOpen()) << visit.name;
        EXPECT_TRUE(SaveSystem::Suspended);
        // The room puts a level of its own into the same controller, so the run's level has to
        // come back afterwards.
        EXPECT_EQ(level.MaxHp(), 20000);
        for (const char* press : visit.presses) {
            Press(press);
            Play(0.2);
        }
        Play(visit.seconds);
        // Opening alone changes nothing in the record. After presses it must differ, or the
        // comparison after closing would prove nothing.
        EXPECT_EQ(Run() == before, visit.presses.empty()) << visit.name;

        TestRoom::Toggle();
        EXPECT_FALSE(TestRoom::IsOpen()) << visit.name;
        EXPECT_FALSE(SaveSystem::Suspended);
        // Compared before any more play, which would change the run by itself.
        EXPECT_EQ(Run(), before) << visit.name;
        // The panel may take a moment to go, so it is looked for only after half a second.
        Play(0.5);
        EXPECT_FALSE(UiPanel());
        EXPECT_FALSE(SkillTreeWindow::PanelOpen()) << visit.name;
        EXPECT_EQ(CutleryInstance::Active.size(), pieces) << visit.name;
        EXPECT_EQ(level.LevelIndex(), 5) << visit.name;
    }
}

TEST_P(TestRoomTest, ASoundIsTriedOnTheSurface) {
    LevelController::Instance->LoadState(0, 0);
    TestRoom::Toggle();
    // A part of a label is enough. The panel is used without a check, so the room must be open.
    const auto shows = [](std::string_view words) {
        return std::ranges::any_of(UiPanel()->AllInChildren<Label>(), [words](const Label* label) { return label->GetText().find(words) != std::string::npos; });
    };
    EXPECT_TRUE(shows("지금 착지: raw/impact_00")) << "of its kit";
    const SurfaceDef* surface = LevelController::Instance->CurrentLevel()->surface;
    // The buttons write into the surface definition itself, which is read again below through the
    // same pointer. The copy puts it back at the end, since other tests share it.
    SurfaceDef kept = *surface;
    Press("A→착지");
    Press("B→처치");
    const Clip *land = surface->impactClips.at(0), *kill = surface->destroyClip;
    // With the same clip in both places, a mix-up of the two buttons would go unseen.
    ASSERT_TRUE(land && kill && land != kill);
    EXPECT_TRUE(shows(fmt::format("지금 착지: {}\n지금 처치: {}", land->name, kill->name)));
    const_cast<SurfaceDef&>(*surface) = kept;
}

TEST_P(TestRoomTest, KeysTryLooksAndHideThePanel) {
    TestRoom::Toggle();
    Tap(Key::Digit2);
    EXPECT_EQ(SurfaceTier::Override(), SurfaceTierId::B);
    // Taken before the next key flips it; after leaving, the value must be this one again.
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
    // Steps wrap around: up from the last value, 1, leads to the first.
    EXPECT_EQ(TestPanel::Step({0.45f, 0.5f, 0.6f, 0.7f, 0.8f, 1}, 1, 1), 0.45f);
    // 0.62 isn't in the list; the nearest is 0.6, and one step down from there is 0.5.
    EXPECT_EQ(TestPanel::Step({0.45f, 0.5f, 0.6f, 0.7f, 0.8f, 1}, 0.62f, -1), 0.5f);
    // Halfway between two values the lower one counts as nearest: from 0 one step up gives 1,
    // while from 1 it would wrap to 0.
    EXPECT_EQ(TestPanel::Step({0, 1}, 0.5f, 1), 1);
    EXPECT_EQ(TestPanel::Step({0, 1}, 0, -1), 1);
    EXPECT_EQ(TestPanel::Shortened(std::string(46, 'a')), std::string(46, 'a'));
    // 46 letters stay as they are; with 47, the first 44 are kept and the ellipsis follows.
    EXPECT_EQ(TestPanel::Shortened(std::string(47, 'a')), std::string(44, 'a') + "…");
}

} // namespace
} // namespace Marrowvane
