/*
 * Gives other tests a complete run to work on: it reads the tables from short texts, builds the
 * systems over them, and destroys the systems again before the tables go. Derived fixtures call
 * its SetUp first and its TearDown last. Tests act on run and wait by moving the clock.
 */
#pragma once
// A run on tables small enough to count by hand.

#include "engine/core/Frame.h"
#include "landing/LandingResolver.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {

// Three levels in two groups, the second one a boss; a fork and a knife; a tree with a gold node and the knife behind it.
class SmallRun : public testing::Test {
protected:
    static constexpr const char* Fruit = R"({"fruit": [{"id": "grape"}]})";
    static constexpr const char* Surfaces = R"({"surfaces": [{"id": "raw"}]})";
    // Hp grows × 4 a level, and the whole road pays 10 + 20 + 30 = 60 jam the first time.
    static constexpr const char* Levels = R"({"wallJamFactor": 0.5, "levels": [
        {"group": 0, "fruit": "grape", "surface": "raw", "hp": 100, "jam": 10},
        {"group": 0, "fruit": "grape", "surface": "raw", "hp": 400, "jam": 20, "boss": true},
        {"group": 1, "fruit": "grape", "surface": "raw", "hp": 1600, "jam": 30}]})";
    static constexpr const char* Cutlery = R"({"tiers": [{"id": "fork"}, {"id": "knife", "tier": 2, "goldPerLandingBase": 100, "damagePerLandingBase": 100}]})";
    // The knife opens after two levels of gold, so it costs 5 + 10 + 20 = 35 in all.
    static constexpr const char* Tree = R"({"nodes": [
        {"id": "gold", "max": 3, "cost": [5, 10], "effect": "GoldGainPercent", "value": 50},
        {"id": "knife", "needs": [{"node": "gold", "level": 2}], "cost": [20], "effect": "CutleryUnlock", "target": "knife"},
        {"id": "auto", "needs": [{"node": "gold"}], "cost": [1], "effect": "CutleryAutoUnlock", "target": "fork", "value": 1}]})";

    void SetUp() override {
        ASSERT_TRUE(levels.Read(Fruit, Surfaces, Levels));
        ASSERT_TRUE(cutlery.Read(Cutlery));
        ASSERT_TRUE(tree.Read(Tree));
        // The tables must be read first. The run works on these objects, not on copies, so a test
        // can change a row later.
        run = RunSystems::Create(levels, cutlery, tree);
    }
    void TearDown() override { DestroyNow(&run.level->GetNode()); }

    const CutleryDef* Fork() const { return cutlery.Get(0); }
    const CutleryDef* Knife() const { return cutlery.Get(1); }
    static void Wait(double seconds) { Time::Advance(seconds, seconds); }

    LevelTable levels;
    CutleryTable cutlery;
    SkillTreeDef tree;
    RunSystems run{};
};

} // namespace Marrowvane
