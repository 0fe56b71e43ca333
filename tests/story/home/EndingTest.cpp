/*
 * Plays the ending on a phone and on a desktop: for a player who has seen it, for one who hasn't,
 * and cut off by another scene. Begin hands EndingSequence two callbacks that count in done and
 * covered, and the tests let time run with Play and Tap and read the counters in between.
 * Everything hangs on elapsed seconds, so the length and order of the steps matter.
 */
#include "engine/core/Jobs.h"
#include "kit/UiScale.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryRecord.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class Ending : public GameScreen {
protected:
    void SetUp() override {
        // The flag outlives the fixture, so it is set before the screen is built and TearDown
        // takes it back.
        Jobs::SetTasksAtOnce(true);
        GameScreen::SetUp();
    }
    void TearDown() override {
        Jobs::SetTasksAtOnce(false);
        GameScreen::TearDown();
    }
    void Begin(bool seenBefore) {
        EndingSequence::Play(seenBefore, [this] { ++done; }, [this] { ++covered; }, true);
    }
    // Takes 0.1 seconds longer than after says, since frames have to pass both with the key down
    // and with it up again.
    static void Tap(double after) {
        Play(after);
        Input::Feed::Press(Key::Space, true);
        Play(0.05);
        Input::Feed::Press(Key::Space, false);
        Play(0.05);
    }
    int done = 0, covered = 0;
};
INSTANTIATE_TEST_SUITE_P(Forms, Ending, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Ending, ThoseWhoKnowItMaySkip) {
    Begin(true);
    EXPECT_FALSE(EndingSequence::PlaysMusic());
    Play(2.7);
    EXPECT_TRUE(EndingSequence::PlaysMusic());  // the picture
    EXPECT_TRUE(StoryRecord::Seen(StoryRecord::MorningPicture));
    EXPECT_EQ(covered, 0);
    Tap(0.4);
    EXPECT_EQ(covered, 1);  // the credits
    Tap(0.5);               // still fading in
    Play(0.3);
    EXPECT_TRUE(EndingSequence::PlaysMusic());
    // The key that did nothing 0.6 seconds after the first press ends the credits now, 1.6 seconds
    // after it.
    Tap(0.6);
    EXPECT_FALSE(EndingSequence::PlaysMusic());
    Play(1.3);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(EndingSequence::Playing());
}

// The credits wait until the hamster was led to the sign, or past it, on whatever the screen has become meanwhile.
TEST_P(Ending, TheFirstTimeItPlaysToItsSign) {
    Begin(false);
    Tap(3.5);
    EXPECT_EQ(covered, 0);
    Input::Feed::MoveMouse({Screen::Size().x * 0.3f, 300});
    // The button stays down to the end of the test, also through the change of screen; only the
    // pointer moves on.
    Input::Feed::Button(0, true);
    Play(30);
    Device::EditProfile().width = 1280, Device::EditProfile().height = 720;
    Play(35);
    EXPECT_EQ(covered, 1);
    EXPECT_EQ(done, 0);
    Input::Feed::MoveMouse({Screen::Size().x - 2, 200});
    Play(12);
    EXPECT_EQ(done, 1);
}

TEST_P(Ending, AnotherSceneCutsItOffWithoutAWord) {
    Begin(false);
    Play(3);
    Scenes::Load("TitleScene");
    Play(0.1);
    EXPECT_FALSE(EndingSequence::Playing());
    EXPECT_FALSE(EndingSequence::PlaysMusic());
    EXPECT_EQ(done, 0);
}

} // namespace
} // namespace Marrowvane
