// A game that is saved and loaded, whatever happens to its slot in between.

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "Scenes.h"
#include "effects/ScreenFx.h"
#include "garden/FruitKind.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "pickups/PickupSystem.h"
#include "platform/Moment.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/RunRecord.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Checks that a game's progress survives restarts, deleted or damaged slots, full disks and the
// end of a cycle. The fixture puts the run's rules and a SaveSystem on one node. Reopen acts as a
// restart: it drains the store, destroys that node, resets the store's statics and builds
// everything again, so a test can compare what was played with what the slot gave back. Writes may
// still be under way after frames have passed, so tests that count on them drain the store before
// they look at the file. The store's test switches, the file fault and the selected slot are
// shared static state and outlive the fixture's node.
const std::string Key = "Marrowvane.Save.1";

class SaveSystemTest : public testing::Test {
protected:
    void SetUp() override { Open(); }

    // The game scene's rules with their save, as a new process would build them.
    void Open() {
        node = Node::Create("Game");
        run = RunSystems::Create(node);
        // The node is off while the save is added, so that it has its references before it comes
        // to life. Switching it on and stepping one frame lets it load, and tests read loaded
        // values right after Open.
        node->SetActive(false);
        save = node->Add<SaveSystem>();
        save->economy = run.economy;
        save->upgrades = run.upgrades;
        save->skillTree = run.tree;
        save->ascension = run.ascension;
        save->fruit = run.level;
        save->autoBuyer = run.autoBuyer;
        node->SetActive(true);
        Frame::Step(0.02);
    }
    // The drain comes first, so that writes still under way reach the disk before the old systems
    // go. Afterwards node, run and save point to new objects: a pointer taken earlier from the old
    // node is dead, and components a test added itself, such as RelicSystem, have to be added
    // again.
    void Reopen() {
        SaveStore::Drain();
        DestroyNow(node);
        SaveStore::ResetStatics();
        Open();
    }
    // Goes in tenths of a second, so that timers see ordinary frames. The sum of tenths is
    // inexact: ten of them stay just below 1, so Play(1) takes eleven steps. Leave some room
    // around a time limit.
    void Play(double seconds) {
        for (double t = 0; t < seconds; t += 0.1) Frame::Step(0.1);
    }
    // Reads the file itself and not the store's memory, so it shows what has really been written.
    // Without a file the text stays empty, which tests use as "nothing written yet".
    std::string FileText(const std::string& key = Key) {
        std::string text;
        Files::Read(SaveStore::PathFor(key), text);
        return text;
    }
    Node* node;
    RunSystems run;
    SaveSystem* save;
};

// Each field as a save writes it.
struct FieldTexts {
    std::map<std::string, std::string> texts;
    void operator()(std::string_view name, auto& field) {
        // A record inside the record is opened up, so a failure names the single field that
        // differs. Inner and outer fields share one map, so their names must differ from each
        // other.
        if constexpr (requires { field.Fields(*this); }) field.Fields(*this);
        else WriteRecord(texts[std::string(name)], field);
    }
    explicit FieldTexts(SaveData save) { save.Fields(*this); }
};

// Somebody who has all, between two runs: nothing moves there but the garden.
SaveData FullSave() {
    SaveData save;
    save.version = SaveData::CurrentVersion, save.lineageId = "0123456789abcdef0123456789abcdef";
    save.gold = 1234, save.jam = 777, save.ascensionAwaitingReentry = true, save.totalAscensions = 9;
    save.levelIndex = 21, save.levelCurrentHp = 50.25, save.bestLevelIndex = 40, save.highestLevelIndex = 41;
    // Level 41 is also highestLevelIndex above, so the ids and the index name the same level.
    const LevelDef& reached = *LevelTable::Shared().Get(41);
    save.reachSurfaceId = reached.surface->id, save.reachFruitId = reached.fruit->id;
    save.totalPlaytimeSeconds = 3600, save.bulkMode = 5, save.endingSeen = save.upgradesUnlocked = true;
    for (const TreeNodeDef& node : SkillTreeDef::Shared().nodes) save.treeLevels.push_back({node.id, node.maxLevel});
    save.pinnedNodeId = save.treeLevels[3].id;
    for (const CutleryDef& tier : CutleryTable::Shared().tiers) {
        // With a hard maximum of 10 this gives 19: more than the plain limit, less than the
        // doubled 20. It comes back whole only if the load knows of the owned "rack" before it
        // limits the counts.
        save.cutleryCounts.push_back({tier.id, tier.hardMaxCount * 2 - 1});  // the rack doubles what there may be
        for (const char* track : {".gold", ".damage", ".goldmult", ".dmgmult", ".flight"}) save.runUpgrades.push_back({tier.id + track, 1});
    }
    save.autoBuyIds = {"fork"}, save.autoUpgradeIds = {"knife"};

    save.relics = {{"clover", 2}}, save.relicFirstAscension = {{"clover", 1}}, save.seenTips = {"garden", "divir.chat.v1"};
    save.relicTickets = 5, save.relicDraws = 7, save.relicSinceLegend = 3, save.relicSinceMythic = 4;
    save.specialDrought = 6, save.specialQueue = {int(FruitKind::Frost)}, save.gardenPlants = {{3, int(FruitKind::Sugar), 0.5f, "apple", 0.25f, 0.5f}};
    save.gardenSeedReserve = 2, save.gardenEncourageCount = 8, save.gardenEncouragePending = 1;
    save.gardenAutoHarvestOff = true, save.gardenBestGps = 99.5;
    save.boons = {{"slow_simmer", 1}, {"fresh_edge", 2}}, save.boonAges = {{"slow_simmer", 12}};
    save.boonOffer = {"fresh_edge", "slow_simmer"}, save.boonOfferTaken = {1}, save.boonOfferPicksLeft = 1, save.boonPending = 2;
    save.boonDouble = true, save.boonNowQueued = 4, save.boonCutlery = {{"fork", 3}};

    TranscendSave& beyond = save.transcend;
    beyond.count = 6, beyond.gate = true, beyond.stars = 5, beyond.dust = 12.5, beyond.owned = {"rack"}, beyond.shop = {{"star_s3", 1}};
    beyond.bestDepth = 130, beyond.depthLit = 2, beyond.lastDepth = 90, beyond.cycleBest = 40;
    beyond.cycleSeconds = 100, beyond.lastCycleSeconds = 200, beyond.prevCycleSeconds = 300, beyond.gainStars = 1, beyond.gainDust = 2;
    beyond.splits = {{"boss1", 5}}, beyond.prevSplits = {{"end", 6}}, beyond.path = {"a"}, beyond.lastPath = {"b"};
    beyond.autoTree = false, beyond.nextDoor = "c2", beyond.doorGaveUp = true, beyond.cleared = {"c1"}, beyond.doorRecords = {{"c1", 60, 70}};
    beyond.homeward = 1, beyond.homewardSeed = 2, beyond.homewardPieces = 3, beyond.starGuideDone = true, beyond.trunkGrant = 4;
    return save;
}

// Once all others have started, and before anything goes on.
struct Witness final : Component {
    // A high order puts this Start behind those of the systems that load, so the record shows the
    // game as loaded.
    static constexpr int ExecutionOrder = 10'000;
    static inline SaveData seen;
    void Start() override { seen = SaveSystem::Instance->Record(); }
};

// Writes a full save into the slot as text, loads the gameplay scene on top of it, and compares
// what the Witness saw with what was written, field by field and as text.
TEST(WholeGame, EverythingComesBack) {
    const std::set<std::string> apart{"lastSavedUtcTicks", "activeDoor", "inVoid", "shopHandArmed",  // these begin something else
                                      "upgradesSeen", "relicGauge", "podPot", "podProgress", "podRelicId", "podRarity", "podMask"};  // older
    const SaveData before = FullSave();
    std::string text;
    WriteRecord(text, before);
    SaveStore::Set(Key, text);
    Scenes::Define(std::string(GameplayScene), [] {  // by its own name: only there the garden, relics and boons join
        BuildSampleScene();
        Node::Create("Witness")->Add<Witness>();
    });
    Scenes::Load(std::string(GameplayScene));
    Frame::Step(0.02);
    const auto empty = FieldTexts(SaveData()).texts, saved = FieldTexts(before).texts, loaded = FieldTexts(Witness::seen).texts;
    for (const auto& [field, value] : saved) {
        if (apart.contains(field)) continue;
        // A default value would match even if the load had skipped the field, so it proves nothing
        // and counts as a failure.
        EXPECT_NE(value, empty.at(field)) << field << " isn't tried";
        EXPECT_EQ(loaded.at(field), value) << field;
    }
}

TEST_F(SaveSystemTest, WhatStillFliesIsInTheSave) {
    auto* pickups = node->Add<PickupSystem>();
    pickups->goldTarget = pickups->jamTarget = node;
    run.economy->AddGold(5);
    // No frame runs between these payments and Save, so nothing has landed: the economy still
    // holds 5. The save must count the flying 29,000,000 as paid, which gives 29,000,005 after the
    // restart, and likewise the 40 jam.
    PickupSystem::PayGold({}, 29e6, 8);
    pickups->SpawnJam({}, 40, Color::White(), nullptr);
    save->Save();
    EXPECT_EQ(run.economy->Gold(), 5);
    Reopen();
    EXPECT_EQ(run.economy->Gold(), 5 + 29e6);
    EXPECT_EQ(run.ascension->Jam(), 40);
}

TEST_F(SaveSystemTest, RelicsOutliveATranscendOnceTheirNodeIsLit) {
    auto* relics = node->Add<RelicSystem>();
    Play(0.1);
    SaveData collection;
    collection.relics = {{"clover", 2}}, collection.relicTickets = 5, collection.relicFirstAscension = {{"clover", 1}}, collection.seenTips = {"garden"};
    for (const int transcends : {0, 2}) {  // the third one lights it
        // Both records are imported anew in each pass, so the second doesn't build on what the
        // first left behind.
        TranscendSave record;
        record.count = transcends, record.cleared = {"c1"}, record.owned = {"shopHand"};
        TranscendSystem::Import(record);
        relics->Import(collection);
        // The order matters: Commit counts the transcend, so 0 becomes 1 and 2 becomes 3, then the
        // save of the next cycle is written, and after Leave the transcend record is stored once
        // more.
        TranscendSystem::Commit(run.level->Table());
        save->WriteTranscendBlob();
        TranscendSystem::Leave();
        save->PersistTranscend();

        Reopen();
        relics = node->Add<RelicSystem>();
        Play(0.1);
        // Stacks, tickets and the 3000 jam depend on the count. First ascensions, seen tips and
        // the auto-buyer's choice come through in both passes.
        const bool kept = transcends == 2;
        EXPECT_EQ(relics->Stacks("clover"), kept ? 2 : 0);
        EXPECT_EQ(relics->Tickets(), kept ? 5 : 0);
        EXPECT_EQ(relics->FirstAscensionOf("clover"), 1);
        EXPECT_TRUE(relics->SeenTip("garden"));
        EXPECT_EQ(run.ascension->Jam(), kept ? 3000 : 0);
        EXPECT_TRUE(run.autoBuyer->IsBuyOn("fork"));
    }
}

TEST_F(SaveSystemTest, ChangesAreWrittenInTime) {
    run.economy->AddGold(5);
    // A plain change is still unwritten after about 8 seconds and must be on disk after about 11.
    // One marked as important has to be there after little more than one.
    Play(8);
    EXPECT_EQ(FileText(), "");
    Play(3);
    SaveStore::Drain();
    EXPECT_NE(FileText(), "");
    save->MarkImportant();
    const std::string earlier = FileText();
    Play(1.3);
    SaveStore::Drain();
    EXPECT_NE(FileText(), earlier);
    run.economy->AddGold(5);
    const std::string before = FileText();
    // The file is read without a drain here, so the pause itself must finish the write before it
    // returns.
    save->Paused(true);
    EXPECT_NE(FileText(), before) << "a phone may end what it put away";
    const double played = save->PlaytimeSeconds();
    Frame::Step(3600);
    EXPECT_EQ(save->PlaytimeSeconds(), played) << "an hour in a pocket";

    SaveSystem::Suspended = true;
    save->MarkImportant();
    const std::string kept = FileText();
    // Twelve seconds is longer than a plain change needed above, so neither the timer nor the quit
    // may write while saving is suspended.
    Play(12);
    save->Quitting();
    SaveStore::Drain();
    EXPECT_EQ(FileText(), kept);
}

// Until it could be read, and again in a while, but not once all is well.
TEST_F(SaveSystemTest, AFullDiskIsTold) {
    auto* screen = node->Add<ScreenFx>();
    Play(0.1);
    const auto told = [&] { return node->Find("ScreenFxCanvas/Toast")->Active(); };
    Log::Capture log;
    SaveStore::ForTests().mirror = false;
    // A text that isn't empty makes the operation fail with that message. Writes alone are hit, so
    // reading goes on as usual.
    Files::fault = [](std::string_view operation, const std::string&) { return operation == "write" ? std::string("no room") : std::string(); };
    Moment::Answer(Moment::Curtain, [] { return true; });
    save->Save();
    Play(3);
    EXPECT_FALSE(told()) << "the curtain hides it";
    // Taking the answer away opens the curtain, and the notice that was held back has to appear
    // without another save.
    Moment::Answer(Moment::Curtain, nullptr);
    Play(2);
    EXPECT_TRUE(told());
    // The banner takes the notice's place before it was up long enough, so it must return
    // afterwards. Once it has had its time it goes, and comes back within the next 150 seconds
    // while writing still fails.
    screen->ShowBanner("A boss", "");
    EXPECT_FALSE(told());
    Play(5);
    EXPECT_TRUE(told()) << "nobody could read it";
    Play(30);
    EXPECT_FALSE(told());
    Play(150);
    EXPECT_TRUE(told()) << "it still fails";
    for (Moment::What window : {Moment::Tree, Moment::Card, Moment::Pause}) Moment::Answer(window, [] { return true; });
    screen->QueueBanner("Won", "", BannerPriority::Mythic);
    Play(1);
    EXPECT_TRUE(told()) << "no window holds it back";
    Files::fault = nullptr;
    save->Save();
    Play(1);
    EXPECT_FALSE(told()) << "all is well";
    SaveStore::ForTests() = {};
}

TEST_F(SaveSystemTest, ADamagedOrNewerSlotIsNeverLost) {
    run.economy->AddGold(1234);
    save->Save();
    Reopen();  // a sound load leaves a copy behind
    const std::string sound = FileText();
    std::string newer = sound;
    // Puts a 9 before the version, so that 27 would become 927 and the text still parses. The
    // first match is taken, so the version has to come before any other text with the same digits.
    newer.insert(newer.find(std::to_string(SaveData::CurrentVersion)), "9");
    struct Case {
        const char* what;
        std::string text;
        double gold;
        bool readOnly;
    };
    // Half a file falls back to the copy with 1234 gold and may be overwritten. A newer file that
    // parses is loaded but not written. One that doesn't parse gives 0 gold, yet its version 99
    // can still be found, so it too stays read-only.
    for (const Case& c : {Case{"cut in half", sound.substr(0, sound.size() / 2), 1234, false}, Case{"from a newer game", newer, 1234, true},
                          Case{"newer and unreadable", "{\"version\":99,\"gold\":{]}", 0, true}}) {
        SCOPED_TRACE(c.what);
        Log::Capture log;
        SaveStore::ForTests().mirror = false;
        ASSERT_TRUE(Files::Write(SaveStore::PathFor(Key), c.text));
        Reopen();
        EXPECT_EQ(run.economy->Gold(), c.gold);
        EXPECT_EQ(save->ReadOnly(), c.readOnly);
        run.economy->AddGold(1);
        save->Quitting();
        SaveStore::Drain();
        // Gold was added and the game quit, so there was something to write: a read-only slot must
        // keep its exact text even then.
        if (c.readOnly) EXPECT_EQ(FileText(), c.text);
        else EXPECT_NE(FileText(), c.text);
    }
    SaveStore::ForTests() = {};
}

TEST_F(SaveSystemTest, ASlotCanBeginAnew) {
    run.economy->AddGold(50);
    save->Save();
    Log::Capture log;  // of the scene that a test doesn't have
    save->ResetSave();
    EXPECT_FALSE(SaveStore::Has(Key));
    // The slot is empty, but the game that was in it can still be restored from a copy.
    EXPECT_FALSE(SaveStore::RestoreCandidates(Key, true).empty());
    save->Save();
    EXPECT_FALSE(SaveStore::Has(Key)) << "the old game writes no more";
}

// Also to another slot, into the backups and out of them.
TEST_F(SaveSystemTest, APlayLogFollowsItsGame) {
    // Plays a little in a slot, and answers how many runs its log knows by then.
    const auto visit = [&](int slot) {
        // The slot is chosen before the restart, because Open loads whichever is selected. The log
        // sits on its own node, which Reopen doesn't destroy, so the visit removes it itself.
        SaveSlots::Select(slot);
        Reopen();
        PlayLog* log = Node::Create("Log")->Add<PlayLog>();
        Play(0.2);
        const std::size_t runs = log->Data().runs.size();
        save->Save();
        DestroyNow(&log->GetNode());
        return runs;
    };
    const std::string second = SaveSlots::KeyFor(2), other = R"({"version": 27, "lineageId": "other", "totalPlaytimeSeconds": 99999})";
    EXPECT_EQ(visit(1), 1u);
    EXPECT_EQ(visit(1), 2u);
    // The game with two runs moves to slot 2 and a stranger takes slot 1. The log goes by
    // lineageId and not by slot: the stranger starts at 1, and the moved game goes on to 3.
    SaveStore::Set(second, FileText());
    SaveStore::Set(Key, other);
    EXPECT_EQ(visit(1), 1u) << "another game's";
    EXPECT_EQ(visit(2), 3u) << "it has moved";
    SaveSlots::Delete(2);
    EXPECT_EQ(visit(2), 1u) << "a new game";
    SaveSlots::Delete(2);
    // Slot 2 was deleted twice, first with three runs and then with one. Copy 0 is the latest, so
    // copy 1 is the game with three, and this visit makes it four.
    ASSERT_TRUE(SaveSlots::RestoreCopy(SaveSlots::CopiesOf(2, true)[1], 2));
    EXPECT_EQ(visit(2), 4u) << "the one before it has come back";

    // Older logs don't name their game: it is the one in their slot, also when that is deleted before it was played again.
    PlayLogData old;
    old.runs.resize(5);
    SaveStore::Set(SaveSlots::KeyFor(3), R"({"version": 27, "lineageId": "third", "totalPlaytimeSeconds": 7})");
    PlayLogFile::Save(SaveSlots::PlayLogPathFor(3), old);
    SaveSlots::Delete(3);
    // The five unnamed runs must travel with the deleted slot into its copy and back, so that the
    // next visit is the sixth.
    ASSERT_TRUE(SaveSlots::RestoreCopy(SaveSlots::CopiesOf(3, true)[0], 3));
    EXPECT_EQ(visit(3), 6u);
}

TEST_F(SaveSystemTest, ANewGameHasDoneNothingYet) {
    RunRecord::Add(RunRecord::Source::Hand, 5);
    save->Save();
    Reopen();
    EXPECT_EQ(RunRecord::Total(), 5) << "the same run goes on";
    // RunRecord is used without an object, so destroying the node doesn't clear it. Opening an
    // empty slot has to bring the total back to 0.
    SaveSlots::Delete(1);
    Reopen();
    EXPECT_EQ(RunRecord::Total(), 0);
    EXPECT_TRUE(RunRecord::Whole());
}

TEST_F(SaveSystemTest, ATranscendLeavesTheSaveOfTheNextCycle) {
    run.economy->AddGold(500);
    run.upgrades->TryPurchase(UpgradeSystem::Track::Count, run.upgrades->Table()->Get(0), 1);
    const std::string lineage = save->Record().lineageId;
    TranscendSave transcend;
    transcend.count = transcend.trunkGrant = 3;
    TranscendSystem::Import(transcend);
    save->WriteTranscendBlob();
    const std::string written = FileText();

    // The old systems still run and hold gold, but neither the timer nor the quit may write it
    // over the save of the next cycle. PersistTranscend still may, and carries the dust of 7 into
    // it.
    run.economy->AddGold(5);
    Play(11);
    save->Quitting();
    EXPECT_EQ(FileText(), written) << "the cycle that ended writes no more";
    TranscendSystem::State.dust = 7;
    save->PersistTranscend();
    EXPECT_NE(FileText(), written);

    Reopen();
    // Gold and purchases are gone and the jam is what the perks grant at the start, but the
    // lineage stays, so it still counts as the same game.
    EXPECT_EQ(run.economy->Gold(), 0);
    EXPECT_EQ(run.upgrades->GetCountLevel(run.upgrades->Table()->Get(0)), 0);
    EXPECT_EQ(run.ascension->Jam(), VoidPerks::StartJam());
    EXPECT_TRUE(run.ascension->AwaitingReentry());
    EXPECT_EQ(TranscendSystem::State.dust, 7);
    EXPECT_EQ(save->Record().lineageId, lineage);

    save->WriteTranscendBlob();
    SaveSlots::DeleteKeys(Key);
    // It may update an existing save but not create one, or a deleted slot would come back to
    // life.
    save->PersistTranscend();
    EXPECT_FALSE(SaveStore::Has(Key)) << "deleted in the meantime";
}

TEST(SaveVersion, IsFoundInTextsThatCannotBeRead) {
    const std::optional<int> none;
    // The number must be followed by something, since a 27 at the very end could be the start of a
    // longer one cut off. Spaces and broken text before it do no harm, and a number too large for
    // an int counts as none. The first pair sets the type for the others.
    for (auto [text, version] : {std::pair{"{\"version\":27}", std::optional(27)}, {" {\"a\":[,\"version\" : 31 } ", 31}, {"{\"version\":27", none},
                                 {"{}", none}, {"", none}, {"{\"version\":99999999999}", none}})
        EXPECT_EQ(SaveSystem::ProbeVersion(text), version) << text;
}

} // namespace
} // namespace Marrowvane
