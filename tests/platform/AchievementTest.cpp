// What earns an achievement, and what is told to the store.

#include "engine/core/Frame.h"
#include "engine/core/Preferences.h"
#include "engine/device/Device.h"
#include "AchievementWatcher.h"
#include "Engine.h"
#include "bonus/FlipSword.h"
#include "companion/HamsterCompanion.h"
#include "effects/MergeFx.h"
#include "persistence/SaveSystem.h"
#include "progression/Achievements.h"
#include "progression/RelicSystem.h"
#include "run/AscensionSystem.h"
#include "run/RunSystems.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Sends game events to a watcher and checks which names reach the store, and separately which
// achievements a game's recorded progress proves. The constructor builds the run and the relics
// before the watcher, steps a frame so that it can start, and then clears the store's list. Told
// hands over that list and empties it, so each check sees just what was earned since the one
// before.
class AchievementTest : public testing::Test {
protected:
    AchievementTest() : run(RunSystems::Create()), relics(Node::Create("Relics")->Add<RelicSystem>()) {
        Node::Create("Watcher")->Add<AchievementWatcher>();
        Frame::Step(0.01);
        Store::Achievements().clear();
    }
    static std::vector<std::string> Told() { return std::exchange(Store::Achievements(), {}); }
    RunSystems run;
    RelicSystem* relics;
};
using Names = std::vector<std::string>;

TEST_F(AchievementTest, WhatHappensIsToldOnce) {
    run.level->TakeDamage(run.level->MaxHp());
    EXPECT_EQ(Told(), Names{"ACH_FIRST_BITE"});
    run.level->TakeDamage(run.level->MaxHp());
    EXPECT_EQ(Told(), Names{});
    run.ascension->Ascend();
    EXPECT_EQ(Told(), Names{"ACH_FROM_THE_TOP"});
    // Zero earns nothing for a promotion or a struck sword; 1 and 2 below do.
    MergeFx::OnPromoted(0), FlipSword::Struck(0);
    EXPECT_EQ(Told(), Names{});
    MergeFx::OnPromoted(1), FlipSword::Struck(2), HamsterCompanion::PettedAway();
    EXPECT_EQ(Told(), (Names{"ACH_MERGE", "ACH_FLIP", "ACH_EMPTY_SPOT"}));

    relics->AddTickets(99);
    // The 99 tickets are split into 49 and 50 to try the limit: 49 at once earns just the first
    // relic, 50 at once the other one.
    relics->Pull(49);
    EXPECT_EQ(Told(), Names{"ACH_FIRST_RELIC"});
    relics->Pull(50);
    EXPECT_EQ(Told(), Names{"ACH_SAVED_UP"});
}

TEST_F(AchievementTest, TheCompanionMustRunFar) {
    HamsterCompanion::Bumped(3);
    EXPECT_EQ(Told(), Names{"ACH_STRIKE"});
    // Two runs from landing to bump, of 2 and 3 seconds, give one achievement between them.
    for (double seconds : {2.0, 3.0}) {
        HamsterCompanion::Landed();
        Frame::Step(seconds);
        HamsterCompanion::Bumped(0);
    }
    EXPECT_EQ(Told(), Names{"ACH_DASH_HOME"});
}

TEST_F(AchievementTest, CountersOutliveTheSlotAndRestWhileNothingIsSaved) {
    // Nine pets count, the one during suspension doesn't, and the next is the tenth, which earns
    // it. The count lives in the preferences and not in a save slot.
    for (int i = 0; i < 9; ++i) HamsterCompanion::Petted();
    SaveSystem::Suspended = true;
    HamsterCompanion::Petted();
    EXPECT_EQ(Preferences::GetInt("Marrowvane.Ach.pets"), 9);
    EXPECT_EQ(Told(), Names{});
    SaveSystem::Suspended = false;
    HamsterCompanion::Petted();
    EXPECT_EQ(Told(), Names{"ACH_PAT_PAT"});
}

TEST(Achievements, AGameProvesWhatItReached) {
    using Progress = Achievements::ProgressSnapshot;
    struct Case {
        Progress progress;
        std::vector<AchId> achieved;
    };
    // The cases sit on both sides of the limits: reaching the first boss's index 3 earns
    // Watermelon where 2 doesn't, and depth 350 earns DeeperStill where 349 doesn't. The lists are
    // compared in order, so the order of ResyncSet matters too.
    const Case cases[] = {
        {{}, {}},
        {{.bestLevelIndex = 3, .firstBossIndex = 3}, {AchId::FirstBite, AchId::Watermelon}},
        {{.bestLevelIndex = 2, .firstBossIndex = 3, .bestDepth = 349}, {AchId::FirstBite}},
        {{.transcendCount = 1, .bestDepth = 350}, {AchId::FullCourse, AchId::Transcend, AchId::DeeperStill}},
        {{.distinctRelics = 45, .totalRelics = 45}, {AchId::FirstRelic, AchId::Collection}},
        {{.endingSeen = true}, {AchId::Morning}},
    };
    for (const Case& c : cases) EXPECT_EQ(Achievements::ResyncSet(c.progress), c.achieved);
}

} // namespace
} // namespace Marrowvane
