#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Preferences.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::string InData(const char* name) { return Files::DataFolder() + "/" + name; }
std::string ReadAll(const std::string& path) {
    std::string text;
    return Files::Read(path, text) ? text : "(unreadable)";
}

} // namespace

TEST(FileStore, WritesReadsAndLists) {
    EXPECT_TRUE(Files::MakeFolder(InData("a/b")));
    EXPECT_TRUE(Files::Write(InData("a/b/one.json"), "\xEF\xBB\xBFone"));
    EXPECT_EQ(ReadAll(InData("a/b/one.json")), "one");
    EXPECT_EQ(Files::Length(InData("a/b/one.json")), 6);
    EXPECT_TRUE(Files::Copy(InData("a/b/one.json"), InData("a/b/two.json")));
    EXPECT_TRUE(Files::Replace(InData("a/b/two.json"), "zwei"));
    EXPECT_EQ(ReadAll(InData("a/b/two.json")), "zwei");
    EXPECT_EQ(Files::List(InData("a/b")), (std::vector<std::string>{"one.json", "two.json"}));
    EXPECT_EQ(Files::List(InData("a/b"), "t", ".json"), (std::vector<std::string>{"two.json"}));
    EXPECT_TRUE(Files::Remove(InData("a/b/two.json")));
    EXPECT_TRUE(Files::Remove(InData("a/b/two.json")));
    EXPECT_EQ(Files::Length(InData("a/b/two.json")), -1);
    EXPECT_EQ(Files::FullPath(InData("a/../a/b/./new")), Files::FullPath(InData("a/b")) + "/new");
}

TEST(FileStore, EveryFailureIsAMessageAndLeavesTheOldFile) {
    ASSERT_TRUE(Files::Write(InData("save"), "old"));
    ASSERT_TRUE(Files::MakeFolder(InData("folder")));
    std::string text;
    EXPECT_FALSE(Files::Read(InData("nothing"), text));
    EXPECT_FALSE(Files::Write(InData("folder"), "x"));
    EXPECT_FALSE(Files::Replace(InData("folder"), "x"));
    EXPECT_FALSE(Files::MakeFolder(InData("save/below")));
    for (const char* operation : {"write", "flush", "rename"}) {
        Files::fault = [&](std::string_view now, const std::string&) { return now == operation ? std::string("disk full") : std::string(); };
        EXPECT_NE(Files::Replace(InData("save"), "new").error.find("disk full"), std::string::npos) << operation;
        Files::fault = nullptr;
        EXPECT_EQ(ReadAll(InData("save")), "old") << operation;
    }
    EXPECT_EQ(Files::List(Files::DataFolder()), (std::vector<std::string>{"save"}));  // nothing temporary is left
}

TEST(Settings, OutliveTheProgramAndAreWrittenOnceAFrame) {
    int writes = 0;
    Files::fault = [&](std::string_view operation, const std::string&) { writes += operation == "write"; return std::string(); };
    Preferences::SetFloat("settings.musicVolume", 0.3f);
    Preferences::Flush();
    Preferences::SetInt("count", INT_MIN);
    Preferences::SetText("글", "여러\n줄 \"말\"");
    Preferences::SetBool("on", true);
    Preferences::Flush();
    EXPECT_EQ(writes, 0);
    Frame::Step(0.1);
    Preferences::Flush();  // nothing new
    Frame::Step(0.1);
    EXPECT_EQ(writes, 1);

    Preferences::SetInt("count", 5);  // never flushed
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetFloat("settings.musicVolume"), 0.3f);
    EXPECT_EQ(Preferences::GetInt("count"), INT_MIN);
    EXPECT_EQ(Preferences::GetText("글"), "여러\n줄 \"말\"");
    EXPECT_TRUE(Preferences::GetBool("on"));
    EXPECT_EQ(Preferences::GetInt("missing", 7), 7);
    EXPECT_EQ(Preferences::GetInt("글", 7), 7);
    Preferences::Delete("on");
    EXPECT_FALSE(Preferences::Has("on"));
}

TEST(Settings, ABrokenFileIsLoggedAndReadsAsEmpty) {
    ASSERT_TRUE(Files::Write(InData("preferences.json"), "{\"a\":"));
    Log::Capture log;
    Preferences::Reload();
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
    EXPECT_FALSE(Preferences::Has("a"));
}

TEST(AssetPaths, CannotLeaveTheirFolder) {
    Log::Capture log;
    for (const char* path : {"../CMakeLists", "/etc/passwd", "a/../../CMakeLists", "a\\..\\b", "file:x", "a//b", "", "."})
        EXPECT_FALSE(Assets::LoadText(path)) << path;
    EXPECT_TRUE(Assets::List("..", ".txt").empty());
}
