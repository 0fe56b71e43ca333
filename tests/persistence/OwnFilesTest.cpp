// A copy of this program, beside assets of which one file is gone or cut, says which.

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "Engine.h"
#include "Startup.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace Marrowvane {
namespace {

namespace fs = std::filesystem;

// Checks the report on damaged assets from outside, with two processes. The second test builds a
// folder with a copy of the running program and its assets, harms one file at a time and starts
// the copy. The copy runs just this first test, which is disabled in normal runs, and leaves its
// answer in the file named by MARROWVANE_TOLD, where the parent reads it.
TEST(OwnFilesVictim, DISABLED_TellsWhatIsDamaged) {
    ASSERT_TRUE(Files::Write(std::getenv("MARROWVANE_TOLD"), DamagedFile()));
}

TEST(OwnFiles, WhatIsMissingOrCutIsNamed) {
    EXPECT_EQ(DamagedFile(), "");

    const fs::path home = Files::DataFolder() + "/copy", assets = home / "assets", told = home / "told";
    fs::create_directories(assets);
    fs::copy_file("/proc/self/exe", home / "game");
    for (const auto& entry : fs::directory_iterator(Assets::Root())) {
        // The folders that the cases harm are copied; the rest are links. Cutting a file through a
        // link would cut the real asset.
        const bool changes = entry.path().filename() == "Data" || entry.path().filename() == "Localization" || entry.path().filename() == "shaders";
        if (changes) fs::copy(entry, assets / entry.path().filename(), fs::copy_options::recursive);
        else fs::create_symlink(entry, assets / entry.path().filename());
    }
    // With the shard variables inherited, the child could leave out its single test as another
    // shard's.
    const std::string command = "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX MARROWVANE_TOLD='" + told.string() + "' '" + (home / "game").string()
                                + "' --gtest_also_run_disabled_tests --gtest_filter=OwnFilesVictim.* >/dev/null 2>&1";
    const struct { const char *file, *says; double left; } cases[] = {
        {"Localization/title.json", "Localization/title.json is missing", 0},
        {"shaders/FruitSurface.glsl", "shaders/FruitSurface.glsl is missing", 0},
        {"Data/RetiredNodes/v21.txt", "Data/RetiredNodes/v21.txt is missing", 0},
        {"Data/RetiredNodes/v13.txt", "Data/RetiredNodes/v13.txt", 0.5},
        {"Localization/field.json", "Localization/field.json", 0.5},
        {"shaders/FruitSurface.glsl", "shaders/FruitSurface.glsl", 0.5},
    };
    for (const auto& c : cases) {
        const fs::path file = assets / c.file, aside = home / "aside";
        fs::copy_file(file, aside, fs::copy_options::overwrite_existing);
        // A share of 0 removes the file; 0.5 cuts 1001 bytes to 500.
        if (c.left > 0) fs::resize_file(file, std::uintmax_t(c.left * double(fs::file_size(file))));
        else fs::remove(file);
        ASSERT_EQ(std::system(command.c_str()), 0);
        std::string text;
        Files::Read(told, text);
        EXPECT_EQ(text, c.says);
        // Puts the file back, so that the next case meets its own damage alone.
        fs::copy_file(aside, file, fs::copy_options::overwrite_existing);
    }
}

} // namespace
} // namespace Marrowvane
