/*
 * Clones a node with a component that holds plain values, references, lists and nested structs,
 * then compares the copy with its source. What gets copied is decided by Fields, which hands each
 * authored member to a visitor by name. The second test watches a shared counter to see when the
 * Enabled callback of a clone runs.
 */
#include "engine/core/Event.h"
#include "engine/core/Node.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Slot {
    Ref<Node> node;
    int count = 0;
    // Lets references inside list elements be visited too, so a node held by a slot is redirected
    // like a direct member.
    void Fields(auto& f) { f("node", node); f("count", count); }
};

int enabled = 0;

class Machine final : public Component {
public:
    int speed = 1;
    std::string label;
    Ref<Node> wheel, table;
    Ref<Machine> self;
    std::vector<Ref<Node>> parts;
    std::vector<Slot> slots;
    Event<> OnClick;
    // Left out of Fields, so a copy starts at 0 even when the source holds 5.
    double heat = 0;  // not authored

    void Enabled() override { ++enabled; }
    void Fields(auto& f) {
        f("speed", speed); f("label", label); f("wheel", wheel); f("table", table); f("self", self); f("parts", parts); f("slots", slots);
    }
};

} // namespace

TEST(Clones, CopyAuthoredFieldsAndPointIntoThemselves) {
    Node* table = Node::Create("Table");
    Node* original = Node::Create("Machine", table);
    Node* wheel = Node::Create("Wheel", original);
    wheel->SetLocalPosition({1, 2});
    auto* machine = original->Add<Machine>();
    machine->speed = 7;
    machine->label = "기계";
    machine->wheel = wheel;
    machine->table = table;
    machine->self = machine;
    // One reference inside the cloned tree, one outside and one empty: only the first is
    // redirected to the copy's own wheel.
    machine->parts = {wheel, table, nullptr};
    machine->slots = {{wheel, 3}};
    machine->heat = 5;
    machine->OnClick.Add(nullptr, [] { FAIL() << "listeners aren't copied"; });

    Node* copy = original->Clone(table, {10, 0}, 90);
    auto* other = copy->Get<Machine>();
    Node* otherWheel = copy->Find("Wheel");
    EXPECT_EQ(other->speed, 7);
    EXPECT_EQ(other->label, "기계");
    EXPECT_EQ(other->wheel, otherWheel);
    EXPECT_EQ(other->table, table);
    EXPECT_EQ(other->self, other);
    EXPECT_EQ(other->parts, (std::vector<Ref<Node>>{otherWheel, table, nullptr}));
    EXPECT_EQ(other->slots[0].node, otherWheel);
    EXPECT_EQ(other->slots[0].count, 3);
    EXPECT_EQ(other->heat, 0);
    other->OnClick();
    EXPECT_EQ(machine->wheel, wheel);
    // The wheel's local (1, 2) turned by 90 degrees is (-2, 1), and moved by (10, 0) it is (8, 1).
    EXPECT_NEAR(otherWheel->Position().x, 8, 1e-5);
    EXPECT_NEAR(otherWheel->Position().y, 1, 1e-5);
}

TEST(Clones, RunNothingUnderAnInactiveParent) {
    Node* original = Node::Create("Piece");
    original->Add<Machine>();
    Node* closet = Node::Create("Closet");
    closet->SetActive(false);
    // Adding the component to the active original has already raised the counter.
    enabled = 0;
    Node* copy = original->Clone(closet);
    EXPECT_EQ(enabled, 0);
    // Fields can still be set here, before Enabled has run; leaving the closet triggers it.
    copy->Get<Machine>()->speed = 9;
    copy->SetParent(nullptr);
    EXPECT_EQ(enabled, 1);
}
