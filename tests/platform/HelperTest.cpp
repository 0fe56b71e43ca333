/*
 * Checks four small helpers that do not depend on each other: the bounded field scale, the easing
 * curves, the limit on restarting loops and the log of time spans.
 */
#include "engine/core/Ease.h"
#include "engine/core/Frame.h"
#include "engine/picture/Material.h"
#include "platform/FieldScale.h"
#include "platform/HitchSpan.h"
#include "platform/LoopRecovery.h"

#include <gtest/gtest.h>

using namespace Marrowvane;

TEST(FieldScale, IsBoundedAndShadersKnowIt) {
    // The listener is a plain function pointer, made by the plus before the lambda, so it cannot
    // capture and needs a static counter. It is set to 0 by hand for repeated runs.
    static int changes;
    changes = 0;
    FieldScale::Init();
    FieldScale::OnChanged.Add(+[] { ++changes; });
    // 0.6 is already the value after Init, so setting it tells nobody. 5 and 0 are held at 2 and
    // 0.2.
    const struct { float wanted, value; int changes; } cases[] = {{0.6f, 0.6f, 0}, {5, 2, 1}, {0, 0.2f, 2}};
    for (const auto& c : cases) {
        FieldScale::Set(c.wanted);
        EXPECT_EQ(FieldScale::Value(), c.value);
        EXPECT_EQ(GlobalShaderValues().GetFloat("_FieldScale"), c.value);
        EXPECT_EQ(changes, c.changes);
    }
    FieldScale::OnChanged.Clear();
    FieldScale::Init();
}

TEST(Ease, Curves) {
    EXPECT_EQ(Ease::OutCubic(0), 0);
    EXPECT_EQ(Ease::InOutCubic(0.5f), 0.5f);
    EXPECT_EQ(Ease::InOutCubic(1), 1);
    EXPECT_EQ(Ease::Spring(0, 5, 0.5f), 0);
    // Without damping the spring is a bare cosine: 1 - cos(0.4 * 5) is about 1.42, well past its
    // goal.
    EXPECT_NEAR(Ease::Spring(0.4f, 5, 0), 1 - std::cos(2.f), 1e-5f);
    EXPECT_NEAR(Ease::Spring(5, 20, 0.5f), 1, 1e-3f);
    EXPECT_EQ(Ease::Seg(3, 1, 2), 1);
    EXPECT_EQ(Ease::Seg(0, 1, 2), 0);
}

TEST(LoopRecovery, StartsAStoppedLoopAtMostFourTimesASecond) {
    double next = 0;
    EXPECT_FALSE(LoopRecovery::ShouldRetry(false, true, true, false, 1, next));
    EXPECT_FALSE(LoopRecovery::ShouldRetry(true, true, true, true, 1, next));
    // Refused calls leave the time of the next try alone. The first granted one, at 1, moves it to
    // 1.25, so 1.1 is too early and 1.25 itself is allowed.
    EXPECT_EQ(next, 0);
    EXPECT_TRUE(LoopRecovery::ShouldRetry(true, true, true, false, 1, next));
    EXPECT_FALSE(LoopRecovery::ShouldRetry(true, true, true, false, 1.1, next));
    EXPECT_TRUE(LoopRecovery::ShouldRetry(true, true, true, false, 1.25, next));
}

TEST(HitchSpan, LogsItsStepsInOneLine) {
    HitchSpan::On = true;
    class Host final : public Component {};
    Log::Capture log;
    // An End without a Begin writes nothing, as the empty log below shows.
    HitchSpan::End();
    HitchSpan::Begin("scene");
    HitchSpan::Mark("load");
    HitchSpan::Mark("build");
    HitchSpan::EndAfterRender(Node::Create("host")->Add<Host>());
    EXPECT_TRUE(log.lines.empty());
    Frame::Step(0.02);
    Frame::Step(0.02);
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_TRUE(log.Has("[Span] scene total "));
    EXPECT_LT(log.lines[0].text.find("· load"), log.lines[0].text.find("· build"));
    // The switch is global, so it is turned off again for the other tests.
    HitchSpan::On = false;
}
