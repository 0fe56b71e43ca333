/*
 * Drives the physics through whole frames and checks motion, contacts and point queries. Wall()
 * makes a collider without a Body, which stays where it is; Piece() makes one with a Body, which
 * moves and pushes. Places set on a node by hand and places computed by the physics have to agree,
 * which the later tests check from both sides.
 */
#include "engine/core/Frame.h"
#include "engine/core/Maths.h"
#include "engine/device/Physics.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct PhysicsTest : testing::Test {
    void SetUp() override {
        Physics::Install();
        // With a threshold above zero, slow impacts would lose their bounce, and the speed with
        // it.
        Physics::SetBounceThreshold(0);
    }
    static BoxCollider* Wall(Vec2 centre, Vec2 size) {
        Node* node = Node::Create("wall");
        node->SetPosition({centre, 0});
        auto* box = node->Add<BoxCollider>();
        box->size = size;
        return box;
    }
    static Body* Piece(Vec2 at, Vec2 size, Vec2 velocity, float spin = 0) {
        Node* node = Node::Create("piece");
        node->SetPosition({at, 0});
        auto* body = node->Add<Body>();
        node->Add<BoxCollider>()->size = size;
        body->SetVelocity(velocity);
        body->SetSpin(spin);
        return body;
    }
};

} // namespace

TEST_F(PhysicsTest, BoxesBounceOffWallsAndKeepTheirSpeed) {
    Wall({-5, 0}, {1, 12});
    Wall({5, 0}, {1, 12});
    Body* body = Piece({0, 0}, {0.5f, 0.5f}, {2, 0});
    int contacts = 0;
    Vec2 normal, relative;
    body->OnContact.Add(body, [&](const Body::Contact& contact) {
        ++contacts;
        normal = contact.normal;
        relative = contact.relativeVelocity;
        // The walls have no Body, so there is no other one to name.
        EXPECT_EQ(contact.other, nullptr);
    });
    float farthest = 0;
    for (int i = 0; i < 60 * 20; ++i) {
        Frame::Step(1.0 / 60);
        farthest = std::max(farthest, std::abs(body->GetNode().Position().x));
        ASSERT_NEAR(body->Velocity().Length(), 2, 1e-3f);
    }
    // The walls' inner faces are at 4.5 and the box reaches 0.25 from its centre, so it turns at
    // 4.25. In 20 seconds it covers 40 units: the first hit comes after 4.25, the others 8.5
    // apart, which makes five; four are asked for.
    EXPECT_GE(contacts, 4);
    EXPECT_NEAR(std::abs(normal.x), 1, 1e-3f);
    EXPECT_NEAR(relative.Length(), 2, 1e-3f);
    EXPECT_LT(farthest, 4.3f) << "it stays between the walls";
}

TEST_F(PhysicsTest, AHeldBoxPushesAndIsNotPushed) {
    Body* held = Piece({0, 0}, {1, 1}, {});
    Body* other = Piece({1.5f, 0}, {1, 1}, {});
    held->SetHeld(true);
    for (int i = 1; i <= 50; ++i) {
        // In 50 steps of 0.02 the held box reaches x = 1 and its right face 1.5. The other box,
        // half a unit from centre to face, must by then be near 2, having started at 1.5.
        held->MoveTo({float(i) * 0.02f, 0}, 0);
        Frame::Step(0.02);
    }
    EXPECT_NEAR(held->Position().x, 1, 0.03f);
    EXPECT_GT(other->Position().x, 1.9f);
}

TEST_F(PhysicsTest, ABoxThatPopsUpFromNothingTouchesOnceItIsWideEnough) {
    BoxCollider* box = Wall({0, 0}, {2, 0.3f});
    for (int i = 0; i <= 1000; ++i) {
        box->GetNode().SetLocalScale(float(i) / 1000);
        const bool touches = !Physics::At({0, 0}).empty();
        // The exact size at which the box begins to count is left open between 9 and 20. At 8 it
        // is 0.0024 high and must not be found, at 21 it is 0.0063 high and must be.
        if (i < 9 || i > 20) {
            EXPECT_EQ(touches, i > 20) << i;
        }
    }
}

TEST_F(PhysicsTest, FindsWhatHoldsAPointAfterAMoveByHand) {
    Body* body = Piece({0, 0}, {1, 2}, {});
    EXPECT_EQ(Physics::At({0.4f, 0.9f}).size(), 1u);
    body->GetNode().SetPosition({10, 0, 0});
    body->GetNode().SetAngle(90);
    // The node was moved behind the physics' back; this hands its new place over without a step.
    Physics::TakeOverPlaces();
    EXPECT_TRUE(Physics::At({0, 0}).empty());
    // Turned by 90 degrees, the box of 1 by 2 covers x from 9 to 11 and y from -0.5 to 0.5. The
    // point (10.4, 0.9) would be inside only if the turn were lost.
    ASSERT_EQ(Physics::At({10.9f, 0.4f}).size(), 1u);
    EXPECT_EQ(Physics::At({10.9f, 0.4f})[0]->GetNode().InParents<Body>(), body);
    EXPECT_TRUE(Physics::At({10.4f, 0.9f}).empty()) << "it lies on its side";
    body->SetEnabled(false);
    DestroyNow(&body->GetNode());
    EXPECT_TRUE(Physics::At({10, 0}).empty());
}

TEST_F(PhysicsTest, IsShownBetweenItsSteps) {
    Body* body = Piece({0, 0}, {1, 1}, {1, 0});
    float before = 0;
    for (int i = 0; i < 200; ++i) {
        Frame::Step(1.0 / 120);  // more frames than steps
        const float x = body->GetNode().Position().x;
        // At speed 1 each frame must advance by 1/120. Showing bare physics steps would give
        // frames that stand still and frames that jump. The first frames are left out while this
        // settles.
        if (i > 10) { ASSERT_NEAR(x - before, 1.0f / 120, 1e-3f); }
        before = x;
    }
}
