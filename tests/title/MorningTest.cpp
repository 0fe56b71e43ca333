/*
 * Counts what the title scene shows before the ending was seen, after it, and with the first look
 * chosen again. StoryRecord holds both facts outside the scene: MarkSeen is followed by a new load
 * here, while SetOriginalTitle changes the scene that is open.
 */
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Scene.h"
#include "engine/picture/Renderer.h"
#include "story/overlay/StoryRecord.h"
#include "title/art/TitleCutleryBody.h"
#include "title/art/TitleSparkleEmitter.h"
#include "title/waves/TitleFruitWaves.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(TitleMorning, ShowsAfterTheEndingUnlessThePlayerKeepsTheFirstLook) {
    // The first frame starts the work, FinishAll waits for it, and the second frame can show the
    // result.
    const auto step = [] {
        Frame::Step(0.05);
        Jobs::FinishAll();
        Frame::Step(0.05);
    };
    const auto mornings = [] {
        int shown = 0;
        for (auto* view : FindAll<SpriteRenderer>()) shown += view->GetNode().name == "Title Morning" && view->ActiveAndEnabled() && view->GetSprite();
        return shown;
    };
    Scenes::Load("TitleScene");
    step();
    EXPECT_TRUE(FindFirst<TitleFruitWaves>());
    EXPECT_EQ(mornings(), 0);

    StoryRecord::MarkSeen(StoryRecord::MorningPicture);
    Scenes::Load("TitleScene");
    step();
    EXPECT_FALSE(FindFirst<TitleFruitWaves>());
    EXPECT_FALSE(FindFirst<TitleSparkleEmitter>());
    EXPECT_GT(mornings(), 0);
    const auto* cutlery = FindFirst<TitleCutleryBody>();  // floats before the picture, whose order it shares
    for (auto* view : FindAll<SpriteRenderer>()) {
        if (view->GetNode().name != "Title Morning") continue;
        EXPECT_GT(view->GetNode().Position().z, cutlery->GetNode().Position().z);
    }

    StoryRecord::SetOriginalTitle(true);
    // The waves are back without a frame, but the morning's return below is given a step.
    EXPECT_TRUE(FindFirst<TitleFruitWaves>());
    EXPECT_EQ(mornings(), 0);
    StoryRecord::SetOriginalTitle(false);
    step();
    EXPECT_GT(mornings(), 0);
}

} // namespace
} // namespace Marrowvane
