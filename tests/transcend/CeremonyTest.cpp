// The way into the void and back, in the whole game.

#include "engine/core/Files.h"
#include "engine/core/Preferences.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "ascension/tree/TreeCamera.h"
#include "hud/PotAscend.h"
#include "input/GameCursor.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "settings/SettingsOverlay.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"
#include "tests/ui/hud/GameScreen.h"

#include <thread>

namespace Marrowvane {
namespace {

using Mode = TranscendCeremony::Mode;

class CeremonyTest : public GameScreen {
protected:
    // Between two runs, at the end of the road.
    void SetUp() override {
        ASSERT_TRUE(SaveStore::Set(Slot, R"({"version": 27, "jam": 4000, "bestLevelIndex": 80, "highestLevelIndex": 80, "totalAscensions": 9,
            "ascensionAwaitingReentry": true, "treeLevels": [{"id": "first_bite", "level": 1}], "lineageId": "a", "transcend": {"cycleBest": 80, "cycleSeconds": 60}})"));
        GameScreen::SetUp();
        Play(0.5);
        ASSERT_TRUE(SkillTreeWindow::PanelOpen());
    }
    static void Hold() {
        Input::Feed::MoveMouse({800, 500});
        Input::Feed::Button(0, true);
        Frame::Step(1 / 60.0);
        TranscendCeremony::Instance->BeginHold(&SkillTreeWindow::Instance->GetNode());
    }
    static void LetGo() { Input::Feed::Button(0, false); }
    static void PlayUntil(Mode mode, double most = 20) {
        for (const double end = Time::Real() + most; TranscendCeremony::Now() != mode && Time::Real() < end;) Frame::Step(1 / 60.0);
        ASSERT_EQ(TranscendCeremony::Now(), mode);
    }
    // What a program that is started now would find.
    static SaveData OnDisk() {
        SaveStore::Drain();
        std::string text, error;
        int version = 0;
        Files::Read(SaveStore::PathFor(Slot), text);
        return SaveSystem::Parse(text, version, error).value_or(SaveData());
    }
    static constexpr const char* Slot = "Marrowvane.Save.1";
};

INSTANTIATE_TEST_SUITE_P(, CeremonyTest, testing::Values(DeviceForm::Phone, DeviceForm::Desktop), [](const auto& form) { return form.param == DeviceForm::Phone ? "Phone" : "Desktop"; });

TEST_P(CeremonyTest, AHoldThatIsLetGoEndsNothing) {
    Hold();
    Play(1.2);
    LetGo();
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Hold);
    Play(0.5);
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Idle);
    EXPECT_EQ(TranscendSystem::Count(), 0);
}

// The last node begins the journey only for who holds it still, and could read before what that does.
TEST_P(CeremonyTest, WhoDragsTheTreeByItsLastNodeStays) {
    ASSERT_TRUE(SaveStore::Set(Slot, R"({"version": 27, "jam": 500000000, "bestLevelIndex": 80, "highestLevelIndex": 80, "totalAscensions": 9,
        "ascensionAwaitingReentry": true, "treeLevels": [{"id": "crepe", "level": 1}], "lineageId": "a", "transcend": {"cycleBest": 80}})"));
    Open(GetParam());
    Play(1);
    const Node* node = SkillTreeWindow::Instance->TranscendNodeRect();
    ASSERT_TRUE(node);
    SkillTreeWindow::Instance->camera->JumpTo(*node);
    Play(0.5);
    Point(node);
    Play(0.1);
    Input::Feed::Button(0, true);
    Play(GetParam() == DeviceForm::Phone ? 3 : 0.3);
    LetGo();
    Play(1);
    EXPECT_EQ(TranscendSystem::Count(), 0) << "it wasn't read";
    const Vec2 from = node->WorldRect().Centre();
    Input::Feed::MoveMouse(from);
    Input::Feed::Button(0, true);
    Play(0.5);
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Hold);
    Input::Feed::MoveMouse(from + Vec2{60, 0});
    Play(3);
    LetGo();
    Play(1);
    EXPECT_EQ(TranscendSystem::Count(), 0) << "it was dragged";
    Point(node);
    Input::Feed::Button(0, true);
    Play(2.5);
    LetGo();
    EXPECT_EQ(TranscendSystem::Count(), 1);
}

TEST_P(CeremonyTest, TheSaveIsWholeAtEveryMomentOfTheWay) {
    Hold();
    bool letGo = false, entered = false, left = false;
    for (double t = 0; t < 30 && !left; t += 0.2) {
        Play(0.2);
        const SaveData save = OnDisk();
        const bool next = save.transcend.count == 1;
        ASSERT_EQ(save.jam, next ? 0 : 4000) << t;
        ASSERT_EQ(save.treeLevels.size(), next ? 0u : 1u) << t;
        ASSERT_EQ(save.transcend.stars, next) << t;
        ASSERT_EQ(next, TranscendSystem::Count() == 1) << t;
        if (next && !letGo) LetGo(), letGo = true;
        if (TranscendCeremony::Now() == Mode::Void && !entered) {
            entered = true;
            EXPECT_TRUE(save.transcend.inVoid);
            TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
        }
        left = entered && TranscendCeremony::Now() == Mode::Idle;
    }
    ASSERT_TRUE(left);
    EXPECT_FALSE(OnDisk().transcend.inVoid);
    EXPECT_EQ(AscensionSystem::Instance->Jam(), 0);
    ASSERT_TRUE(SkillTreeWindow::PanelOpen());
    SkillTreeWindow::Instance->OnAscendClicked();
    Play(1);
    EXPECT_FALSE(TimeDirector::IsPaused());
}

TEST_P(CeremonyTest, ADamagedSaveFindsOutOfTheVoidToo) {
    ASSERT_TRUE(SaveStore::Set(Slot, R"({"version": 27, "totalAscensions": 9, "lineageId": "a", "transcend": {"count": 1, "inVoid": true}})"));
    Frame::Restart();
    Scenes::Load("SampleScene");
    PlayUntil(Mode::Void, 2);
    TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
    PlayUntil(Mode::Idle);
    Play(0.1);
    EXPECT_FALSE(TimeDirector::IsPaused());
}

TEST_P(CeremonyTest, AGameThatWasClosedInTheVoidOpensThere) {
    Hold();
    PlayUntil(Mode::Void);
    LetGo();
    SaveStore::Drain();
    Frame::Restart();
    Scenes::Load("SampleScene");
    PlayUntil(Mode::Void, 2);
    EXPECT_EQ(TranscendSystem::Count(), 1);
    TranscendCeremony::Instance->Stage()->Void()->OnDoorEnter();
    PlayUntil(Mode::Idle, 5);
    EXPECT_FALSE(OnDisk().transcend.inVoid);
}

// Also over the moment in which the old scene makes room for the new one.
TEST_P(CeremonyTest, NoHandPointsIntoTheBlackPictureOnTheWayBack) {
    Hold();
    PlayUntil(Mode::Void);
    LetGo();
    EXPECT_FALSE(GameCursor::Hidden);
    TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
    PlayUntil(Mode::Reload);
    for (int frame = 0; frame < 2000 && TranscendCeremony::Now() != Mode::Idle; ++frame) {
        Frame::Step(1 / 60.0);
        ASSERT_EQ(GameCursor::Hidden, TranscendCeremony::Now() != Mode::Idle) << frame;
    }
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Idle);
}

TEST_P(CeremonyTest, TheVoidFollowsTheScreen) {
    Hold();
    PlayUntil(Mode::Void);
    LetGo();
    Device::EditProfile().width = 1600, Device::EditProfile().height = 1200;
    Play(0.2);
    const TranscendStage& stage = *TranscendCeremony::Instance->Stage();
    EXPECT_NEAR(stage.Px() * float(stage.GW()), 1600, stage.Px());
    EXPECT_NEAR(stage.Px() * float(stage.GH()), 1200, stage.Px());
}

TEST_P(CeremonyTest, TheFirstWayThereCantBeSkippedLaterOnesCan) {
    for (const bool known : {false, true}) {
        Preferences::SetInt("fx.transcendSeen", known);
        Hold();
        PlayUntil(Mode::In);
        LetGo();
        Play(0.5);
        TranscendCeremony::Instance->Stage()->OnDown({});
        Play(1.5);
        EXPECT_EQ(TranscendCeremony::Now(), known ? Mode::Void : Mode::In);
        PlayUntil(Mode::Void);
        TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
        PlayUntil(Mode::Idle);
    }
}

TEST_P(CeremonyTest, ADoorsGoalEndsTheCycleByItself) {
    TranscendSystem::State.activeDoor = "c1";
    VoidDoors::GoalReached = true;
    PlayUntil(Mode::Stamp, 0.1);
    EXPECT_TRUE(VoidDoors::IsCleared("c1"));
    EXPECT_TRUE(OnDisk().transcend.inVoid);
    Play(3);
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Stamp) << "the hamster shows a picture";
    for (int i = 0; i < 1000 && !StoryPictureOverlay::IsOpen(); ++i) {  // it is painted beside the game
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Play(0.02);
    }
    Play(1);
    Input::Feed::Press(Key::Space, true);
    Play(0.1);
    Input::Feed::Press(Key::Space, false);
    PlayUntil(Mode::In, 2);
    PlayUntil(Mode::Void);
}

// From a door's goal on nothing else begins: no menu, no hold, no window, whatever the player presses.
TEST_P(CeremonyTest, ADoorsGoalIsTheLastThingThatHappensOnTheField) {
    SkillTreeWindow::Instance->OnAscendClicked();
    Play(1);
    EXPECT_TRUE(PotAscend::Instance->CanAscend());
    TranscendSystem::State.activeDoor = "c1";
    VoidDoors::GoalReached = true;
    EXPECT_FALSE(PotAscend::Instance->CanAscend());
    PlayUntil(Mode::Stamp, 0.1);
    for (const Node* button : {SettingsOverlay::Instance->PauseButton(), &SkillTreeWindow::Instance->openButton->GetNode()}) {
        Click(button);
        EXPECT_FALSE(SettingsOverlay::PopupOpen() || SkillTreeWindow::PanelOpen()) << button->name;
    }
    Input::Feed::Press(Key::Escape, true);
    Play(0.1);
    EXPECT_FALSE(SettingsOverlay::PopupOpen());
}

// The pot is full while the door's last boss is dying.
TEST_P(CeremonyTest, ABossThatIsDyingFallsBeforeTheRunEnds) {
    SkillTreeWindow::Instance->OnAscendClicked();
    Play(1);
    LevelController* level = LevelController::Instance;
    TranscendSystem::State.activeDoor = "c1";
    level->SetLevel(39);
    level->TakeDamage(level->MaxHp());
    ASSERT_TRUE(level->IsKilling());
    PotAscend::Instance->StartAscension();
    PlayUntil(Mode::Stamp, 0.1);
    EXPECT_FALSE(AscensionCeremony::Active());
    EXPECT_TRUE(VoidDoors::IsCleared("c1"));
}

// Pressed in the very frame of the goal, the menu is there first, and the way into the void waits for it.
TEST_P(CeremonyTest, AMenuThatOpensWithTheGoalComesFirst) {
    SkillTreeWindow::Instance->OnAscendClicked();
    Play(1);
    SettingsOverlay::Instance->Open();
    TranscendSystem::State.activeDoor = "c1";
    VoidDoors::GoalReached = true;
    Play(1);
    EXPECT_EQ(TranscendCeremony::Now(), Mode::Idle);
    Input::Feed::Press(Key::Escape, true);
    PlayUntil(Mode::Stamp, 0.2);
    EXPECT_FALSE(SettingsOverlay::PopupOpen());
}

// However the game gets to the title, the journey stays behind, and the next game goes on with it.
TEST_P(CeremonyTest, AJourneyThatIsLeftAtAnyMomentGoesOnInTheNextGame) {
    for (const Mode mode : {Mode::Stamp, Mode::In, Mode::Void, Mode::Out, Mode::Reveal}) {
        SCOPED_TRACE(int(mode));
        SetUp();
        TranscendSystem::State.activeDoor = "c1";
        TranscendSystem::State.cleared = {"c1"};  // so there is no picture to close
        VoidDoors::GoalReached = true;
        PlayUntil(mode <= Mode::Void ? mode : Mode::Void);
        if (mode > Mode::Void) TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
        PlayUntil(mode);
        Scenes::Load("TitleScene");
        Play(0.5);
        EXPECT_EQ(TranscendCeremony::Now(), Mode::Idle);
        EXPECT_FALSE(TimeDirector::IsPaused());
        Scenes::Load("SampleScene");
        Play(0.5);
        EXPECT_EQ(TranscendSystem::Count(), 1);
        EXPECT_EQ(TranscendCeremony::Now(), mode < Mode::Reveal ? Mode::Void : Mode::Idle);
        EXPECT_TRUE(SkillTreeWindow::PanelOpen());
    }
}

TEST_P(CeremonyTest, OnlyTravellersMayPeek) {
    EXPECT_FALSE(TranscendCeremony::OpenPeek());
    TranscendSystem::State.count = 1;
    ASSERT_TRUE(TranscendCeremony::OpenPeek());
    Play(0.1);
    EXPECT_TRUE(TranscendCeremony::Peeking());
    EXPECT_FALSE(TranscendCeremony::Covering());
    Input::Feed::Press(Key::Escape, true);
    Play(0.05);
    EXPECT_FALSE(TranscendCeremony::Active());
}

} // namespace
} // namespace Marrowvane
