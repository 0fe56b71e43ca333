// The ticket machine by itself: the script of a pull, and what tumbles in its glass.

#include "garden/GachaCapsulePhysics.h"
#include "relics/GachaPullTimeline.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Detent = GachaPullTimeline::Detent;

// Runs the script of a pull and the tumbling capsules without any window, by handing them time in
// small steps. Play advances a script in sixtieths of a second with a shorter last step, so it
// stops at the wanted time and not up to a frame later; the tiny tolerance keeps rounding from
// adding a further step. The script is checked for its clicks, its times and its order, the
// capsules for their places, for repeatable movement and for coming to rest.
void Play(GachaPullTimeline& script, double until) {
    while (script.Elapsed() < until - 1e-9) script.Step(float(std::min(1 / 60.0, until - script.Elapsed())));
}

TEST(PullScript, TheCrankClicksAtEveryQuarterTurnAndEndsWithAThunk) {
    GachaPullTimeline script(1);
    // Eight clicks, one for each quarter of two full turns, which makes the 720 degrees checked at
    // the end. The fourth and the eighth close a turn and have a kind of their own.
    constexpr std::pair<double, Detent> clicks[] = {{0.098, Detent::Quarter}, {0.167, Detent::Quarter}, {0.279, Detent::Quarter}, {0.444, Detent::Half},
                                                    {0.754, Detent::Quarter}, {0.829, Detent::Quarter}, {0.888, Detent::Quarter}, {1.017, Detent::Thunk}};
    for (int i = 0; i < 8; ++i) {
        EXPECT_NEAR(script.DetentAt(i), clicks[i].first, 0.002) << i;
        EXPECT_EQ(script.DetentKind(i), clicks[i].second) << i;
    }
    // Before the first step the handle already stands at its wound angle, not at zero.
    EXPECT_EQ(script.HandleDegrees(), GachaPullTimeline::WoundDegrees);
    Play(script, 1.1);
    EXPECT_EQ(script.DetentsPassed(), 8);
    EXPECT_EQ(script.HandleTurnsStarted(), 2);
    Play(script, script.CompleteAt());
    EXPECT_NEAR(script.HandleDegrees(), 720, 0.1);
}

TEST(PullScript, EverythingHasItsTime) {
    // The reveal starts 0.2 seconds after the arranging. A zero means that the time isn't checked
    // for this count.
    struct Case { int results; double ticketsIn, arranged, reveal, complete; } cases[] = {
        {1, 0.34, 1.067 + 0.3626, 1.067 + 0.5626, 1.067 + 0.5626 + 0.57}, {10, 0.502, 1.782, 1.982, 2.702}, {60, 0.54, 0, 0, 0}};
    for (const Case& c : cases) {
        const GachaPullTimeline script(c.results);
        EXPECT_NEAR(script.TicketsDoneAt(), c.ticketsIn, 0.001) << c.results;
        if (c.arranged > 0) {
            EXPECT_NEAR(script.ArrangeAt(), c.arranged, 0.002) << c.results;
            EXPECT_NEAR(script.RevealAt(), c.reveal, 0.002) << c.results;
            EXPECT_NEAR(script.CompleteAt(), c.complete, 0.002) << c.results;
        }
        // However many results there are, revealing them may take 2.4 seconds at most.
        EXPECT_LE(script.CompleteAt() - script.RevealAt(), 2.4 + 1e-9) << c.results;
    }
    // Zero or a negative count is no error: such a script is complete from the start and reveals
    // nothing.
    EXPECT_EQ(GachaPullTimeline(0).Phase(), GachaPullPhase::Complete);
    EXPECT_EQ(GachaPullTimeline(-3).Revealed(), 0);
}

TEST(PullScript, GreatFindsAreGivenAMoment) {
    const GachaPullTimeline::Pose start;
    const double plain = GachaPullTimeline(10).CompleteAt();
    // The flags mark great finds by their place in the pull. Each adds 0.3 seconds, so ten would
    // add 3 but are held to 0.9. In a pull of sixty they add nothing.
    std::vector<bool> first(10), many(10, true), last(10);
    first[0] = last[9] = true;
    EXPECT_NEAR(GachaPullTimeline(10, start, first).CompleteAt() - plain, 0.3, 1e-9);
    EXPECT_NEAR(GachaPullTimeline(10, start, many).CompleteAt() - plain, 0.9, 1e-9) << "but only three of them";
    EXPECT_NEAR(GachaPullTimeline(10, start, last).CompleteAt() - plain, 0, 1e-9) << "and the last has all the time anyway";
    EXPECT_NEAR(GachaPullTimeline(60, start, std::vector<bool>(60, true)).CompleteAt(), GachaPullTimeline(60).CompleteAt(), 1e-9);
}

TEST(PullScript, RevealsOneByOneAndNeverTurnsBack) {
    GachaPullTimeline script(12);
    int revealed = 0, arrived = 0;
    GachaPullPhase phase = script.Phase();
    while (phase != GachaPullPhase::Complete) {
        script.Step(1);  // a long frame counts as a thirtieth of a second
        EXPECT_GE(script.Phase(), phase);
        EXPECT_GE(script.Revealed(), revealed);
        // Holds although a whole second is handed in, because the step is cut. So no capsule opens
        // together with another, even after a stall.
        EXPECT_LE(script.Revealed(), revealed + 1);
        EXPECT_GE(script.TicketsArrived(), arrived);
        phase = script.Phase(), revealed = script.Revealed(), arrived = script.TicketsArrived();
    }
    EXPECT_EQ(revealed, 12);
    EXPECT_EQ(script.CapsuleOpenProgress(11), 1);
    // Twelve results have the indices 0 to 11. One past the end is answered with 0 and is no
    // error.
    EXPECT_EQ(script.CapsuleOpenProgress(12), 0);

    GachaPullTimeline skipped(5);
    // Skipping reaches the same end state without any step in between.
    skipped.Finish();
    EXPECT_EQ(skipped.Phase(), GachaPullPhase::Complete);
    EXPECT_EQ(skipped.Revealed(), 5);
}

TEST(PullScript, JitterRepeats) {
    // The same two numbers must give the same fraction at each call and on each machine. A changed
    // formula shows here first.
    EXPECT_NEAR(GachaPullTimeline::Hash(0, 13), 0.4260549, 1e-6);
    EXPECT_NEAR(GachaPullTimeline::Hash(1, 13), 0.0065767, 1e-6);
    EXPECT_NEAR(GachaPullTimeline::Hash(2, 13), 0.1930300, 1e-6);
}

// --- Capsules ---

constexpr Rect Chamber{8, 22, 32, 17};

TEST(Capsules, LieInRowsAtFirst) {
    const GachaCapsulePhysics capsules(6, Chamber, 4);
    // Two rows of three, near heights 26 and 34. With radius 4 the centres must keep to 12 to 36
    // across and 26 to 35 upwards, and the small irregularities stay within that.
    constexpr struct { Vec2 at; float angle, speed; } expected[] = {{{15.76f, 26.36f}, 204, -0.46f}, {{24.41f, 26.27f}, 342, 0.51f}, {{31.38f, 26.38f}, 358, -0.60f},
                                                                    {{17.43f, 34.42f}, 173, 0.49f}, {{25.46f, 34.45f}, 326, -0.38f}, {{34.12f, 34.38f}, 119, -0.66f}};
    for (int i = 0; i < 6; ++i) {
        EXPECT_LT(Distance(capsules.Position(i), expected[i].at), 0.01f) << i;
        EXPECT_NEAR(capsules.Angle(i), expected[i].angle, 0.6f) << i;
        EXPECT_NEAR(capsules.Velocity(i).x, expected[i].speed, 0.006f) << i;
    }
}

TEST(Capsules, StayInTheGlassApartAndComeToRest) {
    GachaCapsulePhysics capsules(6, Chamber, 4), same(6, Chamber, 4);
    for (int frame = 0; frame < 600; ++frame) {
        // Ten kicks, one every 20 frames, by turns -0.6 and 1. The second set gets the same ones,
        // so any difference between the two comes from the simulation.
        if (frame % 20 == 0 && frame < 200) capsules.Kick(frame % 40 ? 1.f : -0.6f), same.Kick(frame % 40 ? 1.f : -0.6f);
        capsules.Step(1 / 60.f);
        same.Step(1 / 60.f);
        for (int i = 0; i < 6; ++i) {
            // The centre keeps the radius of 4 away from the glass, less a hundredth for rounding.
            EXPECT_TRUE(Chamber.Grown(-3.99f).Contains(capsules.Position(i)));
            EXPECT_EQ(capsules.Position(i), same.Position(i));
            // Two capsules that just touch are 8 apart. A little overlap is allowed while they
            // knock together.
            for (int j = 0; j < i; ++j) EXPECT_GT(Distance(capsules.Position(i), capsules.Position(j)), 7);
        }
    }
    // The last kick came at frame 180, so they had 420 frames, or seven seconds, to come to rest.
    EXPECT_TRUE(capsules.Sleeping());
    const Vec2 resting = capsules.Position(0);
    capsules.Kick(0);
    capsules.Step(1);
    EXPECT_EQ(capsules.Position(0), resting) << "nothing wakes them but a kick";
    capsules.Kick(0.5f);
    capsules.Step(0.05f);
    EXPECT_NE(capsules.Position(0), resting);
    capsules.Settle();
    EXPECT_TRUE(capsules.Sleeping());
}

TEST(Capsules, NeedRoom) {
    // A height of 7 can't hold a capsule 8 across.
    EXPECT_THROW(GachaCapsulePhysics(1, {0, 0, 32, 7}, 4), std::invalid_argument);
    // Four fit side by side in 32 and two above each other in 17, so eight is the most and nine
    // are refused.
    EXPECT_THROW(GachaCapsulePhysics(9, {0, 0, 32, 17}, 4), std::invalid_argument);
    EXPECT_THROW(GachaCapsulePhysics(-1, Chamber, 4), std::invalid_argument);
    EXPECT_THROW(GachaCapsulePhysics(1, Chamber, 0), std::invalid_argument);
    // No capsules at all is allowed, and each call then does nothing.
    GachaCapsulePhysics none(0, Chamber, 4);
    none.Kick(1);
    none.Step(1);
    none.Settle();
    EXPECT_TRUE(none.Sleeping());
}

} // namespace
} // namespace Marrowvane
