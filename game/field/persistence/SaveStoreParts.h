#pragma once
// What the files of the save store share. Nobody else includes this.

#include "engine/core/Files.h"
#include "persistence/SaveStore.h"

#include <set>
#include <unordered_map>
#include <unordered_set>

namespace Marrowvane::Saving {

enum class Source { File, Mirror };  // the mirror, or the copy in memory

// A text that gives way to the other copy of its key, but that no backup took yet. Until then its place isn't written.
struct Loser {
    Source place;
    std::string text, reason;
};

struct State {
    std::unordered_map<std::string, Source> served;  // which copy answers for a key in this run; absent: not compared yet
    std::unordered_set<std::string> unreadable;      // the file exists but could not be read
    std::unordered_set<std::string> unreadableKept;  // … and was put aside
    std::unordered_set<std::string> keepFailureLogged;
    std::unordered_set<std::string> deletionChecked;
    std::unordered_map<std::string, Loser> losers;
    std::unordered_map<std::string, std::string> memoryCopies;
    double triedAt = 0;          // when the copies in memory were written last, in real time
    bool roomDidNotHelp = false;  // freeing old backups made no room
    bool lastWriteFailed = false;
    int failuresSinceLog = 0;
};
extern State state;

Source Serving(const std::string& key);

// Files.
std::optional<std::string> ReadOrNone(const std::string& path, const std::string& key);
bool IsTooLong(const std::string& path);
Files::Result WriteAtomic(const std::string& path, std::string_view text, Files::Safety safety = Files::Safety::Flushed);
std::string BackupName(const std::string& key, const std::string& reason);  // a new one at every call
bool IsScratchKey(const std::string& key);
struct SlotKey { std::string head; int number = 0; explicit operator bool() const { return number > 0; } };
SlotKey ParseSlotKey(const std::string& key);  // "Marrowvane.Save.2"

// The mirror; without one it answers with the copy in memory.
std::optional<std::string> MirrorGet(const std::string& key);
std::optional<std::string> MirrorStamp(const std::string& key);
bool MirrorPut(const std::string& key, std::string_view text, bool fileHasIt);  // false when it doesn't hold the text
void MirrorDelete(const std::string& key);
struct MirrorPlace { std::string text, stamp; };
MirrorPlace MirrorFiles(const std::string& key);
bool WriteMirror(const MirrorPlace& place, const std::string& key, std::string_view text, bool fileHasIt);  // from any thread
constexpr const char* PendingMark = "pending:";  // in the stamp of a text that the file never got

// Files that can't be read are never lost.
void MarkUnreadable(const std::string& key);
bool KeepUnreadable(const std::string& key);
void Written(const std::string& key);  // its file holds the newest text now
bool MayWrite(const std::string& key, Source place);  // it holds nothing that has no copy

void DropKey(const std::string& key);
bool KeepBeforeRemove(const std::string& key, const std::string& reason, bool makeRoom);

// Applies what the writer did.
void Pump();
// What became of one text, wherever it was written.
void Settle(const std::string& key, std::string_view text, bool fileHasIt, bool mirrorHasIt, const std::string& error);

// Lines of progress.
void Reconcile(const std::string& key);
bool WasDeleted(const std::string& key, std::string_view text);
void ApplyDeletedElsewhere(const std::string& key);
bool IsOfDeletion(const std::string& path);  // a copy that was made when its slot was deleted

constexpr std::int64_t SkewTicks = 15 * 60 * Time::TicksPerSecond;  // the difference allowed between two computers' clocks

} // namespace Marrowvane::Saving
