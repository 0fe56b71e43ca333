// Rewards on their way: nothing is lost, and nothing counts before it arrives.

#include "tests/run/SmallRun.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"
#include "garden/Garden.h"
#include "pickups/JamShards.h"
#include "pickups/PickupSink.h"
#include "pickups/PickupSystem.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

// A field with a camera, one counter for both gold and jam, and the system that flies rewards to
// it. It is destroyed before the run it pays into.
class Pickups : public SmallRun {
protected:
    void SetUp() override {
        SmallRun::SetUp();
        node = Node::Create("Pickups");
        Node::Create("Camera", node)->Add<Camera>()->main = true;
        counter = Node::CreateRect("Counter", node);
        pickups = node->Add<PickupSystem>();
        pickups->goldTarget = pickups->jamTarget = counter;
    }
    void TearDown() override {
        DestroyNow(node);
        SmallRun::TearDown();
    }
    // Runs real frames of 1/60 s, since the pieces fly from frame to frame; Wait would move the
    // clock in one go.
    static void Play(double seconds) {
        for (int frame = RoundToInt(seconds * 60); frame > 0; --frame) Frame::Step(1 / 60.0);
    }

    Node *node = nullptr, *counter = nullptr;
    PickupSystem* pickups = nullptr;
};

TEST_F(Pickups, CoinsCountWhenTheyArrive) {
    pickups->SpawnGold({1, 1}, 0);
    pickups->SpawnGold({1, 1}, -5);
    EXPECT_EQ(pickups->ActiveCount(), 0);

    pickups->SpawnGold({1, 1}, 30);
    pickups->SpawnGold({2, 1}, 12);
    Play(0.5);
    EXPECT_EQ(run.economy->Gold(), 0);
    Play(1);
    EXPECT_EQ(run.economy->Gold(), 42);
    EXPECT_EQ(pickups->ActiveCount(), 0);

    // Without room or without a counter they count at once.
    pickups->maxActive = 1;
    // The coin of 1 takes the only place, so the 100 are paid at once: 42 + 100. DiscardGold then
    // throws that coin away unpaid, which is why the sum ends at 1142 and not 1143.
    pickups->SpawnGold({}, 1);
    pickups->SpawnGold({}, 100);
    EXPECT_EQ(run.economy->Gold(), 142);
    pickups->DiscardGold();
    pickups->goldTarget = nullptr;
    pickups->SpawnGold({}, 1000);
    EXPECT_EQ(run.economy->Gold(), 1142);
    Play(2);
    EXPECT_EQ(run.economy->Gold(), 1142);
}

TEST_F(Pickups, CoinsLieOnTheTexelsOfTheField) {
    // A sprite 7 texels wide has its corners 3.5 from the centre, so the centre itself must sit on
    // half texels for the corners to meet whole ones. The start, at 4.428 and 16.416 texels, does
    // not.
    pickups->goldSprite = Sprite::Create(Texture::Create(7, 7), {0.5f, 0.5f}, 36);
    pickups->SpawnGold({0.123f, 0.456f}, 1);
    const Mesh& mesh = *node->Get<MeshRenderer>()->mesh;
    for (int frame = 0; frame < 20; ++frame) {
        Frame::Step(1 / 60.0);
        ASSERT_EQ(mesh.vertices.size(), 4u);
        for (const auto& vertex : mesh.vertices) EXPECT_NEAR(std::remainder(vertex.position.x * 36, 1) + std::remainder(vertex.position.y * 36, 1), 0, 0.001);
    }
}

TEST_F(Pickups, JamIsSplitAndNothingOfItIsLost) {
    struct Case { std::int64_t jam; int pieces; } cases[] = {{1, 1}, {5, 5}, {100, 24}, {10'000, 36}, {std::numeric_limits<std::int64_t>::max(), 36}};
    for (const Case& c : cases) {
        // Lets the time for grouping pass, or this spray would be held back and joined to the one
        // before.
        Play(0.5);
        pickups->SpawnJam({}, c.jam, {1, 0, 0}, nullptr);
        EXPECT_EQ(pickups->ActiveCount(), c.pieces) << c.jam;
        EXPECT_EQ(pickups->JamInFlight(), c.jam);
        pickups->FlushJam();
        EXPECT_EQ(pickups->JamInFlight(), 0);
        EXPECT_EQ(pickups->ActiveCount(), 0);
    }
    // The purse is set back to 0, so that the 100 can be checked exactly after the sprays above.
    run.ascension->LoadState(0, false, 0);
    Play(0.5);
    pickups->SpawnJam({}, 100, {1, 0, 0}, nullptr);
    Play(2);
    EXPECT_EQ(run.ascension->Jam(), 100);
    EXPECT_EQ(pickups->JamInFlight(), 0);
}

TEST_F(Pickups, CloseKillsPayOneSpray) {
    // The first kill sprays at once. Those at 0.3 and 0.6 s are held back, though counted as in
    // flight, and come out together by 0.7 s as two pieces.
    pickups->SpawnJam({}, 1, {}, nullptr);
    for (int kill = 0; kill < 2; ++kill) {
        Play(0.3);
        pickups->SpawnJam({}, 1, {}, nullptr);
    }
    EXPECT_EQ(pickups->JamInFlight(), 3);
    const int before = pickups->ActiveCount();
    Play(0.1);  // the group has waited long enough
    EXPECT_EQ(pickups->ActiveCount(), before + 2);
    EXPECT_EQ(pickups->JamInFlight(), 3);
    Play(2);
    EXPECT_EQ(run.ascension->Jam(), 3);
}

TEST_F(Pickups, TheCounterBobs) {
    counter->SetAnchoredPosition({10, 20});
    auto* sink = counter->Add<PickupSink>();
    int heard = 0;
    sink->Punched.Add(sink, [&] { ++heard; });
    // Ten punches are heard ten times but lift the counter no higher than 6, in whole steps of 3,
    // and it comes back to exactly where it was.
    for (int i = 0; i < 10; ++i) sink->Punch();
    EXPECT_EQ(heard, 10);
    float highest = 0;
    for (int frame = 0; frame < 60; ++frame) {
        Frame::Step(1 / 60.0);
        const float lift = counter->AnchoredPosition().y - 20;
        EXPECT_EQ(std::fmod(lift, 3.f), 0);
        highest = std::max(highest, lift);
    }
    EXPECT_EQ(highest, 6);  // not ten times as high
    EXPECT_EQ(counter->AnchoredPosition(), (Vec2{10, 20}));

    sink->Punch();
    Play(0.05);
    EXPECT_NE(counter->AnchoredPosition(), (Vec2{10, 20}));
    // Switched off in the middle of a bob, the counter has no more frames to come down in, so it
    // has to return at that moment.
    counter->SetActive(false);
    EXPECT_EQ(counter->AnchoredPosition(), (Vec2{10, 20}));
}

TEST_F(Pickups, TheGardenKnowsWhatLandingsPay) {
    auto* garden = node->Add<Garden>();
    LandingResolver::Resolve({.def = Fork()});
    Frame::Step(1 / 60.0);
    EXPECT_EQ(garden->LandingGoldPerSecond(), 0);  // from before it looked
    const double each = LandingResolver::SpotlessGold(Fork());
    // A landing every 6 frames is 10 a second, over 600 frames or 10 s. After half a second a
    // plain average would already show about 12 landings a second; the meter must still read under
    // 5, since it starts slowly.
    for (int frame = 0; frame < 600; ++frame) {
        if (frame % 6 == 0) LandingResolver::Resolve({.def = Fork()});
        Frame::Step(1 / 60.0);
        if (frame == 30) { EXPECT_LT(garden->LandingGoldPerSecond(), 5 * each); }  // no early excitement
    }
    EXPECT_NEAR(garden->LandingGoldPerSecond(), 10 * each, each / 2);
    AscensionSystem::OnRunReset();
    EXPECT_EQ(garden->LandingGoldPerSecond(), 0);
}

// A red fruit of 20 × 20 with a dark rim.
TEST(JamShards, AFruitIsCutOnce) {
    JamShards::ResetStatics();
    Texture* texture = Texture::Create(20, 20);
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 20; ++x) texture->Pixels()[std::size_t(y * 20 + x)] = x % 19 && y % 19 ? Color32(220, 60, 70) : Color32(42, 20, 32);
    FruitDef fruit;
    fruit.id = "cherry";
    fruit.icon = Sprite::Create(texture, {0.5f, 0.5f}, 36);
    const JamShards::Set& set = JamShards::For(&fruit, {0, 0, 1});
    // The set is kept per fruit: a second call with another second argument returns the same one.
    EXPECT_EQ(&JamShards::For(&fruit, {0, 1, 0}), &set);
    EXPECT_EQ(set.blobs.size(), 4u);
    EXPECT_GE(set.chunks.size(), 10u);
    for (int chunk : set.chunks) {
        const JamShards::Shard& shard = JamShards::Get(chunk);
        EXPECT_LT(std::max(shard.w, shard.h), 22);
        EXPECT_GE(shard.uv.Bottom(), 0);
    }
    EXPECT_EQ(JamShards::Atlas()->Pixel(0, 511), Color32(255, 255, 255));
    EXPECT_EQ(JamShards::JamOf({128, 128, 128}), Color32(228, 214, 186));

    const Rect uv{0, 0, 0.25f, 0.5f};
    // Orientation 1 is a quarter turn and 4 a mirroring, so 5 is both, and a shard of 3 × 7
    // becomes 7 × 3.
    const auto turned = JamShards::OrientUv(uv, 1), mirrored = JamShards::OrientUv(uv, 4);
    EXPECT_EQ(turned[1], uv.Min());             // a quarter turn clockwise brings the lower left corner up
    EXPECT_EQ(mirrored[0], (Vec2{0.25f, 0}));
    EXPECT_EQ(JamShards::OrientedSize({uv, 3, 7}, 5), (std::array{7, 3}));
}

} // namespace
} // namespace Marrowvane
