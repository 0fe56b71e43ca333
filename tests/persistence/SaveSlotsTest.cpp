// Lists of slots, their end and return, and the demo's way into the game.

#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "persistence/DemoSaveImport.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Puts save texts, sound and damaged, under the keys of slots and of the demo, then asks SaveSlots
// and DemoSaveImport what they show, restore or refuse. Save builds a text with a chosen level and
// version, and Put writes it past the store, straight into the file. This version is one above the
// current one; texts that carry it stand for a newer game, whose progress must be neither shown
// nor overwritten with something older.
constexpr int Newer = SaveData::CurrentVersion + 1;

std::string Save(int level, int version = SaveData::CurrentVersion, bool endingSeen = false) {
    SaveData data;
    data.version = version;
    data.levelIndex = data.highestLevelIndex = level;
    data.bestLevelIndex = level - 1;
    // The hit points and the short lineage are there to be replaced: the import test expects 0 and
    // a new lineage in their place.
    data.levelCurrentHp = 5;
    data.endingSeen = endingSeen;
    data.lineageId = "line";
    std::string text;
    WriteRecord(text, data);
    return text;
}

void Put(const std::string& key, std::string_view text) {
    // Nothing may have been saved yet, in which case the folder is still to be made.
    Files::MakeFolder(SaveStore::Root());
    ASSERT_TRUE(Files::Write(SaveStore::PathFor(key), text));
}

TEST(SaveSlots, AListShowsTheFirstCopyThatCanBeRead) {
    struct Case {
        const char* what;
        std::string file, backup;
        int level;  // −1: nothing to show
        bool broken, newer;
    };
    // Damage lets the backup step in; a newer version doesn't. In the last two rows the backup of
    // level 5 is readable and still not shown, even where the newer text is broken behind its
    // version number.
    const Case cases[] = {{"empty", "", "", -1, false, false},
                          {"sound", Save(7), Save(5), 7, false, false},
                          {"its file is damaged", "{\"gold\":", Save(5), 5, false, false},
                          {"both are damaged", "{\"gold\":", "[]", -1, true, false},
                          {"another program's text", "{\"window\":{}}", "{}", -1, true, false},
                          {"from a newer game", Save(7, Newer), Save(5), -1, true, true},
                          {"newer and unreadable", fmt::format("{{\"version\":{},]}}", Newer), Save(5), -1, true, true}};
    int slot = 0;
    for (const Case& c : cases) {
        Log::Capture log;
        // A key for each row keeps the files of one from answering for the next.
        const std::string key = "Marrowvane.Test." + std::to_string(++slot);
        if (!c.file.empty()) Put(key, c.file), Put(key + SaveSlots::BackupTail, c.backup);
        const auto summary = SaveSlots::ReadKey(key);
        EXPECT_EQ(summary ? summary->highestLevelIndex : -1, c.level) << c.what;
        EXPECT_EQ(summary.broken, c.broken) << c.what;
        EXPECT_EQ(summary.newer, c.newer) << c.what;
    }
}

TEST(SaveSlots, ADeletedSlotComesBackFromItsCopy) {
    EXPECT_FALSE(SaveSlots::AnyEndingSeen());
    SaveStore::Set(SaveSlots::KeyFor(2), Save(9, SaveData::CurrentVersion, true));
    SaveStore::Set(SaveSlots::KeyFor(2) + SaveSlots::BackupTail, Save(8));
    Put(SaveSlots::KeyFor(2) + SaveSlots::BrokenTail, "old");
    SaveSlots::NoteEndingSeen();
    // The second round deletes a slot that has no save left but a fresh play log. Both logs are
    // put aside, hence two files below.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(Files::Write(SaveSlots::PlayLogPathFor(2), "{}"));
        SaveSlots::Delete(2);
    }
    EXPECT_FALSE(SaveSlots::Exists(2));
    // The mark of a seen ending goes with the deleted save and returns with it after the restoring
    // below.
    EXPECT_FALSE(SaveSlots::AnyEndingSeen());
    EXPECT_FALSE(Files::Exists(SaveSlots::PlayLogPathFor(2)));
    EXPECT_EQ(Files::List(Files::DataFolder(), "build-playlog-slot2-", ".json").size(), 2u);

    const auto copies = SaveSlots::CopiesOf(2, true);
    ASSERT_EQ(copies.size(), 2u);
    EXPECT_EQ(SaveSlots::ReadCopy(copies[0])->highestLevelIndex, 9) << "the latest state comes first";
    SaveStore::Set(SaveSlots::KeyFor(1), Save(1));
    EXPECT_FALSE(SaveSlots::RestoreCopy(copies[0], 1)) << "in use";
    EXPECT_TRUE(SaveSlots::RestoreCopy(copies[0], 2));
    EXPECT_EQ(SaveSlots::Read(2)->highestLevelIndex, 9);
    EXPECT_TRUE(SaveSlots::AnyEndingSeen());

    Log::Capture log;
    // The path imitates a copy made by the store: the slot's key, "@", a time and the reason.
    const std::string newer = SaveStore::BackupRoot() + "/Marrowvane.Save.3@20260101-000000-000-001.load.json";
    ASSERT_TRUE(Files::Write(newer, Save(3, Newer)));
    EXPECT_FALSE(SaveSlots::RestoreCopy(newer, 3)) << "from a newer game";
    EXPECT_FALSE(SaveSlots::Exists(3));
}

TEST(DemoSaveImport, TakesTheFirstReadableCopyIntoAnEmptySlot) {
    EXPECT_FALSE(DemoSaveImport::Available());
    const std::string key = DemoSaveImport::KeyFor(1);
    Put(key, "{damaged");
    Put(key + SaveSlots::BackupTail, Save(6, SaveData::CurrentVersion, true));
    Put(DemoSaveImport::KeyFor(2), Save(6, Newer));
    EXPECT_TRUE(DemoSaveImport::Available());
    Log::Capture log;
    EXPECT_EQ(DemoSaveImport::Read(1)->highestLevelIndex, 6);
    // The first number is the demo's slot and the second the game's. A refused import leaves slot
    // 1 empty, or the next line couldn't fill it.
    EXPECT_FALSE(DemoSaveImport::ImportInto(2, 1)) << "from a newer game";
    EXPECT_TRUE(DemoSaveImport::ImportInto(1, 1));
    EXPECT_FALSE(DemoSaveImport::ImportInto(1, 1)) << "in use now";

    const std::string text = SaveStore::Get(SaveSlots::KeyFor(1)).value_or("");
    SaveData data;
    std::string error;
    ASSERT_TRUE(ReadRecord(text, data, error));
    EXPECT_EQ(data.levelIndex, 6);
    // The imported save keeps its level but starts as a progress of its own: the ending counts as
    // unseen, the hit points are reset, and "line" gives way to a new lineage of 32 characters.
    EXPECT_FALSE(data.endingSeen);
    EXPECT_EQ(data.levelCurrentHp, 0);
    EXPECT_EQ(data.lineageId.size(), 32u);
}

TEST(DemoSaveImport, LevelsEndWhereTheDemoDid) {
    struct Case { int level, best, highest, newLevel, newBest, newHighest; const char* fruit; };
    // Levels are held at 26, and the best one at 25: 29, 28 and 29 become 26, 25 and 26, while
    // lower ones stay. The fruit follows the highest level, not the current one: with 24 it stays
    // "own", with 25 it becomes "last", even in a save that stands on level 3.
    for (const Case& c : {Case{29, 28, 29, 26, 25, 26, "last"}, Case{24, 23, 24, 24, 23, 24, "own"}, Case{3, 24, 25, 3, 24, 25, "last"}}) {
        SaveData data;
        data.levelIndex = c.level, data.bestLevelIndex = c.best, data.highestLevelIndex = c.highest;
        data.reachFruitId = "own";
        DemoSaveImport::Adapt(data, {26, "surface", "last"});
        EXPECT_EQ(data.levelIndex, c.newLevel);
        EXPECT_EQ(data.bestLevelIndex, c.newBest);
        EXPECT_EQ(data.highestLevelIndex, c.newHighest);
        EXPECT_EQ(data.reachFruitId, c.fruit);
    }
}

} // namespace
} // namespace Marrowvane
