#pragma once
#include "game/persistence/SaveData.h"

#include <string_view>

namespace Marrowvane {

// Brings saves of older versions up to date, one version after the other. Each step answers one change of the game: what
// took a new name keeps its levels, and what was taken away is paid back.
struct SaveMigration {
    static inline bool ReadingDemo = false;  // the save is one of the demo, whose levels are grouped otherwise

    static void Upgrade(std::string_view text, SaveData& data);
};

} // namespace Marrowvane
