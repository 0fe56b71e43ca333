#pragma once
#include "Engine.h"
#include "persistence/SaveData.h"

#include <string_view>

namespace Marrowvane {

// Brings saves of older versions up to date, one version after the other. Each step answers one change of the game: what
// took a new name keeps its levels, and what was taken away is paid back.
struct SaveMigration {
    static inline Fresh<bool> ReadingDemo{false};  // the save is one of the demo, whose levels are grouped otherwise

    // The first saves name no version. Another program's text, which has none of their fields either, is no save.
    static bool IsSave(std::string_view text, int version);
    static void Upgrade(std::string_view text, SaveData& data);
};

} // namespace Marrowvane
