#include "engine/core/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <utility>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Engine::Files {

std::function<std::string(std::string_view, const std::string&)> fault;

namespace {

std::string dataFolder;

Result Failed(const std::string& what, const std::string& path, const std::string& reason) { return {what + " " + path + ": " + reason}; }
Result Failed(const std::string& what, const std::string& path) { return Failed(what, path, std::strerror(errno)); }

// The failure that a test wants here, if any.
std::string Fault(std::string_view operation, const std::string& path) { return fault ? fault(operation, path) : std::string(); }

class Descriptor {
public:
    Descriptor(const std::string& path, int flags) : fd(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() { Close(); }
    bool Close() { return fd < 0 || close(std::exchange(fd, -1)) == 0; }
    explicit operator bool() const { return fd >= 0; }
    operator int() const { return fd; }
private:
    int fd;
};

bool WriteAll(int fd, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(fd, text.data(), text.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) text.remove_prefix(std::size_t(written));
    }
    return true;
}

// After this the folder's entries are on the device too.
bool FlushFolder(const std::string& file) {
    const fs::path folder = fs::path(file).parent_path();
    Descriptor descriptor(folder.empty() ? "." : folder.string(), O_RDONLY | O_DIRECTORY);
    return descriptor && fsync(descriptor) == 0;
}

template <class Act> Result Try(const char* what, const std::string& path, Act act) {
    std::error_code error;
    act(error);
    return error ? Failed(what, path, error.message()) : Result{};
}

} // namespace

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

std::int64_t Length(const std::string& path) {
    struct stat about{};
    return stat(path.c_str(), &about) == 0 && S_ISREG(about.st_mode) ? about.st_size : -1;
}

Result Read(const std::string& path, std::string& text) {
    if (const auto reason = Fault("read", path); !reason.empty()) return Failed("can't read", path, reason);
    Descriptor file(path, O_RDONLY);
    struct stat about{};
    if (!file || fstat(file, &about) != 0) return Failed("can't read", path);
    text.resize(std::size_t(about.st_size));
    std::size_t length = 0;
    for (;;) {
        if (length == text.size()) text.resize(length + 4096);  // grew, or tells no size
        const ssize_t got = read(file, text.data() + length, text.size() - length);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) return Failed("can't read", path);
        if (got == 0) break;
        length += std::size_t(got);
    }
    text.resize(length);
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    return {};
}

namespace {

// Makes a file ours before it is cut: another copy of the program may be writing the same one. Between opening and locking
// it may have been renamed away, so the lock counts only on what the path still names.
bool OwnFile(const Descriptor& file, const std::string& path) {
    struct stat ours{}, named{};
    return file && flock(file, LOCK_EX | LOCK_NB) == 0 && fstat(file, &ours) == 0 && stat(path.c_str(), &named) == 0 &&
           ours.st_ino == named.st_ino && ours.st_dev == named.st_dev;
}

bool Fill(const Descriptor& file, const std::string& path, std::string_view text, Safety safety, std::string& reason) {
    if (ftruncate(file, 0) != 0 || !WriteAll(file, text)) return false;
    reason = Fault("flush", path);
    return reason.empty() && (safety != Safety::Flushed || fsync(file) == 0);
}

} // namespace

Result Write(const std::string& path, std::string_view text, Safety safety) {
    if (const auto reason = Fault("write", path); !reason.empty()) return Failed("can't write", path, reason);
    Descriptor file(path, O_WRONLY | O_CREAT);
    std::string reason;
    if (OwnFile(file, path) && Fill(file, path, text, safety, reason) && file.Close()) return {};
    return reason.empty() ? Failed("can't write", path) : Failed("can't write", path, reason);
}

Result Replace(const std::string& path, std::string_view text, Safety safety) {
    const fs::path target(path);
    const std::string temporary = (target.parent_path() / ("~" + target.filename().string() + ".tmp")).string();
    if (const auto reason = Fault("write", temporary); !reason.empty()) return Failed("can't write", temporary, reason);
    Descriptor file(temporary, O_WRONLY | O_CREAT);
    if (!OwnFile(file, temporary)) return Failed("can't write", temporary);
    std::string reason;
    Result result;
    if (Fill(file, temporary, text, safety, reason)) result = Rename(temporary, path);  // still locked
    else result = reason.empty() ? Failed("can't write", temporary) : Failed("can't write", temporary, reason);
    if (!result) unlink(temporary.c_str());
    return result;
}

Result Rename(const std::string& from, const std::string& to) {
    if (const auto reason = Fault("rename", to); !reason.empty()) return Failed("can't rename to", to, reason);
    if (rename(from.c_str(), to.c_str()) != 0) return Failed("can't rename to", to);
    FlushFolder(to);  // best effort: the rename itself is done
    return {};
}

Result Copy(const std::string& from, const std::string& to) {
    if (const auto reason = Fault("copy", to); !reason.empty()) return Failed("can't copy to", to, reason);
    return Try("can't copy to", to, [&](std::error_code& error) { fs::copy_file(from, to, fs::copy_options::overwrite_existing, error); });
}

Result Remove(const std::string& path) {
    if (const auto reason = Fault("remove", path); !reason.empty()) return Failed("can't remove", path, reason);
    return unlink(path.c_str()) == 0 || errno == ENOENT ? Result{} : Failed("can't remove", path);
}

Result RemoveFolder(const std::string& path) {
    return Try("can't remove", path, [&](std::error_code& error) { fs::remove_all(path, error); });
}

Result MakeFolder(const std::string& path) {
    if (const auto reason = Fault("folder", path); !reason.empty()) return Failed("can't make the folder", path, reason);
    return Try("can't make the folder", path, [&](std::error_code& error) { fs::create_directories(path, error); });
}

std::vector<std::string> List(const std::string& folder, std::string_view head, std::string_view tail) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;
        std::string name = entry->path().filename().string();
        const bool fits = name.size() >= head.size() + tail.size() && name.starts_with(head) && name.ends_with(tail);
        if (fits && entry->is_regular_file(unreadable)) names.push_back(std::move(name));
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::string FullPath(const std::string& path) {
    std::error_code error;
    const fs::path full = fs::weakly_canonical(fs::absolute(path, error), error);
    return error ? path : full.string();
}

const std::string& DataFolder() {
    if (dataFolder.empty()) {
        const char* home = std::getenv("HOME");
        dataFolder = std::string(home && *home ? home : ".") + "/.config/marrowvane/Marrowvane/Marrowvane";
    }
    return dataFolder;
}

void SetDataFolder(std::string path) { dataFolder = std::move(path); }

std::string MakeFreshFolder() {
    std::error_code error;
    std::string path = (fs::temp_directory_path(error) / "marrowvane-XXXXXX").string();
    return mkdtemp(path.data()) ? path : std::string();
}

} // namespace Engine::Files
