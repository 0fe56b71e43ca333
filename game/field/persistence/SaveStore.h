#pragma once
#include "Engine.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// Keeps one text for each key and loses none of them.
//
// A key is a file in the save folder, replaced in one step. On the desktop a second copy, the mirror, stands beside it with
// a stamp, so that a save that was changed, lost or damaged outside the game is noticed on its first read. Wherever a text
// finds no room on the disk, it stays in memory and is written again later, in every scene and once more at the end. What is
// replaced or removed goes to the backups folder first; without a copy it stays, and only the player's own deletion goes on.
// Main thread only; one writer works in the background.
struct SaveStore {
    static void Boot();  // once in a process: from then on the store looks after itself

    static bool Has(const std::string& key);
    static std::optional<std::string> Get(const std::string& key);
    static bool Set(const std::string& key, std::string_view text);  // true when the key's file now holds it
    static void Delete(const std::string& key) { Remove(key, "deleted"); }
    static bool Remove(const std::string& key, const std::string& reason);  // false: it stays, as no copy could be made
    static void Flush();

    // Writing in the background (SaveStoreWriter.cpp).
    static void Queue(const std::string& key, std::string text);  // returns at once; of several texts only the newest is written
    static void Drain();  // waits until nothing is queued. Every read does it first

    // Write health. Texts that no disk took stay in memory and serve their key.
    static bool LastWriteFailed();
    static inline Event<bool> WriteHealthChanged;                // true: it began to fail
    static bool InMemoryOnly(const std::string& key);

    // What a save text tells about itself (SaveStoreLineage.cpp).
    struct Stamp {
        int version = 0;
        std::int64_t lastSavedUtcTicks = 0;
        double totalPlaytimeSeconds = -1;
        std::string lineageId;  // kept by every save of one line of progress
        int bestLevelIndex = -1, highestLevelIndex = 0;
        struct Transcend {
            int count = 0;
            void Fields(auto& f) { f("count", count); }
        } transcend;
        void Fields(auto& f) {
            f("version", version); f("lastSavedUtcTicks", lastSavedUtcTicks); f("totalPlaytimeSeconds", totalPlaytimeSeconds); f("lineageId", lineageId);
            f("bestLevelIndex", bestLevelIndex); f("highestLevelIndex", highestLevelIndex); f("transcend", transcend);
        }
    };
    static std::optional<Stamp> ReadStamp(std::string_view text);  // none: damaged, or no save at all
    static double Playtime(std::string_view text);        // −1 without a stamp
    static std::int64_t SavedAt(std::string_view text);
    static int Dominance(std::string_view a, std::string_view b);  // 1: a is as new and as long; −1: b is; 0: neither
    static std::string NewLineage();
    static std::string Lineage(std::string_view text);  // a text without one has one made from its contents
    static std::string WithLineage(const std::string& text, const std::string& lineage);

    // The texts from which a slot may be loaded, the best first.
    struct Candidate { const char* label; std::string text; };
    static std::vector<Candidate> ReadChain(const std::string& key, const std::string& backupKey);
    // The same for keys of another edition: nothing is reconciled or written.
    static std::vector<Candidate> PeekChain(const std::string& key, const std::string& backupKey);
    static bool PeekHas(const std::string& key);

    // Copies in the backups folder (SaveStoreBackups.cpp). True when a copy exists or none is needed.
    static bool Backup(const std::string& key, std::string_view text, const std::string& reason);
    static bool BackupOncePerDay(const std::string& key, std::string_view text, const std::string& reason);

    // A deleted slot remembers what was deleted, so that a copy from another computer doesn't bring it back.
    static void MarkDeleted(const std::string& key);
    static std::vector<std::string> RestoreCandidates(const std::string& key, bool distinct);  // newest first
    static std::optional<std::string> ReadCopy(const std::string& path);
    static bool RestoreInto(const std::string& key, const std::string& text);  // only into an empty slot

    // All slots into a folder and back; how many.
    static int Snapshot(const std::string& folder, const std::string& keyHead = "Marrowvane.Save.");
    static int RestoreSnapshot(const std::string& folder, const std::string& keyHead = "Marrowvane.Save.");

    static std::string Hash(std::string_view text);
    static std::string Root();        // the save folder
    static std::string BackupRoot();
    static std::string PathFor(const std::string& key);

    // What decides the store's ways: by the device's form, or as a test sets it.
    static bool MirrorOn();
    static bool MirrorInFiles();  // else in the preferences
    static bool LegacyPrefs();    // the mirror shares the preference that bears the key's own name
    static bool MobileBranch();
    struct Overrides { std::optional<std::string> root; std::optional<bool> legacy, mirror, fileMirror, mobile; };
    static Overrides& ForTests();

    static void ResetStatics();
};

} // namespace Marrowvane
