/*
 * Checks where nodes stand in a tree: world places that follow from local place, angle and scale,
 * rectangles laid out by anchors, pivot and size, and the order of children. Places are compared
 * right after a change, with no frame between. The notice of a new size is different: it reaches
 * components during Frame::Step, so that test steps between its changes. One test makes thousands
 * of random edits and takes a fresh clone as the reference for results that were kept.
 */
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

void ExpectNear(Vec2 actual, Vec2 expected) {
    EXPECT_NEAR(actual.x, expected.x, 1e-3);
    EXPECT_NEAR(actual.y, expected.y, 1e-3);
}

class Resizing final : public Component {
public:
    int changes = 0;
    void RectChanged() override { ++changes; }
};

} // namespace

TEST(Places, FollowTheirAncestorsAtOnce) {
    Node* parent = Node::Create("Parent");
    Node* child = Node::Create("Child", parent);
    child->SetLocalPosition({1, 0, 2});
    parent->SetPosition({10, 20, 3});
    parent->SetLocalAngle(90);
    parent->SetLocalScale(2);
    // Scale comes first, then the turn, then the place: (1, 0) doubles to (2, 0), turns by 90
    // degrees to (0, 2) and lands at (10, 22). The depth is merely added, 3 + 2, and isn't scaled.
    ExpectNear(child->Position().XY(), {10, 22});
    EXPECT_FLOAT_EQ(child->Position().z, 5);
    EXPECT_FLOAT_EQ(child->Angle(), 90);
    ExpectNear(child->WorldScale(), {2, 2});
    ExpectNear(child->ToLocal({10, 24}), {1, 0});
    parent->SetLocalAngle(0);
    ExpectNear(child->Position().XY(), {12, 20});
}

TEST(Places, AMirroredAncestorTurnsTheOtherWay) {
    Node* parent = Node::Create("Parent");
    Node* child = Node::Create("Child", parent);
    parent->SetLocalScale({-1, 1});
    child->SetLocalPosition({3, 1});
    child->SetAngle(30);
    // A mirror reverses the sense of rotation, so a world angle of 30 needs a local one of -30.
    EXPECT_FLOAT_EQ(child->LocalAngle(), -30);
    EXPECT_NEAR(child->Angle(), 30, 1e-4);
    ExpectNear(child->Position().XY(), {-3, 1});
    ExpectNear(child->WorldScale(), {-1, 1});
    child->SetPosition({5, 5});
    ExpectNear(child->LocalPosition().XY(), {-5, 5});
}

TEST(Places, ANewParentKeepsTheLocalOrTheWorldPlace) {
    Node* parent = Node::Create("Parent");
    parent->SetPosition({10, 0});
    parent->SetLocalScale(2);
    Node* local = Node::Create("Local");
    local->SetPosition({1, 1});
    // The clone is taken before either node gets a parent, so both start at the world place (1, 1)
    // and differ just in what SetParent keeps.
    Node* world = local->Clone();
    local->SetParent(parent);
    world->SetParent(parent, Node::Keep::WorldPlace);
    ExpectNear(local->Position().XY(), {12, 2});
    ExpectNear(world->Position().XY(), {1, 1});
    ExpectNear(world->WorldScale(), {1, 1});
}

TEST(Rectangles, FollowTheirAnchors) {
    Node* screen = Node::CreateRect("Screen");
    screen->SetPivot({0, 0});
    screen->SetSizeDelta({800, 600});

    Node* panel = Node::CreateRect("Panel", screen);
    // The margins run left, bottom, right, top: 800 - 10 - 30 is 760, and 600 - 20 - 40 is 540.
    panel->Stretch(10, 20, 30, 40);
    EXPECT_EQ(panel->Size(), Vec2(760, 540));
    EXPECT_EQ(panel->WorldRect(), Rect(10, 20, 760, 540));
    EXPECT_EQ(panel->OffsetMin(), Vec2(10, 20));
    EXPECT_EQ(panel->OffsetMax(), Vec2(-30, -40));

    Node* corner = Node::CreateRect("Corner", panel);
    corner->SetAnchor({1, 1});
    corner->SetPivot({1, 1});
    corner->SetSizeDelta({100, 50});
    corner->SetAnchoredPosition({-5, -5});
    // The panel's upper right corner is at (770, 560), and 5 inward gives (765, 555). The pivot is
    // that same corner of a 100 by 50 rectangle, which therefore begins at (665, 505).
    EXPECT_EQ(corner->WorldRect(), Rect(665, 505, 100, 50));

    screen->SetSizeDelta({400, 300});
    EXPECT_EQ(corner->WorldRect(), Rect(265, 205, 100, 50));
    // Changes one axis alone: the height is still 300 - 20 - 40, which is 240.
    panel->SetSize(Node::Axis::Horizontal, 200);
    EXPECT_EQ(panel->Size(), Vec2(200, 240));
    corner->SetPosition({100, 100});
    EXPECT_EQ(corner->WorldRect().Max(), Vec2(100, 100));
}

// Places are kept until something changes them. A copy has kept nothing, and has to agree.
TEST(Rectangles, StandWhereAFreshCopyStands) {
    Node* root = Node::CreateRect("Root");
    std::vector<Node*> nodes{root};
    const auto any = [&] { return nodes[std::size_t(Random::Range(0, int(nodes.size())))]; };
    const auto point = [] { return Vec2{float(Random::Range(-4, 5)), float(Random::Range(-4, 5))}; };
    for (int i = 0; i < 30; ++i) nodes.push_back(Random::Roll(0.7f) ? Node::CreateRect("Rect", any()) : Node::Create("Plain", any()));
    // The edit that sets a parent skips nodes below n, since that would close the tree into a
    // loop. The last edit changes nothing and just reads, so that rectangles are also worked out
    // in the middle of a round.
    const std::function<void(Node&)> edits[] = {
        [&](Node& n) { n.SetLocalPosition(point()); },
        [&](Node& n) { n.SetPosition(point()); },
        [&](Node& n) { n.SetLocalAngle(90.f * float(Random::Range(0, 4))); },
        [&](Node& n) { n.SetLocalScale({Random::Roll(0.5f) ? 1.f : -1.f, Random::Roll(0.5f) ? 1.f : 2.f}); },
        [&](Node& n) { if (n.HasRect()) n.SetAnchoredPosition(point()); },
        [&](Node& n) { if (n.HasRect()) n.SetSizeDelta(point() * 10); },
        [&](Node& n) { if (n.HasRect()) n.SetAnchors({0, 0.5f}, {1, 0.5f}); },
        [&](Node& n) { if (n.HasRect()) n.SetPivot({0, 1}); },
        [&](Node& n) { if (n.HasRect()) n.SetOffsetMax(point()); },
        [&](Node& n) { Node* parent = any(); if (!parent->IsUnder(&n)) n.SetParent(parent); },
        [&](Node& n) { n.WorldRect(); },
    };
    for (int round = 0; round < 2000; ++round) {
        for (int i = 0; i < 3; ++i) edits[Random::Range(0, int(std::size(edits)))](*any());
        // Reading random nodes gives them results to keep. An edit that forgets to drop such a
        // result then shows up in a later comparison.
        for (int i = 0; i < 3; ++i) any()->ToWorld();
        if (round % 20) continue;
        Node* copy = root->Clone();
        const std::function<void(Node*, Node*)> compare = [&](Node* kept, Node* fresh) {
            // Scales multiply down a branch and places can grow large, so the allowed distance
            // grows with the length of the expected one.
            const auto corners = kept->WorldCorners(), expected = fresh->WorldCorners();
            for (std::size_t i = 0; i < corners.size(); ++i)
                ASSERT_LT(Distance(corners[i], expected[i]), 1e-4f * (1 + expected[i].Length())) << round;
            for (int i = 0; i < kept->ChildCount(); ++i) compare(kept->Child(i), fresh->Child(i));
        };
        compare(root, copy);
        // A failed ASSERT leaves just the lambda it stands in, so the loop has to be ended here.
        if (HasFailure()) return;
        DestroyNow(copy);
    }
}

TEST(Rectangles, OnlyANewSizeIsToldAndOnlyOnce) {
    Node* screen = Node::CreateRect("Screen");
    auto* fixed = Node::CreateRect("Fixed", screen)->Add<Resizing>();
    auto* stretched = Node::CreateRect("Stretched", screen)->Add<Resizing>();
    stretched->GetNode().Stretch();
    Frame::Step(0.1);
    // The first frame may report the sizes from the setup, so counting starts after it.
    fixed->changes = stretched->changes = 0;
    screen->SetAnchoredPosition({5, 5});
    Frame::Step(0.1);
    EXPECT_EQ(fixed->changes + stretched->changes, 0);
    // Two sizes before one frame make one call. The fixed rectangle doesn't stretch with its
    // parent, so its own size stays and it hears nothing.
    screen->SetSizeDelta({50, 50});
    screen->SetSizeDelta({60, 60});
    Frame::Step(0.1);
    EXPECT_EQ(fixed->changes, 0);
    EXPECT_EQ(stretched->changes, 1);
}

TEST(Trees, ChildrenStandInTheOrderThatWasSet) {
    Node* parent = Node::Create("Parent");
    for (const char* name : {"a", "b", "c", "d"}) Node::Create(name, parent);
    const auto order = [&] {
        std::string names;
        for (const Node* child : parent->Children()) names += child->name;
        return names;
    };
    // Back is the start of the list and front is its end.
    parent->Find("c")->MoveToBack();
    EXPECT_EQ(order(), "cabd");
    parent->Find("a")->MoveToFront();
    EXPECT_EQ(order(), "cbda");
    parent->Find("a")->SetSiblingIndex(1);
    EXPECT_EQ(order(), "cabd");
    Destroy(parent->Find("a"));
    // A destroyed child leaves the order and can't be found any more, even before the next frame.
    EXPECT_EQ(order(), "cbd");
    EXPECT_EQ(parent->Find("a"), nullptr);
    // This is a second b. The first has no x below it, so Find has to go on to the next child of
    // the same name.
    Node::Create("x", Node::Create("b", parent));
    EXPECT_NE(parent->Find("b/x"), nullptr);
}
