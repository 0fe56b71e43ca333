#include "engine/core/Files.h"

#include "engine/core/Descriptor.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Engine::Files {

std::function<std::string(std::string_view, const std::string&)> fault;

namespace {

Result Failed(const std::string& what, const std::string& path, const std::string& reason) { return {what + " " + path + ": " + reason}; }
Result Failed(const std::string& what, const std::string& path) { return Failed(what, path, std::strerror(errno)); }

// The failure that a test wants here, if any.
std::string Fault(std::string_view operation, const std::string& path) { return fault ? fault(operation, path) : std::string(); }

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
    const fs::file_type type = fs::status(path, error).type();
    return type == fs::file_type::regular || type == fs::file_type::none;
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

bool Fill(const Descriptor& file, const std::string& path, std::string_view text, Safety safety, std::string& reason) {
    if (!file || !WriteAll(file, text)) return false;
    reason = Fault("flush", path);
    return reason.empty() && (safety != Safety::Flushed || fsync(file) == 0);
}

Result Move(const std::string& from, const std::string& to, Safety safety) {
    if (const auto reason = Fault("rename", to); !reason.empty()) return Failed("can't rename to", to, reason);
    if (rename(from.c_str(), to.c_str()) != 0) return Failed("can't rename to", to);
    if (safety == Safety::Flushed) FlushFolder(to);  // best effort: the rename itself is done
    return {};
}

} // namespace

Result Write(const std::string& path, std::string_view text, Safety safety) {
    if (const auto reason = Fault("write", path); !reason.empty()) return Failed("can't write", path, reason);
    Descriptor file(path, O_WRONLY | O_CREAT | O_TRUNC);
    std::string reason;
    if (Fill(file, path, text, safety, reason) && file.Close()) return {};
    return reason.empty() ? Failed("can't write", path) : Failed("can't write", path, reason);
}

Result Replace(const std::string& path, std::string_view text, Safety safety) {
    const fs::path target(path);
    const std::string temporary = (target.parent_path() / ("~" + target.filename().string() + ".tmp")).string();
    if (const auto reason = Fault("write", temporary); !reason.empty()) return Failed("can't write", temporary, reason);
    Descriptor file(temporary, O_WRONLY | O_CREAT | O_TRUNC);
    std::string reason;
    Result result;
    if (Fill(file, temporary, text, safety, reason) && file.Close()) result = Move(temporary, path, safety);
    else result = reason.empty() ? Failed("can't write", temporary) : Failed("can't write", temporary, reason);
    if (!result) unlink(temporary.c_str());
    return result;
}

Result Rename(const std::string& from, const std::string& to) { return Move(from, to, Safety::Flushed); }

Result PutAside(const std::string& path, const std::string& name) {
    if (!Exists(path)) return {};
    const std::string head = path.substr(0, path.rfind('/') + 1) + name + "-" + Time::FormatTicks(Time::LocalTicks(), "yyyyMMdd-HHmmss");
    std::string free = head + ".json";
    for (int n = 2; Length(free) >= 0; ++n) free = head + "-" + std::to_string(n) + ".json";
    return Rename(path, free);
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

} // namespace Engine::Files
