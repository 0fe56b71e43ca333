// A run, its end and the shopping after it leave their figures.

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "kit/UiKit.h"
#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Feeds a PlayLog with counters, purchases and stepped frames, then reads the figures back from
// its data and its file. The log is a component on a node of its own: destroying the node ends a
// session and writes the file, and Open starts the next one from it. The systems of a run live
// beside it in the fixture, so a run can be ended and a new one entered while the log goes on.
class PlayLogTest : public testing::Test {
protected:
    PlayLogTest() : run(RunSystems::Create()) {
        Jobs::SetTasksAtOnce(true);
        Open();
    }
    void TearDown() override {
        DestroyNow(&log->GetNode());  // writes into this case's folder
        Jobs::SetTasksAtOnce(false);
    }
    void Open() {
        log = Node::Create("Log")->Add<PlayLog>();
        Frame::Step(0.01);
    }
    void Play(double seconds) {
        for (double t = 0; t < seconds; t += 0.1) Frame::Step(0.1);
    }
    const PlayLogRun& Last() { return log->Data().runs.back(); }
    RunSystems run;
    PlayLog* log;
};

TEST_F(PlayLogTest, ARunAndTheShoppingAfterItAreToldApart) {
    PlayLog::CountHop(HopSource::Manual), PlayLog::CountFingerHop();
    PlayLog::CountHop(HopSource::CursorDrift);
    PlayLog::Count(PlayLog::Feature::RiftClicked);
    // Before a frame has run, the second label replaces the first, so one event remains. Its value
    // is that frame's length in milliseconds: a step of 0.1 seconds gives 100.
    PlayLog::RecordNextFrame("lost"), PlayLog::RecordNextFrame("load.settings");
    PlayLog::RecordBoon("boon");
    run.economy->AddGold(1000);
    run.upgrades->TryPurchase(UpgradeSystem::Track::Count, run.upgrades->Table()->Get(0), 1);
    run.ascension->GrantJam(500);
    Play(3);
    // Damage of the full hit points finishes level 0, so the run ends on level 1, after about the
    // one second played next.
    run.level->TakeDamage(run.level->MaxHp());
    Play(1);
    run.ascension->Ascend();

    const PlayLogRun& first = Last();
    EXPECT_TRUE(first.ended);
    EXPECT_EQ(first.runNo, 1);
    EXPECT_EQ(first.manualHops + first.fingerHops + first.driftCursorHops, 3);
    EXPECT_EQ(first.manualShare, 0.5);
    EXPECT_EQ(first.riftClicked, 1);
    EXPECT_EQ(first.boons, std::vector<std::string>{"boon"});
    EXPECT_EQ(first.killLevels, std::vector<int>{0});
    EXPECT_EQ(first.ascendLevel, 1);
    EXPECT_NEAR(first.ascendSecondsOnLevel, 1, 0.2);
    EXPECT_GE(first.goldEarned, 1000);
    EXPECT_GE(first.jamEarned, 500);
    EXPECT_EQ(first.shopBuys, 1);
    ASSERT_EQ(log->Data().events.size(), 1u);
    EXPECT_EQ(log->Data().events[0].key, "load.settings");
    EXPECT_NEAR(log->Data().events[0].value, 100, 1);

    PlayLog::CountHop(HopSource::Auto), PlayLog::Count(PlayLog::Feature::HoneyCaught);  // belong to no run
    // The same node viewed twice is listed once.
    PlayLog::RecordNodeView("node"), PlayLog::RecordNodeView("node");
    run.tree->TryPurchase(run.tree->Nodes()[0]->id);
    Play(2);
    // The time between Ascend and EnterGame is booked on the run that has ended; the next run's
    // record appears only with EnterGame. That is why the two seconds above show up as its
    // shopSeconds.
    run.ascension->EnterGame();
    ASSERT_EQ(log->Data().runs.size(), 2u);
    const PlayLogRun& ended = log->Data().runs[0];
    EXPECT_EQ(ended.autoHops + ended.honeyCaught + Last().autoHops, 0);
    EXPECT_EQ(ended.nodesViewedAfter.size(), 1u);
    // An entry is the node's id, a colon and the level reached.
    EXPECT_EQ(ended.nodesAfter, std::vector<std::string>{run.tree->Nodes()[0]->id + ":1"});
    EXPECT_EQ(ended.treeBuys, 1);
    EXPECT_GT(ended.jamSpentAfter, 0);
    EXPECT_NEAR(ended.shopSeconds, 2, 0.2);
    EXPECT_EQ(Last().runNo, 2);
}

TEST_F(PlayLogTest, ItIsWrittenInTimeAndGoesOnInTheNextSession) {
    const std::string path = PlayLog::FilePath();
    Play(10);
    EXPECT_FALSE(Files::Exists(path));
    Files::fault = [](std::string_view operation, const std::string&) { return operation == "write" ? std::string("no room") : std::string(); };
    {
        Log::Capture capture;
        // The first try to write falls into this stretch, between 10 and 25 seconds. One warning
        // in 150 frames shows that a failure is followed by a pause.
        Play(15);
        EXPECT_EQ(capture.Count(Log::Level::Warning), 1) << "a full disk is tried again later, not in every frame";
    }
    Files::fault = nullptr;
    Play(15);
    EXPECT_TRUE(Files::Exists(path));
    // The old log has to be gone before Open, which reads what it wrote on its way out. The event
    // recorded in between finds no log and must do no harm.
    DestroyNow(&log->GetNode());
    PlayLog::RecordEvent("nobody listens", 1);
    Open();
    EXPECT_EQ(log->Data().sessions, 2);
    EXPECT_NEAR(log->Data().totalPlaySeconds, 40, 1);
    ASSERT_EQ(log->Data().runs.size(), 2u) << "the same run in two parts";
    Play(5);
    // The run now has two records, one for each session; together they make 40 + 5 seconds.
    EXPECT_NEAR(log->WholeRun(1).activeSeconds, 45, 1);

    log->StartOver();
    EXPECT_EQ(log->Data().runs.size(), 1u);
    // The old log isn't thrown away but kept under a name with its own prefix.
    EXPECT_EQ(Files::List(Files::DataFolder(), "playlog-", ".json").size(), 1u);
    Play(2);
    EXPECT_GT(Last().activeSeconds, 1) << "it goes on";
}

TEST_F(PlayLogTest, OnlyTheLatestKillsAreKept) {
    PlayLogData old;
    old.runs.resize(15);
    for (PlayLogRun& past : old.runs)
        for (int kill = 0; kill < 5000; ++kill) past.killLevels.push_back(kill), past.killSeconds.push_back(float(kill));
    // The open log writes when it is destroyed, so it must go first or it would overwrite the file
    // prepared here.
    DestroyNow(&log->GetNode());
    ASSERT_TRUE(PlayLogFile::Save(PlayLog::FilePath(), old));
    Open();
    EXPECT_TRUE(log->Data().runs[0].killLevels.empty());
    const PlayLogRun& latest = log->Data().runs[14];
    // Of 5000 kills 2000 stay, and since the last is still 4999, it is the older ones that were
    // dropped.
    EXPECT_EQ(latest.killLevels.size(), 2000u);
    EXPECT_EQ(latest.killSeconds.back(), 4999);
}

TEST(PlayLogTexts, AreShort) {
    // Seconds are cut, not rounded: 59.9 stays 0:59. 3725.5 is one hour, 2 minutes and 5 seconds.
    for (auto [seconds, text] : {std::pair{59.9, "0:59"}, {3600.0, "1:00:00"}, {3725.5, "1:02:05"}}) EXPECT_EQ(UiKit::Clock(seconds), text);
    // Halves go to the even number: 12.5 becomes 12, and 37.5 becomes 38.
    for (auto [share, text] : {std::pair{0.125, "12%"}, {0.375, "38%"}, {1.0, "100%"}}) EXPECT_EQ(PlayLog::Percent(share), text);
    PlayLogRun run;
    run.runNo = 3;
    EXPECT_EQ(PlayLog::RunLabel(run), "3");
    run.cycle = 2;
    EXPECT_EQ(PlayLog::RunLabel(run), "2-3");
}

} // namespace
} // namespace Marrowvane
