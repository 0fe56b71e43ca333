/*
 * Runs coroutines of a component frame by frame and checks the exact order of what they do.
 * Routines, updates and guards all add lines to one global list, which a test takes with Heard()
 * and compares. A routine starts at once and runs to its first wait; after that Frame::Step
 * resumes it, between Update and LateUpdate or, for EndOfFrame, after both. The other tests cover
 * errors, the ways a routine can be ended, and when its variables are destroyed.
 */
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::vector<std::string> heard;
// Hands over the lines and leaves the list empty, so each check sees just what came since the one
// before.
std::vector<std::string> Heard() { return std::exchange(heard, {}); }
using Lines = std::vector<std::string>;

// Says when the variables of a routine go.
struct Guard {
    const char* text;
    ~Guard() { heard.push_back(text); }
};

class Actor final : public Component {
public:
    bool open = false;

    Routine Steps() {
        heard.push_back("begins");
        co_await NextFrame();
        heard.push_back("next frame");
        co_await Seconds(0.5);
        heard.push_back("half a second");
        co_await Until([this] { return open; });
        heard.push_back("open");
        co_await Until([] { return false; }, 0.3);
        heard.push_back("gave up");
        co_await EndOfFrame();
        heard.push_back("end of frame");
    }
    // The first failure is caught here. The second isn't, so it ends the routine, and its guard
    // speaks on the way out.
    Routine Outer() {
        Guard guard{"outer goes"};
        heard.push_back("outer");
        co_await Inner();
        heard.push_back("outer goes on");
        try {
            co_await Failing();
        } catch (const std::exception& error) {
            heard.push_back(error.what());
        }
        co_await Failing();
        heard.push_back("never");
    }
    Routine Inner() {
        Guard guard{"inner goes"};
        heard.push_back("inner");
        co_await NextFrame();
        heard.push_back("inner goes on");
    }
    Routine Failing() {
        co_await NextFrame();
        throw std::runtime_error("fails");
    }
    Routine EndsItself() {
        Guard guard{"gone"};
        co_await NextFrame();
        // This ends the routine while it is running. It still goes on to its next co_await, so its
        // variables have to last until then.
        GetNode().SetActive(false);
        heard.push_back("still here");
        co_await NextFrame();
        heard.push_back("never");
    }
    Routine EndsInItsCondition() {
        const std::string stillThere = "the condition's own memory";
        Guard guard{"gone"};
        const auto ends = [this, stillThere] {
            GetNode().SetActive(false);
            // Reads the captured text after the routine was ended, so the condition has to stay
            // alive until its own call returns.
            heard.push_back(stillThere);
            return true;
        };
        co_await Until(ends);
        heard.push_back("never");
    }
    void Update() override { heard.push_back("update"); }
    void LateUpdate() override { heard.push_back("late"); }
};

class Routines : public testing::Test {
protected:
    // The list outlives each test, so lines from an earlier one could still be in it.
    void SetUp() override { heard.clear(); }
    // Becomes empty once the component is destroyed, which the test of the endings relies on.
    Ref<Actor> actor = Node::Create("x")->Add<Actor>();
};

} // namespace

TEST_F(Routines, ResumeBetweenTheUpdatesWhenTheirWaitIsOver) {
    const RoutineHandle handle = actor->StartRoutine(actor->Steps());
    EXPECT_EQ(Heard(), (Lines{"begins"}));
    Frame::Step(0.25);
    EXPECT_EQ(Heard(), (Lines{"update", "next frame", "late"}));
    // No game time passes in this frame, and the 10 doesn't count for Seconds. The two quarters
    // after it make up the half second.
    Frame::Step(0.0, 10);
    Frame::Step(0.25);
    Frame::Step(0.25);
    EXPECT_EQ(Heard(), (Lines{"update", "late", "update", "late", "update", "half a second", "late"}));
    actor->open = true;
    Frame::Step(0.25);
    EXPECT_EQ(Heard(), (Lines{"update", "open", "late"}));
    // 0.25 is still short of the 0.3 allowed, so the wait gives up one frame later. EndOfFrame
    // then resumes in that same frame, after the late updates.
    Frame::Step(0.25);
    EXPECT_TRUE(handle.Running());
    Frame::Step(0.25);
    EXPECT_EQ(Heard(), (Lines{"update", "late", "update", "gave up", "late", "end of frame"}));
    EXPECT_FALSE(handle.Running());
}

TEST_F(Routines, WaitForOthersAndTakeOverTheirErrors) {
    Log::Capture log;
    actor->StartRoutine(actor->Outer());
    EXPECT_EQ(Heard(), (Lines{"outer", "inner"}));
    // Inner ends in the first frame, the caught failure comes in the second and the uncaught one
    // in the third. The fourth shows that nothing follows.
    for (int i = 0; i < 4; ++i) Frame::Step(0.1);
    auto lines = Heard();
    std::erase_if(lines, [](const auto& line) { return line == "update" || line == "late"; });
    EXPECT_EQ(lines, (Lines{"inner goes on", "inner goes", "outer goes on", "fails", "outer goes"}));
    EXPECT_TRUE(log.Has("fails"));
}

TEST_F(Routines, EndWithTheirOwnerItsNodeOrTheirHandle) {
    // Destroying stands last, as no actor is left afterwards to start another routine. However the
    // end comes, the inner routine must go before the outer one that waits for it.
    const std::function<void(RoutineHandle)> endings[] = {
        [&](RoutineHandle handle) { actor->StopRoutine(handle); },
        [&](RoutineHandle) { actor->GetNode().SetActive(false); },
        [&](RoutineHandle) { Destroy(&actor->GetNode()); Frame::Step(0.1); },
    };
    for (const auto& end : endings) {
        const RoutineHandle handle = actor->StartRoutine(actor->Outer());
        Heard();
        end(handle);
        EXPECT_FALSE(handle.Running());
        auto lines = Heard();
        std::erase_if(lines, [](const auto& line) { return line == "update" || line == "late"; });
        EXPECT_EQ(lines, (Lines{"inner goes", "outer goes"}));
        // The second ending switched the node off, and the third needs it on again.
        if (actor) actor->GetNode().SetActive(true);
    }
}

TEST_F(Routines, MayEndThemselvesWhileTheyRun) {
    actor->StartRoutine(actor->EndsItself());
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    // The node is off before the late updates of the first frame, so there is no "late", and the
    // later frames add no update.
    EXPECT_EQ(Heard(), (Lines{"update", "still here", "gone"}));

    actor->GetNode().SetActive(true);
    actor->StartRoutine(actor->EndsInItsCondition());
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    // The update comes first, so the condition is asked in the next frame and not when the wait
    // begins. It returns true, yet the ended routine doesn't go on.
    EXPECT_EQ(Heard(), (Lines{"update", "the condition's own memory", "gone"}));
}

TEST_F(Routines, LetGoOfWhatTheirConditionsHeld) {
    const auto held = std::make_shared<bool>(false);
    struct Waiting {
        static Routine For(std::shared_ptr<bool> flag) {
            // The parameter and this capture each hold a share of the flag, besides any copy the
            // wait makes.
            const auto set = [flag] { return *flag; };
            co_await Until(set);
        }
    };
    actor->StartRoutine(Waiting::For(held));
    Frame::Step(0.1);
    *held = true;
    Frame::Step(0.1);
    // A count of 1 means that held is the sole owner left, so the finished routine and its
    // condition have let go of their shares.
    EXPECT_EQ(held.use_count(), 1);
}
