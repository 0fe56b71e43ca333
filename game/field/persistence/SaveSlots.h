#pragma once
#include "Engine.h"
#include "persistence/SaveStore.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Marrowvane {

// The three save slots: their keys in the save store, which one is played, and what a list of them shows.
struct SaveSlots {
    static constexpr int Count = 3;
    static constexpr const char *LastSlotKey = "Marrowvane.LastSlot", *LegacyKey = "Marrowvane.Save", *LegacyPlayLog = "playlog.json",
                                *BackupTail = ".bak", *BrokenTail = ".broken";

    static int Current();  // 1 to 3
    static void Select(int slot);
    static std::string KeyFor(int slot);
    static std::string CurrentKey();
    static bool Exists(int slot);
    static std::string PlayLogHead();  // how the names of all slots' logs begin
    static std::string PlayLogPathFor(int slot);
    static std::string PlayLogPath();

    // Deletes a slot; its copies stay in the backups, its play log stays beside the new one.
    static void Delete(int slot);
    static void DeleteKeys(const std::string& key);  // with its side copies, and remembered as deleted
    static void ArchivePlayLog(const std::string& path);
    static bool TakeUpPlayLog(const std::string& lineage);  // of a game that was elsewhere, into the current slot; false: there is none

    // What is told of a save without loading the game (SlotSummaries.cpp, with deleting and restoring).
    struct SlotSummaryData {
        int version = 0;
        std::int64_t jam = 0;
        int totalAscensions = 0;
        double totalPlaytimeSeconds = 0;
        int highestLevelIndex = 0, bestLevelIndex = -1, levelIndex = 0;
        bool endingSeen = false;
        std::int64_t lastSavedUtcTicks = 0;
        bool ascensionAwaitingReentry = false;
        std::string reachSurfaceId, reachFruitId;  // of the highest level
        struct TranscendCount {
            int count = 0;
            void Fields(auto& f) { f("count", count); }
        } transcend;
        void Fields(auto& f) {
            f("version", version), f("jam", jam), f("totalAscensions", totalAscensions), f("totalPlaytimeSeconds", totalPlaytimeSeconds);
            f("highestLevelIndex", highestLevelIndex), f("bestLevelIndex", bestLevelIndex), f("levelIndex", levelIndex);
            f("endingSeen", endingSeen), f("lastSavedUtcTicks", lastSavedUtcTicks), f("ascensionAwaitingReentry", ascensionAwaitingReentry);
            f("reachSurfaceId", reachSurfaceId), f("reachFruitId", reachFruitId), f("transcend", transcend);
        }
    };
    // An empty slot has neither data nor a flag.
    struct Summary {
        std::optional<SlotSummaryData> data;
        bool broken = false;  // there is a save, and none of its copies can be read
        bool newer = false;   // … because a newer game wrote it
        explicit operator bool() const { return data.has_value(); }
        const SlotSummaryData* operator->() const { return &*data; }
    };
    static Summary Read(int slot) { return ReadKey(KeyFor(slot)); }
    static Summary ReadKey(const std::string& key);
    static Summary ReadFirst(std::span<const SaveStore::Candidate> chain, const std::string& key);

    // Whether the ending was seen in any slot.
    static bool AnyEndingSeen();
    static void NoteEndingSeen();

    // Copies in the backups, newest first, and bringing one back into an empty slot.
    static std::vector<std::string> CopiesOf(int slot, bool distinct) { return SaveStore::RestoreCandidates(KeyFor(slot), distinct); }
    static Summary ReadCopy(const std::string& path);
    static bool RestoreCopy(const std::string& path, int slot) { return !Exists(slot) && RestoreCopyKey(path, KeyFor(slot)); }
    static bool RestoreCopyKey(const std::string& path, const std::string& targetKey);

    static void ResetStatics();

private:
    static inline std::optional<bool> anyEnding;  // none: the slots must be asked
};

} // namespace Marrowvane
