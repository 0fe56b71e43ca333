#pragma once
// Files, with every failure told as a value.

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Files {

// Empty when it worked; else a sentence with the system's reason.
struct Result {
    std::string error;
    explicit operator bool() const { return error.empty(); }
};

bool Exists(const std::string& path);
bool FolderExists(const std::string& path);
std::int64_t Length(const std::string& path);  // −1 when there is none
Result Read(const std::string& path, std::string& text);  // skips a byte-order mark
Result Write(const std::string& path, std::string_view text);  // exclusively, flushed to the device
Result Replace(const std::string& path, std::string_view text);  // a temporary file, flushed, then renamed over the path
Result Rename(const std::string& from, const std::string& to);  // in one step, over what is there; the folder is flushed
Result Copy(const std::string& from, const std::string& to);
Result Remove(const std::string& path);  // nothing there is fine
Result MakeFolder(const std::string& path);
std::vector<std::string> List(const std::string& folder, std::string_view head = {}, std::string_view tail = {});  // file names, sorted
std::string FullPath(const std::string& path);  // canonical, links resolved; as far as it exists

// The persistent folder of this player's saves and preferences; a scripted run has a fresh one of its own.
const std::string& DataFolder();
void SetDataFolder(std::string path);

// Tests: asked before every operation ("write", "rename", …); a text it returns becomes that operation's failure.
extern std::function<std::string(std::string_view operation, const std::string& path)> fault;

} // namespace Engine::Files
