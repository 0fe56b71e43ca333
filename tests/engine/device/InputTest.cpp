/*
 * Queues raw events through Input::Feed, runs one frame, and checks what Input reports for that
 * frame. Tests on Phone treat the mouse button as a finger, so touches and mouse state are checked
 * against each other; tests on Desktop expect a real pointer and no touches. The fixture swaps the
 * shared device profile before each test and puts the phone's back afterwards. Events fed between
 * two steps are reported together, so where a test places Step() decides what it proves.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class InputTest : public testing::TestWithParam<DeviceForm> {
protected:
    void SetUp() override {
        Device::Install();
        Device::EditProfile() = DeviceProfile::Of(GetParam());
        // Runs a frame with the new profile before the test feeds its first event.
        Frame::Step(0.02);
    }
    void TearDown() override { Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone); }
    static void Step() { Frame::Step(0.02); }
};
// Two types without members let each suite have its own list of forms: a test on Phone runs for
// phone and tablet, one on Desktop runs once.
struct Phone : InputTest {};
struct Desktop : InputTest {};
INSTANTIATE_TEST_SUITE_P(, Phone, testing::Values(DeviceForm::Phone, DeviceForm::Tablet));
INSTANTIATE_TEST_SUITE_P(, Desktop, testing::Values(DeviceForm::Desktop));

} // namespace

TEST_P(Phone, TheMouseIsAFinger) {
    Input::Feed::MoveMouse({300, 200});
    Step();
    EXPECT_TRUE(Input::Touches().empty()) << "an arrow that only hovers is no input";
    EXPECT_EQ(Input::MousePosition(), Vec2());

    Input::Feed::Button(0, true);
    Step();
    ASSERT_EQ(Input::Touches().size(), 1u);
    // Kept for the end of the test, where a second press must get a higher id and not take this
    // one over.
    const int first = Input::Touches()[0].id;
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
    EXPECT_TRUE(Input::MouseDown() && Input::MouseHeld());
    EXPECT_EQ(Input::MousePosition(), Vec2(300, 200));

    // Nothing is fed before this step: a finger that rests must still be listed, as Stationary.
    Step();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Stationary);
    Input::Feed::MoveMouse({310, 200});
    Step();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Moved);
    Input::Feed::Button(0, false);
    Step();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
    EXPECT_TRUE(Input::MouseUp() && !Input::MouseHeld() && !Input::MouseCancelled());
    // The button is up, so this is hovering again and (900, 900) must not reach MousePosition().
    Input::Feed::MoveMouse({900, 900});
    Step();
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_EQ(Input::MousePosition(), Vec2(310, 200)) << "between touches the place stays";

    Input::Feed::Button(0, true);
    Step();
    EXPECT_GT(Input::Touches()[0].id, first);
}

TEST_P(Phone, ATapBetweenTwoFramesIsReportedOnce) {
    // Begin and end arrive before the same step, so a single frame has to carry both. The touch
    // shows up as Ended without ever being seen as Began, and the mouse reports down and up
    // together but not held.
    const int id = Input::Feed::TouchBegin({50, 60});
    Input::Feed::TouchEnd(id);
    Step();
    ASSERT_EQ(Input::Touches().size(), 1u);
    const Touch& tap = Input::Touches()[0];
    EXPECT_EQ(tap.id, id);
    EXPECT_EQ(tap.phase, TouchPhase::Ended);
    EXPECT_EQ(tap.start, Vec2(50, 60));
    EXPECT_TRUE(Input::MouseDown() && Input::MouseUp() && !Input::MouseHeld());
    Step();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_P(Phone, TenFingersWithAllTheirSamples) {
    // One more than the ten in the name, so a fixed table of ten would show.
    int ids[11];
    for (int i = 0; i < 11; ++i) ids[i] = Input::Feed::TouchBegin({float(i) * 100, 10});
    Step();
    ASSERT_EQ(Input::Touches().size(), 11u);

    // The samples lie 4 ms apart, four of them before one step, and must all be kept with their
    // own times instead of being merged into the last position.
    const double from = Time::Real();
    for (int sample = 1; sample <= 4; ++sample)
        for (int i = 0; i < 11; ++i) Input::Feed::TouchMove(ids[i], {float(i) * 100, 10 + float(sample)}, from + sample * 0.004);
    Step();
    for (int i = 0; i < 11; ++i) {
        const Touch& touch = Input::Touches()[std::size_t(i)];
        EXPECT_EQ(touch.id, ids[i]);
        EXPECT_EQ(touch.start, Vec2(float(i) * 100, 10));
        ASSERT_EQ(touch.samples.size(), 4u);
        for (int k = 0; k < 4; ++k) {  // newest first
            // Sample s was fed with y = 10 + s. So k = 0 is sample 4 with y 14 at from + 0.016,
            // and k = 3 is sample 1 with y 11 at from + 0.004.
            EXPECT_EQ(touch.samples[std::size_t(k)].position, Vec2(float(i) * 100, 14 - float(k)));
            EXPECT_NEAR(touch.samples[std::size_t(k)].time, from + (4 - k) * 0.004, 1e-9);
        }
        EXPECT_EQ(touch.position, touch.samples[0].position);
    }
}

TEST_P(Phone, LosingTheFocusCancelsFingersOnce) {
    Input::Feed::MoveMouse({10, 10});
    Input::Feed::Button(0, true);
    // One finger comes from the mouse button and one from the touch screen; the loss of focus has
    // to cancel both kinds.
    const int second = Input::Feed::TouchBegin({500, 500});
    Step();
    Input::Feed::Focus(false);
    Step();
    ASSERT_EQ(Input::Touches().size(), 2u);
    for (const Touch& touch : Input::Touches()) EXPECT_EQ(touch.phase, TouchPhase::Cancelled);
    // A cancelled press counts as MouseUp too, so whoever acts on a release has to ask
    // MouseCancelled() as well.
    EXPECT_TRUE(Input::MouseUp() && Input::MouseCancelled());
    EXPECT_FALSE(Application::HasFocus());

    // What the system still says of them is late.
    Input::Feed::Button(0, false);
    Input::Feed::TouchEnd(second);
    Input::Feed::Focus(true);
    // Both fingers were already reported as Cancelled, so their real releases must not end them a
    // second time.
    Step();
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(Input::MouseUp());
}

TEST_P(Phone, ShiftMirrorsTheFingerForAPinch) {
    // The last pixel in both directions. A finger and its mirror image add up to it: on a screen
    // of 2400 by 1080 it is (2399, 1079), and the mouse at (100, 100) puts the second finger at
    // (2299, 979).
    const Vec2 far = Screen::Size() - Vec2{1, 1};
    Input::Feed::MoveMouse({100, 100});
    Input::Feed::Press(Key::LeftShift, true);
    Input::Feed::Button(0, true);
    Step();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[1].position, far - Vec2(100, 100));
    Input::Feed::MoveMouse({120, 130});
    Step();
    EXPECT_EQ(Input::Touches()[1].position, far - Vec2(120, 130));
    // The button stays down, so letting go of Shift ends the mirrored finger alone and the first
    // one rests.
    Input::Feed::Press(Key::LeftShift, false);
    Step();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Stationary);
    EXPECT_EQ(Input::Touches()[1].phase, TouchPhase::Ended);
}

TEST_P(Desktop, MouseKeysAndWheel) {
    Input::Feed::MoveMouse({40, 50});
    Input::Feed::Button(1, true);
    // Wheel steps of one frame add up, hence the 2 below.
    Input::Feed::Wheel(1);
    Input::Feed::Wheel(1);
    Input::Feed::Press(Key::Escape, true);
    Input::Feed::Type("체");
    Step();
    EXPECT_EQ(Input::MousePosition(), Vec2(40, 50));
    EXPECT_TRUE(Input::MouseDown(1) && Input::MouseHeld(1) && !Input::MouseHeld(0));
    EXPECT_EQ(Input::Wheel(), 2);
    EXPECT_TRUE(Input::Down(Key::Escape) && Input::Held(Key::Escape) && Input::AnyKeyDown() && Input::AnyHeld());
    EXPECT_EQ(Input::TypedText(), "체");
    EXPECT_TRUE(Input::Touches().empty());

    // The third argument marks a repeat by the keyboard. It must not count as a new press, so
    // Down() stays false and DownOrRepeated() alone tells of it.
    Input::Feed::Press(Key::Escape, true, true);
    Step();
    EXPECT_FALSE(Input::Down(Key::Escape) || Input::MouseDown(1) || Input::AnyKeyDown());
    EXPECT_TRUE(Input::DownOrRepeated(Key::Escape));
    EXPECT_EQ(Input::Wheel(), 0);
    EXPECT_EQ(Input::TypedText(), "");

    // Without focus no release would have to arrive any more, so held buttons and keys are let go
    // here, the button marked as cancelled.
    Input::Feed::Focus(false);
    Step();
    EXPECT_TRUE(Input::MouseUp(1) && Input::MouseCancelled(1));
    EXPECT_FALSE(Input::AnyHeld());
}

TEST_P(Desktop, AMouseThatLeftPointsAtNothing) {
    Input::Feed::MoveMouse({40, 50});
    Input::Feed::MouseLeaves();
    Step();
    EXPECT_TRUE(Input::MouseGone());
    // The rectangle reaches from -500 to 8500 both ways. The place of a mouse that is gone lies
    // outside it, so a plain hit test fails without asking MouseGone().
    EXPECT_FALSE(Rect(-500, -500, 9000, 9000).Contains(Input::MousePosition()));
    Input::Feed::MoveMouse({60, 0});
    Step();
    EXPECT_FALSE(Input::MouseGone());
    EXPECT_EQ(Input::MousePosition(), Vec2(60, 0));

    // What it carried out of the window is let go there.
    Input::Feed::Button(0, true);
    Step();
    Input::Feed::MoveMouse({60, -200});
    Input::Feed::Button(0, false);
    // The release and the leaving fall into one frame. The release has to be reported first, with
    // the place where it happened; MouseGone() follows one step later, though nothing more is fed.
    Input::Feed::MouseLeaves();
    Step();
    EXPECT_TRUE(Input::MouseUp());
    EXPECT_EQ(Input::MousePosition(), Vec2(60, -200));
    Step();
    EXPECT_TRUE(Input::MouseGone());
}

// Letters are found in lower case too, "F" isn't mistaken for the start of "F12", and an unknown
// name gives Key::None.
TEST(Keys, HaveNames) {
    EXPECT_EQ(KeyByName("Escape"), Key::Escape);
    EXPECT_EQ(KeyByName("h"), Key::H);
    EXPECT_EQ(KeyByName("4"), Key::Digit4);
    EXPECT_EQ(KeyByName("F12"), Key::F12);
    EXPECT_EQ(KeyByName("F"), Key::F);
    EXPECT_EQ(KeyByName("Esc"), Key::None);
}
