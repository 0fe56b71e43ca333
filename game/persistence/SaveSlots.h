#pragma once
#include "game/Engine.h"

#include <string>

namespace Marrowvane {

// The three save slots: their keys in the save store, and which one is played.
struct SaveSlots {
    static constexpr int Count = 3;
    static constexpr const char *LastSlotKey = "Marrowvane.LastSlot", *LegacyKey = "Marrowvane.Save", *LegacyPlayLog = "playlog.json",
                                *BackupTail = ".bak", *BrokenTail = ".broken";

    static int Current();  // 1 to 3
    static void Select(int slot);
    static std::string KeyFor(int slot);
    static std::string CurrentKey();
    static bool Exists(int slot);
    static void DeleteKeys(const std::string& key);  // with its copies, and remembered as deleted
    static std::string PlayLogPathFor(int slot);
    static std::string PlayLogPath();
    static void ResetStatics();
};

} // namespace Marrowvane
