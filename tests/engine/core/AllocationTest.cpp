// An ordinary frame takes no memory.

#include "engine/core/Event.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "tests/CountAllocations.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Does a bit of everything a frame usually does, so that an allocation in any of these paths shows
// up in the count.
class Busy final : public Component {
public:
    Event<int> event;
    Ref<Node> toggled;
    int heard = 0;
    void Hear(int by) { heard += by; }
    Routine Forever() {
        // The coroutine is created once and then only resumed, so its own state is paid for before
        // counting starts.
        for (;;) co_await NextFrame();
    }
    void Created() override {
        event.Add(this, &Busy::Hear);
        toggled = Node::Create("Toggled", &GetNode());
        toggled->Add<Busy2>();
        StartRoutine(Forever());
    }
    void Update() override {
        event(1);
        GetNode().SetLocalPosition({float(heard), 0});
        toggled->SetActive(heard % 2);
        toggled->ToWorld();
        // The instance that FindFirst returns skips this increment, so its count grows by one a
        // frame and its child flips between active and inactive.
        if (FindFirst<Busy>() != this && InParents() == nullptr) ++heard;
    }
    void LateUpdate() override { toggled->SetLocalAngle(float(heard)); }

private:
    struct Busy2 : Component {
        void Update() override {}
    };
    Busy* InParents() const { return GetNode().InParents<Busy>(); }
};

} // namespace

TEST(Frames, AnOrdinaryOneTakesNoMemory) {
    for (int i = 0; i < 10; ++i) Node::Create("x")->Add<Busy>();
    // Setup and first-time growth must happen before the baseline is read.
    for (int i = 0; i < 5; ++i) Frame::Step(0.01);
    const int before = allocations;
    for (int i = 0; i < 10; ++i) Frame::Step(0.01);
    EXPECT_EQ(allocations - before, 0);
}
