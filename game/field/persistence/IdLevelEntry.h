#pragma once

#include <string>
#include <vector>

namespace Marrowvane {

// How a save writes the level of a thing with a name.
struct IdLevelEntry {
    std::string id;
    int level = 0;
    void Fields(auto& f) { f("id", id), f("level", level); }
    bool operator==(const IdLevelEntry&) const = default;
};
using IdLevels = std::vector<IdLevelEntry>;

} // namespace Marrowvane
