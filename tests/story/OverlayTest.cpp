/*
 * Checks how a story picture opens over the game, closes, pauses time and waits its turn, and how
 * its thumbnails are painted. Background jobs have to be finished and frames played before a
 * picture can appear, so the tests alternate between the two and look at the state in between.
 */
#include "engine/canvas/Pointer.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Texture.h"
#include "input/BackKey.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "story/canvas/StoryScene.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "story/overlay/StoryThumbnails.h"
#include "title/startup/PhotosensitivityNotice.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

void Play(double seconds) {
    // The small margin makes up for rounding in the sum of steps; without it Play(0.5) could take
    // an eleventh one.
    for (double t = 0; t < seconds - 1e-6; t += 0.05) Frame::Step(0.05);
}

void PressEscape() {
    Input::Feed::Press(Key::Escape, true);
    Frame::Step(0.05);
    // The release is fed after the step, so it is taken in with the next frame.
    Input::Feed::Press(Key::Escape, false);
}

TEST(StoryPictureOverlay, IsShownAtOnceAndClosedByThePlayer) {
    int closed = 0;
    StoryPictureOverlay::View(4, nullptr, [&] { ++closed; });
    // Were this second call accepted, its 100 would show in closed.
    StoryPictureOverlay::View(1, nullptr, [&] { closed += 100; });  // one at a time
    EXPECT_TRUE(StoryPictureOverlay::Busy());
    EXPECT_FALSE(StoryPictureOverlay::IsOpen());
    Jobs::FinishAll();
    Play(0.5);
    EXPECT_TRUE(StoryPictureOverlay::IsOpen());
    EXPECT_FALSE(TimeDirector::IsPaused());
    PressEscape();  // too early
    Play(1);
    EXPECT_TRUE(StoryPictureOverlay::IsOpen());
    PressEscape();
    EXPECT_TRUE(BackKey::Taken());
    EXPECT_EQ(closed, 0);
    // The callback waits for the closing to end and doesn't come with the key press.
    Play(0.4);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(StoryPictureOverlay::Busy());
}

TEST(StoryPictureOverlay, ARevealWaitsForAFreeScreenAndPausesTheGame) {
    GameSettings::SetPhotoNoticeSeen(false);
    // The notice has to be up before the reveal is asked for, since it is what the reveal waits
    // for.
    PhotosensitivityNotice::ShowIfNeeded();
    StoryPictureOverlay::Reveal(4, {});
    Jobs::FinishAll();
    Play(2);
    EXPECT_TRUE(StoryPictureOverlay::Busy());
    EXPECT_FALSE(StoryPictureOverlay::IsOpen());
    const auto veiled = [] {
        std::vector<Pointers::Hit> hits;
        // The first hit at the centre of the screen is the one that would receive a press.
        Pointers::HitsAt(Screen::Size() / 2, hits);
        return !hits.empty() && hits[0].node->name == "Dim";
    };
    EXPECT_FALSE(veiled()) << "what it waits for can still be pressed";
    Destroy(&FindFirst<PhotosensitivityNotice>()->GetNode());
    Play(0.1);
    EXPECT_TRUE(StoryPictureOverlay::IsOpen());
    EXPECT_TRUE(TimeDirector::IsPaused() && veiled());
    // Leaving the scene has to release both the overlay and its pause, or the next scene would
    // stand still.
    Scenes::Load("TitleScene");  // nobody closes it
    Play(0.1);
    EXPECT_FALSE(StoryPictureOverlay::Busy());
    EXPECT_FALSE(TimeDirector::IsPaused());
}

TEST(StoryThumbnails, ArePaintedOnceInTheBackground) {
    // Pictures are numbered 1 to 4, so both neighbours of the range give nothing.
    for (const int none : {0, 5}) EXPECT_FALSE(StoryThumbnails::Get(none));
    // The first request finds nothing painted yet and gets null; the texture is there once the
    // jobs are done.
    EXPECT_FALSE(StoryThumbnails::Get(4));
    Scenes::Load("TitleScene");  // they go on over a load
    Jobs::FinishAll();
    Play(0.1);
    Texture* still = StoryThumbnails::Get(4);
    ASSERT_TRUE(still);
    EXPECT_EQ(still->Width(), StoryScene::OutW);
    Play(0.1);
    // The same pointer means the texture was kept and not painted again.
    EXPECT_EQ(StoryThumbnails::Get(4), still);
}

} // namespace
} // namespace Marrowvane
