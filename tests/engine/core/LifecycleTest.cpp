/*
 * Records the order in which components hear their callbacks while nodes are created, switched,
 * destroyed, loaded and updated. Probes append a line to a shared list and then call a shared
 * hook, through which a test can destroy, create or throw at that exact moment. Tests step frames
 * by hand and compare the list, emptying it as they read it. Both globals outlive a test, so the
 * fixture resets them.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Notes which callbacks ran, and does what the case wants in one of them.
std::vector<std::string> heard;
// Empty unless a test sets it; it is called for every probe, so an action has to pick out the
// callback it wants.
std::function<void(Component&, std::string_view callback)> act;

class Probe : public Component {
public:
    std::string label = "probe";
    void Created() override { Hear("created"); }
    void Enabled() override { Hear("enabled"); }
    void Start() override { Hear("start"); }
    void Update() override { Hear("update"); }
    void LateUpdate() override { Hear("late"); }
    void Disabled() override { Hear("disabled"); }
    void Destroyed() override { Hear("destroyed"); }
    void Fields(auto& f) { f("label", label); }

private:
    // The line is added before the hook runs, so a callback that throws or destroys its own node
    // is still on record.
    void Hear(std::string_view callback) {
        heard.push_back(label + " " + std::string(callback));
        if (act) act(*this, callback);
    }
};

class Early final : public Probe {
public:
    // Lower numbers run first, which puts this ahead of a plain Probe even when it was created
    // later.
    static constexpr int ExecutionOrder = -10;
    Early() { label = "early"; }
};

class Added final : public Probe {
public:
    Added() { label = "added"; }
};

class Lifecycles : public testing::Test {
protected:
    void SetUp() override {
        heard.clear();
        act = nullptr;
    }
    // Some hooks capture locals of the test body by reference and must not be called once it has
    // returned.
    void TearDown() override { act = nullptr; }
    // Empties the list as well, so a bare call serves to discard what came before.
    static std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    using Lines = std::vector<std::string>;
};

} // namespace

TEST_F(Lifecycles, AComponentIsBuiltInsideTheCallAndStartsBeforeItsFirstUpdate) {
    Node* node = Node::Create("Pot");
    Probe* probe = node->Add<Probe>();
    EXPECT_EQ(Heard(), (Lines{"probe created", "probe enabled"}));
    EXPECT_EQ(FindFirst<Probe>(), probe);
    Frame::Step(0.1);
    EXPECT_EQ(Heard(), (Lines{"probe start", "probe update", "probe late"}));
    Destroy(node);
    // Destroy only marks the node; the callbacks come with the next frame, and no update precedes
    // them.
    EXPECT_TRUE(Heard().empty());
    Frame::Step(0.1);
    EXPECT_EQ(Heard(), (Lines{"probe disabled", "probe destroyed"}));
}

TEST_F(Lifecycles, WhatIsSwitchedOffHearsItOnceWhateverCausedIt) {
    struct Case {
        const char* what;
        std::function<void(Node& parent, Probe& probe)> off;
    } const cases[] = {
        {"the component", [](Node&, Probe& probe) { probe.SetEnabled(false); }},
        {"its node", [](Node&, Probe& probe) { probe.GetNode().SetActive(false); }},
        {"an ancestor", [](Node& parent, Probe&) { parent.SetActive(false); }},
        {"ancestor and component", [](Node& parent, Probe& probe) { parent.SetActive(false); probe.SetEnabled(false); }},
        {"destroyed", [](Node& parent, Probe&) { Destroy(&parent); }},
        {"destroyed at once", [](Node&, Probe& probe) { DestroyNow(&probe); }},
        {"the scene", [](Node&, Probe&) { Scenes::Define("Other", [] {}); Scenes::Load("Other"); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Node* parent = Node::Create("Parent");
        Probe* probe = Node::Create("Child", parent)->Add<Probe>();
        Frame::Step(0.1);
        // Drops the lines from startup, so that only those caused by switching off are counted.
        Heard();
        c.off(*parent, *probe);
        Frame::Step(0.1);
        const auto log = Heard();
        // Probes of earlier cases that are merely switched off remain until the scene is replaced,
        // and must not report a second time then.
        EXPECT_EQ(std::count(log.begin(), log.end(), "probe disabled"), 1);
        EXPECT_EQ(std::count(log.begin(), log.end(), "probe update"), 0);
    }
}

TEST_F(Lifecycles, AnInactiveTreeRunsNothingUntilItsFirstActivation) {
    Node* closet = Node::Create("Closet");
    closet->SetActive(false);
    Node* node = Node::Create("Piece", closet);
    node->Add<Probe>();
    Frame::Step(0.1);
    EXPECT_TRUE(Heard().empty());
    EXPECT_EQ(FindFirst<Probe>(), nullptr);
    // The flag includes inactive objects, which the plain search passes over.
    EXPECT_NE(FindFirst<Probe>(true), nullptr);
    // Moving out from under the inactive parent is the first activation, so the postponed
    // callbacks run inside this call.
    node->SetParent(nullptr);
    EXPECT_EQ(Heard(), (Lines{"probe created", "probe enabled"}));
}

TEST_F(Lifecycles, ASecondInstanceDestroysItselfBeforeAnythingElseRuns) {
    act = [](Component& self, std::string_view callback) { if (callback == "created") Destroy(&self.GetNode()); };
    Node::Create("Second")->Add<Probe>();
    act = nullptr;
    Frame::Step(0.1);
    // The component was never enabled, so there is no disabled line either.
    EXPECT_EQ(Heard(), (Lines{"probe created", "probe destroyed"}));
}

TEST_F(Lifecycles, StepsRunByExecutionOrderThenByCreation) {
    // The label is set after Add has returned, so the created and enabled lines still say "probe";
    // they are discarded below.
    for (const char* label : {"first", "second"}) Node::Create("x")->Add<Probe>()->label = label;
    Node::Create("x")->Add<Early>();
    Heard();
    Frame::Step(0.1);
    // Each phase finishes for all components before the next one begins.
    EXPECT_EQ(Heard(), (Lines{"early start", "first start", "second start", "early update", "first update", "second update",
                             "early late", "first late", "second late"}));
    // One that was switched off and on again gets its old place.
    Probe* first = FindFirst<Probe>();
    first->SetEnabled(false);
    Frame::Step(0.1);
    first->SetEnabled(true);
    Heard();
    Frame::Step(0.1);
    // There is no second start: it comes once in a component's life, not with each enabling.
    EXPECT_EQ(Heard(), (Lines{"early update", "first update", "second update", "early late", "first late", "second late"}));
}

TEST_F(Lifecycles, AnythingMayBeDestroyedAndMadeInsideEveryCallback) {
    for (const char* moment : {"created", "enabled", "start", "update", "late", "disabled", "destroyed"})
        for (const bool atOnce : {false, true}) {
            SCOPED_TRACE(std::string(moment) + (atOnce ? " at once" : ""));
            Scenes::Active();  // stands as soon as anybody asks
            // Taken with the active scene already in place, so that its creation can't pass for a
            // leftover at the end.
            const int before = Objects::Count();
            int left = 3;  // the new ones do the same again
            act = [&](Component& self, std::string_view callback) {
                if (callback != moment || !left) return;
                // Counted down before anything is destroyed or made, because those calls can lead
                // straight back into this hook. Without the limit each new probe would make
                // another.
                --left;
                // This can be the node itself, as it is when the first child hears "created", so
                // destroying the same node twice has to work too.
                Node* neighbour = self.GetNode().Parent()->Child(0);
                (atOnce ? DestroyNow : Destroy)(&self.GetNode());
                (atOnce ? DestroyNow : Destroy)(neighbour);
                Node::Create("New", self.GetNode().Parent())->Add<Probe>();
            };
            Node* parent = Node::Create("Parent");
            for (int i = 0; i < 4; ++i) Node::Create("Child", parent)->Add<Probe>();
            for (int i = 0; i < 4; ++i) Frame::Step(0.1);
            // Also brings about the "disabled" and "destroyed" moments, which the plain frames
            // above don't cause by themselves.
            Destroy(parent);
            Frame::Step(0.1);
            act = nullptr;
            // Shows that the chosen moment really came up three times; otherwise the object count
            // would prove nothing.
            EXPECT_EQ(left, 0);
            EXPECT_EQ(Objects::Count(), before);
        }
}

TEST_F(Lifecycles, AnErrorInOneUpdateKeepsNothingFromTheOthers) {
    for (const char* label : {"a", "b", "c"}) Node::Create("x")->Add<Probe>()->label = label;
    Frame::Step(0.1);
    Heard();
    act = [](Component& self, std::string_view callback) {
        if (callback == "update" && static_cast<Probe&>(self).label == "b") throw std::runtime_error("넘침");
    };
    Log::Capture log;
    Frame::Step(0.1);
    // The failing probe keeps its place and still gets its late update in the same frame.
    EXPECT_EQ(Heard(), (Lines{"a update", "b update", "c update", "a late", "b late", "c late"}));
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_EQ(log.lines[0].text, "넘침");
}

TEST_F(Lifecycles, ASceneIsCreatedWholeBeforeItIsAnnouncedAndStarted) {
    Scenes::Define("Kitchen", [] {
        // This label does show up in "plain created": while a scene is being built, callbacks wait
        // until the builder returns, and then run by execution order.
        Node::Create("x")->Add<Probe>()->label = "plain";
        Node::Create("y")->Add<Early>();
    });
    Node* kept = Node::Create("Music");
    kept->KeepOverLoads();
    Ref<Node> old = Node::Create("Old");
    // Owned by a node that survives the load; an owner in the old scene would be gone by the time
    // the new one is announced.
    Scenes::OnLoaded.Add(kept, [](Scene* scene) {
        heard.push_back("loaded " + scene->name);
        // Made after the build, so it is created and enabled at once, yet it still starts in the
        // same frame as the rest.
        Node::Create("z")->Add<Added>();
    });
    EXPECT_TRUE(Scenes::Load("Kitchen"));
    // Load only requests the change; the old scene stands until the next frame.
    EXPECT_TRUE(old);
    Frame::Step(0.1);
    EXPECT_FALSE(old);
    EXPECT_FALSE(kept->Gone());
    EXPECT_EQ(Heard(), (Lines{"early created", "early enabled", "plain created", "plain enabled", "loaded Kitchen", "added created",
                             "added enabled", "early start", "plain start", "added start", "early update", "plain update",
                             "added update", "early late", "plain late", "added late"}));
}

TEST_F(Lifecycles, WhatIsKeptWhileItsSceneIsBuiltLivesAtOnceAndStays) {
    Scenes::Define("Kitchen", [] {
        Node* radio = Node::Create("Radio");
        radio->Add<Probe>();
        radio->Add<Early>();
        // Ends the waiting for this node: its components are created and enabled right here,
        // before "built" is noted, and by execution order rather than in the order they were
        // added.
        radio->KeepOverLoads();
        heard.push_back("built");
    });
    Scenes::Load("Kitchen");
    Frame::Step(0.1);
    EXPECT_EQ(Heard(), (Lines{"early created", "early enabled", "probe created", "probe enabled", "built", "early start", "probe start",
                             "early update", "probe update", "early late", "probe late"}));
    // An empty builder, so the reload doesn't make a second radio and any line heard must come
    // from the kept one.
    Scenes::Define("Kitchen", [] {});
    Scenes::Reload();
    Frame::Step(0.1);
    EXPECT_EQ(Heard(), (Lines{"early update", "probe update", "early late", "probe late"}));
}

TEST_F(Lifecycles, ADestroyedObjectReadsAsNoneButFindsItselfInItsLastCallbacks) {
    Node* window = Node::Create("Window");
    Ref<Node> child = Node::Create("Row", window);
    Ref<Probe> probe = child->Add<Probe>();
    const Ref<Probe> same = probe;
    std::vector<Ref<Probe>> list{probe};
    bool foundItself = false;
    act = [&](Component&, std::string_view callback) {
        if (callback != "disabled") return;
        // During its last callbacks the object reads as present again, through references, by
        // component and by name, so cleanup code can find and unregister itself.
        foundItself = probe && child->Get<Probe>() == probe && child->Parent()->Find("Row") == child;
        std::erase(list, probe);
    };
    Destroy(window);
    EXPECT_EQ(probe, nullptr);
    // Both read as none but keep their identity, so a reference can still be matched with another
    // to the same object.
    EXPECT_EQ(probe, same);
    EXPECT_TRUE(probe.WasSet());
    EXPECT_EQ(FindFirst<Probe>(true), nullptr);
    Frame::Step(0.1);
    EXPECT_TRUE(foundItself);
    EXPECT_TRUE(list.empty());
    const std::int64_t id = same.Id();
    // Ids aren't handed out again, so an old reference can't come to mean a newer object.
    for (int i = 0; i < 100; ++i) EXPECT_NE(Node::Create("Next")->Id(), id);
}

TEST_F(Lifecycles, QuittingIsHeardBeforeAnythingIsDestroyed) {
    Node::Create("x")->Add<Probe>();
    Frame::Step(0.1);
    Application::OnQuitting.Clear();
    Application::OnQuitting.Add(nullptr, [] { heard.push_back("quitting"); });
    Application::Quit();
    Heard();
    Frame::Step(0.1);
    // The listener has no owner whose end would remove it, so it would be heard in later tests.
    Application::OnQuitting.Clear();
    EXPECT_TRUE(Application::HasFinished());
    // Quit lets the current frame finish its updates before the announcement and the teardown.
    EXPECT_EQ(Heard(), (Lines{"probe update", "probe late", "quitting", "probe disabled", "probe destroyed"}));
}

TEST_F(Lifecycles, TheProgramBeginsInOrderAndOnlyOnce) {
    // The three hooks registered below aren't removed, so this flag silences them once the test is
    // over.
    static bool listening;
    listening = true;
    static const auto say = [](const char* what) { if (listening) heard.push_back(what); };
    Application::OnFreshStart([] { say("reset"); });
    Application::BeforeFirstScene([] { say("before"); });
    Application::AfterFirstScene([] { say("after"); });
    Frame::Restart();
    Node* listener = Node::Create("x");
    // Has to survive the first load to hear the second.
    listener->KeepOverLoads();
    Scenes::Define("Kitchen", [] { say("built"); });
    Scenes::OnLoaded.Add(listener, [](Scene*) { say("loaded"); });
    for (int i = 0; i < 2; ++i) {
        Scenes::Load("Kitchen");
        Frame::Step(0.1);
    }
    listening = false;
    // The second load repeats only "built" and "loaded"; the other three belong to the start of
    // the program.
    EXPECT_EQ(Heard(), (Lines{"reset", "before", "built", "loaded", "after", "built", "loaded"}));
}

TEST_F(Lifecycles, ASlowLoadLetsFramesPassAndTellsItsEnd) {
    Scenes::Define("Kitchen", [] { Node::Create("x")->Add<Probe>(); });
    const auto loading = Scenes::LoadAsync("Kitchen");
    Frame::Step(0.1);
    EXPECT_FALSE(loading->done);
    EXPECT_TRUE(Heard().empty());
    // The limit turns a load that never ends into a failed check instead of a hang.
    for (int i = 0; i < 5 && !loading->done; ++i) Frame::Step(0.1);
    EXPECT_TRUE(loading->done);
    EXPECT_EQ(Scenes::Active()->name, "Kitchen");

    Log::Capture log;
    // Nothing is defined under this name yet, so the failure is known at once, while a builder
    // that throws is only found out as frames pass.
    EXPECT_TRUE(Scenes::LoadAsync("Cellar")->failed);
    Scenes::Define("Cellar", [] { throw std::runtime_error("돌계단"); });
    const auto broken = Scenes::LoadAsync("Cellar");
    for (int i = 0; i < 5; ++i) Frame::Step(0.1);
    // A failed load never becomes done, so waiting for done alone would not end.
    EXPECT_TRUE(broken->failed && !broken->done);
    EXPECT_TRUE(log.Has("돌계단"));
}
