/*
 * Checks who may stop or slow game time, and how the measured intensity follows the landings. A
 * pause belongs to an owner, so the fixture makes two components to hold one each. Hitstops lower
 * Time::Scale for a moment and give way to a pause. Time moves only by Frame::Step, and the gap
 * between Time::Real and Time::Now shows how much a hitstop took.
 */
#include "engine/core/Frame.h"
#include "platform/IntensityDirector.h"
#include "platform/TimeDirector.h"

#include <gtest/gtest.h>

using namespace Marrowvane;

namespace {

class Owner final : public Component {};

class Clock : public testing::Test {
protected:
    Owner* a = nullptr;
    Owner* b = nullptr;
    void SetUp() override {
        TimeDirector::Boot();
        a = Node::Create("a")->Add<Owner>();
        b = Node::Create("b")->Add<Owner>();
    }
};

} // namespace

TEST_F(Clock, StandsAsLongAsAnyoneHoldsIt) {
    TimeDirector::Pause(a);
    // Holding twice counts once: a single Resume frees a, and only b still stops the clock. A
    // Resume too many does no harm either.
    TimeDirector::Pause(a);
    TimeDirector::Pause(b);
    TimeDirector::Resume(a);
    EXPECT_TRUE(TimeDirector::IsPaused());
    EXPECT_EQ(Time::Scale(), 0);
    TimeDirector::Resume(b);
    TimeDirector::Resume(b);
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Clock, GoesOnWhenItsHolderIsDestroyed) {
    TimeDirector::Pause(a);
    Destroy(a);
    // The hold of a destroyed owner is gone after the next frame, without any Resume.
    Frame::Step(0.02);
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Clock, OnlyADeeperHitstopReplacesOne) {
    Node::Create("meter")->Add<IntensityDirector>();
    TimeDirector::Hitstop(0.1f, 0.2f);
    TimeDirector::Hitstop(0.5f, 0.3f);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f);
    // The deeper hitstop brings its own length: 0.02 seconds are over after a step of 0.03, though
    // the first one asked for 0.1.
    TimeDirector::Hitstop(0.02f, 0.05f);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.05f);
    Frame::Step(0.03);
    EXPECT_EQ(Time::Scale(), 1) << "the shorter time counts too";

    // The scale is bounded on both sides: 0 becomes 0.01, so time never quite stands, and 5
    // becomes 1.
    TimeDirector::Hitstop(0.1f, 0);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.01f);
    TimeDirector::Pause(a);
    TimeDirector::Resume(a);
    EXPECT_EQ(Time::Scale(), 1) << "a pause ends it";
    TimeDirector::Hitstop(0.1f, 5);
    EXPECT_TRUE(TimeDirector::IsHitstopping());
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Clock, AHitstopTakesAsMuchTimeOfSlowFrames) {
    Node::Create("meter")->Add<IntensityDirector>();
    for (const double frames : {60, 120, 30, 20, 12}) {
        Frame::Step(1 / frames);
        TimeDirector::Hitstop(0.045f, 0.2f);
        const double lost = Time::Real() - Time::Now();
        for (int frame = 0; frame < 12; ++frame) Frame::Step(1 / frames);
        // At 60 frames a second, 0.045 seconds fill three whole frames, which is 0.05. A scale of
        // 0.2 takes 0.8 of that, so 0.04 seconds are lost, and the same must hold at 12 frames,
        // where one frame alone lasts 0.083.
        EXPECT_NEAR(Time::Real() - Time::Now() - lost, 0.8 * 3 / 60, 1e-4) << frames << " a second";
    }
}

TEST_F(Clock, IntensityFollowsTheLandings) {
    Node::Create("meter")->Add<IntensityDirector>();
    const struct { int framesForOne; float density, tolerance; } cases[] = {{3, 0.53f, 0.02f}, {60, 0, 0}};  // 20 and 1 a second
    for (const auto& c : cases) {
        // 300 frames are five seconds, enough for the density to settle before it is read.
        for (int frame = 0; frame < 300; ++frame) {
            if (frame % c.framesForOne == 0) IntensityDirector::ReportLanding();
            Frame::Step(1.0 / 60);
        }
        EXPECT_NEAR(IntensityDirector::Density(), c.density, c.tolerance);
    }
    for (int i = 0; i < 1000; ++i) IntensityDirector::ReportLanding();
    Frame::Step(0.1);
    EXPECT_GT(IntensityDirector::Density(), 0.5f);
    Frame::Step(3 * 24 * 3600.0);  // a closed laptop
    Frame::Step(0.1);
    EXPECT_EQ(IntensityDirector::Density(), 0);
    EXPECT_GT(IntensityDirector::SecondsSinceKill(), 1000);
}
