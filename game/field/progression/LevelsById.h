/*
 * Pairs a list of named levels with a map from name to place in it; nothing is removed, so the
 * places stay valid.
 */
#pragma once

#include "persistence/IdLevelEntry.h"

#include <map>
#include <string_view>

namespace Marrowvane {

// Levels by name, in the order in which the names first came.
class LevelsById {
public:
    bool Has(std::string_view id) const { return places.contains(id); }
    int Get(std::string_view id, int absent = 0) const {
        const auto found = places.find(id);
        return found == places.end() ? absent : entries[found->second].level;
    }
    int& operator[](std::string_view id) {
        const auto found = places.find(id);
        if (found != places.end()) return entries[found->second].level;
        // The size before appending is the new entry's place. Adding another name may move the
        // entries, so don't keep the returned reference.
        places.emplace(id, entries.size());
        return entries.emplace_back(IdLevelEntry{std::string(id), 0}).level;
    }
    const IdLevels& Entries() const { return entries; }

private:
    IdLevels entries;
    std::map<std::string, std::size_t, std::less<>> places;
};

} // namespace Marrowvane
