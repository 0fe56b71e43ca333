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

// Whether a write has to survive a power cut.
enum class Safety { Flushed, Quick };

bool Exists(const std::string& path);  // also when its folder can't be looked into: only a sure no is a no
bool FolderExists(const std::string& path);
std::int64_t Length(const std::string& path);  // −1 when there is none
Result Read(const std::string& path, std::string& text);  // skips a byte-order mark
Result Write(const std::string& path, std::string_view text, Safety safety = Safety::Flushed);
Result Replace(const std::string& path, std::string_view text, Safety safety = Safety::Flushed);  // a temporary file beside it, then renamed over it
Result Rename(const std::string& from, const std::string& to);  // in one step, over what is there; the folder is flushed
Result PutAside(const std::string& path, const std::string& name);  // to "<name>-<time>.json" beside it; nothing there is fine
Result Copy(const std::string& from, const std::string& to);
Result Remove(const std::string& path);  // nothing there is fine
Result RemoveFolder(const std::string& path);  // with all that it holds
Result MakeFolder(const std::string& path);  // with those above it
std::vector<std::string> List(const std::string& folder, std::string_view head = {}, std::string_view tail = {});  // file names, sorted
std::string FullPath(const std::string& path);  // canonical, links resolved; as far as it exists
inline std::string NameOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// The persistent folder of this player's saves and preferences; a scripted run has a fresh one of its own.
const std::string& DataFolder();
void SetDataFolder(std::string path);
// Before anything in it is read. It is ours until the program ends, in whatever way; false: another one has it. Files that
// lie where the game kept them in its first days move along.
bool ClaimDataFolder();

// An empty data folder for a test, a measurement or a scripted run. It goes with its owner. Where none can be made, the program
// says so and ends.
class OwnData {
public:
    OwnData();
    ~OwnData() { RemoveFolder(folder); }
    OwnData(const OwnData&) = delete;
private:
    const std::string folder;
};

// Tests: asked before every operation ("read", "write", "flush", "rename", "copy", "remove", "folder"); a text it returns
// becomes that operation's failure. "flush" comes when all bytes are written.
extern std::function<std::string(std::string_view operation, const std::string& path)> fault;

} // namespace Engine::Files
