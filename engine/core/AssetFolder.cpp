#include "engine/core/AssetFolder.h"

#include "engine/core/Files.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include <fmt/ranges.h>

namespace Engine::AssetFolder {
namespace {

// Where assets/ may lie: beside the program or above it, where the build folder is, or in the share/ of where it's installed.
std::vector<std::string> Places() {
    namespace fs = std::filesystem;
    std::error_code error;
    std::vector<std::string> places;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    for (fs::path folder = program.parent_path(); !folder.empty(); folder = folder.parent_path()) {
        places.push_back((folder / "assets").string());
        places.push_back((folder / "share" / program.filename() / "assets").string());
        if (folder == folder.root_path()) break;
    }
    return places;
}

// Other programs have a folder of this name too. Without this file nothing can be drawn.
bool IsOurs(const std::string& folder) { return Files::Exists(folder + "/shaders/include/Common.glsl"); }

} // namespace

std::string Find() {
    const auto places = Places();
    const auto ours = std::ranges::find_if(places, IsOurs);
    return ours == places.end() ? "" : *ours;
}

std::string Missing() {
    if (!Find().empty()) return {};
    return fmt::format("The game's pictures, sounds and texts are missing. None of these folders holds them:\n  {}", fmt::join(Places(), "\n  "));
}

} // namespace Engine::AssetFolder
