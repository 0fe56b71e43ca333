#include "tests/cutlery/Field.h"

#include <numeric>

namespace Marrowvane {
namespace {

TEST(DisplayBudget, HighTiersComeFirstAndNobodyVanishes) {
    using Counts = std::vector<int>;
    struct Case { int budget; Counts owned, shown; } cases[] = {
        {36, {10, 5, 0}, {10, 5, 0}},
        {36, {100, 50, 10}, {5, 21, 10}},
        {36, {100, 0, 100}, {5, 0, 31}},
        {36, Counts(8, 100), {4, 4, 4, 4, 4, 4, 4, 8}},
        {2, {9, 9, 9}, {1, 1, 1}},
    };
    for (const Case& c : cases) {
        Counts shown;
        CutlerySpawner::Allocate(c.budget, c.owned, shown);
        EXPECT_EQ(shown, c.shown);
    }
}

class Spawners : public Field {
protected:
    static int Weight() {
        return std::accumulate(CutleryInstance::Active.begin(), CutleryInstance::Active.end(), 0, [](int sum, const CutleryInstance* piece) { return sum + piece->Weight; });
    }
    int VisibleCouriers() const {
        return int(std::ranges::count_if(spawner->GetNode().Children(), [](const Node* node) { return node->Active(); }));
    }
};

TEST_F(Spawners, ABoughtForkDropsIn) {
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);
    run.upgrades->LoadLevels({{"fork", 1}}, {});
    spawner->OnPurchased(Fork());
    ASSERT_EQ(CutleryInstance::Active.size(), 2u);
    EXPECT_TRUE(Piece(0).IsGrounded());
    EXPECT_FALSE(Piece(1).IsGrounded());
}

TEST_F(Spawners, WhatIsTooMuchMergesWithoutLosingAUnit) {
    OwnForks(23);
    EXPECT_EQ(CutleryInstance::Active.size(), 23u);
    CutleryInstance* flying = CutleryInstance::Active.back();
    ASSERT_TRUE(flying->TryHop(HopSource::Auto));
    CutlerySpawner::HomewardBudget = 5;
    spawner->Reconcile(nullptr, false);
    ASSERT_EQ(CutleryInstance::Active.size(), 5u);
    EXPECT_EQ(CutleryInstance::Active.back(), flying) << "those that stand merge first";
    EXPECT_EQ(Weight(), 23);
    EXPECT_EQ(Piece(0).Weight, 5);
    EXPECT_EQ(Piece(4).Weight, 4);
    for (const CutleryInstance* piece : CutleryInstance::Active) {
        EXPECT_GT(piece->PendingMerges(), 0);
        EXPECT_EQ(piece->ShownGrade(), 0);
    }

    int mostVisible = 0;
    for (int frame = 0; frame < 120; ++frame) {
        Frame::Step(FrameSeconds);
        mostVisible = std::max(mostVisible, VisibleCouriers());
    }
    EXPECT_GT(mostVisible, 0);
    EXPECT_LE(mostVisible, 12);
    EXPECT_EQ(VisibleCouriers(), 0);
    for (const CutleryInstance* piece : CutleryInstance::Active) {
        EXPECT_EQ(piece->PendingMerges(), 0);
        EXPECT_EQ(piece->ShownGrade(), 2);
    }

    // One unit more is no new piece, but something comes from above.
    run.upgrades->LoadLevels({{"fork", 23}}, {});
    spawner->OnPurchased(Fork());
    EXPECT_EQ(CutleryInstance::Active.size(), 5u);
    EXPECT_EQ(Weight(), 24);
    EXPECT_EQ(Piece(3).PendingMerges(), 1);
}

TEST_F(Spawners, RunBonusesEndWithTheRun) {
    EXPECT_EQ(spawner->SpawnBonus(Knife(), 0, true), 0);
    EXPECT_EQ(spawner->SpawnBonusMany({nullptr, nullptr}, 3, true), 0);
    EXPECT_EQ(spawner->SpawnBonus(Knife(), 3, true), 3);
    EXPECT_EQ(spawner->SpawnBonusMany({Fork(), nullptr, Knife()}, 2, false), 4);
    EXPECT_EQ(spawner->BonusCount(Knife()), 5);
    EXPECT_EQ(spawner->BonusTotal(), 7);
    EXPECT_EQ(CutleryInstance::Active.size(), 8u);
    spawner->ResetForAscension();
    EXPECT_EQ(spawner->BonusTotal(), 0);
    ASSERT_EQ(CutleryInstance::Active.size(), 1u);
    EXPECT_EQ(Piece().def, Fork());
}

TEST_F(Spawners, TheFirstGameWaitsForItsOpening) {
    CutlerySpawner::HoldForIntro = true;
    OwnForks(4);
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);
    spawner->ReleaseIntro();
    EXPECT_EQ(CutleryInstance::Active.size(), 4u);
}

TEST_F(Spawners, WhoeverALesserScreenLeavesOutsideComesBack) {
    OwnForks(10);
    for (std::size_t i = 0; i < 9; ++i) Piece(i).GetNode().SetPosition(Vec2{5.5f, 0});
    PlayfieldBounds::PlayfieldRect = {-6, -4, 8, 8};
    Play(2);
    for (const CutleryInstance* piece : CutleryInstance::Active) EXPECT_LE(PlaceOf(*piece).x, 2);
}

TEST_F(Spawners, SmallPiecesAreLentForAWhile) {
    SkillTreeDef special;
    ASSERT_TRUE(special.Read(R"({"nodes": [{"id": "mini", "cost": [0], "effect": "SpecialChance", "target": "minicutlery", "value": 10}]})"));
    run.tree->tree = &special;
    run.tree->Created();
    run.tree->LoadLevels({{"mini", 1}});
    EXPECT_EQ(CutlerySpawner::MiniPoolTarget(), 12);
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);

    EXPECT_EQ(spawner->LendTemporary(3, {50, 0}, 1, "knife"), 3);
    ASSERT_EQ(CutleryInstance::Active.size(), 4u);
    EXPECT_EQ(Piece(1).def, Knife());
    EXPECT_LE(PlaceOf(Piece(1)).x, PlayfieldBounds::RightWorldLimit());
    EXPECT_EQ(spawner->LendTemporary(20, {}, 1, "fork"), 9);
    EXPECT_EQ(spawner->LendTemporary(1, {}, 1, "fork"), 0);
    const auto standsAbove = [](const CutleryInstance& piece) { return PlaceOf(piece).y - piece.GroundY(); };
    EXPECT_NEAR(standsAbove(Piece(4)), spawner->miniScale * standsAbove(Piece(0)), 0.0001f) << "on its shadow";

    // Whoever is in the air at the end may still land.
    Play(0.9);
    ASSERT_TRUE(Piece(1).TryHop(HopSource::Auto));
    Play(0.2);
    EXPECT_EQ(CutleryInstance::Active.size(), 2u);
    Play(0.6);
    EXPECT_EQ(CutleryInstance::Active.size(), 1u);
}

} // namespace
} // namespace Marrowvane
