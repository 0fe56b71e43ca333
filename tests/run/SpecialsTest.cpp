// What the skill tree adds to landings.

#include "tests/cutlery/Field.h"

#include "effects/NumberPopup.h"
#include "landing/LandingSpecials.h"
#include "landing/ProjectileFx.h"
#include "pickups/PickupSystem.h"

#include <numeric>

namespace Marrowvane {
namespace {

// Ten forks in a row, half a unit apart, on a fruit that never falls. Every chance that the tree gives comes true.
class Specials : public Field {
protected:
    void SetUp() override {
        Field::SetUp();
        node = Node::Create("Specials");
        specials = node->Add<LandingSpecials>();
        shards = node->Add<ProjectileFx>();
        ASSERT_TRUE(lucky.Read(R"({"nodes": [
            {"id": "shockwave", "cost": [0], "effect": "SpecialChance", "target": "shockwave", "value": 100},
            {"id": "goldburst", "cost": [0], "effect": "SpecialChance", "target": "goldburst", "value": 100},
            {"id": "mine", "cost": [0], "effect": "SpecialChance", "target": "mine", "value": 100},
            {"id": "lightning", "cost": [0], "effect": "SpecialChance", "target": "lightning", "value": 100},
            {"id": "chain", "max": 9, "cost": [0], "effect": "LightningChain", "value": 1},
            {"id": "shards", "cost": [0], "effect": "ProjectileChance", "value": 100},
            {"id": "pierce", "cost": [0], "effect": "ProjectilePierce", "value": 9},
            {"id": "deep", "cost": [0], "effect": "ProjectileChain", "value": 9}]})"));
        run.tree->tree = &lucky;
        run.tree->Created();
        for (CutleryDef& def : cutlery.tiers) def.baseMaxCount = 30;
        OwnForks(10);
        // The forks must lie still before they are set into a row from x = 0 to 4.5; a piece in
        // flight would count as hopping.
        Play(1);
        ASSERT_EQ(CutleryInstance::Active.size(), 10u);
        for (std::size_t i = 0; i < 10; ++i) Piece(i).GetNode().SetPosition({float(i) * 0.5f, 0});
        run.level->TakeDamage(0);
        run.level->damageLocked = true;
        // The lock keeps the fruit whole, but the probe still reports what a hit would do, and
        // that is what the tests compare.
        run.level->OnDamageProbe.Add(run.level, [this](double damage) { hurt.push_back(damage); });
    }
    void TearDown() override {
        // Draws left in the script would decide chances in later tests.
        Random::Script({});
        DestroyNow(node);
        DestroyNow(&camera->GetNode());
        Field::TearDown();
    }
    // Sets the tree to these levels and forgets earlier hits. A draw of 0 makes a chance of 100 %
    // come true and picks the lowest end of a range, which also fixes random places.
    void Learn(IdLevels levels) {
        run.tree->LoadLevels(std::move(levels));
        Random::Script(std::vector<float>(1000, 0.f));
        hurt.clear();
    }
    // The landing is worth 10 gold and 10 damage; expected amounts below are shares of these.
    void Land(Vec2 at, bool manual = true) { specials->OnLanding(*Fork(), at, 10, 10, manual, 1); }
    int Hopping() const { return int(std::count_if(CutleryInstance::Active.begin(), CutleryInstance::Active.end(), [](const CutleryInstance* piece) { return !piece->IsGrounded(); })); }

    Node* node = nullptr;
    LandingSpecials* specials = nullptr;
    ProjectileFx* shards = nullptr;
    SkillTreeDef lucky;
    std::vector<double> hurt;
};

TEST_F(Specials, AShockwaveNeedsThePlayersHand) {
    Learn({{"shockwave", 1}});
    Land({0, 0}, false);
    EXPECT_EQ(Hopping(), 0);
    // Forks at 0, 0.5 and 1 hop; the one at 1.5 is too far.
    Land({0, 0});
    EXPECT_EQ(Hopping(), 3);
    EXPECT_FALSE(Piece(2).IsGrounded());
}

TEST_F(Specials, AGoldBurstPaysForEveryNeighbour) {
    Learn({{"goldburst", 1}});
    auto* pickups = node->Add<PickupSystem>();  // without a counter, so that it pays at once
    const double before = run.economy->Gold();
    Land({0, 0}, false);
    EXPECT_EQ(run.economy->Gold() - before, 6 * 5);  // those up to 2.6 away
    // Half of 1 gold would be 0.5, but a neighbour still brings 1, so six of them give 6.
    specials->OnLanding(*Fork(), {0, 0}, 1, 1, false, 1);
    EXPECT_EQ(run.economy->Gold() - before, 6 * 5 + 6);
    EXPECT_EQ(pickups->ActiveCount(), 0);
}

TEST_F(Specials, AMineWaitsForThePlayersLanding) {
    Learn({{"mine", 1}});
    const Rect field = PlayfieldBounds::PlayfieldRect;  // chance puts it into the lower left corner
    // Lays the mine. Unlearning it right after leaves that one in place and keeps later landings
    // from laying more.
    Land({3, 3}, false);
    run.tree->LoadLevels({});
    Land(field.Min(), false);
    EXPECT_TRUE(hurt.empty());
    // 1.3 away is out of reach, 1.1 is not. A landing that is not the player's does nothing even
    // on top of it, and once it has gone off the mine is gone.
    Land(field.Min() + Vec2{1.3f, 0});
    EXPECT_TRUE(hurt.empty());
    Land(field.Min() + Vec2{1.1f, 0});
    EXPECT_EQ(hurt, std::vector{360.0});
    Land(field.Min());
    EXPECT_EQ(hurt.size(), 1u);

    Learn({{"mine", 1}});
    Land({3, 3}, false);
    run.tree->LoadLevels({});
    // By 12.1 s an untouched mine has vanished.
    Play(12.1);
    Land(field.Min());
    EXPECT_TRUE(hurt.empty());
}

TEST_F(Specials, LightningRunsFromPieceToPiece) {
    Learn({{"lightning", 1}, {"chain", 9}});
    Land({-1, 0});
    // Four pieces are struck although nine levels of the chain are learned. Their damage comes as
    // one hit: 4 × 0.4 × 10 = 16.
    EXPECT_EQ(Hopping(), 4);
    ASSERT_EQ(hurt.size(), 1u);
    EXPECT_NEAR(hurt[0], 4 * 0.4 * 10, 1e-5);
    Play(2);
    Learn({{"lightning", 1}});
    Land({-5, 4});
    EXPECT_TRUE(hurt.empty());  // nothing near
}

TEST_F(Specials, ShardsStrikeEachPieceOnceAndHurtByTheirNumber) {
    const auto whole = [&] { return std::accumulate(hurt.begin(), hurt.end(), 0.0); };
    Learn({{"shards", 1}});
    shards->OnLanding(*Fork(), {-0.5f, 0}, 10, false);  // the first one flies along the row
    // One shard meets a fork, but the hit counts for all four: 3 × 4 = 12.
    ASSERT_EQ(hurt.size(), 1u);
    EXPECT_NEAR(whole(), 3 * 4, 1e-5) << "in four directions";
    EXPECT_EQ(Hopping(), 0);
    Learn({{"shards", 1}, {"pierce", 1}});
    shards->OnLanding(*Fork(), {-0.5f, 0}, 10, true);
    EXPECT_EQ(hurt.size(), 6u);
    // The factor 5.5 is 1 + 9 × 0.5, so 12 × 5.5 = 66 in all, though it comes in six hits.
    EXPECT_NEAR(whole(), 3 * 4 * 5.5, 1e-4) << "through up to ten pieces, each worth half the first";
    EXPECT_EQ(Hopping(), 3);
    Play(2);
    // The hops have moved the forks, so the row is laid again.
    for (std::size_t i = 0; i < 10; ++i) Piece(i).GetNode().SetPosition({float(i) * 0.5f, 0});
    Learn({{"shards", 1}, {"pierce", 1}, {"deep", 1}});
    shards->OnLanding(*Fork(), {-0.5f, 0}, 10, false);
    EXPECT_EQ(hurt.size(), 10u);  // they go on from each piece, six bursts deep, and never strike one twice
    // Bursts after the first count half as well: 1 + 5 × 0.5 = 3.5, so 12 × 5.5 × 3.5 = 231.
    EXPECT_NEAR(whole(), 3 * 4 * 5.5 * 3.5, 1e-3);
}

TEST_F(Specials, PatchesOfTheGardenMakeLandingsWorthMore) {
    const auto worth = [&](Vec2 at, bool withZones = true) {
        double gold = 0, damage = 0;
        specials->SampleSpot(at, gold, damage, withZones);
        return std::pair{gold, damage};
    };
    using Worth = std::pair<double, double>;
    specials->zones.Open(GardenZoneKind::Sugar, {100, 0});  // is moved onto the field
    EXPECT_EQ(worth({3, 0}), (Worth{3, 1}));
    EXPECT_EQ(worth({3, 0}, false), (Worth{1, 1}));
    EXPECT_EQ(worth({1, 0}), (Worth{1, 1}));
    // Two patches of sugar over one spot do not multiply: gold stays at 3, not 9, while frost acts
    // on damage alone.
    specials->zones.Open(GardenZoneKind::Sugar, {4, 0});
    specials->zones.Open(GardenZoneKind::Frost, {4, 0});
    EXPECT_EQ(worth({3, 0}), (Worth{3, 3}));
    EXPECT_TRUE(specials->IsStarSpot({1.5f, 0}, 0.5f));

    Play(1);
    specials->zones.Open(GardenZoneKind::Frost, {-3, 0});  // takes the place of the oldest
    Vec2 youngest;
    EXPECT_TRUE(specials->zones.TryFresh(0.5f, youngest));
    EXPECT_EQ(youngest, (Vec2{-3, 0}));
    // The patches from before are now 5.2 s old and gone; the youngest, at 4.2 s, still works.
    Play(4.2);
    EXPECT_EQ(worth({3, 0}), (Worth{1, 1}));
    EXPECT_EQ(worth({-3, 0}), (Worth{1, 3}));
}

TEST_F(Specials, AFizzyFruitLetsTheFieldHopFromLeftToRight) {
    // Returns how many pieces it set waiting. The wave needs time to cross the row: after 0.3 s
    // the left end hops, and the right end only by 0.65 s.
    EXPECT_EQ(specials->fizz.Fire({0, 0}), 10);
    EXPECT_EQ(specials->fizz.Fire({0, 0}), 0);  // all of them wait already
    Play(0.3);
    EXPECT_FALSE(Piece(0).IsGrounded());
    EXPECT_TRUE(Piece(9).IsGrounded());
    double gold = 0, damage = 0;
    specials->SampleSpot({}, gold, damage, false);
    EXPECT_EQ(gold * damage, 4);
    Play(0.35);
    EXPECT_FALSE(Piece(9).IsGrounded());
    AscensionSystem::OnRunReset();
    EXPECT_FALSE(specials->fizz.Surging());
}

} // namespace
} // namespace Marrowvane
