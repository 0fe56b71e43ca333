// The jar that drifts over the field, and the sweet seconds after it is caught.

#include "tests/bonus/MouseField.h"

#include "bonus/HotTime.h"
#include "platform/TimeDirector.h"

namespace Marrowvane {
namespace {

class Honey : public MouseField {
protected:
    void SetUp() override {
        MouseField::SetUp();
        honey = node->Add<HotTime>();
        honey->durationSeconds = 5, honey->goldMultiplier = 2, honey->damageMultiplier = 1.5;
        Play(FrameSeconds);
    }
    void WaitForJar(double most = 61) {
        for (const double end = Time::Now() + most; !honey->JarOut() && Time::Now() < end;) Frame::Step(FrameSeconds);
    }
    void Catch() {
        while (honey->JarPosition().SqrLength() > 9) Frame::Step(FrameSeconds);  // until it is well on the field
        PointAt(honey->JarPosition());
        Frame::Step(FrameSeconds);
    }

    HotTime* honey = nullptr;
};

TEST_F(Honey, WhoPassesOverTheJarGetsSweetSeconds) {
    Play(32.9);
    EXPECT_FALSE(honey->JarOut());
    WaitForJar(28);
    ASSERT_TRUE(honey->JarOut());
    EXPECT_EQ(HotTime::GoldMultiplier(), 1);

    Catch();
    EXPECT_FALSE(honey->JarOut());
    ASSERT_TRUE(HotTime::Active());
    EXPECT_EQ(HotTime::GoldMultiplier(), 2);
    EXPECT_EQ(HotTime::DamageMultiplier(), 1.5);
    Play(2.5);
    EXPECT_NEAR(HotTime::Remaining(), 0.5f, 0.01f);
    Play(2.6);
    EXPECT_FALSE(HotTime::Active());
    EXPECT_EQ(HotTime::DamageMultiplier(), 1);
    EXPECT_EQ(HotTime::Remaining(), 0);
}

TEST_F(Honey, AMissedJarLeavesTheFieldOnTheOtherSide) {
    WaitForJar();
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    EXPECT_FALSE(field.Contains(honey->JarPosition()));
    bool crossed = false;
    Vec2 last;
    for (int i = 0; i < 1800 && honey->JarOut(); ++i) {
        crossed |= field.Contains(last = honey->JarPosition());
        Frame::Step(FrameSeconds);
    }
    EXPECT_TRUE(crossed);
    EXPECT_FALSE(honey->JarOut());
    EXPECT_FALSE(field.Contains(last));
    EXPECT_FALSE(HotTime::Active());
}

TEST_F(Honey, ABoonsJarComesAtOnceButNotOverAPause) {
    TimeDirector::Pause(node);
    honey->RequestJarNow();
    Frame::Step(FrameSeconds);
    EXPECT_TRUE(honey->BoonRequestQueued() && !honey->JarOut());
    TimeDirector::Resume(node);
    Play(2 * FrameSeconds);
    EXPECT_TRUE(!honey->BoonRequestQueued() && honey->JarOut());

    honey->RequestJarNow();
    AscensionSystem::OnRunReset();
    Play(FrameSeconds);
    EXPECT_TRUE(!honey->BoonRequestQueued() && !honey->JarOut());
}

TEST_F(Honey, TheGardenReservesAJar) {
    Vec2 at;
    ASSERT_TRUE(honey->TryReserveGardenJar(99, at));
    EXPECT_NEAR(at.x, PlayfieldBounds::LeftWorldLimit() + 19 / 36.f, 0.02f);
    EXPECT_NEAR(at.y, PlayfieldBounds::TopWorldLimit() - 1, 0.02f);
    Play(1.4);
    EXPECT_FALSE(honey->JarOut());
    Play(0.2);  // its drop never came
    ASSERT_TRUE(honey->JarOut());
    EXPECT_FALSE(honey->TryReserveGardenJar(0, at));
    EXPECT_EQ(at, Vec2());

    // One that is queued waits until honey time is a minute past.
    Catch();
    ASSERT_TRUE(HotTime::Active());
    honey->spawnIntervalSeconds = {1000, 1000};
    honey->ClearNow();
    honey->QueueGardenJar();
    Play(59);
    EXPECT_FALSE(honey->JarOut());
    Play(1.1);
    EXPECT_TRUE(honey->JarOut());
}

} // namespace
} // namespace Marrowvane
