// What a list of slots shows, and the end and return of a slot.

#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveSystem.h"

namespace Marrowvane {

namespace {

SaveSlots::Summary SummaryOfCopy(const std::string& path, const std::string& text) {
    const SaveStore::Candidate copy{"copy", text};
    return SaveSlots::ReadFirst({&copy, 1}, Files::NameOf(path));
}

} // namespace

SaveSlots::Summary SaveSlots::ReadKey(const std::string& key) {
    if (!SaveStore::Has(key)) return {};
    return ReadFirst(SaveStore::ReadChain(key, key + BackupTail), key);
}

SaveSlots::Summary SaveSlots::ReadFirst(std::span<const SaveStore::Candidate> chain, const std::string& key) {
    const Summary fromNewerGame{{}, true, true};
    for (const auto& [source, text] : chain) {
        int version = 0;
        std::string error;
        if (SaveSystem::Parse(text, version, error)) {
            if (version > SaveData::CurrentVersion) {
                Log::Warning("[SaveSlots] {} — 이 빌드보다 새 버전(v{})이 쓴 세이브 — 읽기만 한다.", key, version);
                return fromNewerGame;
            }
            Summary summary{SlotSummaryData{}};
            if (ReadRecord(text, *summary.data, error)) return summary;
            Log::Warning("[SaveSlots] {} 요약을 못 읽었다: {}", key, error);
        } else if (SaveSystem::ProbeVersion(text) > SaveData::CurrentVersion) {
            Log::Warning("[SaveSlots] {} {} — 이 빌드가 못 읽는 새 버전 세이브({}) — 읽기만 한다.", key, source, error);
            return fromNewerGame;
        } else {
            Log::Warning("[SaveSlots] {} {}을 못 읽었다({}) — 다음 후보를 본다.", key, source, error);
        }
    }
    return {{}, true, false};
}

bool SaveSlots::AnyEndingSeen() {
    if (!anyEnding) {
        anyEnding = false;
        for (int slot = 1; slot <= Count && !*anyEnding; ++slot)
            if (const Summary summary = Read(slot)) anyEnding = summary->endingSeen;
    }
    return *anyEnding;
}

void SaveSlots::NoteEndingSeen() { anyEnding = true; }

void SaveSlots::Delete(int slot) {
    anyEnding.reset();
    DeleteKeys(KeyFor(slot));
    SaveStore::Flush();
    ArchivePlayLog(PlayLogPathFor(slot));
}

void SaveSlots::ArchivePlayLog(const std::string& path) {
    const std::string name = Files::NameOf(path);
    if (const Files::Result moved = Files::PutAside(path, name.substr(0, name.rfind('.'))); !moved)
        Log::Warning("[SaveSlots] 플레이 기록 보관 실패: {}", moved.error);
}

SaveSlots::Summary SaveSlots::ReadCopy(const std::string& path) {
    const auto text = SaveStore::ReadCopy(path);
    return text ? SummaryOfCopy(path, *text) : Summary{};
}

bool SaveSlots::RestoreCopyKey(const std::string& path, const std::string& targetKey) {
    const auto text = SaveStore::ReadCopy(path);
    if (!text || text->empty() || !SummaryOfCopy(path, *text) || !SaveStore::RestoreInto(targetKey, *text)) return false;
    anyEnding.reset();
    SaveStore::Flush();
    Log::Info("[SaveSlots] 사본을 {}에 되살렸다({})", targetKey, Files::NameOf(path));
    return true;
}

} // namespace Marrowvane
