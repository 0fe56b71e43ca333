#include "effects/NumberPopup.h"
#include "tests/cutlery/Field.h"

#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"

namespace Marrowvane {
namespace {

class Pieces : public Field {};

TEST_F(Pieces, AHopLandsNearbyAndPaysOnce) {
    CutleryInstance& fork = Piece();
    const Vec2 start = PlaceOf(fork);
    const std::int64_t hops = CutleryInstance::ManualHops;
    EXPECT_TRUE(fork.TryHop(HopSource::Manual));
    EXPECT_FALSE(fork.TryHop(HopSource::Manual)) << "in the air";
    EXPECT_EQ(CutleryInstance::ManualHops, hops + 1);
    PlayUntilLanded(fork);
    EXPECT_EQ(fork.LastLandTime(), Time::Now());
    EXPECT_GT(Distance(PlaceOf(fork), start), 0);
    EXPECT_LE(Distance(PlaceOf(fork), start), cutlery.tiers[0].hopRange);
    EXPECT_EQ(run.economy->Gold(), 1);
    EXPECT_FALSE(fork.Resting());
    Play(0.5);
    EXPECT_TRUE(fork.Resting());
    EXPECT_EQ(run.economy->Gold(), 1);
}

TEST_F(Pieces, NothingHopsWhileTheGameIsPaused) {
    TimeDirector::Pause(&spawner->GetNode());
    EXPECT_FALSE(Piece().TryHop(HopSource::Auto));
    TimeDirector::Resume(&spawner->GetNode());
    EXPECT_TRUE(Piece().TryHop(HopSource::Auto));
}

TEST_F(Pieces, AFlightIsSmoothAndEndsUpright) {
    for (float seconds : {0.3f, 0.45f, 0.5f, 0.7f, 1.2f}) {
        SCOPED_TRACE(seconds);
        cutlery.tiers[0].flightDuration = seconds;
        cutlery.tiers[0].minFlightDuration = 0.1f;
        CutleryInstance& fork = Piece();
        const Vec2 start = PlaceOf(fork);
        ASSERT_TRUE(fork.TryHop(HopSource::Auto));
        while (fork.visual->LocalAngle() == 0) Frame::Step(FrameSeconds);

        std::vector<Vec2> way{start};
        float top = 0;
        for (; !fork.IsGrounded(); Frame::Step(FrameSeconds)) {
            way.push_back(PlaceOf(fork));
            top = std::max(top, fork.visual->LocalPosition().y);
        }
        way.push_back(PlaceOf(fork));
        const float even = Distance(start, way.back()) / float(way.size() - 1);
        for (std::size_t i = 2; i + 1 < way.size(); ++i)
            EXPECT_NEAR(Distance(way[i], way[i - 1]), Distance(way[i - 1], way[i - 2]), 0.4f * even) << "a jerk in frame " << i;
        EXPECT_NEAR(top, cutlery.tiers[0].maxBounceHeight * std::sqrt(std::clamp(seconds / 0.45f, 1.f, 2.5f)), 0.06f);
        Play(0.5);
        EXPECT_EQ(fork.visual->LocalAngle(), 0);
        EXPECT_EQ(fork.visual->LocalPosition(), Vec3());
    }
}

TEST_F(Pieces, FlightsAreAsLongAsTheirFactorsSay) {
    struct Case { float own, least, boon, seconds; } cases[] = {{0.45f, 0.2f, 1, 0.45f}, {0.1f, 0.2f, 1, 0.2f}, {0.6f, 0.2f, 2, 0.3f}, {0.6f, 0.2f, 0.5f, 0.6f}};
    for (const Case& c : cases) {
        cutlery.tiers[0].flightDuration = c.own;
        cutlery.tiers[0].minFlightDuration = c.least;
        BoonSystem::JumpSpeedFactor = c.boon;
        const double start = Time::Now();
        ASSERT_TRUE(Piece().TryHop(HopSource::Auto));
        PlayUntilLanded(Piece());
        EXPECT_NEAR(Time::Now() - start, 0.06 + double(c.seconds), 0.04);
    }
    BoonSystem::JumpSpeedFactor = 1;
}

TEST_F(Pieces, TheyStayOnTheFieldAndFollowAPush) {
    const Rect field = PlayfieldBounds::PlayfieldRect = {-1, -1, 2, 2};
    CutleryInstance& fork = Piece();
    for (int i = 0; i < 60; ++i) {
        ASSERT_TRUE(fork.TryHop(HopSource::Auto));
        PlayUntilLanded(fork);
        EXPECT_TRUE(field.Grown(1e-4f).Contains(PlaceOf(fork)));
    }
    PlayfieldBounds::PlayfieldRect = {-50, -50, 100, 100};
    const Vec2 start = PlaceOf(fork);
    ASSERT_TRUE(fork.TryHop(HopSource::Chain, {0.1f, 0}));
    PlayUntilLanded(fork);
    const float range = cutlery.tiers[0].hopRange;
    EXPECT_LE(Distance(PlaceOf(fork), start + Vec2{0.75f * range, 0}), 0.35f * range + 1e-4f);
}

TEST_F(Pieces, FromTheSkyTheyPayNothing) {
    CutleryInstance& fork = Piece();
    const Vec2 place = PlaceOf(fork);
    fork.BeginDropIn({5, 5}, -20);
    EXPECT_NEAR(Distance(fork.visual->Position().XY(), {5, 5}), 0, 1e-4);
    float tilt = fork.visual->LocalAngle();
    EXPECT_NEAR(tilt, -20, 1e-3);
    for (Frame::Step(FrameSeconds); !fork.IsGrounded(); Frame::Step(FrameSeconds)) {
        EXPECT_LE(fork.visual->LocalAngle(), 0) << "it never swings past upright";
        EXPECT_GE(fork.visual->LocalAngle(), tilt);
        tilt = fork.visual->LocalAngle();
    }
    EXPECT_EQ(PlaceOf(fork), place);
    EXPECT_EQ(run.economy->Gold(), 0);
}

TEST_F(Pieces, AHandHoldsOneAndSlamsIt) {
    CutleryInstance& fork = Piece();
    ASSERT_TRUE(fork.BeginHold());
    EXPECT_FALSE(fork.TryHop(HopSource::Manual));
    EXPECT_FALSE(fork.BeginHold());
    for (int i = 0; i < 20; ++i) {
        fork.HoldAt({2, 1}, 30);
        Frame::Step(FrameSeconds);
    }
    EXPECT_NEAR(Distance(PlaceOf(fork), {2, 1}), 0, 1e-4);

    const auto* numbers = spawner->GetNode().Add<NumberPopup>();
    fork.SlamTo({-1, 0}, 0.1f);
    Play(0.1 + 0.16 + 0.05);
    EXPECT_TRUE(fork.IsGrounded());
    EXPECT_EQ(PlaceOf(fork), Vec2(-1, 0));
    EXPECT_EQ(numbers->ActiveCount(), 0) << "the hand tells the damage";
    EXPECT_EQ(fork.LastHopSource(), HopSource::Auto);
    EXPECT_EQ(run.economy->Gold(), 1);
}

TEST_F(Pieces, OnDisplayTheyPlayForNobody) {
    const Rect area{3, 1, 1, 1};
    CutleryInstance* shown = spawner->SpawnShowcase({3.5f, 1.5f}, area);
    ASSERT_TRUE(shown);
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);
    const std::int64_t hops = CutleryInstance::ManualHops;
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(shown->TryHop(HopSource::Manual));
        PlayUntilLanded(*shown);
        EXPECT_TRUE(area.Grown(1e-4f).Contains(PlaceOf(*shown)));
    }
    EXPECT_EQ(CutleryInstance::ManualHops, hops);
    EXPECT_EQ(run.economy->Gold(), 0);
    EXPECT_FALSE(shown->BeginHold());
}

TEST_F(Pieces, AHigherGradeShowsWhenTheLastCourierIsThere) {
    CutleryInstance& fork = Piece();
    fork.ExpectMerge();
    fork.ExpectMerge();
    fork.SetWeight(4, false);
    fork.OnMergeArrived();
    Play(0.5);
    EXPECT_EQ(fork.ShownGrade(), 0);
    fork.OnMergeArrived();
    Play(0.04);
    EXPECT_EQ(fork.ShownGrade(), 0) << "a still moment first";
    Play(0.05);
    EXPECT_EQ(fork.ShownGrade(), 2);

    // One that is due in the air waits for the ground.
    ASSERT_TRUE(fork.TryHop(HopSource::Auto));
    fork.SetWeight(16, true);
    EXPECT_EQ(fork.ShownGrade(), 2);
    PlayUntilLanded(fork);
    Play(0.1);
    EXPECT_EQ(fork.ShownGrade(), 4);
    fork.SetWeight(3, false);
    EXPECT_EQ(fork.ShownGrade(), 1) << "a fall shows at once";
}

TEST_F(Pieces, OnlyWhatLooksOutOfTheFruitIsTouched) {
    CutleryInstance& fork = Piece();
    cutlery.tiers[0].embedFraction = 0.25f;
    cutlery.tiers[0].visualScale = 1 / 0.6f;  // as large as its texels at the field's usual scale
    fork.Initialize(Fork());
    fork.GetNode().SetPosition(Vec2{});
    const float half = 17 / 72.f;  // of its height
    const Vec2 below{0, -half - 0.1f};
    EXPECT_FALSE(fork.TouchesCircle(below, 0.1f + 0.4f * half));
    EXPECT_TRUE(fork.TouchesCircle(below, 0.1f + 0.6f * half));
    EXPECT_TRUE(fork.ContainsPoint({0, half / 0.6f}, 0.01f)) << "a bare pointer reaches as far as at full size";
    EXPECT_FALSE(fork.ContainsPoint({0, half / 0.6f + 0.02f}, 0.01f));
    const Vec2 past[] = {{-1, 0.1f}, {1, 0.1f}}, beside[] = {{-1, 2}, {1, 2}};
    const SweepMath::Way ways[] = {{beside, 0.5f}, {past, 0.5f}};
    EXPECT_EQ(fork.FirstTouching(ways, 0.5f), &ways[1]);
}

} // namespace
} // namespace Marrowvane
