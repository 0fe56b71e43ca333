/*
 * Feeds made-up touches to TouchTracker and checks which fingers become brushes, which count as
 * taps and what path each leaves. The fixture's Frame() wraps its reports in BeginFrame() and
 * EndFrame() and remembers where and when each finger began, so a test states only a number, a
 * phase and a place. Its clock moves by 0.05 seconds a frame, and a test may push it further to
 * make a press longer. Taps and paths are read right after the frame that made them.
 */
#include "input/TouchTracker.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// The device of these cases: the left part of its screen is a button.
class Fingers : public testing::Test {
protected:
    struct Report { int id; TouchPhase phase; Vec2 at; };
    void Frame(std::initializer_list<Report> reports) {
        clock += 0.05;
        tracker.BeginFrame();
        for (const Report& report : reports) {
            Touch touch{report.id, report.phase, report.at};
            if (report.phase == TouchPhase::Began) starts[report.id] = {report.at, clock};
            touch.start = starts[report.id].position;
            touch.startTime = starts[report.id].time;
            touch.time = clock;
            touch.samples = {{report.at, clock}};
            // The button is judged by where the touch began and not by where it is now, so a
            // finger that slides off the button still belongs to it.
            tracker.Feed(touch, {}, [](const Touch& touch) { return touch.start.x < 0; });
        }
        tracker.EndFrame();
    }
    std::vector<int> Brushes() const {
        std::vector<int> ids;
        for (const auto& finger : tracker.Fingers())
            if (finger.brush) ids.push_back(finger.id);
        return ids;
    }
    using Ids = std::vector<int>;
    using enum TouchPhase;

    TouchTracker tracker;
    std::map<int, TouchSample> starts;
    double clock = 0;
};

TEST_F(Fingers, BrushesAreChosenOnceAndNeverOnAButton) {
    Frame({{1, Began, {-5, 0}}, {2, Began, {10, 0}}, {3, Began, {20, 0}}, {4, Began, {30, 0}}});
    // Finger 1 began on the button and two brushes are the limit here, so 2 and 3 are taken and 4
    // is left out.
    EXPECT_EQ(Brushes(), (Ids{2, 3}));
    Frame({{1, Moved, {50, 0}}, {2, Ended, {10, 0}}, {3, Moved, {25, 0}}, {4, Moved, {35, 0}}});
    // Finger 2 has lifted in the frame before. Neither 4, which has waited, nor 1, now far from
    // the button, may take its place; finger 5 gets it by beginning.
    Frame({{1, Moved, {55, 0}}, {3, Moved, {26, 0}}, {4, Moved, {36, 0}}});
    EXPECT_EQ(Brushes(), (Ids{3})) << "a free place is for new fingers";
    Frame({{1, Moved, {55, 0}}, {3, Moved, {26, 0}}, {4, Moved, {36, 0}}, {5, Began, {40, 0}}});
    EXPECT_EQ(Brushes(), (Ids{3, 5}));
}

TEST_F(Fingers, TapsAreShortAndStill) {
    struct Case { const char* what; double seconds; float moved; TouchPhase end; bool tap; } cases[] = {
        {"a tap", 0.2, 10, Ended, true}, {"too long", 0.4, 0, Ended, false}, {"too far", 0.1, 40, Ended, false}, {"taken away", 0.1, 0, Cancelled, false}};
    int id = 1;
    for (const Case& c : cases) {
        Frame({{id, Began, {5, 5}}});
        Frame({{id, Moved, {5 + c.moved, 5}}});
        // The frames around this line add 0.05 each, so the press lasts c.seconds in all: for 0.2
        // it is 0.05 + 0.1 + 0.05.
        clock += c.seconds - 0.1;
        // The finger lifts where it began, even in the case that went 40 away. What counts is how
        // far it has been, not where it ends.
        Frame({{id++, c.end, {5, 5}}});
        ASSERT_EQ(tracker.Taps().size(), c.tap ? 1u : 0u) << c.what;
        if (c.tap) {
            EXPECT_EQ(tracker.Taps()[0].at, Vec2(5, 5));
        }
    }
    Frame({});
    EXPECT_TRUE(tracker.Fingers().empty());
}

TEST_F(Fingers, AWayGoesOnWhereItStopped) {
    Frame({{1, Began, {0, 0}}});
    Frame({{1, Moved, {10, 0}}});
    Frame({{1, Moved, {20, 0}}});
    // The path starts with the end of the last frame's, so no gap is left between 10 and 20.
    EXPECT_EQ(tracker.Path(), (std::vector<Vec2>{{10, 0}, {20, 0}}));
    // Across a button it is lost and begins anew.
    tracker.SetResting(0, true);
    EXPECT_EQ(tracker.Fingers()[0].pathCount, 0);
    // Only the new point is there. A line from 20 to 90 would brush over what lies between, which
    // is the button's.
    Frame({{1, Moved, {90, 0}}});
    EXPECT_EQ(tracker.Path(), (std::vector<Vec2>{{90, 0}}));
}

TEST_F(Fingers, WhoCameTooMuchOrAtTheWrongTimeMeansNothing) {
    // An eleventh finger stays one when another lifts.
    tracker.brushLimit = 10;
    tracker.BeginFrame();
    const auto onField = [](const Touch&) { return false; };
    for (int id = 1; id <= 11; ++id) tracker.Feed({id, Began, {float(id), 0}}, {}, onField);
    tracker.EndFrame();
    EXPECT_EQ(tracker.Fingers().size(), 10u);
    // Finger 1 is missing from the reports, which counts as gone. Finger 11 is reported as moving,
    // and without a new beginning it isn't let in, so nine remain. The second frame gives the lost
    // finger time to leave the list.
    for (int frame = 0; frame < 2; ++frame) {
        tracker.BeginFrame();
        for (int id = 2; id <= 11; ++id) tracker.Feed({id, Moved, {float(id), 0}}, {}, onField);
        tracker.EndFrame();
    }
    EXPECT_EQ(tracker.Fingers().size(), 9u);
    EXPECT_FALSE(tracker.Find(11));

    // Fingers held while the player looked elsewhere count again only as new ones.
    tracker.Clear();
    Frame({{2, Moved, {5, 0}}});
    EXPECT_TRUE(tracker.Fingers().empty());
    Frame({{2, Ended, {5, 0}}});
    EXPECT_TRUE(tracker.Taps().empty());
    Frame({{3, Began, {5, 0}}});
    EXPECT_TRUE(tracker.Find(3)) << "its lift was never reported, and its number came back";
}

} // namespace
} // namespace Marrowvane
