// The helpers from the void: when they come, and what they do to the field.

#include "tests/bonus/MouseField.h"

#include "bonus/HotTime.h"
#include "effects/NumberPopup.h"
#include "kit/FruitGrid.h"
#include "platform/IntensityDirector.h"
#include "progression/TranscendSystem.h"
#include "run/RunRecord.h"
#include "toys/VoidFork.h"
#include "toys/VoidGrab.h"
#include "toys/VoidMagnet.h"
#include "toys/VoidRift.h"
#include "toys/VoidToys.h"

namespace Marrowvane {
namespace {

class Toys : public MouseField {
protected:
    void SetUp() override {
        MouseField::SetUp();
        RunRecord::Clear();
        node->Add<IntensityDirector>();  // ends what stops time
    }
    void TearDown() override {
        TranscendSystem::ResetStatics();
        MouseField::TearDown();
    }
    static void Own(std::initializer_list<const char*> branches) {
        TranscendSave save;
        for (const char* branch : branches) save.owned.emplace_back(branch);
        TranscendSystem::Import(save);
    }
    template <class Toy> Toy& Add() {
        Toy* toy = node->Add<Toy>();
        Play(FrameSeconds);
        return *toy;
    }
    // The forks stand in a row, so far apart.
    void Line(int count, Vec2 from, float apart) {
        OwnForks(count);
        Play(1);
        for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i)
            Piece(i).GetNode().SetPosition(from + Vec2{float(i) * apart, 0} + (PlaceOf(Piece(i)) - Piece(i).GroundPoint()));
    }
    void HurtSteadily(double seconds) const {
        for (const double end = Time::Now() + seconds; Time::Now() < end; Frame::Step(FrameSeconds)) run.level->TakeDamage(0.1);
    }
    double Press(Vec2 at) {
        PointAt(at);
        Input::Feed::Button(0, true);
        Frame::Step(FrameSeconds);
        Input::Feed::Button(0, false);
        return Time::Now();
    }
    // Where the rift's picture stands.
    Vec2 RiftPlace() const { return node->Find("VoidRiftView")->Position().XY(); }
    template <class Condition> static double PlayUntil(Condition condition, double most) {
        const double begin = Time::Now();
        while (!condition() && Time::Now() - begin < most) Frame::Step(FrameSeconds);
        return Time::Now() - begin;
    }
};

// --- The rift ---

TEST_F(Toys, ARiftOpensNowAndThenAndCloses) {
    Own({"rift"});
    Add<VoidRift>();
    const double waited = PlayUntil(VoidRift::IsOut, 80);
    EXPECT_GE(waited, 49.9);
    EXPECT_LE(waited, 70.1);
    EXPECT_NEAR(PlayUntil([] { return !VoidRift::IsOut(); }, 20), 8, 0.05);
    const double next = PlayUntil(VoidRift::IsOut, 80);
    EXPECT_GE(next, 41.9) << "counted from its opening";
    EXPECT_LE(next, 62.1);
    Own({});
    Play(FrameSeconds);
    EXPECT_FALSE(VoidRift::IsOut());
}

TEST_F(Toys, ATouchedRiftSpreadsOverAThirdOfTheField) {
    Own({"rift"});
    Add<VoidRift>();
    PlayUntil(VoidRift::IsOut, 80);
    Play(0.5);
    const Vec2 at = RiftPlace();
    EXPECT_EQ(VoidRift::ZoneMultiplier(at), 1);
    Press(at);
    EXPECT_EQ(VoidRift::ZoneMultiplier(at), 1) << "it pops first";
    Play(0.6);
    ASSERT_TRUE(VoidRift::FreshZone(1));
    Play(1);
    EXPECT_FALSE(VoidRift::FreshZone(1));

    int inside = 0, all = 0;
    const Rect field{at.x - 6, at.y - 4, 12, 8};  // as large as the play field
    for (float y = field.Bottom(); y < field.Top(); y += 0.05f)
        for (float x = field.Left(); x < field.Right(); x += 0.05f) ++all, inside += VoidRift::ZoneMultiplier({x, y}) == 5;
    EXPECT_NEAR(float(inside) / float(all), 1 / 3.f, 0.01f);

    EXPECT_NEAR(PlayUntil([at] { return VoidRift::ZoneMultiplier(at) == 1; }, 10), 3.5, 0.1);
    EXPECT_TRUE(VoidRift::IsOut());
    EXPECT_NEAR(PlayUntil([] { return !VoidRift::IsOut(); }, 10), 0.4, 0.05);
}

// --- The giant fork ---

TEST_F(Toys, TheForkStrikesForSixSecondsOfDamageAndDrivesThePiecesAway) {
    Own({"fork"});
    auto& fork = Add<VoidFork>();
    EXPECT_FALSE(fork.TryPlunge({0, 0}));
    Play(40);
    ASSERT_TRUE(fork.Ready());
    Line(3, {0, 0}, 1);
    HurtSteadily(2);
    const double rate = run.level->DamagePerSecond(), hp = run.level->CurrentHp();
    ASSERT_TRUE(fork.TryPlunge({0, 0}));
    Play(0.2);
    EXPECT_EQ(run.level->CurrentHp(), hp);
    EXPECT_TRUE(Piece().IsGrounded());
    Play(0.2);
    const double dealt = RunRecord::Of(RunRecord::Source::VoidFork);
    EXPECT_NEAR(dealt, 6 * rate, 0.7 * rate);
    EXPECT_NEAR(hp - run.level->CurrentHp(), dealt, 1e-9);
    EXPECT_LT(run.level->DamagePerSecond(), rate) << "it isn't metered";
    Play(0.3);
    for (std::size_t i = 0; i < 3; ++i) EXPECT_EQ(Piece(i).LastHopSource(), HopSource::Chain) << i;
    Play(2);
    EXPECT_FALSE(fork.Acting());
    EXPECT_FALSE(fork.Ready()) << "it charges again";
}

// --- The hand ---

TEST_F(Toys, TheHandPoundsFourTimesAndLetsGo) {
    Own({"grab"});
    auto& hand = Add<VoidGrab>();
    Line(5, {-0.4f, 0}, 0.2f);
    Play(16);
    HurtSteadily(2);
    const double gold = run.economy->Gold();
    ASSERT_TRUE(hand.TryVisit({0, 0}));
    Play(0.3);
    for (const CutleryInstance* piece : CutleryInstance::Active) EXPECT_TRUE(piece->IsHeld());
    PlayUntil([&] { return !hand.Acting(); }, 10);
    EXPECT_GT(RunRecord::Of(RunRecord::Source::VoidHand), 0);
    EXPECT_GE(run.economy->Gold() - gold, 4 * 5 - 1e-6) << "every landing of a thrown piece pays";
    Play(1);
    for (const CutleryInstance* piece : CutleryInstance::Active) EXPECT_TRUE(piece->IsGrounded());
    EXPECT_FALSE(hand.Ready());
}

TEST_F(Toys, AHandThatIsInterruptedPutsEverythingDown) {
    Own({"grab"});
    auto& hand = Add<VoidGrab>();
    Line(4, {-0.4f, 0}, 0.2f);
    Play(16);
    ASSERT_TRUE(hand.TryVisit({0, 0}));
    Play(0.2);
    VoidToys::ClearAllNow();
    for (const CutleryInstance* piece : CutleryInstance::Active) EXPECT_TRUE(piece->IsGrounded());
    Play(29);
    EXPECT_FALSE(hand.Ready());
    Play(2);
    EXPECT_TRUE(hand.Ready());
}

// --- The magnet ---

TEST_F(Toys, TheMagnetGathersHopsOnAPile) {
    Own({"magnet"});
    auto& magnet = Add<VoidMagnet>();
    Vec2 target{5, 3};
    EXPECT_FALSE(VoidMagnet::Redirect({0, 0}, target));
    Play(24.1);
    ASSERT_TRUE(magnet.TryPlace({1, 1}));
    for (int i = 0; i < 50; ++i) {
        ASSERT_TRUE(VoidMagnet::Redirect({-2.9f, 1}, target));
        EXPECT_LE(std::abs(target.x - 1), 0.92f);
        EXPECT_LE(std::abs(target.y - 1), 0.51f);
    }
    EXPECT_FALSE(VoidMagnet::Redirect({-3.1f, 1}, target)) << "a third of the field away";
    Play(5.7);
    EXPECT_FALSE(VoidMagnet::Redirect({1, 1}, target));
    EXPECT_TRUE(magnet.Acting()) << "it fades";
    Play(0.4);
    EXPECT_FALSE(magnet.Acting());
}

// --- The scheduler ---

TEST_F(Toys, ForkAndHandComeOneAfterTheOther) {
    Own({"fork", "grab"});
    auto& fork = Add<VoidFork>();
    auto& hand = Add<VoidGrab>();
    Play(41);
    Line(6, {-1, 0}, 0.1f);
    Add<VoidToys>();
    EXPECT_TRUE(fork.Acting());
    EXPECT_FALSE(hand.Acting());
    Play(2);
    Line(6, {-1, 0}, 0.1f);
    EXPECT_NEAR(2 + 1 + PlayUntil([&] { return hand.Acting(); }, 10), 6, 0.2);
}

TEST_F(Toys, AToyWaitsForAQuietFieldButNotForever) {
    Own({"fork"});
    auto& fork = Add<VoidFork>();
    auto& honey = Add<HotTime>();
    Add<VoidToys>();
    honey.durationSeconds = 100;
    Play(39);
    honey.TriggerNow();
    Play(19);
    EXPECT_FALSE(fork.Acting());
    EXPECT_NEAR(19 + PlayUntil([&] { return fork.Acting(); }, 10), 21, 0.1);
}

TEST_F(Toys, TheHandNeedsAtLeastThreePieces) {
    Own({"grab"});
    auto& hand = Add<VoidGrab>();
    Add<VoidToys>();
    Line(2, {0, 0}, 0.2f);
    Play(20);
    EXPECT_FALSE(hand.Acting());
    Line(3, {-6.1f, 0}, 0.2f);
    const auto spot = VoidToys::DenseSpot();
    ASSERT_TRUE(spot);
    EXPECT_EQ(spot->pieces, 3);
    EXPECT_FLOAT_EQ(spot->at.x, -5.2f) << "away from the edge";
    Play(1.1);
    EXPECT_TRUE(hand.Acting());
}

// --- The pictures ---

TEST(VoidToyArt, TheGiantForkStandsOnItsTines) {
    const VoidToyArt fork = VoidToyArt::GiantFork();
    EXPECT_EQ(fork.width, 26);
    EXPECT_EQ(fork.height, 97);
    EXPECT_EQ(fork.ground, 77);
    int tines = 0;
    for (int x = 1; x < fork.width; ++x) tines += fork.At(x, fork.ground) == VoidToyArt::Deep;
    EXPECT_EQ(tines, 4);
}

TEST(FruitGrid, APlaceIsInTheMiddleOfItsTexel) {
    const Vec2 middle = FruitGrid::Now().Middle({0.01f, -0.01f});
    EXPECT_FLOAT_EQ(middle.x, 1 / 72.f);
    EXPECT_FLOAT_EQ(middle.y, -1 / 72.f);
}

} // namespace
} // namespace Marrowvane
