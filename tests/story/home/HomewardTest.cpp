// The way home in the whole game, from the last levels to the ending.

#include "engine/core/Jobs.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "audio/AudioPool.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/ScreenFx.h"
#include "hud/PotAscend.h"
#include "kit/UiScale.h"
#include "persistence/SaveSystem.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "story/HomewardDirector.h"
#include "story/ending/EndingSequence.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

// Each test starts with the door open and lets the director run by the clock through Forward,
// Seed, Invite, Return, Final and Ending. The player's part is reduced to calling
// PotAscend::HoldAction at Invite.
class WayHome : public GameScreen {
protected:
    using Phase = HomewardDirector::Phase;

    void SetUp() override {
        Jobs::SetTasksAtOnce(true);
        // Takes the place of GameScreen::SetUp, which isn't called here.
        Open(DeviceForm::Phone);
        OpenDoor();
    }
    void TearDown() override {
        Jobs::SetTasksAtOnce(false);
        GameScreen::TearDown();
    }
    static void OpenDoor() {
        TranscendSystem::State.activeDoor = "c4";
        TranscendSystem::Changed();
    }
    static LevelController& Level() { return *LevelController::Instance; }
    // Looks at the phase after every frame, so even one that lasts a single frame is caught, and
    // returns at once if it has come already. It gives up and returns false when atMost seconds of
    // Time::Real have gone by.
    static bool PlayUntil(Phase phase, double atMost) {
        for (const double end = Time::Real() + atMost; HomewardDirector::Now() != phase && Time::Real() < end;) Frame::Step(1 / 60.0);
        return HomewardDirector::Now() == phase;
    }
    static void ToTheSeed() {
        Level().SetLevel(HomewardDirector::SeedIndex());
        // A failed ASSERT in a helper leaves only the helper; the test itself goes on, in the
        // wrong phase.
        ASSERT_TRUE(PlayUntil(Phase::Seed, 22));
    }
};
INSTANTIATE_TEST_SUITE_P(Phone, WayHome, testing::Values(DeviceForm::Phone));

TEST_P(WayHome, TheRoadTakesAtLeastTwentySecondsAndEndsWhereThePlayerStalls) {
    EXPECT_EQ(HomewardDirector::Now(), Phase::Forward);
    EXPECT_TRUE(PotAscend::HoldAction);  // the pot no longer ends the run
    EXPECT_FALSE(PotAscend::HoldReady);
    Level().SetLevel(HomewardDirector::SeedIndex());
    Level().damageLocked = true;
    // Nothing more is done on this level, and the seed may come neither before 14 seconds nor
    // after 18.
    Play(14);
    EXPECT_EQ(HomewardDirector::Now(), Phase::Forward);
    EXPECT_TRUE(PlayUntil(Phase::Seed, 4));  // on one level for too long
    EXPECT_TRUE(Level().SeedMode());
    EXPECT_EQ(VoidDoors::HomewardSeed(), HomewardDirector::SeedIndex());
}

TEST_P(WayHome, WhatTheRoadHadToTellDoesntSpeakAtTheSeed) {
    // A first kill that enters a new group raises a banner, which the test proves on the road
    // before it expects silence at the seed.
    const auto reachNewFruit = [] { Level().OnKillResolved({.index = HomewardDirector::SeedIndex(), .firstEver = true, .entersNewGroup = true}); };
    Level().SetLevel(HomewardDirector::SeedIndex());
    Play(15);
    reachNewFruit();
    Play(0.5);
    EXPECT_TRUE(ScreenFx::Instance->BannerBusy());
    // Four more in the queue make it likely that some still wait when the seed comes, so it has to
    // silence more than the banner on show.
    for (int i = 0; i < 4; ++i) ScreenFx::Instance->QueueBanner("New", "", BannerPriority::Unlock);
    ASSERT_TRUE(PlayUntil(Phase::Seed, 7));
    reachNewFruit();  // the last kill may be told after the seed has come
    // Looks after each of 180 frames, as a banner that came and went within these three seconds
    // would slip past a single check at the end.
    for (int i = 0; i < 60 * 3; ++i) {
        Frame::Step(1 / 60.0);
        ASSERT_FALSE(ScreenFx::Instance->BannerBusy());
    }
}

TEST_P(WayHome, GivenUpOnTheRoadThePotIsFreeAgain) {
    // Giving up is accepted during Forward, and it also has to take back the action which the road
    // put on the pot.
    ASSERT_TRUE(VoidDoors::GiveUp());
    EXPECT_FALSE(HomewardDirector::Active());
    EXPECT_FALSE(PotAscend::HoldAction);
}

TEST_P(WayHome, EndsWithTheEndingAndAClearedDoor) {
    ToTheSeed();
    ASSERT_TRUE(PlayUntil(Phase::Invite, 7));
    EXPECT_TRUE(PotAscend::HoldReady);
    // This is the director's callback, called without any input. It is there from the start of the
    // road, so only HoldReady tells that its time has come.
    PotAscend::HoldAction();
    EXPECT_TRUE(TimeDirector::IsPaused());
    ASSERT_TRUE(PlayUntil(Phase::Return, 25));
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_EQ(VoidDoors::HomewardPhase(), 2);

    // From Return on the levels go down without a player, so the index has come to 0 by the
    // Ending.
    ASSERT_TRUE(PlayUntil(Phase::Final, 90));
    Play(2.5);
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);  // the last fork
    ASSERT_TRUE(PlayUntil(Phase::Ending, 30));
    EXPECT_EQ(Level().LevelIndex(), 0);

    // Its last words wait for a player in a menu.
    const auto thanks = [] { return DiVirDialog::SpeechVisible() && DiVirDialog::CurrentKey() == "divir.end.thanks"; };
    // Stops in the very frame that shows the line, after 1800 frames at the latest, so that the
    // pause falls into the middle of the speech.
    for (int i = 0; i < 60 * 30 && !thanks(); ++i) Frame::Step(1 / 60.0);
    ASSERT_TRUE(thanks());
    // The line has to hide during the pause and come back after it, instead of running out unseen.
    TimeDirector::Pause(&Level());
    Play(10);
    EXPECT_FALSE(DiVirDialog::Visible());
    EXPECT_FALSE(EndingSequence::Playing());
    TimeDirector::Resume(&Level());
    Play(0.1);
    EXPECT_TRUE(thanks());

    for (int i = 0; i < 60 * 30 && !EndingSequence::Playing(); ++i) Frame::Step(1 / 60.0);
    ASSERT_TRUE(EndingSequence::Playing());
    // The save counts the ending as seen when it starts, not when it is over, whereas DiVirLeft
    // turns true only in the course of the next 12 seconds.
    EXPECT_TRUE(SaveSystem::Instance->EndingSeen());
    EXPECT_FALSE(HomewardDirector::DiVirLeft());
    Play(12);
    EXPECT_TRUE(HomewardDirector::DiVirLeft());
}

TEST_P(WayHome, TheSeedsSkinCoversAScreenThatHasGrown) {
    // Without shake the view stands still while the edges are compared with it.
    GameSettings::SetShake(0);
    ToTheSeed();
    Device::EditProfile().width = 2208, Device::EditProfile().height = 1768;
    Play(0.2);
    const SpriteRenderer* skin = nullptr;
    for (const SpriteRenderer* renderer : FindAll<SpriteRenderer>())
        if (renderer->GetNode().name == "HomewardField") skin = renderer;
    ASSERT_TRUE(skin);
    const Rect view = Camera::Main()->WorldView();
    // The node sits at the skin's top left corner, y points upward, and 36 texels make a unit. A
    // sprite 720 texels wide would reach 20 units to the right of the corner.
    const Vec2 corner = skin->GetNode().Position().XY(), size = skin->GetSprite()->PixelRect().Size() / 36;
    EXPECT_LE(corner.x, view.Left() + 0.01f);
    EXPECT_GE(corner.y, view.Top() - 0.01f);
    EXPECT_GE(corner.x + size.x, view.Right() - 0.01f);
    EXPECT_LE(corner.y - size.y, view.Bottom() + 0.01f);
}

TEST_P(WayHome, TheHamsterStaysBesideTheSeedOnAnotherScreen) {
    GameSettings::SetShake(0);
    ToTheSeed();
    ASSERT_TRUE(PlayUntil(Phase::Invite, 10));
    PotAscend::HoldAction();
    const HamsterCompanion& hamster = *HamsterCompanion::Instance;
    // Divided by ScreenPerCanvas, the distance is in canvas units. In screen pixels it would
    // change with the scale of the screen, and the two measurements couldn't be compared.
    const auto feetFromSeed = [&] {
        const Vec2 feet = hamster.HamsterRect()->WorldRect().Centre() + hamster.FeetFromCenterScreen();
        return (feet - HamsterCompanion::FieldCentreOnScreen()) / UiScale::ScreenPerCanvas();
    };
    // The walk has to begin before its end can be awaited, because the second loop would stop at
    // once on a hamster that hasn't set out. Either loop gives up after ten seconds.
    for (int i = 0; i < 600 && !hamster.Walking(); ++i) Play(1 / 60.0);
    for (int i = 0; i < 600 && hamster.Walking(); ++i) Play(1 / 60.0);
    const Vec2 before = feetFromSeed();
    Device::EditProfile().width = 2208, Device::EditProfile().height = 1768;
    Play(0.1);
    EXPECT_LT(Distance(feetFromSeed(), before), 3);
}

// Whenever the game is closed, it goes on where the save says.
TEST_P(WayHome, GoesOnAfterALoad) {
    ToTheSeed();
    SaveSystem::Instance->Save();
    Scenes::Load("SampleScene");
    Play(0.1);
    EXPECT_EQ(HomewardDirector::Now(), Phase::Seed);
    // Invite gets 1.5 seconds here, against 7 or 10 in the other tests, so a loaded seed may not
    // keep the player waiting as long.
    ASSERT_TRUE(PlayUntil(Phase::Invite, 1.5));
    PotAscend::HoldAction();
    ASSERT_TRUE(PlayUntil(Phase::Return, 25));
    // Lets the way back get going, so that the save holds a level on the way and not just its
    // start.
    Play(6);
    const int reached = Level().LevelIndex();
    SaveSystem::Instance->Save();
    Scenes::Load("SampleScene");
    Play(0.1);
    EXPECT_EQ(HomewardDirector::Now(), Phase::Return);
    EXPECT_EQ(Level().LevelIndex(), reached);
    // The pieces on the field have to match the number VoidDoors keeps, not only the level.
    EXPECT_EQ(int(CutleryInstance::Active.size()), VoidDoors::HomewardPieces());
}

TEST_P(WayHome, WaitsForAPlayerInAMenu) {
    ToTheSeed();
    ASSERT_TRUE(PlayUntil(Phase::Invite, 7));
    PotAscend::HoldAction();
    ASSERT_TRUE(PlayUntil(Phase::Return, 25));
    Play(2);
    // The level still has some way to go down, as the last check shows, so it is the pause that
    // holds it for these 30 seconds.
    const int reached = Level().LevelIndex();
    TimeDirector::Pause(&Level());
    Play(30);
    EXPECT_EQ(Level().LevelIndex(), reached);
    TimeDirector::Resume(&Level());
    Play(6);
    EXPECT_LT(Level().LevelIndex(), reached);
}

// What is checked at the end lives in statics and global shader values, which outlast a scene
// unless somebody resets them. HoldAction has paused the game as well, so leaving in the middle
// must also undo the pause.
TEST_P(WayHome, LeavesNothingBehindWhenTheSceneEnds) {
    ToTheSeed();
    ASSERT_TRUE(PlayUntil(Phase::Invite, 7));
    Play(5);
    EXPECT_GT(AudioPool::Far(), 0.9f);
    PotAscend::HoldAction();
    Play(5);
    Scenes::Load("TitleScene");
    Play(0.1);
    EXPECT_FALSE(HomewardDirector::Active());
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_FALSE(PotAscend::HoldAction);
    EXPECT_FALSE(CutlerySpawner::HomewardHold);
    EXPECT_EQ(AudioPool::Far(), 0);
    for (const char* value : {"_HomewardFieldFade", "_HomewardHushField", "_HomewardHushUi"}) EXPECT_EQ(GlobalShaderValues().GetFloat(value), 0) << value;
}

} // namespace
} // namespace Marrowvane
