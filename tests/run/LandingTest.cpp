/*
 * Checks what a landing is worth to the run in gold and damage, when it freezes time, and how it
 * is booked. A test plants a skill tree, sets upgrades or static layers, sends landings through
 * LandingResolver and reads the result from the economy, the fruit and the records. Where chance
 * matters the draws are scripted, and time moves by hand, so the expected numbers are exact.
 */
#include "tests/run/SmallRun.h"

#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/VoidPerks.h"
#include "run/Contribution.h"
#include "run/RunRecord.h"

namespace Marrowvane {
namespace {

using Kind = RunRecord::Kind;

class Landings : public SmallRun {
protected:
    // Swaps the run's tree for one with all nodes at their highest level. Created comes after the
    // new pointer and before LoadLevels, whose ids belong to the new tree. The system keeps a
    // pointer to other, which therefore lives in the fixture and outlasts TearDown.
    void Plant(const char* nodes) {
        ASSERT_TRUE(other.Read(nodes));
        run.tree->tree = &other;
        run.tree->Created();
        IdLevels all;
        for (const TreeNodeDef& node : other.nodes) all.push_back({node.id, node.maxLevel});
        run.tree->LoadLevels(all);
    }
    void Land(int weight = 1, HopSource by = HopSource::Manual) { LandingResolver::Resolve({.def = Fork(), .weight = weight, .by = by}); }
    SkillTreeDef other;
};

TEST_F(Landings, AllFactorsMeet) {
    Plant(R"({"nodes": [
        {"id": "a", "cost": [0], "effect": "CutleryGoldFlat", "target": "fork", "value": 3},
        {"id": "b", "cost": [0], "effect": "CutleryGold", "target": "fork", "value": 50},
        {"id": "c", "cost": [0], "effect": "GoldGainMult", "max": 2, "value": 2},
        {"id": "d", "cost": [0], "effect": "AllCutleryDamage", "value": 100},
        {"id": "e", "cost": [0], "effect": "CutleryDamageMult", "target": "knife", "value": 9},
        {"id": "f", "cost": [0], "effect": "FinalMult", "value": 3},
        {"id": "g", "cost": [0], "effect": "CutleryMerge", "value": 10}]})");
    BoonSystem::GoldLayer = 10;
    run.upgrades->LoadLevels({}, {{"fork.gold", 2}, {"fork.dmgmult", 1}});
    // Flat gold is added before anything multiplies: 1 + 2 + 3 = 6, then × 1.5, × 4 for two levels
    // of a doubling, × 3 and × 10 give 1080. Four merged pieces make 1080 × 4.8 = 5184.
    EXPECT_DOUBLE_EQ(LandingResolver::SpotlessGold(Fork()), (1 + 2 + 3) * 1.5 * 4 * 3 * 10);
    EXPECT_DOUBLE_EQ(LandingResolver::SpotlessDamage(Fork()), 1 * 1.5 * 2 * 3);
    EXPECT_DOUBLE_EQ(LandingResolver::SpotlessDamage(Knife()), 100 * 9 * 2 * 3);

    Land(4);  // four merged pieces of the second grade are worth 4 × 1.2
    EXPECT_EQ(run.economy->Gold(), 5184);
    EXPECT_FLOAT_EQ(float(100 - run.level->CurrentHp()), 43.2f);
    EXPECT_EQ(LandingResolver::TakeLandingGold(), 5184);
    EXPECT_EQ(LandingResolver::TakeLandingGold(), 0);
}

TEST_F(Landings, LuckTouchesDamageOnly) {
    Plant(R"({"nodes": [{"id": "a", "cost": [0], "effect": "CritChance", "value": 50}, {"id": "b", "cost": [0], "effect": "SuperCritChance", "value": 50}]})");
    // A draw below 0.5 hits. 0.6 stays plain, 0.4 then 0.6 is a crit worth × 2, and 0.4 twice a
    // super crit worth × 6.
    struct Case { std::vector<float> draws; double damage; } cases[] = {{{0.6f}, 1}, {{0.4f, 0.6f}, 2}, {{0.4f, 0.4f}, 6}};
    for (const Case& c : cases) {
        run.level->SetLevel(0);
        Random::Script(c.draws);
        Land();
        EXPECT_DOUBLE_EQ(100 - run.level->CurrentHp(), c.damage);
    }
    EXPECT_EQ(run.economy->Gold(), 3);
}

TEST_F(Landings, HardHitsStopTimeButNotAllTheTime) {
    Plant(R"({"nodes": [{"id": "a", "cost": [0], "effect": "CritChance", "value": 75}, {"id": "b", "cost": [0], "effect": "SuperCritChance", "value": 75},
                        {"id": "c", "cost": [0], "effect": "AllCutleryDamage", "value": 900}]})");
    // Waits add up from row to row: a super is refused 0.2 s after the first and stops time again
    // at 0.4 s, a crit is refused 0.5 s after a super and passes at 0.8 s. A crit does 20 here, a
    // fifth of 100 hp but next to nothing of 1e6, where a super still stops.
    struct Case { const char* what; double wait; std::vector<float> draws; double hp; bool stops; } cases[] = {
        {"super", 1, {0, 0}, 1e6, true}, {"super again at once", 0.2, {0, 0}, 1e6, false}, {"super later", 0.2, {0, 0}, 1e6, true},
        {"crit soon after it", 0.5, {0, 0.9f}, 100, false}, {"crit later", 0.3, {0, 0.9f}, 100, true},
        {"crit that hardly scratches", 1, {0, 0.9f}, 1e6, false}, {"plain", 1, {0.9f}, 100, false},
    };
    for (const Case& c : cases) {
        Wait(c.wait);
        // Ends the stop of the row before, or IsHitstopping would answer for it.
        TimeDirector::ReleaseAll();
        levels.levels[0].maxHp = c.hp;
        run.level->SetLevel(0);
        Random::Script(c.draws);
        Land();
        EXPECT_EQ(TimeDirector::IsHitstopping(), c.stops) << c.what;
    }
    TimeDirector::ReleaseAll();
}

TEST_F(Landings, ModesOfTheEnding) {
    // In the seed a landing pays its gold but cannot take the last hp; on the way home it pays and
    // records no gold.
    run.level->EnterSeed();
    Land();
    EXPECT_EQ(run.level->CurrentHp(), 1);
    run.level->BeginHomewardReturn(2);
    Land();
    EXPECT_EQ(run.economy->Gold(), 1);  // only the one before it
    EXPECT_EQ(RunRecord::TotalOf(Kind::Gold), 1);
    DestroyNow(run.level);
    Land();  // without a fruit there is no landing
    EXPECT_EQ(run.economy->Gold(), 1);
    Log::Capture log;
    // TearDown reaches the node through run.level, so a living controller must stand there again.
    run.level = run.economy->GetNode().Add<LevelController>();
}

TEST_F(Landings, TheRecordKnowsWhoDidIt) {
    Land(1, HopSource::CursorDrift);
    cutlery.tiers[1].tier = 9;
    LandingResolver::Resolve({.def = Knife(), .by = HopSource::Minion});
    RunRecord::AddGold(RunRecord::Source::Kill, 7);
    EXPECT_EQ(RunRecord::Of(Kind::Gold, RunRecord::Source::Auto), 1);
    EXPECT_EQ(RunRecord::Of(RunRecord::Source::Minion), 100);
    EXPECT_EQ(RunRecord::TotalOf(Kind::Gold), 108);
    EXPECT_EQ(RunRecord::OfTier(1), 1);
    EXPECT_EQ(RunRecord::OfTier(9), 0);

    // It outlives a visit to the title, not the run.
    RunRecord::OnSaveLoaded();
    // The total ends at 5, not 106: the first load drops the 101 damage of the landings, the
    // second keeps these 5.
    RunRecord::Add(RunRecord::Source::Mine, 5);
    RunRecord::OnSaveLoaded();
    EXPECT_EQ(RunRecord::Total(), 5);
    run.ascension->Ascend();
    run.ascension->EnterGame();
    EXPECT_EQ(RunRecord::Total(), 0);
}

TEST_F(Landings, ContributionsFade) {
    using C = Contribution;
    // 80 spread over 8 seconds reads as 10 a second, and 8 seconds later as 1/e of that.
    C::Add(C::Kind::Gold, "fork", 80);
    C::Add(C::Kind::Damage, C::Zap, 30);
    EXPECT_EQ(C::Read(C::Kind::Gold, 0), 10);
    Wait(8);
    EXPECT_DOUBLE_EQ(C::Read(C::Kind::Gold, 0), 10 * std::exp(-1));
    for (int i = 0; i < 20; ++i) C::Add(C::Kind::Gold, "extra" + std::to_string(i), 1);
    EXPECT_EQ(C::Count(), C::MaxSources);
    run.ascension->Ascend();
    EXPECT_EQ(C::Read(C::Kind::Damage, 1), 0);
    EXPECT_EQ(C::IdAt(1), "zap");
    run.ascension->EnterGame();
    EXPECT_EQ(C::DisplayName("spoon", &cutlery), "spoon");
}

// With every factor at its limit all amounts stay numbers that can be shown, added and saved.
TEST_F(Landings, NothingOverflows) {
    // Multiplied, two layers of 1e200 pass the largest double, about 1.8e308, so amounts have to
    // be capped before they turn infinite.
    VoidPerks::GoldLayer = VoidPerks::DamageLayer = 1e200;
    BoonSystem::GoldLayer = BoonSystem::DamageLayer = 1e200;
    for (int i = 0; i < 200; ++i) {
        Land(1 << 30);
        ASSERT_TRUE(std::isfinite(run.economy->Gold()) && run.economy->Gold() > 0);
        ASSERT_TRUE(std::isfinite(run.level->CurrentHp()) && run.level->CurrentHp() > 0);
        ASSERT_GT(run.ascension->Jam(), 0);
        run.upgrades->TryPurchase(UpgradeSystem::Track::Count, Fork(), 10);
        run.upgrades->TryPurchase(UpgradeSystem::Track::Gold, Fork(), 10);
    }
    EXPECT_EQ(run.level->LevelIndex(), 200);
    EXPECT_TRUE(std::isfinite(RunRecord::TotalOf(Kind::Gold)) && std::isfinite(LandingResolver::TakeLandingGold()));
    EXPECT_TRUE(std::isfinite(run.level->DamagePerSecond()) && std::isfinite(Contribution::Read(Contribution::Kind::Gold, 0)));
    VoidPerks::GoldLayer = VoidPerks::DamageLayer = 1;
}

} // namespace
} // namespace Marrowvane
