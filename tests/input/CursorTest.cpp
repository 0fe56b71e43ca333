/*
 * Plays fingers and idle time against MobileCursors and checks where its rings stand, who holds
 * them and which sweeps they make. A test calls the fixture's Frame(), which moves the clock,
 * hands over the finger paths and runs BeginFrame(), AddFinger() and EndFrame() in that order.
 * Afterwards it reads the rings through Ring() and the frame's sweeps through Sweeps(). Time comes
 * only from the frames, 0.1 seconds each unless a test says otherwise, so waiting means calling
 * Frame() with no fingers.
 */
#include "input/MobileCursors.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using State = MobileCursors::State;

class Rings : public testing::Test {
protected:
    struct Finger { int id; Vec2 from, to; bool ended = false; };
    void SetUp() override {
        // Left, bottom, width and height: the field reaches from -8 to 8 and from -4 to 4.
        rings.Field = {-8, -4, 16, 8};
        rings.FillForks = [this](std::vector<Vec2>& into) { into = forks; };
    }
    void Frame(std::initializer_list<Finger> fingers, int count = 2, float dt = 0.1f) {
        now += double(dt);
        ways.clear();
        // Two points for each finger, where it was and where it is. The first finger's path starts
        // at index 0, the second's at 2. The list is a member, so the points still exist when
        // Sweeps() asks for paths.
        for (const Finger& finger : fingers) ways.insert(ways.end(), {finger.from, finger.to});
        rings.BeginFrame(ways);
        int start = 0;
        for (const Finger& finger : fingers) rings.AddFinger(finger.id, finger.to, finger.ended, std::exchange(start, start + 2), 2);
        rings.EndFrame(count, now, dt);
    }
    const MobileCursors::Cursor& Ring(std::size_t i) const { return rings.Cursors()[i]; }
    // Which sweeps the frame ended in: their reasons and where they end.
    std::vector<std::pair<HopSource, Vec2>> Sweeps() const {
        std::vector<std::pair<HopSource, Vec2>> all;
        for (const auto& sweep : rings.Sweeps()) all.emplace_back(sweep.source, rings.PathOf(sweep).back());
        return all;
    }
    using Reasons = std::vector<std::pair<HopSource, Vec2>>;
    using enum HopSource;

    MobileCursors rings;
    std::vector<Vec2> ways, forks;
    double now = 0;
};

TEST_F(Rings, OneFollowsTheFingerAndStaysWhereItLifts) {
    rings.Drift = false;
    Frame({});
    EXPECT_EQ(Sweeps(), (Reasons{{CursorStand, {0, 0}}, {CursorStand, {4, 0}}}));
    // The finger lands 3 from the ring at (0, 0) and 7 from the one at (4, 0), and the nearer ring
    // goes to it.
    Frame({{1, {-3, 0}, {-3, 0}}});
    Frame({{1, {-3, 0}, {-5, 2}}});
    EXPECT_EQ(Ring(0).state, State::Held);
    EXPECT_EQ(Sweeps(), (Reasons{{Manual, {-5, 2}}, {CursorStand, {4, 0}}}));
    Frame({{1, {-5, 2}, {-6, 2}, true}});
    // The frame of the lift still counts as the finger's own, up to its last point. Only the next
    // one makes the ring a standing one.
    EXPECT_EQ(Sweeps()[0], (Reasons::value_type{Manual, {-6, 2}}));
    Frame({});
    EXPECT_EQ(Sweeps(), (Reasons{{CursorStand, {-6, 2}}, {CursorStand, {4, 0}}}));
}

TEST_F(Rings, TheyComeIntoAFieldThatShrinks) {
    rings.Drift = false;
    Frame({{1, {7, 3}, {7, 3}}});
    Frame({{1, {7, 3}, {7, 3}, true}});
    // The right edge comes in from 8 to 5 while the finger has left a ring at (7, 3). Only x has
    // to change, so y must stay 3.
    rings.Field = {-5, -4, 10, 8};
    Frame({});
    for (const auto& ring : rings.Cursors()) EXPECT_TRUE(rings.Field.Contains(ring.pos)) << ring.pos.x;
    EXPECT_EQ(Ring(1).pos.y, 3) << "by the shortest way";
}

TEST_F(Rings, TheNewestFingersHoldThem) {
    rings.Drift = false;
    Frame({{1, {-1, 0}, {-1, 0}}, {2, {5, 0}, {5, 0}}});
    // Three fingers want two rings. Finger 1 is still down but came first, so ring 0 jumps from it
    // to finger 3.
    Frame({{1, {-1, 0}, {-1, 1}}, {2, {5, 0}, {5, 1}}, {3, {0, 3}, {0, 3}}});
    EXPECT_EQ(Ring(0).owner, 3) << "the oldest finger lost its ring";
    EXPECT_EQ(Ring(1).owner, 2);
    EXPECT_EQ(Ring(0).pos, Vec2(0, 3));

    // A tap takes one for a moment, then its finger has it back. The tap's way counts first.
    Frame({{2, {5, 1}, {5, 1}}, {3, {0, 3}, {0, 3}}, {4, {-2, -2}, {-2, -2}, true}});
    EXPECT_EQ(Ring(0).owner, 3);
    EXPECT_EQ(Ring(1).owner, 2);
    EXPECT_EQ(Sweeps()[0], (Reasons::value_type{Manual, {-2, -2}}));

    // With a single ring left, it must be the newest finger's, though finger 2 held one a frame
    // ago.
    Frame({{3, {0, 3}, {0, 3}}}, 1);
    ASSERT_EQ(rings.Cursors().size(), 1u);
    EXPECT_EQ(Ring(0).owner, 3);
}

TEST_F(Rings, LeftAloneTheyDriftToTheCrowd) {
    forks = {{-3.5f, 0.4f}, {-3.5f, 0.5f}, {-3.4f, 0.4f}, {7, 3}};
    Frame({}, 1);
    // Twenty frames make 2.0 seconds, and the ring still stands. Two more make 2.2, and by then it
    // is on its way.
    for (int frame = 0; frame < 19; ++frame) Frame({}, 1);
    EXPECT_EQ(Ring(0).state, State::Standing);
    Frame({}, 1);
    Frame({}, 1);
    EXPECT_EQ(Ring(0).state, State::Moving);
    Frame({}, 1);
    EXPECT_EQ(Sweeps()[0].first, CursorDrift);
    EXPECT_EQ(rings.PathOf(rings.Sweeps()[0]).size(), 2u);

    // It rests after three units and goes on later; a finger makes it a standing one again.
    while (Ring(0).state == State::Moving) Frame({}, 1);
    EXPECT_EQ(Ring(0).state, State::Resting);
    EXPECT_NEAR(Ring(0).travelled, 3, 0.09f);
    // The crowd is about 3.5 from the middle of the field, more than one stretch of three, so
    // these eight seconds leave room for a rest and a second stretch.
    for (int frame = 0; frame < 80; ++frame) Frame({}, 1);
    EXPECT_LT(Distance(Ring(0).pos, {-3.5f, 0.4f}), rings.Radius);
    Frame({{1, {0, 0}, {0, 0}}}, 1);
    Frame({{1, {0, 0}, {0, 0}, true}}, 1);
    Frame({}, 1);
    EXPECT_EQ(Sweeps()[0].first, CursorStand);
}

TEST_F(Rings, TwoNeverSettleOnTheSameCrowd) {
    forks = {{0, 0}, {0.1f, 0}, {0, 0.1f}};
    for (int frame = 0; frame < 600; ++frame) {
        Frame({});
        // Rings may come near each other on their way. The distance counts only when both have
        // drifted and both rest, and then they must be two radii apart, less a little rounding.
        const bool settled = Ring(0).drifted && Ring(1).drifted && Ring(0).state == State::Resting && Ring(1).state == State::Resting;
        ASSERT_TRUE(!settled || Distance(Ring(0).pos, Ring(1).pos) >= 2 * rings.Radius - 1e-3f);
    }
}

TEST_F(Rings, OnTheWayHomeOnlyFingersCount) {
    using Step = MobileCursors::HopStep;
    // The first two calls differ only in the source, and that alone turns Skip into Try.
    EXPECT_EQ(MobileCursors::HopStepFor(false, CursorStand, true), Step::Skip);
    EXPECT_EQ(MobileCursors::HopStepFor(false, Manual, true), Step::Try);
    EXPECT_EQ(MobileCursors::HopStepFor(true, CursorDrift, false), Step::Keep);
}

} // namespace
} // namespace Marrowvane
