// What a list of slots shows, and the end and return of a slot.

#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "persistence/PlayLogFile.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveSystem.h"

namespace Marrowvane {

namespace {

// Wraps one text as a chain of one, so a copy is judged by the same rules as a slot. The file's
// name serves only the log.
SaveSlots::Summary SummaryOfCopy(const std::string& path, const std::string& text) {
    const SaveStore::Candidate copy{"copy", text};
    return SaveSlots::ReadFirst({&copy, 1}, Files::NameOf(path));
}

} // namespace

SaveSlots::Summary SaveSlots::ReadKey(const std::string& key) {
    // A slot without a save gives an empty summary, which differs from the one for a save that
    // exists but can't be read.
    if (!SaveStore::Has(key)) return {};
    return ReadFirst(SaveStore::ReadChain(key, key + BackupTail), key);
}

// The first candidate that can be read wins. Damaged ones are passed over, but a save of a newer
// game ends the search.
SaveSlots::Summary SaveSlots::ReadFirst(std::span<const SaveStore::Candidate> chain, const std::string& key) {
    const Summary fromNewerGame{{}, true, true};
    for (const auto& [source, text] : chain) {
        int version = 0;
        std::string error;
        if (SaveSystem::Parse(text, version, error)) {
            if (version > SaveData::CurrentVersion) {
                Log::Warning("[SaveSlots] {} — 이 빌드보다 새 버전(v{})이 쓴 세이브 — 읽기만 한다.", key, version);
                // Going on would show an older backup as if it were the slot's game, and the
                // player could then write over the newer one.
                return fromNewerGame;
            }
            Summary summary{SlotSummaryData{}};
            if (ReadRecord(text, *summary.data, error)) return summary;
            Log::Warning("[SaveSlots] {} 요약을 못 읽었다: {}", key, error);
        } else if (SaveSystem::ProbeVersion(text) > SaveData::CurrentVersion) {
            // A version that can't be probed is an empty optional, which compares less than any
            // number, so such a text counts as damaged and not as newer.
            Log::Warning("[SaveSlots] {} {} — 이 빌드가 못 읽는 새 버전 세이브({}) — 읽기만 한다.", key, source, error);
            return fromNewerGame;
        } else {
            Log::Warning("[SaveSlots] {} {}을 못 읽었다({}) — 다음 후보를 본다.", key, source, error);
        }
    }
    // Also the answer to an empty chain.
    return {{}, true, false};
}

bool SaveSlots::AnyEndingSeen() {
    if (!anyEnding) {
        // Set before the loop because its condition reads the value. The answer is kept until a
        // slot is deleted or restored; a slot without a readable summary counts as not seen.
        anyEnding = false;
        for (int slot = 1; slot <= Count && !*anyEnding; ++slot)
            if (const Summary summary = Read(slot)) anyEnding = summary->endingSeen;
    }
    return *anyEnding;
}

void SaveSlots::NoteEndingSeen() { anyEnding = true; }

namespace {

std::string GameIn(int slot) {
    // The backup is asked only when the save itself names no game.
    const std::string key = SaveSlots::KeyFor(slot), game = SaveStore::Lineage(SaveStore::Get(key).value_or(""));
    return game.empty() ? SaveStore::Lineage(SaveStore::Get(key + SaveSlots::BackupTail).value_or("")) : game;
}

// An older log knows its game only by the slot, which is about to lose it.
void NameGameOf(const std::string& path, const std::string& lineage) {
    std::string error;
    auto log = Files::Exists(path) ? PlayLogFile::Read(path, error) : std::nullopt;
    // A log that is absent, unreadable or already named is left as it is.
    if (!log || !log->lineageId.empty()) return;
    log->lineageId = lineage;
    PlayLogFile::Save(path, *log);
}

} // namespace

void SaveSlots::Delete(int slot) {
    anyEnding.reset();
    // Must come before DeleteKeys: the game's name is read from the slot's save or its backup, and
    // both are about to go. Without it TakeUpPlayLog couldn't find an older log again.
    NameGameOf(PlayLogPathFor(slot), GameIn(slot));
    DeleteKeys(KeyFor(slot));
    SaveStore::Flush();
    ArchivePlayLog(PlayLogPathFor(slot));
}

void SaveSlots::ArchivePlayLog(const std::string& path) {
    // The name is cut at its last dot: "a.b.json" is put aside as "a.b". A failure is only logged,
    // as the slot is gone by then.
    const std::string name = Files::NameOf(path);
    if (const Files::Result moved = Files::PutAside(path, name.substr(0, name.rfind('.'))); !moved)
        Log::Warning("[SaveSlots] 플레이 기록 보관 실패: {}", moved.error);
}

// It lies beside the others since its game was deleted, or still with the slot that its game has left.
bool SaveSlots::TakeUpPlayLog(const std::string& lineage) {
    const std::string own = PlayLogPath();
    std::string latest, path;
    for (const std::string& name : Files::List(Files::DataFolder(), PlayLogHead(), ".json")) {
        const std::string lies = Files::DataFolder() + "/" + name;
        // A log already at the target needs no move, and one whose slot still holds this game is
        // in use there. Both are passed over.
        bool played = lies == own;
        for (int slot = 1; slot <= Count; ++slot) played = played || (lies == PlayLogPathFor(slot) && GameIn(slot) == lineage);
        std::string error;
        const auto log = played ? std::nullopt : PlayLogFile::Read(lies, error);
        // The stamps are compared as text and the latest wins. With equal stamps the one listed
        // later does, and >= also lets a log without a stamp be found.
        if (log && log->lineageId == lineage && log->lastSavedAt >= latest) latest = log->lastSavedAt, path = lies;
    }
    if (path.empty()) return false;
    const Files::Result moved = Files::Rename(path, own);
    if (!moved) Log::Warning("[SaveSlots] 플레이 기록 되찾기 실패: {}", moved.error);
    return bool(moved);
}

SaveSlots::Summary SaveSlots::ReadCopy(const std::string& path) {
    const auto text = SaveStore::ReadCopy(path);
    return text ? SummaryOfCopy(path, *text) : Summary{};
}

bool SaveSlots::RestoreCopyKey(const std::string& path, const std::string& targetKey) {
    const auto text = SaveStore::ReadCopy(path);
    // RestoreInto stands last, so the target isn't touched until the copy has been read, holds
    // text and gives a summary.
    if (!text || text->empty() || !SummaryOfCopy(path, *text) || !SaveStore::RestoreInto(targetKey, *text)) return false;
    // The restored game may have seen the ending, so the kept answer no longer holds.
    anyEnding.reset();
    SaveStore::Flush();
    Log::Info("[SaveSlots] 사본을 {}에 되살렸다({})", targetKey, Files::NameOf(path));
    return true;
}

} // namespace Marrowvane
