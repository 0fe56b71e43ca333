/*
 * Lets SaveStore write into a folder of its own, changes or blocks the files behind its back, and
 * checks what it then reads, keeps and backs up. The fixture can set the store up as on a desktop,
 * with a mirror of the saves in a second folder, or as on a phone, with the file alone. Dropping
 * the store's statics stands for a new process, which must find its way from the files.
 * Files::fault makes chosen operations fail and stays in force until it is cleared, so checks that
 * read a file directly come after the clearing. The last tests cover the save's text form, the
 * choice of slot and the play log's file.
 */
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "persistence/PlayLogFile.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Marrowvane {
namespace {

// The first slot. Progress that has to make way may move to the second one, Marrowvane.Save.2, if
// that is free.
const std::string Key = "Marrowvane.Save.1";

// A save text of one line of progress.
std::string Save(const std::string& lineage, double play, double minutes, int level = 3) {
    SaveData data;
    data.version = SaveData::CurrentVersion;
    data.lineageId = lineage;
    data.totalPlaytimeSeconds = play;
    // Minutes count from an arbitrary base, so only differences between two saves matter: 60
    // against 0 makes a save one hour newer.
    data.lastSavedUtcTicks = std::int64_t((10000 + minutes) * 60) * Time::TicksPerSecond;
    data.bestLevelIndex = data.highestLevelIndex = level;
    std::string text;
    WriteRecord(text, data);
    return text;
}

// Fixture with a new folder for each SetUp. Tests with a table call SetUp again for each row, so
// it must work repeatedly within one test; the static number, shared by the tests of this process,
// keeps the folders apart.
class SaveStoreTest : public testing::Test {
protected:
    void SetUp() override {
        root = Files::DataFolder() + "/store-" + std::to_string(++number) + "/saves";
        SaveStore::ResetStatics();
        AsDesktop();
    }
    void TearDown() override {
        // The fault is static as well, and left in place it would break file operations of later
        // tests.
        Files::fault = nullptr;
        SaveStore::ResetStatics();
        SaveStore::ForTests() = {};
    }
    // The two flags that are true here are false on the phone; without them the store keeps no
    // mirror.
    void AsDesktop() { SaveStore::ForTests() = {root, {}, true, true, false}; }
    void AsPhone() { SaveStore::ForTests() = {root, {}, false, false, true}; }
    // The same folders, seen by a new process.
    void Restart() { SaveStore::ResetStatics(); }
    std::string FileText(const std::string& key = Key) {
        std::string text;
        Files::Read(SaveStore::PathFor(key), text);
        return text;
    }
    // The mirror's folder lies beside root, not in it. A fault on paths that begin with root and a
    // slash therefore spares the mirror.
    std::string MirrorPath(const std::string& key = Key) { return root + "-local/" + key + ".json"; }
    void PutFile(const std::string& path, std::string_view text) {
        Files::MakeFolder(path.substr(0, path.rfind('/')));
        ASSERT_TRUE(Files::Write(path, text));
    }
    int Backups(const std::string& reason, const std::string& key = Key) {
        // A backup is named after its key, "@", a time and its reason, so prefix and suffix pick
        // out the copies made for one cause.
        return int(Files::List(SaveStore::BackupRoot(), key + "@", "." + reason + ".json").size());
    }
    // Every operation on paths with this part fails.
    void Break(std::string part) {
        // The part is captured by value because the function outlives this call. An empty answer
        // lets the operation go on; any other text is the error.
        Files::fault = [part](std::string_view, const std::string& path) { return path.find(part) != std::string::npos ? std::string("no room") : std::string(); };
    }
    std::string root;
    static inline int number = 0;
};

TEST_F(SaveStoreTest, StampsCoverWholeCharacters) {
    EXPECT_EQ(SaveStore::Hash("abc"), "3:e71fa2190541574b");
    // The number before the colon counts characters: this one takes three bytes in UTF-8 and still
    // gives 1.
    EXPECT_EQ(SaveStore::Hash("가"), "1:afcfbd4c86b93bdf");
    EXPECT_EQ(SaveStore::Hash(""), "0:cbf29ce484222325");
}

TEST_F(SaveStoreTest, WhatIsSetOrQueuedIsReadBack) {
    EXPECT_FALSE(SaveStore::Has(Key));
    EXPECT_EQ(SaveStore::Get(Key), std::nullopt);
    EXPECT_TRUE(SaveStore::Set(Key, "first"));
    SaveStore::Queue(Key, "second");
    SaveStore::Queue(Key, "third");
    EXPECT_EQ(SaveStore::Get(Key), "third");
    EXPECT_EQ(FileText(), "third");
    // Up to here the store could answer from memory; after the restart the text has to come from
    // the disk.
    Restart();
    EXPECT_EQ(SaveStore::Get(Key), "third");
    SaveStore::Delete(Key);
    EXPECT_FALSE(SaveStore::Has(Key));
    EXPECT_EQ(Backups("deleted"), 1);
}

// A disk that takes nothing: the old file stands, the text serves from memory, the player is told once, and it is written
// as soon as the disk works again. In both forms and both ways of writing.
TEST_F(SaveStoreTest, ATextThatNoDiskTakesIsNotLost) {
    for (bool phone : {false, true})
        for (bool queue : {false, true}) {
            phone ? AsPhone() : AsDesktop();
            Restart();
            SaveStore::Set(Key, "old");
            int health = 0;
            // Goes up by 1 for a failure and down by 1 for the recovery, so a message sent twice
            // would show as 2 or -1.
            SaveStore::WriteHealthChanged.Add(nullptr, [&](bool failing) { health += failing ? 1 : -1; });
            // This part occurs in the mirror's path too, since that folder's name begins with
            // root. So on the desktop neither copy can be written.
            Break("saves");
            Log::Capture log;
            if (queue) SaveStore::Queue(Key, "new");
            else EXPECT_FALSE(SaveStore::Set(Key, "new"));
            EXPECT_EQ(SaveStore::Get(Key), "new");
            EXPECT_TRUE(SaveStore::InMemoryOnly(Key));
            EXPECT_EQ(health, 1);
            Files::fault = nullptr;
            // Reading fails as well while the fault is set, so the old file can be looked at only
            // now.
            EXPECT_EQ(FileText(), "old");
            // Nothing is saved in these 11 seconds. The store has to try again by itself as frames
            // pass, and Drain then waits for that writing.
            for (int second = 0; second < 11; ++second) Frame::Step(1);  // in any scene, and nobody asks
            SaveStore::Drain();
            EXPECT_EQ(FileText(), "new");
            EXPECT_FALSE(SaveStore::InMemoryOnly(Key));
            EXPECT_EQ(health, 0);
            // The listener holds a reference to health, which ends with this round of the loop.
            SaveStore::WriteHealthChanged.Clear();
        }
}

TEST_F(SaveStoreTest, TheEndIsTheLastChanceToWrite) {
    Log::Capture log;
    Break("saves");
    SaveStore::Set(Key, "the whole session");
    Files::fault = nullptr;
    Application::Quit();
    // A single short frame is far too little for the usual new attempt, which the test above gives
    // 11 seconds. So it is the quitting that gets the text written.
    Frame::Step(0.02);
    EXPECT_EQ(FileText(), "the whole session");
}

TEST_F(SaveStoreTest, TheMirrorTakesWhatTheFileCannot) {
    SaveStore::Set(Key, Save("a", 10, 0));
    Break(Key + ".json");
    const std::string next = Save("a", 20, 10);
    {
        Log::Capture log;
        Files::fault = [this](std::string_view, const std::string& path) { return path.find(root + "/") == 0 ? std::string("no right") : std::string(); };
        // Set reports whether the file itself was written, hence false. The text isn't in memory
        // only, though, because the mirror took it.
        EXPECT_FALSE(SaveStore::Set(Key, next));
        EXPECT_FALSE(SaveStore::InMemoryOnly(Key));
    }
    Files::fault = nullptr;
    Restart();
    EXPECT_EQ(SaveStore::Get(Key), next);
    // Reading after the restart also repairs the file from the mirror, so both copies agree again.
    EXPECT_EQ(FileText(), next);
}

// What the first read of a run makes of two copies that differ.
TEST_F(SaveStoreTest, TwoCopiesAreReconciled) {
    // The first two share the lineage "a", which makes them stages of one progress. The third is
    // saved last but has been played least and belongs to "b", so its later time alone must not
    // make it a successor.
    const std::string base = Save("a", 100, 0), newer = Save("a", 200, 60), other = Save("b", 50, 90);
    struct Case {
        const char* what;
        std::string file, mirror;  // written over what the store left; "-" removes
        std::string expected, backup;
        bool movesToSlot2;
    };
    // Between stages of one lineage the newer wins on either side. A damaged copy loses to the
    // sound one. A foreign lineage wins if it lies in the file but not if it lies in the mirror. A
    // mirror text without a lineage counts as the same progress and takes over "a", which is why
    // newer is expected there.
    const Case cases[] = {
        {"a newer save of the same progress arrived", newer, "", newer, "synced", false},
        {"another progress arrived", other, "", other, "replaced-outside", true},
        {"the file was deleted outside", "-", "", "", "deleted-elsewhere", false},
        {"the file is damaged", "{\"lastSaved", "", base, "corrupt-file", false},
        {"another program's text lies there", "{\"name\":\"other\"}", "", base, "corrupt-file", false},
        {"the mirror is damaged", "", "not json", base, "corrupt-mirror", false},
        {"the mirror went on by itself", "", newer, newer, "older-file", false},
        {"an older program went on in the mirror", "", Save("", 200, 60), newer, "older-file", false},
        {"the mirror was exchanged for another progress", "", other, base, "divergent", true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SetUp();
        Log::Capture log;
        // Writes base to the file and to the mirror; the lines below then change one of them, as
        // something outside the game would.
        SaveStore::Set(Key, base);
        if (c.file == "-") Files::Remove(SaveStore::PathFor(Key));
        else if (!c.file.empty()) PutFile(SaveStore::PathFor(Key), c.file);
        if (!c.mirror.empty()) PutFile(MirrorPath(), c.mirror);
        Restart();
        EXPECT_EQ(SaveStore::Get(Key).value_or(""), c.expected);
        EXPECT_EQ(Backups(c.backup), 1);
        // Where two lineages meet, a backup isn't enough: the free second slot is filled, so that
        // both can still be played.
        EXPECT_EQ(SaveStore::Has("Marrowvane.Save.2"), c.movesToSlot2);
        Restart();
        EXPECT_EQ(SaveStore::Get(Key).value_or(""), c.expected) << "and the next run agrees";
    }
}

// Where no backup can be made, a copy that gives way stays where it is, whatever is written afterwards. The next start that
// finds room makes up for it.
TEST_F(SaveStoreTest, NothingGivesWayWithoutACopy) {
    const std::string old = Save("a", 100, 0), other = Save("b", 50, 90), cut = "{\"lastSaved";
    struct Case {
        const char* what;
        std::string file;  // instead of the old text; "-" removes
        std::string leads, endangered;
        const char* reason;
    };
    const Case cases[] = {
        {"the file is gone, and the mirror is all that is left", "-", old, old, "deleted-elsewhere"},
        {"another progress arrived, and no slot is free", other, other, old, "replaced-outside"},
        {"the file is damaged", cut, old, cut, "corrupt-file"},
    };
    // The endangered text may survive in either place; which of them holds it is left to the
    // store.
    const auto anywhere = [&](const std::string& text) {
        std::string mirror;
        Files::Read(MirrorPath(), mirror);
        return FileText() == text || mirror == text;
    };
    for (const Case& c : cases)
        for (const bool queue : {false, true}) {
            SCOPED_TRACE(c.what);
            SetUp();
            Log::Capture log;
            SaveStore::Set(Key, old);
            // With the other slots taken, a foreign progress can't move there, and the backup is
            // its only way out.
            for (const char* slot : {"Marrowvane.Save.2", "Marrowvane.Save.3"}) SaveStore::Set(slot, Save(slot, 1, 1));
            c.file == "-" ? void(Files::Remove(SaveStore::PathFor(Key))) : PutFile(SaveStore::PathFor(Key), c.file);
            Restart();
            // Comes after the restart and before the first read, so the decision between the
            // copies is made while no backup can be written.
            Break("-backups");
            EXPECT_TRUE(SaveStore::Has(Key));
            EXPECT_EQ(SaveStore::Get(Key), c.leads);
            EXPECT_TRUE(anywhere(c.endangered));
            // Where the file is gone, the text in force and the endangered one are the same, so a
            // later save would replace it rightfully.
            if (c.file != "-") {
                // Carries the lineage of the text in force and a later time, so it counts as its
                // continuation and not as a third progress.
                const std::string later = Save(c.leads == other ? "b" : "a", 300, 200);
                queue ? SaveStore::Queue(Key, later) : void(SaveStore::Set(Key, later));
                EXPECT_EQ(SaveStore::Get(Key), later);
                EXPECT_TRUE(anywhere(c.endangered));
            }
            Files::fault = nullptr;
            Restart();
            SaveStore::Get(Key);
            EXPECT_EQ(Backups(c.reason), 1);
        }
}

TEST_F(SaveStoreTest, OnlyThePlayerDeletesWithoutACopy) {
    for (const bool phone : {false, true}) {
        SetUp();
        phone ? AsPhone() : AsDesktop();
        Log::Capture log;
        SaveStore::Set(Key, "text");
        Break("-backups");
        // A removal that the game decides on needs its backup first and is refused without one.
        // Delete stands for the player's own wish and goes through.
        EXPECT_FALSE(SaveStore::Remove(Key, "deleted-elsewhere"));
        EXPECT_EQ(SaveStore::Get(Key), "text");
        SaveStore::Delete(Key);
        EXPECT_FALSE(SaveStore::Has(Key));
        // SetUp doesn't clear the fault, so it has to go before the next round.
        Files::fault = nullptr;
    }
}

// A folder that nobody can look into isn't an empty one.
TEST_F(SaveStoreTest, AFolderThatCannotBeOpenedHasItsSaves) {
    for (const bool phone : {false, true}) {
        SetUp();
        phone ? AsPhone() : AsDesktop();
        Log::Capture log;
        SaveStore::Set(Key, "text");
        ASSERT_TRUE(Files::Rename(root, root + "-away"));
        // The link points at itself, so opening it fails with an error that differs from "not
        // there". Taking away permissions wouldn't stop root.
        std::filesystem::create_symlink(root, root);  // leads nowhere, for root too
        Restart();
        // A failed look must count as "there may be a save"; a plain no would make the slot seem
        // free. The text itself can then come from the desktop's mirror, while the phone has
        // nothing else to read.
        EXPECT_TRUE(SaveStore::Has(Key));
        EXPECT_EQ(SaveStore::Get(Key), phone ? std::nullopt : std::optional<std::string>("text"));
        // Removes the link itself, which makes room for moving the real folder back.
        std::filesystem::remove(root);
        ASSERT_TRUE(Files::Rename(root + "-away", root));
        Restart();
        EXPECT_EQ(SaveStore::Get(Key), "text");
    }
}

TEST_F(SaveStoreTest, ADamagedSlotGoesOnFromItsLatestCopy) {
    const std::string side = Key + ".bak", start = Save("a", 100, 0), quit = Save("a", 900, 60), stranger = Save("b", 9000, 90), cut = "{\"cut";
    struct Case {
        const char* what;
        std::string file, side;
        std::vector<std::string> copies, expected;  // "" deletes the slot
    };
    // The expected order is the damaged file, then the latest copy of the same progress, then the
    // side copy. In the first row stranger is the longest and latest but belongs to "b", so it is
    // left out, and start appears once though it is both a backup and the side copy. A deletion
    // ends the chain: the copy made before it isn't offered.
    const Case cases[] = {
        {"a later copy of the same progress", cut, start, {start, quit, stranger}, {cut, quit, start}},
        {"another program's text", "{}", start, {quit}, {"{}", quit, start}},
        {"after the first session", cut, "", {quit}, {cut, quit}},
        {"the side copy is damaged too", cut, "{\"side", {start, quit}, {cut, quit, "{\"side"}},
        {"what was deleted doesn't come back", cut, "", {quit, ""}, {cut}},
    };
    for (const bool phone : {false, true})
        for (const Case& c : cases) {
            SCOPED_TRACE(c.what);
            SetUp();
            if (phone) AsPhone();
            Log::Capture log;
            for (const std::string& copy : c.copies) {
                if (!copy.empty()) EXPECT_TRUE(SaveStore::Backup(Key, copy, "quit"));
                else SaveStore::Set(Key, quit), SaveStore::Delete(Key);
            }
            if (!c.side.empty()) SaveStore::Set(side, c.side);
            PutFile(SaveStore::PathFor(Key), c.file);
            // A sound mirror would step in for the damaged file and hide the chain that is tested
            // here.
            if (!phone) PutFile(MirrorPath(), c.file);
            std::vector<std::string> texts;
            for (const auto& candidate : SaveStore::ReadChain(Key, side)) texts.push_back(candidate.text);
            EXPECT_EQ(texts, c.expected);
        }
}

// It costs neither time nor memory, and makes room for the next save.
TEST_F(SaveStoreTest, AFileThatNoGameCouldHaveWrittenIsUnreadable) {
    // Two million opening brackets are more than a matter of size: a parser that followed them
    // would go two million levels deep.
    const std::string endless(2'000'000, '['), next = Save("a", 1, 1);
    for (const bool phone : {false, true}) {
        SetUp();
        if (phone) AsPhone();
        Log::Capture log;
        PutFile(SaveStore::PathFor(Key), endless);
        // The slot counts as taken although it yields no text. The next save may replace the file,
        // but only after it has been kept as "unreadable".
        EXPECT_TRUE(SaveStore::Has(Key));
        EXPECT_EQ(SaveStore::Get(Key), std::nullopt);
        EXPECT_TRUE(SaveStore::Set(Key, next));
        EXPECT_EQ(FileText(), next);
        EXPECT_EQ(Backups("unreadable"), 1);
    }
}

TEST_F(SaveStoreTest, AnUnreadableFileIsKeptBeforeItIsOverwritten) {
    for (bool phone : {true, false}) {
        SetUp();
        // Without a mirror there is only this one file.
        SaveStore::ForTests() = {root, {}, false, false, phone};
        SaveStore::Set(Key, "precious");
        Log::Capture log;
        Files::fault = [](std::string_view operation, const std::string& path) {
            // Only reading the save itself fails. Writing works, and a backup has more text
            // between its key and its ending, so it isn't hit.
            return operation == "read" && path.ends_with(Key + ".json") ? std::string("damaged sector") : std::string();
        };
        EXPECT_EQ(SaveStore::Get(Key), std::nullopt);
        EXPECT_TRUE(SaveStore::Has(Key));
        EXPECT_TRUE(SaveStore::Set(Key, "next"));
        Files::fault = nullptr;
        EXPECT_EQ(SaveStore::Get(Key), "next");
        const auto kept = Files::List(SaveStore::BackupRoot(), Key + "@", ".unreadable.json");
        ASSERT_EQ(kept.size(), 1u);
        EXPECT_EQ(SaveStore::ReadCopy(SaveStore::BackupRoot() + "/" + kept[0]), "precious");
    }
}

TEST_F(SaveStoreTest, BackupsKeepTheirLimits) {
    struct Case { const char* reason; int written, stay; };
    // Each reason has its own limit, so many copies of one kind never push out those of another:
    // of 13 for "load" 10 stay, of 3 for "daily" 1.
    for (const Case& c : {Case{"load", 13, 10}, Case{"daily", 3, 1}, Case{"pre-update", 22, 20}, Case{"synced", 31, 30}}) {
        for (int i = 0; i < c.written; ++i) EXPECT_TRUE(SaveStore::Backup(Key, "text " + std::to_string(i), c.reason));
        EXPECT_EQ(Backups(c.reason), c.stay) << c.reason;
    }
    // The numbers run from 0 to 12, so this is the text of the latest "load" copy. Asking for it
    // again counts as success.
    EXPECT_TRUE(SaveStore::Backup(Key, "text 12", "load"));
    EXPECT_EQ(Backups("load"), 10) << "the same text twice needs no second copy";
    EXPECT_EQ(SaveStore::RestoreCandidates(Key, true).size(), 11u) << "ten and the day's own; the others aren't offered";
    EXPECT_EQ(SaveStore::ReadCopy(SaveStore::BackupRoot() + "/../saves/" + Key + ".json"), std::nullopt);
}

TEST_F(SaveStoreTest, ADeletedSlotStaysDeletedUntilItIsRestored) {
    const std::string text = Save("gone", 100, 0);
    SaveStore::Set(Key, text);
    // The mark has to outlast the file. It is how a new process tells a returned old save from a
    // new one.
    SaveStore::MarkDeleted(Key);
    SaveStore::Delete(Key);
    Log::Capture log;
    // A folder that several computers share brings the old file back.
    PutFile(SaveStore::PathFor(Key), text);
    Restart();
    EXPECT_FALSE(SaveStore::Has(Key));
    // Looks for part of the store's own message, so a change of wording there has to be made here
    // too.
    EXPECT_TRUE(log.Has("다른 기기에서 지운 진행"));
    // The returned file has the text that was backed up at the deletion, so there is still one
    // copy.
    EXPECT_EQ(Backups("deleted"), 1);

    EXPECT_FALSE(SaveStore::RestoreInto(Key, ""));
    EXPECT_TRUE(SaveStore::RestoreInto(Key, text));
    EXPECT_FALSE(SaveStore::RestoreInto(Key, text)) << "the slot is in use now";
    // Restoring must also lift the mark, or this start would remove the slot again.
    Restart();
    EXPECT_EQ(SaveStore::Get(Key), text);
}

TEST_F(SaveStoreTest, LineageIsWrittenIntoATextOnce) {
    struct Case { const char *text, *expected; };
    // A missing lineage goes in front of the other fields, an empty one is filled where it stands,
    // and one that is set stays. A text that isn't an object comes back unchanged.
    for (const Case& c : {Case{"{\"gold\":1}", "{\"lineageId\":\"x\",\"gold\":1}"},
                          Case{"{\"gold\":1,\"lineageId\":\"\"}", "{\"gold\":1,\"lineageId\":\"x\"}"},
                          Case{"{\"gold\":1,\"lineageId\":\"y\"}", "{\"gold\":1,\"lineageId\":\"y\"}"}, Case{"broken", "broken"}})
        EXPECT_EQ(SaveStore::WithLineage(c.text, "x"), c.expected);
    EXPECT_EQ(SaveStore::NewLineage().size(), 32u);
    EXPECT_NE(SaveStore::NewLineage(), SaveStore::NewLineage());
}

TEST_F(SaveStoreTest, TheRecordIsOneCompactObjectWithEveryField) {
    SaveData data;
    // The largest finite double. It must survive the way into text and back exactly; one digit too
    // few could turn it into another number or infinity.
    data.gold = 1.7976931348623157e308;
    data.jam = -5;
    std::string text, error;
    WriteRecord(text, data);
    // The text is compared up to the exponent, which may be spelled in more than one way.
    EXPECT_TRUE(text.starts_with("{\"version\":0,\"gold\":1.7976931348623157e")) << text.substr(0, 80);
    EXPECT_NE(text.find("\"lineageId\":\"\""), std::string::npos);
    SaveData back;
    ASSERT_TRUE(ReadRecord(text, back, error)) << error;
    EXPECT_EQ(back.gold, data.gold);
    EXPECT_EQ(back.jam, -5);
    EXPECT_EQ(back.transcend.depthLit, -1);
    // The assignment empties the record first, so that nothing from the reading above remains. A
    // null list and an unknown field must not make the reading fail, and fields that are absent
    // keep their defaults, such as -1 for the best level.
    ASSERT_TRUE(ReadRecord("{\"version\":27,\"cutleryCounts\":null,\"unknown\":[1]}", back = {}, error));
    EXPECT_EQ(back.bestLevelIndex, -1);
}

TEST_F(SaveStoreTest, SlotsKeepToThree) {
    struct Case { int chosen, slot; };
    for (const Case& c : {Case{7, 3}, Case{0, 1}, Case{2, 2}}) {
        SaveSlots::Select(c.chosen);
        // Forgets the choice in memory, so Current has to find it where Select stored it. Numbers
        // outside 1 to 3 go to the nearest slot: 7 becomes 3, and 0 becomes 1.
        SaveSlots::ResetStatics();
        EXPECT_EQ(SaveSlots::Current(), c.slot);
        EXPECT_EQ(SaveSlots::KeyFor(c.chosen), "Marrowvane.Save." + std::to_string(c.slot));
    }
}

TEST_F(SaveStoreTest, ADamagedPlayLogIsPutAside) {
    const std::string path = Files::DataFolder() + "/playlog-test/build-playlog-slot1.json";
    PlayLogData log;
    log.sessions = 3;
    log.runs.push_back({});
    Files::MakeFolder(path.substr(0, path.rfind('/')));
    ASSERT_TRUE(PlayLogFile::Save(path, log));
    EXPECT_EQ(PlayLogFile::Load(path).sessions, 3);
    PutFile(path, "{\"sessions\":");
    Log::Capture capture;
    EXPECT_EQ(PlayLogFile::Load(path).sessions, 0);
    EXPECT_TRUE(capture.Has("[PlayLog] 읽기 실패"));
    // The damaged file is moved to another name in the same folder. That leaves the path free for
    // a new log and keeps the old text at hand.
    EXPECT_FALSE(Files::Exists(path));
    EXPECT_EQ(Files::List(Files::DataFolder() + "/playlog-test", "playlog-", ".json").size(), 1u);
}

} // namespace
} // namespace Marrowvane
