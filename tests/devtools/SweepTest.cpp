// What the sweep sees, and a part of it that is quick enough for every run.

#include "devtools/sweep/Sweep.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "kit/UiKit.h"

#include <algorithm>

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(Sweep, KnowsItsWords) {
    EXPECT_EQ(Sweep().Choose("all"), "");
    EXPECT_EQ(Sweep().Choose("shop fr 2400x1080 huge"), "");
    EXPECT_EQ(Sweep().Choose("shop klingon"), "klingon");
}

// A panel of 600 by 400 units in the middle, and a word in it.
TEST(Sweep, SeesWordsOnAFrame) {
    const struct { Vec2 at; bool fault; } cases[] = {{{0, 0}, false}, {{0, 170}, false}, {{0, 190}, true}, {{-300, 0}, true}, {{-500, 0}, false}};
    for (const auto& [at, fault] : cases) {
        Frame::Restart();
        Canvas* canvas = Canvas::Make("Canvas", 0);
        Node* panel = UiKit::MakePanel(&canvas->GetNode(), "Panel", 600, {}, 0);
        panel->Get<FitToContent>()->SetEnabled(false);
        panel->SetSizeDelta({600, 400});
        Label* word = UiKit::MakeText(&canvas->GetNode(), "Jam", TextRole::Small, TextAnchor::MiddleCenter, Color::White());
        word->GetNode().SetAnchoredPosition(at);
        Frame::Step(0.1);
        Frame::Step(0.1);
        const auto found = CheckScreen({});
        EXPECT_EQ(std::ranges::any_of(found, [](const SweepFinding& one) { return one.fault == "on the frame of Panel: Jam"; }), fault) << at.x << ", " << at.y;
    }
    Frame::Restart();
}

// All languages on the tightest phone; elsewhere those with the longest words and the widest letters.
TEST(Sweep, FindsNothingThatNoPlayerShouldSee) {
    for (const char* part : {"shop prices newcomer locks contribution door framerate title slots languages normal 2340x1080",
                             "shop prices newcomer locks contribution door framerate title slots languages normal 1280x1024 de fr ru ja",
                             "menu settings record boontips normal huge 1600x720 1280x1024 de ru ja"}) {
        Sweep sweep;
        ASSERT_EQ(sweep.Choose(part), "");
        for (const SweepFinding& finding : sweep.Run()) ADD_FAILURE() << finding.where << ": " << finding.fault << " (" << finding.node << ")";
    }
}

} // namespace
} // namespace Marrowvane
