// The great sword: when it comes, how it is flipped, and what its strike is worth.

#include "tests/bonus/MouseField.h"

#include "bonus/FlipSword.h"
#include "platform/IntensityDirector.h"
#include "platform/TimeDirector.h"

namespace Marrowvane {
namespace {

TEST(FlipScore, EachFlipIsWorthMoreUntilItIsALot) {
    FlipScore score;
    const std::pair<int, double> table[] = {{1, 1.5}, {2, 2.06}, {3, 2.687}, {8, 7.15}, {10, 9.774}, {11, 10.951}, {13, 12.203}, {30, 16.485}};
    for (const auto& [flips, multiplier] : table) {
        while (score.flips < flips) score.Add();
        EXPECT_NEAR(score.multiplier, multiplier, 0.001) << flips;
    }
}

TEST(FlipArc, ItStaysOnTheField) {
    PlayfieldBounds::PlayfieldRect = {-6, -4, 12, 8};
    const Rect room = PlayfieldBounds::PlayfieldRect.Grown(-0.6f);
    for (int flips = 0; flips < 30; ++flips)
        for (Vec2 from : {Vec2{0, 0}, Vec2{-5.4f, 3.4f}, Vec2{5, -3}}) {
            const FlipArc arc = FlipArc::Next(from, 1, 77, flips, 2);
            EXPECT_TRUE(room.Grown(0.01f).Contains(arc.to));
            EXPECT_GT(Distance(arc.from, arc.to), 1);
            EXPECT_NEAR(std::abs(DeltaAngle(0, arc.spinTo)), 0, 9.01f);
            EXPECT_EQ(arc.HeightAt(0), 1);
            EXPECT_EQ(arc.HeightAt(1), 0);
        }
    EXPECT_EQ(FlipArc::EdgeDistance({0, 0}, {1, 0}, {-1, -1, 2, 2}, 5), 0) << "a field without room has a middle";
}

class Flip : public MouseField {
protected:
    void SetUp() override {
        MouseField::SetUp();
        OwnForks(4);
        node->Add<IntensityDirector>();  // ends what stops time
        sword = node->Add<FlipSword>();
        Play(FrameSeconds);
    }
    using Phase = FlipSword::Phase;
    bool PlayUntil(Phase phase, double most = 5) {
        for (const double end = Time::Now() + most; sword->CurrentPhase() != phase && Time::Now() < end;) Frame::Step(FrameSeconds);
        return sword->CurrentPhase() == phase;
    }
    void Touch() {
        PointAt(sword->BladeCentre());
        Frame::Step(FrameSeconds);
    }
    void Summon() {
        sword->RequestSummon();
        ASSERT_TRUE(PlayUntil(Phase::Ready));
    }

    FlipSword* sword = nullptr;
};

TEST_F(Flip, ItComesInItsTimeAndLeavesUntouched) {
    Play(44.9);
    EXPECT_FALSE(FlipSword::OnField());
    EXPECT_TRUE(PlayUntil(Phase::Summon, 96));
    ASSERT_TRUE(PlayUntil(Phase::Ready));
    int missed = 0;
    FlipSword::Missed.Add(node, [&] { ++missed; });
    Play(13.9);
    EXPECT_EQ(sword->CurrentPhase(), Phase::Ready);
    EXPECT_TRUE(PlayUntil(Phase::Dormant, 1));
    EXPECT_EQ(missed, 1);
}

TEST_F(Flip, ATouchThrowsItAndTheNextOneFlipsIt) {
    Summon();
    const double gold = run.economy->Gold(), hp = run.level->CurrentHp();
    int struck = -1;
    FlipSword::Struck.Add(node, [&](int flips) { struck = flips; });
    Touch();
    ASSERT_EQ(sword->CurrentPhase(), Phase::Flight);
    // The hand that stays on it does nothing until it has flown off.
    for (int i = 0; i < 3; ++i) Touch();
    EXPECT_EQ(sword->Score().flips, 0);
    while (sword->CurrentPhase() == Phase::Flight && sword->Score().flips < 1) Touch();
    EXPECT_EQ(sword->Score().flips, 1);
    EXPECT_EQ(sword->CurrentPhase(), Phase::Flight);

    Away();
    ASSERT_TRUE(PlayUntil(Phase::Landed));
    EXPECT_EQ(struck, 1);
    // 4 forks of 1 gold and 1 damage, 8 sweeps, one flip; gold counts half.
    EXPECT_EQ(run.economy->Gold() - gold, 24);
    EXPECT_EQ(hp - run.level->CurrentHp(), 48);
    EXPECT_TRUE(PlayUntil(Phase::Dormant));
}

TEST_F(Flip, WhatAKillLeavesOverStrikesTheNextFruit) {
    run.level->SetLevel(0, 0.9f);
    const double left = run.level->CurrentHp();
    Summon();
    Touch();
    Away();
    ASSERT_TRUE(PlayUntil(Phase::Landed));
    EXPECT_EQ(run.level->LevelIndex(), 1);
    EXPECT_EQ(run.level->HpFraction(), 1);
    ASSERT_TRUE(PlayUntil(Phase::Carry));
    ASSERT_TRUE(PlayUntil(Phase::Landed));
    EXPECT_EQ(run.level->MaxHp() - run.level->CurrentHp(), 32 - left);
    ASSERT_TRUE(PlayUntil(Phase::Fade));
}

TEST_F(Flip, ARequestWaitsForTheGame) {
    TimeDirector::Pause(node);
    sword->RequestSummon();
    Frame::Step(FrameSeconds);
    EXPECT_FALSE(FlipSword::OnField());
    EXPECT_TRUE(sword->BoonRequestQueued());
    TimeDirector::Resume(node);
    Summon();
    Touch();
    const double hp = run.level->CurrentHp();
    AscensionSystem::OnRunReset();
    EXPECT_FALSE(FlipSword::OnField());
    Play(2);
    EXPECT_EQ(run.level->CurrentHp(), hp);
}

} // namespace
} // namespace Marrowvane
