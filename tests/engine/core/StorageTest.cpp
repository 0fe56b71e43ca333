/*
 * Tries files, preferences, the data folder and asset paths against a real disk. Files::fault is
 * the lever for failures: it is called with the name of an operation, can hold that operation up,
 * and a text it returns makes the operation fail with that message. Preferences live in memory:
 * Flush asks for a write, Frame::Step hands it to a job, Write waits for the result, and Reload
 * goes back to what the file holds. The folder tests change HOME and use a second process, since
 * the claim on a folder is between programs.
 */
#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Preferences.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

using namespace Engine;

namespace {

std::string InData(const char* name) { return Files::DataFolder() + "/" + name; }
// The substitute text differs from whatever the tests write, so a failed read also fails the
// comparison.
std::string ReadAll(const std::string& path) {
    std::string text;
    return Files::Read(path, text) ? text : "(unreadable)";
}

} // namespace

TEST(FileStore, WritesReadsAndLists) {
    EXPECT_TRUE(Files::MakeFolder(InData("a/b")));
    // The text begins with a byte order mark of three bytes. Reading drops it and gives "one",
    // while Length counts the whole file, 3 + 3.
    EXPECT_TRUE(Files::Write(InData("a/b/one.json"), "\xEF\xBB\xBFone"));
    EXPECT_EQ(ReadAll(InData("a/b/one.json")), "one");
    EXPECT_EQ(Files::Length(InData("a/b/one.json")), 6);
    EXPECT_TRUE(Files::Copy(InData("a/b/one.json"), InData("a/b/two.json")));
    EXPECT_TRUE(Files::Replace(InData("a/b/two.json"), "zwei"));
    EXPECT_EQ(ReadAll(InData("a/b/two.json")), "zwei");
    EXPECT_EQ(Files::List(InData("a/b")), (std::vector<std::string>{"one.json", "two.json"}));
    EXPECT_EQ(Files::List(InData("a/b"), "t", ".json"), (std::vector<std::string>{"two.json"}));
    EXPECT_TRUE(Files::Remove(InData("a/b/two.json")));
    // Removing what is already gone counts as success.
    EXPECT_TRUE(Files::Remove(InData("a/b/two.json")));
    EXPECT_EQ(Files::Length(InData("a/b/two.json")), -1);
    // The last part needn't exist for the path to be resolved.
    EXPECT_EQ(Files::FullPath(InData("a/../a/b/./new")), Files::FullPath(InData("a/b")) + "/new");
}

TEST(FileStore, EveryFailureIsAMessageAndLeavesTheOldFile) {
    ASSERT_TRUE(Files::Write(InData("save"), "old"));
    ASSERT_TRUE(Files::MakeFolder(InData("folder")));
    std::string text;
    EXPECT_FALSE(Files::Read(InData("nothing"), text));
    // A folder stands under this name, so neither Write nor Replace can put a file there. Below, a
    // folder can't be made beneath the file "save".
    EXPECT_FALSE(Files::Write(InData("folder"), "x"));
    EXPECT_FALSE(Files::Replace(InData("folder"), "x"));
    EXPECT_FALSE(Files::MakeFolder(InData("save/below")));
    // Replace is made to fail at each of its stages in turn. Whichever one it is, the message has
    // to carry the reason and the old text has to be there in full.
    for (const char* operation : {"write", "flush", "rename"}) {
        Files::fault = [&](std::string_view now, const std::string&) { return now == operation ? std::string("disk full") : std::string(); };
        EXPECT_NE(Files::Replace(InData("save"), "new").error.find("disk full"), std::string::npos) << operation;
        Files::fault = nullptr;
        EXPECT_EQ(ReadAll(InData("save")), "old") << operation;
    }
    // The folder made above isn't in the result, as List gives files alone.
    EXPECT_EQ(Files::List(Files::DataFolder()), (std::vector<std::string>{"save"}));  // nothing temporary is left
}

TEST(Settings, OutliveTheProgramAndAreWrittenOnceAFrame) {
    int writes = 0;
    // Counts write operations and lets each go on. A Flush adds none by itself; the count rises
    // when the job started by a frame runs.
    Files::fault = [&](std::string_view operation, const std::string&) { writes += operation == "write"; return std::string(); };
    Preferences::SetFloat("settings.musicVolume", 0.3f);
    Preferences::Flush();
    Preferences::SetInt("count", INT_MIN);
    Preferences::SetText("글", "여러\n줄 \"말\"");
    Preferences::SetInt("on", 1);
    Preferences::Flush();
    EXPECT_EQ(writes, 0);
    Frame::Step(0.1);
    // The write happens in a job, so the count is dependable only after the jobs have finished.
    Jobs::FinishAll();
    Preferences::Flush();  // nothing new
    Frame::Step(0.1);
    Jobs::FinishAll();
    EXPECT_EQ(writes, 1);

    Preferences::SetInt("count", 5);  // never flushed
    // Drops the 5 that was set without a flush and brings back INT_MIN from the file.
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetFloat("settings.musicVolume"), 0.3f);
    EXPECT_EQ(Preferences::GetInt("count"), INT_MIN);
    EXPECT_EQ(Preferences::GetText("글"), "여러\n줄 \"말\"");
    EXPECT_EQ(Preferences::GetInt("missing", 7), 7);
    // The value under this key is a text, so asking for an int gives the fallback.
    EXPECT_EQ(Preferences::GetInt("글", 7), 7);
    Preferences::Delete("on");
    EXPECT_FALSE(Preferences::Has("on"));
}

// A frame never waits for a disk, of several texts the newest stays, and the end waits for it.
TEST(Settings, AreWrittenBesideTheGame) {
    // Atomic because the hook reads it on the thread that writes while the test changes it here.
    std::atomic<bool> stuck = true;
    Files::fault = [&](std::string_view operation, const std::string&) {
        while (operation == "write" && stuck) std::this_thread::yield();
        return std::string();
    };
    for (int volume = 1; volume <= 5; ++volume) {
        Preferences::SetInt("volume", volume);
        Preferences::Flush();
        // The first write hangs all through this loop, so a frame that waited for it would never
        // return.
        Frame::Step(0.02);
    }
    EXPECT_FALSE(Files::Exists(InData("preferences.json")));
    // Has to come before Write(), which waits for the pending write and would otherwise wait
    // forever.
    stuck = false;
    EXPECT_TRUE(Preferences::Write());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("volume"), 5);
}

TEST(Settings, WaitForAFullDisk) {
    Files::fault = [](std::string_view operation, const std::string&) { return std::string(operation == "write" ? "disk full" : ""); };
    Log::Capture log;
    Preferences::SetInt("seen", 1);
    EXPECT_FALSE(Preferences::Write());
    Files::fault = nullptr;
    // The failed write is tried again within these eleven seconds of frames, with no further
    // Flush. Reload then shows that the value reached the file.
    for (int second = 0; second < 11; ++second) Frame::Step(1);  // nobody asks again
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("seen"), 1);
}

// Whatever a file holds that can't be read, the next write doesn't destroy it.
TEST(Settings, ADamagedFileIsPutAsideAndALockedOneStays) {
    const std::string path = InData("preferences.json"), damaged = "{\"a\":";
    Log::Capture log;
    ASSERT_TRUE(Files::Write(path, damaged));
    Preferences::Reload();
    Preferences::SetInt("b", 1);
    EXPECT_TRUE(Preferences::Write());
    // The dash in the prefix leaves out preferences.json itself, so just the file put aside is
    // counted.
    const auto aside = Files::List(Files::DataFolder(), "preferences-", ".json");
    ASSERT_EQ(aside.size(), 1u);
    EXPECT_EQ(ReadAll(InData(aside[0].c_str())), damaged);

    const std::string sound = ReadAll(path);
    // The file is fine this time but can't be read. Its content is unknown to the program, so
    // Write must refuse and not replace it.
    Files::fault = [](std::string_view operation, const std::string&) { return std::string(operation == "read" ? "no right" : ""); };
    Preferences::Reload();
    Preferences::SetInt("b", 2);
    EXPECT_FALSE(Preferences::Write());
    Files::fault = nullptr;
    EXPECT_EQ(ReadAll(path), sound);
}

// --- The data folder ---

namespace {

// Another process that tries to take the folder: 0 when it got it.
int ClaimElsewhere(const std::string& home) {
    const pid_t child = fork();
    if (child == 0) {
        setenv("HOME", home.c_str(), 1);
        unsetenv("XDG_DATA_HOME");
        // Makes the folder follow the environment set just above, and no longer the one copied
        // from the parent process.
        Files::SetDataFolder("");
        // _exit ends the child at once, without the exit handlers and buffered output it shares
        // with the test program.
        _exit(Files::ClaimDataFolder() ? 0 : 1);
    }
    int status = -1;
    waitpid(child, &status, 0);
    return WEXITSTATUS(status);
}

struct Environment {
    // Both members are initialised before the body changes anything, so they hold the earlier HOME
    // and data folder for the destructor to put back.
    explicit Environment(const std::string& home) : before(std::getenv("HOME") ? std::getenv("HOME") : ""), fresh(Files::DataFolder()) {
        setenv("HOME", home.c_str(), 1);
        unsetenv("XDG_DATA_HOME");
        Files::SetDataFolder("");
    }
    ~Environment() {
        setenv("HOME", before.c_str(), 1);
        // A test may have set this variable in the meantime, and it would take precedence over
        // HOME.
        unsetenv("XDG_DATA_HOME");
        Files::SetDataFolder(fresh);
    }
    std::string before, fresh;
};

} // namespace

TEST(DataFolder, BelongsToOneProgramUntilThatEnds) {
    // Worked out before Environment exists, because that changes the folder InData builds on.
    const std::string home = InData("home");
    const Environment environment(home);
    EXPECT_EQ(ClaimElsewhere(home), 0) << "and its lock ends with it";
    EXPECT_TRUE(Files::ClaimDataFolder());
    // The claim made here still holds, so the other process is turned away.
    EXPECT_EQ(ClaimElsewhere(home), 1);
}

TEST(DataFolder, FollowsTheSystemAndTakesTheOldOneAlong) {
    // The old place lies below .config and the new one below .local/share, with a different folder
    // in the middle of the path.
    const std::string home = InData("home"), old = home + "/.config/marrowvane/Marrowvane/Marrowvane", name = "/marrowvane/Quillory/Marrowvane";
    const Environment environment(home);
    ASSERT_TRUE(Files::MakeFolder(old + "/saves"));
    ASSERT_TRUE(Files::Write(old + "/saves/one.json", "one"));
    // A start that was killed while it copied.
    ASSERT_TRUE(Files::MakeFolder(home + "/.local/share" + name + ".part"));
    // Claiming does the move: it has to cope with the unfinished .part folder, bring the saves
    // over and remove the old place.
    ASSERT_TRUE(Files::ClaimDataFolder());
    EXPECT_EQ(Files::DataFolder(), home + "/.local/share" + name);
    EXPECT_EQ(ReadAll(Files::DataFolder() + "/saves/one.json"), "one");
    EXPECT_FALSE(Files::FolderExists(old));

    // Only once: what appears in the old place later is another program's.
    ASSERT_TRUE(Files::MakeFolder(old));
    // Makes the next claim start from the environment again, as a new run of the program would.
    Files::SetDataFolder("");
    ASSERT_TRUE(Files::ClaimDataFolder());
    EXPECT_TRUE(Files::Exists(Files::DataFolder() + "/saves/one.json"));

    // Once set, XDG_DATA_HOME replaces .local/share below HOME as the base.
    setenv("XDG_DATA_HOME", (home + "/elsewhere").c_str(), 1);
    Files::SetDataFolder("");
    EXPECT_EQ(Files::DataFolder(), home + "/elsewhere" + name);
}

// Its next write would go to the player's own saves.
TEST(DataFolder, AToolWithoutOneOfItsOwnEnds) {
    testing::GTEST_FLAG(death_test_style) = "threadsafe";  // other threads may hold a lock that a mere copy never gets
    // No folder can be made in /proc, so OwnData can't get one and ends the process with code 1.
    // The last argument is matched against what it prints to the error stream.
    EXPECT_EXIT({ setenv("TMPDIR", "/proc", 1); const Files::OwnData own; }, testing::ExitedWithCode(1), "TMPDIR");
}

TEST(AssetPaths, CannotLeaveTheirFolder) {
    Log::Capture log;
    // Each path breaks a different rule: climbing out directly or midway, an absolute path,
    // backslashes, a colon, an empty part, no name, or the folder itself.
    for (const char* path : {"../CMakeLists", "/etc/passwd", "a/../../CMakeLists", "a\\..\\b", "file:x", "a//b", "", "."})
        EXPECT_FALSE(Assets::LoadText(path)) << path;
    EXPECT_TRUE(Assets::List("..", ".txt").empty());
}
