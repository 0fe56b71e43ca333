/*
 * Checks who hears an event when listeners are added, removed, destroyed, missing or throwing.
 * Each listener sums the values it receives and may then run an action, through which a test
 * changes or raises the event in the middle of a raise.
 */
#include "engine/core/Event.h"
#include "engine/core/Node.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Listener final : public Component {
public:
    int heard = 0;
    std::function<void()> then;
    void Hear(int by) {
        heard += by;
        if (then) then();
    }
};

Listener* Make() { return Node::Create("x")->Add<Listener>(); }

} // namespace

TEST(Events, ARaiseWorksOnASnapshot) {
    Event<int> event;
    Listener *first = Make(), *removed = Make(), *destroyed = Make(), *added = Make();
    for (Listener* listener : {first, removed, destroyed}) event.Add(listener, &Listener::Hear);
    // Runs as the first of three listeners. The removed one still hears this raise because the
    // list was fixed at its start, the destroyed one is skipped, and the added one waits for the
    // next raise.
    first->then = [&] {
        event.Remove(first, &Listener::Hear);
        event.Remove(removed, &Listener::Hear);
        event.Add(added, &Listener::Hear);
        Destroy(destroyed);
    };
    event.Raise(1);
    EXPECT_EQ(first->heard, 1);
    EXPECT_EQ(removed->heard, 1);
    EXPECT_EQ(destroyed->heard, 0);
    EXPECT_EQ(added->heard, 0);
    event.Raise(1);
    EXPECT_EQ(first->heard, 1);
    EXPECT_EQ(removed->heard, 1);
    EXPECT_EQ(added->heard, 1);
}

TEST(Events, RaisesNestAndErrorsStayWithTheirListener) {
    Event<int> event;
    Listener *thrower = Make(), *nesting = Make();
    event.Add(thrower, &Listener::Hear);
    event.Add(nesting, &Listener::Hear);
    thrower->then = [] { throw std::runtime_error("깨짐"); };
    // The check for 1 ends the nesting: the outer raise brings the sum to 1, the inner one to 11.
    // The thrower fails in both, hence two logged errors.
    nesting->then = [&] { if (nesting->heard == 1) event.Raise(10); };
    Log::Capture log;
    event.Raise(1);
    EXPECT_EQ(nesting->heard, 11);
    EXPECT_EQ(log.Count(Log::Level::Error), 2);
}

TEST(Events, RemovingAnAbsentListenerKeepsALaterOneSingle) {
    Event<int> event;
    Listener* listener = Make();
    // The first round removes a listener that isn't there; later rounds remove the one from the
    // round before, so a single entry is left.
    for (int i = 0; i < 3; ++i) {
        event.Remove(listener, &Listener::Hear);
        event.Add(listener, &Listener::Hear);
    }
    event.Raise(1);
    EXPECT_EQ(listener->heard, 1);
}

TEST(Events, WhoseOwnerIsntThereYetHearsNothing) {
    Event<int> event;
    Listener* missing = nullptr;
    int heard = 0;
    Log::Capture log;
    event.Add(missing, &Listener::Hear);
    event.Add(missing, [&](int by) { heard += by; });
    EXPECT_EQ(log.Count(Log::Level::Error), 2);
    // A literal nullptr means a listener without an owner, whereas a typed pointer that happens to
    // be null is refused with an error. The factor of ten tells the two lambdas apart in the sum.
    event.Add(nullptr, [&](int by) { heard += 10 * by; });  // for good
    event.Raise(1);
    EXPECT_EQ(heard, 10);
}
