/*
 * Checks how licence texts are cut into pieces for the credits, and that the credits' hamster
 * follows a mouse which has left the window. The first is plain text in and pieces out; the second
 * feeds input, steps a frame so that it is taken in, and then ticks the hamster.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "story/ending/CreditsData.h"
#include "story/ending/CreditsHamster.h"
#include "story/ending/CreditsStage.h"

#include <gtest/gtest.h>

namespace Marrowvane {

TEST(Credits, LicencesComeInPiecesThatALabelHolds) {
    using Pieces = std::vector<CreditsData::LicensePiece>;
    const std::string x(10, 'x');
    // The limit is 24 characters. Two paragraphs take 10 + 2 + 10 = 22, and a third starts a new
    // piece. A line of 30 is cut hard at 24. A heading without a title makes no piece but still
    // parts the text around it.
    const struct { std::string bundle; Pieces pieces; } cases[] = {
        {"", {}},
        {"@@ Title\r\nline one\n\nline two", {{true, "Title"}, {false, "line one\n\nline two"}}},
        {"a\n@@ \nb", {{false, "a"}, {false, "b"}}},
        {x + "\n\n" + x + "\n\n" + x, {{false, x + "\n\n" + x}, {false, x}}},
        {x + x + x + "\ny", {{false, x + x + "xxxx"}, {false, "xxxxxx\ny"}}},
    };
    for (const auto& c : cases) EXPECT_EQ(CreditsData::LicensePieces(c.bundle, 24), c.pieces) << c.bundle;
}

// The way on lies at the edge, and a quick mouse is soon beyond it.
TEST(Credits, TheHamsterRunsToWhereTheMouseLeftTheWindow) {
    // The profile is shared, so it is set back to the phone at the end.
    Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
    Frame::Step(0.02);
    CreditsStage stage;
    CreditsChips chips;
    CreditsHamster hamster;
    ASSERT_TRUE(hamster.Build(stage, Node::CreateRect("Credits"), chips));
    hamster.Wait(CreditsHamster::State::Ready);
    Input::Feed::MoveMouse({50, 50});
    Frame::Step(0.02);
    hamster.Tick(0.02f);
    Input::Feed::MouseLeaves();
    Frame::Step(0.02);
    // Ten seconds of ticks, enough to run the way.
    for (int i = 0; i < 500; ++i) hamster.Tick(0.02f);
    EXPECT_LT(hamster.X(), 0.2f * float(stage.width));
    Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
}

} // namespace Marrowvane
