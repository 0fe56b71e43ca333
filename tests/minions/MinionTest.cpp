// The small fruits that bump cutlery into the air.

#include "tests/cutlery/Field.h"

#include "engine/picture/Renderer.h"
#include "minions/MiniFruitController.h"
#include "minions/MiniFruitManager.h"
#include "minions/MiniFruitTemplate.h"

namespace Marrowvane {
namespace {

// Plays the minions in a live scene and judges them by the pieces they lift. SetUp gives the
// manager a small skill tree of its own, Send sets the wanted number through that tree, and Bumps
// steps frames while it counts pieces that a minion's blow has sent up. The last test needs no
// scene: it drives a MinionWalk by hand and moves the clock itself.
class Minions : public Field {
protected:
    void SetUp() override {
        Field::SetUp();
        ASSERT_TRUE(helpers.Read(R"({"nodes": [
            {"id": "friend", "max": 99, "cost": [0], "effect": "MinionMaxCount", "value": 1},
            {"id": "merge", "cost": [0], "effect": "CutleryMerge", "value": 50}]})"));
        run.tree->tree = &helpers;
        run.tree->Created();
        node = Node::Create("Minions");
        // The manager gets its template, spawn point and tree while the node is inactive, so they
        // are in place when it becomes active.
        node->SetActive(false);
        manager = node->Add<MiniFruitManager>();
        manager->minionPrefab = BuildMiniFruitTemplate();
        manager->spawnPoint = node;
        manager->skillTree = run.tree;
        node->SetActive(true);
        Play(FrameSeconds);
    }
    void TearDown() override {
        manager->FarewellAll(true);
        DestroyNow(node);
        Field::TearDown();
    }
    void Send(int count) { run.tree->LoadLevels({{"friend", count}}); }
    // How often pieces were bumped in this time.
    int Bumps(double seconds) {
        int bumps = 0;
        std::vector<char> flying(CutleryInstance::Active.size());
        for (double end = Time::Now() + seconds; Time::Now() < end;) {
            Frame::Step(FrameSeconds);
            for (std::size_t i = 0; i < flying.size(); ++i) {
                // A flight counts once, at the frame where it begins: flying holds the state of
                // the frame before, so a piece that stays up for 30 frames adds 1, not 30.
                const bool flies = !Piece(i).IsGrounded();
                bumps += flies && !flying[i] && Piece(i).LastHopSource() == HopSource::Minion;
                flying[i] = flies;
            }
        }
        return bumps;
    }

    SkillTreeDef helpers;
    Node* node = nullptr;
    MiniFruitManager* manager = nullptr;
};

TEST_F(Minions, ThreeBlowsThenARest) {
    OwnForks(3);
    Send(1);
    ASSERT_EQ(MiniFruitController::All.size(), 1u);
    const MiniFruitController& minion = *MiniFruitController::All[0];
    int bumps = 0;
    for (int second = 0; second < 60 && !minion.IsResting(); ++second) bumps += Bumps(1);
    EXPECT_EQ(bumps, 3);
    const Vec2 bed = minion.GetNode().Position().XY();
    // The loop above looks once a second, so the rest may already be about a second old. Resting
    // after 6.5 more seconds and awake after 8.5 puts its length between 6.5 and about 9.5
    // seconds.
    Play(6.5);
    EXPECT_TRUE(minion.IsResting());
    EXPECT_EQ(minion.GetNode().Position().XY(), bed);
    Play(2);
    EXPECT_FALSE(minion.IsResting());
}

TEST_F(Minions, TwoNeverWantTheSamePiece) {
    Send(2);
    // There is one fork, and it is far off: one of them goes there.
    Piece().GetNode().SetPosition({5.5f, 3.5f});
    // Stops at the first frame with the fork in the air, while the minion that struck it is still
    // beside it. The count of close minions below depends on that.
    for (int i = 0; i < 900 && Piece().IsGrounded(); ++i) Frame::Step(FrameSeconds);
    EXPECT_EQ(Piece().LastHopSource(), HopSource::Minion);
    int close = 0;
    for (const MiniFruitController* minion : MiniFruitController::All) close += Distance(PlaceOf(Piece()), minion->GetNode().Position().XY()) < 1;
    EXPECT_EQ(close, 1);
}

TEST_F(Minions, WhereFewFindRoomTheyHurry) {
    run.tree->LoadLevels({{"friend", 35}, {"merge", 1}});
    const int shown = int(MiniFruitController::All.size());
    EXPECT_EQ(shown, CeilToInt(CutlerySpawner::MinionShareNow() * 36));
    const MiniFruitController& one = *MiniFruitController::All[0];
    float fastest = 0;
    for (int frame = 0; frame < 120; ++frame) {
        const Vec2 before = one.GetNode().Position().XY();
        Frame::Step(FrameSeconds);
        fastest = std::max(fastest, Distance(before, one.GetNode().Position().XY()) / float(FrameSeconds));
    }
    // Fewer minions do the work of the 35 by running faster: if 7 were shown, each would go at 35
    // / 7 = 5 times moveSpeed. The fastest frame is taken because a minion doesn't run in every
    // frame.
    EXPECT_NEAR(fastest, one.moveSpeed * 35 / float(shown), 0.01f);
    Send(2);
    Play(FrameSeconds);
    EXPECT_EQ(MiniFruitController::All.size(), 2u);
    EXPECT_EQ(MiniFruitManager::SpeedFactor, 1);
}

TEST_F(Minions, TheSuperMinionNeverTiresAndStrikesAround) {
    OwnForks(3);
    for (std::size_t i = 0; i < 3; ++i) Piece(i).GetNode().SetPosition({0.5f * float(i), 0});
    MiniFruitController* super = manager->SpawnSuper();
    EXPECT_EQ(manager->SpawnSuper(), super);
    EXPECT_TRUE(manager->HasSuper());
    // Bumps counts by piece, so one blow that lifts three forks adds 3.
    EXPECT_GE(Bumps(20), 12);
    EXPECT_FALSE(super->IsResting());
    AscensionSystem::OnRunReset();
    EXPECT_FALSE(manager->HasSuper());

    Send(1);
    manager->FarewellAll(false);
    // The tree still grants one minion, yet a refresh after the farewell must not bring it back.
    manager->Refresh();
    EXPECT_TRUE(manager->Minions().empty());
}

TEST(MinionWalk, ItBendsAroundTheClearingOnOneSide) {
    const Clearing clearing{true, {0, 0.5f}, {0, -0.5f}, 1};
    for (float height : {-0.4f, 0.f, 0.7f}) {
        MinionWalk walk;
        Vec2 at{-3, height};
        const Vec2 goal{3, height};
        float least = 99;
        int steps = 0;
        // The step limit turns a walk that stands still or swings from side to side into a failure
        // instead of an endless loop.
        for (; steps < 600 && Distance(at, goal) > 0.05f; ++steps) {
            Time::Advance(1 / 60., 1 / 60.);
            at = walk.Step(at, goal, 0, 0.02f, clearing);
            least = std::min(least, clearing.DistanceTo(at));
        }
        EXPECT_LT(steps, 600) << height;
        EXPECT_GT(least, 0.95f) << height;
    }
}

} // namespace
} // namespace Marrowvane
