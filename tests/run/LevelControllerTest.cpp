/*
 * Drives the LevelController directly, without landings, and checks how damage becomes a kill, how
 * a kill becomes jam and the next fruit, and which states interrupt that. The fixture turns the
 * controller's events into words in one string, so a test compares their order as well as their
 * number. HeldZoom keeps a boss kill open, to show what hits, saves and the end of a run do in
 * between.
 */
#include "tests/run/SmallRun.h"

#include "effects/BossZoomFx.h"
#include "garden/Garden.h"
#include "progression/BoonSystem.h"

namespace Marrowvane {
namespace {

// Holds the kill of a boss until the test lets go.
class HeldZoom : public BossZoomFx {
public:
    std::function<void()> explode;
    // Makes this the current zoom, so that a boss kill hands its callback to Play, which keeps it
    // instead of running it.
    void Created() override { Instance = this; }
    void Play(std::function<void()> callback, bool) override { explode = std::move(callback); }
};

class LevelRun : public SmallRun {
protected:
    void SetUp() override {
        SmallRun::SetUp();
        level = run.level;
        level->OnLevelKilled.Add(level, [this] { events += "killed "; });
        level->OnLevelChanged.Add(level, [this] { events += "changed "; });
        level->OnHpChanged.Add(level, [this] { events += "hurt "; });
        level->OnDamageProbe.Add(level, [this](double) { events += "probe "; });
        level->OnKillResolved.Add(level, [this](const LevelController::KillInfo& kill) { last = kill; events += "resolved "; });
        level->OnEnding.Add(level, [this] { events += "ending "; });
    }
    // Returns the words so far and empties the string, so the next call tells only what happened
    // since.
    std::string Events() { return std::exchange(events, {}); }

    LevelController* level = nullptr;
    LevelController::KillInfo last{};
    std::string events;
};

TEST_F(LevelRun, AKillPaysAndLeadsOn) {
    level->TakeDamageAt({1, 2}, 40);
    EXPECT_EQ(level->CurrentHp(), 60);
    EXPECT_EQ(Events(), "probe hurt ");
    // 60 hp are left, so 40 of the 100 come back to the caller. A killing hit raises no "hurt",
    // and "resolved" follows "changed", when the next fruit already stands.
    EXPECT_EQ(level->TakeDamageCarryAt({3, 4}, 100), 40);
    EXPECT_EQ(Events(), "probe killed changed resolved ");
    EXPECT_EQ(run.ascension->Jam(), 10);
    EXPECT_EQ(level->LastHitPosition(), (Vec2{3, 4}));
    EXPECT_TRUE(last.firstEver && !last.isBoss && !last.entersNewGroup);

    level->TakeDamage(400);
    EXPECT_TRUE(last.isBoss && last.entersNewGroup && !last.final);
    Events();
    level->TakeDamage(1600);
    EXPECT_EQ(Events(), "probe killed changed resolved ending ");
    EXPECT_EQ(level->LapLabel(), "∞2");
    EXPECT_EQ(run.ascension->Jam(), 60);

    level->SetLevel(0);
    EXPECT_TRUE(level->IsReclear());
    // Killed before, the fruit pays a quarter: 2.5 of 10 jam, rounded to 2.
    level->TakeDamage(100);
    EXPECT_EQ(run.ascension->Jam(), 62);
    EXPECT_FALSE(last.firstEver);
}

TEST_F(LevelRun, BoonsHurtBossesAndCrackFruit) {
    BoonSystem::BossDamageMult = 3;
    BoonSystem::CrackedFraction = 0.25f;
    EXPECT_EQ(level->BoonDamageFactor(), 1);
    level->TakeDamage(100);
    EXPECT_EQ(level->CurrentHp(), 300);  // of 400
    EXPECT_EQ(level->BoonDamageFactor(), 3);
}

TEST_F(LevelRun, LockedAndUnmeteredDamage) {
    level->damageLocked = true;
    EXPECT_EQ(level->TakeDamageCarry(150), 150);
    level->TakeDamage(150);
    EXPECT_EQ(Events(), "probe ");
    level->damageLocked = false;
    level->TakeDamageAtUnmetered({}, 30);
    EXPECT_EQ(level->CurrentHp(), 70);
    EXPECT_EQ(level->DamagePerSecond(), 0);

    // The fast meter spreads damage over 3 seconds, 30 / 3 = 10, the slow one over 20, 30 / 20 =
    // 1.5; the estimate divides the 40 hp left by the slow one.
    level->TakeDamage(30);
    EXPECT_DOUBLE_EQ(level->DamagePerSecond(), 10);
    EXPECT_DOUBLE_EQ(level->SlowDamagePerSecond(), 1.5);
    EXPECT_DOUBLE_EQ(level->SecondsToKillEstimate(), 40 / 1.5);
    Wait(3);
    EXPECT_DOUBLE_EQ(level->DamagePerSecond(), 10 * std::exp(-1));
}

TEST_F(LevelRun, NoNumberLeavesAnUnkillableFruit) {
    const double infinite = std::numeric_limits<double>::infinity();
    // Subtracting NaN would make the hp NaN, which no comparison finds at or below zero, so such a
    // hit is dropped. Infinity is a kill, but must not stay in the meters, where it would never
    // fade.
    level->TakeDamage(std::nan(""));
    EXPECT_EQ(level->CurrentHp(), 100);
    level->TakeDamage(infinite);
    level->TakeDamage(-infinite + infinite);
    EXPECT_EQ(level->LevelIndex(), 1);
    EXPECT_TRUE(std::isfinite(level->DamagePerSecond()));
    Wait(3600);
    EXPECT_LT(level->DamagePerSecond(), 1e-100);
}

TEST_F(LevelRun, APreviewBorrowsTheFruit) {
    level->TakeDamage(50);
    level->BeginPreview(levels.levels[2], 80);
    // A kill in the preview pays nothing and fills the same fruit again, while ProgressHp keeps
    // the real one's 50.
    level->TakeDamage(80);
    EXPECT_EQ(run.ascension->Jam(), 0);
    EXPECT_EQ(level->CurrentHp(), 80);
    EXPECT_EQ(level->ProgressHp(), 50);
    level->TakeDamage(30);
    // The 30 damage done stay done: 200 − 30 = 170.
    level->ResizePreview(200);
    EXPECT_EQ(level->CurrentHp(), 170);
    level->QueuePreviewNext(&levels.levels[1], 7);
    EXPECT_EQ(level->CurrentLevel(), &levels.levels[2]);
    level->TakeDamage(170);
    EXPECT_EQ(level->CurrentLevel(), &levels.levels[1]);
    EXPECT_EQ(level->MaxHp(), 7);
    Wait(10);
    level->EndPreview(level->LevelIndex(), level->ProgressHp());
    EXPECT_EQ(level->CurrentHp(), 50);
    EXPECT_EQ(level->SecondsOnLevel(), 0);
}

TEST_F(LevelRun, ABossThatWaitsForItsZoomIsNeverLost) {
    auto* zoom = level->GetNode().Add<HeldZoom>();
    const auto fellBoss = [&] {
        // A saved hp of 0 loads as a full fruit, so the boss has 400. With a best level of 0 its
        // kill is a first one and pays the whole 20, both times.
        level->LoadState(1, 0, 0);
        level->TakeDamage(500);
        ASSERT_TRUE(level->IsKilling());
        level->TakeDamageAt({9, 9}, 5);  // nothing counts while it waits
        ASSERT_NE(level->LastHitPosition(), (Vec2{9, 9}));
        ASSERT_EQ(level->ProgressHp(), 1);  // what a save keeps: one more hit, not a whole boss
    };
    fellBoss();
    zoom->explode();
    EXPECT_EQ(level->LevelIndex(), 2);
    EXPECT_EQ(run.ascension->Jam(), 20);

    // The run ends meanwhile: the boss is paid, and the old zoom does nothing to the new run.
    fellBoss();
    run.ascension->Ascend();
    EXPECT_EQ(run.ascension->Jam(), 40);
    EXPECT_EQ(level->LevelIndex(), 0);
    zoom->explode();
    EXPECT_EQ(level->LevelIndex(), 0);
    EXPECT_EQ(run.ascension->Jam(), 40);
}

TEST_F(LevelRun, AKillPaysSomeSecondsOfIncome) {
    level->GetNode().Add<Garden>()->income.Sample(1e7, 1e4);
    SkillTreeDef other;
    ASSERT_TRUE(other.Read(R"({"nodes": [{"id": "drops", "cost": [0], "effect": "KillGoldSeconds", "value": 10}]})"));
    run.tree->tree = &other;
    run.tree->Created();
    run.tree->LoadLevels({{"drops", 1}});
    // 1e7 gold in 1e4 s is 1000 a second. The node would pay 10 seconds of it, but only the 2 that
    // the fruit stood are paid, so 2000.
    Wait(2);  // the fruit stood only so long
    level->TakeDamage(100);
    EXPECT_EQ(run.economy->Gold(), 2000);
    // other dies with this function, before TearDown, so the run gets back the tree that lives in
    // the fixture.
    run.tree->tree = &tree;
    run.tree->Created();
}

TEST_F(LevelRun, SavedStatesAreMadeSound) {
    // An hp of zero or less loads as full and one above the maximum as the maximum; the index
    // stops at 0 and the best level at −1.
    struct Case { int index; double hp; int best; int seesIndex; double seesHp; int seesBest; } cases[] = {
        {1, 250, 0, 1, 250, 0}, {1, 0, 0, 1, 400, 0}, {1, -7, -9, 1, 400, -1}, {-3, 1e9, 4, 0, 100, 4},
    };
    for (const Case& c : cases) {
        level->LoadState(c.index, c.hp, c.best);
        EXPECT_EQ(level->LevelIndex(), c.seesIndex);
        EXPECT_EQ(level->CurrentHp(), c.seesHp);
        EXPECT_EQ(level->BestLevelIndex(), c.seesBest);
    }
    level->SetLevel(0, 0.3f);
    EXPECT_NEAR(level->HpFraction(), 0.7, 1e-6);
    EXPECT_FLOAT_EQ(level->CrackedStart(), 0.3f);
}

TEST_F(LevelRun, TheWayHomeLeadsDown) {
    level->BeginHomewardReturn(2);
    level->ForceKill();
    EXPECT_EQ(level->LevelIndex(), 1);
    level->homewardNext = 0;
    level->ForceKill();
    level->ForceKill();
    EXPECT_EQ(level->LevelIndex(), 0);
    EXPECT_EQ(run.ascension->Jam(), 0);
    level->EnterSeed();
    level->TakeDamage(100);
    EXPECT_EQ(level->CurrentHp(), 1);
}

} // namespace
} // namespace Marrowvane
