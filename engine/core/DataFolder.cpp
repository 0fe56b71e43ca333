// Where the player's files lie, and that only one program writes them.

#include "engine/core/Descriptor.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <thread>

#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace Engine::Files {
namespace {

std::string dataFolder;
Descriptor lock;  // the system opens it again when the program ends, even when it is killed

std::string Home() {
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    const passwd* user = getpwuid(getuid());  // not the current folder: the next start may have another one
    return user && user->pw_dir && *user->pw_dir ? user->pw_dir : ".";
}

std::string UsualFolder() {
    const char* shared = std::getenv("XDG_DATA_HOME");
    return (shared && *shared == '/' ? std::string(shared) : Home() + "/.local/share") + "/marrowvane/Quillory/Marrowvane";
}

// All of a folder under a new name, on any disk. The new name appears in one step, with everything below it.
Result MoveFolder(const std::string& from, const std::string& to) {
    const auto failed = [&](const std::string& reason) { return Result{"can't move " + from + " to " + to + ": " + reason}; };
    if (const Result made = MakeFolder(fs::path(to).parent_path().string()); !made) return made;
    if (rename(from.c_str(), to.c_str()) == 0) return {};
    if (errno != EXDEV) return failed(std::strerror(errno));

    const std::string part = to + ".part";
    std::error_code error;
    fs::remove_all(part, error);
    fs::copy(from, part, fs::copy_options::recursive, error);
    if (error) return failed(error.message());
    if (syncfs(Descriptor(part, O_RDONLY | O_DIRECTORY)) != 0 || rename(part.c_str(), to.c_str()) != 0) return failed(std::strerror(errno));
    return {};
}

// Where the player's files are now.
std::string FindFolder() {
    const std::string old = Home() + "/.config/marrowvane/Marrowvane/Marrowvane", usual = UsualFolder();
    if (FolderExists(usual) || !FolderExists(old)) return usual;
    const Descriptor alone(old, O_RDONLY | O_DIRECTORY);
    flock(alone, LOCK_EX);  // a second start waits here, and finds the new folder
    if (FolderExists(usual)) return usual;
    const Result moved = MoveFolder(old, usual);
    if (!moved) Log::Warning("[Files] {}", moved.error);
    return moved ? usual : old;  // then the next start tries again
}

} // namespace

const std::string& DataFolder() {
    if (dataFolder.empty()) dataFolder = UsualFolder();
    return dataFolder;
}

void SetDataFolder(std::string path) {
    dataFolder = std::move(path);
    lock.Close();
}

bool ClaimDataFolder() {
    constexpr int Tries = 20;
    constexpr std::chrono::milliseconds Pause(50);  // a game that was just closed may still be writing
    if (dataFolder.empty()) dataFolder = FindFolder();
    MakeFolder(dataFolder);
    lock = Descriptor(dataFolder + "/lock", O_RDWR | O_CREAT);
    for (int i = 0; i < Tries; ++i) {
        // Where no file can be locked, none could be written, or the disk knows no locks.
        if (!lock || flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
        std::this_thread::sleep_for(Pause);
    }
    lock.Close();
    return false;
}

static std::string MakeFreshFolder() {
    std::error_code error;
    std::string path = (fs::temp_directory_path(error) / "marrowvane-XXXXXX").string();
    if (!error && mkdtemp(path.data())) return path;
    // Without one the next write would go to the player's own saves.
    fmt::print(stderr, "There is no folder for temporary files ({}). Let TMPDIR name one.\n", error ? error.message() : std::strerror(errno));
    std::exit(1);
}

OwnData::OwnData() : folder(MakeFreshFolder()) { SetDataFolder(folder); }

} // namespace Engine::Files
