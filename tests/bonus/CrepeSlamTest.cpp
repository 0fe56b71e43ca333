// What comes back from the crepe dimension, and what it does to the fruit.

#include "tests/bonus/CrepeField.h"

#include "bonus/CrepeSlam.h"
#include "bonus/CrepeSlamMath.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "platform/TimeDirector.h"

namespace Marrowvane {
namespace {

TEST(CrepeSlamMath, WeighsLayersAndTheirBlow) {
    using M = CrepeSlamMath;
    EXPECT_DOUBLE_EQ(M::Weight(2, 0.5, 1.25), 1 + 1.25 + 0.5 * 1.5625);
    EXPECT_DOUBLE_EQ(M::WeightSum(7, 1), 7);
    const double stack = M::WeightSum(9, 1.25);
    struct Case { double weight, rate, fruit, slam; const char* why; };
    const Case cases[] = {
        {0, 100, 1e6, 0, "nothing was broken"},
        {stack, 0, 1e6, 0, "nothing hits"},
        {stack, 100, 0, 100 * 3 * 0.16 * stack, "three times the work of a usual stack"},
        {stack, 100, 40000, 10000, "or a quarter of the fruit"},
        {stack, 100, 1e9, 18000, "at most three minutes of damage"},
        {stack / 2, 100, 40000, 5000, "by weight"},
        {9 * stack, 100, 40000, 20000, "but no more than two stacks"},
    };
    for (const Case& c : cases) EXPECT_NEAR(M::Slam(c.weight, c.rate, c.fruit, 0.16, 1.25), c.slam, 0.001) << c.why;
    EXPECT_EQ(M::SlabTexels(1), 4);
    EXPECT_EQ(M::SlabTexels(99), 10);
}

TEST(CrepeSlamRun, TheHeaviestLieAtTheBottomAndPeelLast) {
    SlamRun run(3, 0.5, 1000, 2);  // they weigh 1, 2, 4, and 4 for half of the fourth
    EXPECT_FLOAT_EQ(run.tower[0].landsAt, 0.63f);
    EXPECT_EQ(run.tower.back().layer, 0);
    EXPECT_GT(run.launch, run.tower.back().landsAt);
    double dealt = 0, last = 0;
    while (!run.Past(run.finishedAt)) {
        const double share = run.PeelNext();
        EXPECT_GE(share, last);
        dealt += last = share;
    }
    EXPECT_EQ(run.peeled, 4);
    EXPECT_NEAR(dealt, 1000, 1e-9);
}

class Slam : public CrepeField {
protected:
    void SetUp() override {
        CrepeField::SetUp();
        node->Add<IntensityDirector>();  // ends what stops time
        slam = node->Add<CrepeSlam>();
    }
    void Return(int full, double partial, double damage) {
        slam->BeginInside(1);
        slam->BeginReturn({0, 0}, full, partial, damage, 1.25);
    }
    CrepeSlam* slam = nullptr;
};

TEST_F(Slam, ItKillsAsManyFruitsAsLayersWereBroken) {
    struct Case { int full; double partial, damage; int level; double hp; const char* why; };
    const Case cases[] = {
        {2, 0, 60, 0, 40, "the fruit stands it"},
        {1, 0, 250, 1, 250, "what is left over hurts the next one"},
        {0, 0.5, 5000, 0, 1, "an unfinished layer kills nobody"},
        {2, 0, 1e6, 2, 0.16, "the third one keeps a sliver of each blow"},
    };
    for (const Case& c : cases) {
        run.level->SetLevel(0);
        Return(c.full, c.partial, c.damage);
        EXPECT_TRUE(CrepeSlam::Running()) << c.why;
        Play(1.2);
        EXPECT_EQ(run.level->LevelIndex(), 0) << "not before it bursts";
        Play(4);
        EXPECT_FALSE(CrepeSlam::Running()) << c.why;
        EXPECT_EQ(run.level->LevelIndex(), c.level) << c.why;
        EXPECT_NEAR(run.level->CurrentHp(), c.hp, 0.001) << c.why;
    }
}

TEST_F(Slam, WithoutCrepeThereIsNone) {
    Return(0, 0.02, 100);
    EXPECT_FALSE(CrepeSlam::Running());
    Return(3, 0, 0);
    EXPECT_FALSE(CrepeSlam::Running());
}

TEST_F(Slam, ItWaitsForAFruitThatCannotBeHurt) {
    run.level->damageLocked = true;
    Return(1, 0, 60);
    Play(5);
    EXPECT_TRUE(CrepeSlam::Running());
    TimeDirector::Pause(node);
    for (int i = 0; i < 20; ++i) Frame::Step(1);
    TimeDirector::Resume(node);
    Play(0.1);
    run.level->damageLocked = false;
    Play(0.1);
    EXPECT_EQ(run.level->CurrentHp(), 40);
    EXPECT_FALSE(CrepeSlam::Running());
}

TEST_F(Slam, AllOfItLandsAtOnceWhenTheSceneEnds) {
    Return(1, 0, 250);
    slam->LandNow();
    EXPECT_FALSE(CrepeSlam::Running());
    EXPECT_EQ(run.level->LevelIndex(), 1);
    EXPECT_NEAR(run.level->CurrentHp(), 250, 0.001);

    // A save counts it while the player is still inside, and leaves a sliver of a fruit that will fall.
    for (const bool falls : {true, false}) {
        run.level->SetLevel(falls ? 0 : 5);
        Enter();
        HitFor(0.5, 10);
        const double before = run.level->ProgressHp(), expected = CrepeDimension::AfterTheSlam(before);
        EXPECT_LT(expected, before);
        CrepeDimension::EndNow();
        EXPECT_FALSE(CrepeDimension::Active() || CrepeSlam::Running());
        EXPECT_EQ(run.level->LevelIndex(), falls ? 1 : 5);
        EXPECT_NEAR(expected, falls ? before / 100 : run.level->CurrentHp(), 0.001);
    }
}

TEST_F(Slam, ANewRunStopsIt) {
    Rect place;
    Return(1, 0, 60);
    EXPECT_TRUE(CrepeSlam::KeepOut(place) && place.Contains({0, 0.5f}));
    run.ascension->Ascend();
    EXPECT_FALSE(CrepeSlam::Running() || CrepeSlam::KeepOut(place));
}

TEST_F(Slam, TheWholeWayFromThePortalToTheBlow) {
    Enter();
    HitFor(0.5, 10);
    Play(5);
    ASSERT_TRUE(CrepeSlam::Running() && !CrepeDimension::Active());
    EXPECT_EQ(run.level->CurrentHp(), 100);
    Play(5);
    EXPECT_FALSE(CrepeSlam::Running());
    EXPECT_TRUE(run.level->CurrentHp() < 100 || run.level->LevelIndex() > 0);
}

TEST_F(Slam, ShakesNothingForThoseWhoAskedForRest) {
    const auto shaken = [&](int motion) {
        GameSettings::SetMotion(motion);
        Return(5, 0.5, 60);
        float most = 0;
        for (; CrepeSlam::Running(); Frame::Step(FrameSeconds)) most = std::max(most, std::abs(CrepeSlam::BarKick().y));
        return most;
    };
    EXPECT_GT(shaken(0), 6);
    EXPECT_EQ(shaken(2), 0);
    GameSettings::SetMotion(0);
}

} // namespace
} // namespace Marrowvane
