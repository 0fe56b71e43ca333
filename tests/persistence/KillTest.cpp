// A program that writes saves without a pause is killed at random moments. After each restart the newest text that it had
// reported as written must be there, whole. MARROWVANE_KILLS=3000 runs as long as one likes.

#include "engine/core/Files.h"
#include "persistence/SaveStore.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <random>

#include <sys/wait.h>
#include <unistd.h>

namespace Marrowvane {
namespace {

const std::string Key = "Marrowvane.Save.1";

// Any cut in it shows.
std::string TextOf(int number) {
    std::string text = "{\"version\":1,\"lineageId\":\"one\",\"lastSavedUtcTicks\":" + std::to_string(number) + ",\"totalPlaytimeSeconds\":" + std::to_string(number) + ",\"fill\":\"";
    for (int i = 0; i < 400; ++i) text += std::to_string(number) + "·";
    return text + "\"}";
}
int NumberIn(const std::string& text) {
    const int number = int(SaveStore::Playtime(text));
    return text == TextOf(number) ? number : -1;
}

// The victim: started by the test below as a process of its own, with the folder and the first number.
TEST(SaveStoreVictim, DISABLED_WritesUntilItIsKilled) {
    const char* folder = std::getenv("MARROWVANE_VICTIM");
    ASSERT_TRUE(folder);
    const bool phone = std::getenv("MARROWVANE_PHONE");
    SaveStore::ForTests() = {std::string(folder) + "/saves", {}, !phone, !phone, phone};
    for (int number = std::atoi(std::getenv("MARROWVANE_FIRST"));; ++number) {
        bool written = false;
        if (number % 3) {
            written = SaveStore::Set(Key, TextOf(number));
        } else {
            SaveStore::Queue(Key, TextOf(number));
            SaveStore::Drain();
            written = !SaveStore::InMemoryOnly(Key);
        }
        if (written && write(3, &number, sizeof number) != sizeof number) return;
    }
}

int RunAndKill(const std::string& folder, int first, bool phone, int afterMicroseconds) {
    int reports[2];
    if (pipe(reports) != 0) return -1;
    const pid_t child = fork();
    if (child == 0) {
        setenv("MARROWVANE_VICTIM", folder.c_str(), 1);
        setenv("TMPDIR", folder.c_str(), 1);  // it can't clean up any more
        setenv("MARROWVANE_FIRST", std::to_string(first).c_str(), 1);
        if (phone) setenv("MARROWVANE_PHONE", "1", 1);
        for (const char* shard : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(shard);  // its only case belongs to this process
        dup2(reports[1], 3);
        if (!freopen("/dev/null", "w", stdout)) _exit(1);
        execl("/proc/self/exe", "victim", "--gtest_also_run_disabled_tests", "--gtest_filter=SaveStoreVictim.*", nullptr);
        _exit(1);
    }
    close(reports[1]);
    int last = first - 1, number = 0;
    // It gets its time from its first report on: starting takes longer than writing.
    if (read(reports[0], &number, sizeof number) == sizeof number) {
        last = number;
        usleep(useconds_t(afterMicroseconds));
    }
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    while (read(reports[0], &number, sizeof number) == sizeof number) last = number;
    close(reports[0]);
    return last;
}

TEST(SaveStoreKill, NothingThatWasReportedIsLost) {
    const char* wanted = std::getenv("MARROWVANE_KILLS");
    const int kills = wanted ? std::atoi(wanted) : 60;
    std::mt19937 chance(7);
    for (bool phone : {false, true}) {
        const std::string folder = Files::DataFolder() + (phone ? "/phone" : "/desktop");
        ASSERT_TRUE(Files::MakeFolder(folder));
        int first = 1;
        for (int i = 0; i < kills / 2; ++i) {
            const int reported = RunAndKill(folder, first, phone, int(chance() % 4000));
            ASSERT_GE(reported, first) << "the victim wrote nothing";
            SaveStore::ResetStatics();
            SaveStore::ForTests() = {folder + "/saves", {}, !phone, !phone, phone};
            const auto text = SaveStore::Get(Key);
            ASSERT_TRUE(text);
            const int found = NumberIn(*text);
            ASSERT_GE(found, reported) << "kill " << i << ": " << text->substr(0, 60);
            first = found + 1;
        }
    }
    SaveStore::ResetStatics();
    SaveStore::ForTests() = {};
}

} // namespace
} // namespace Marrowvane
