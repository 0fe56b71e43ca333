#include "persistence/SaveSlots.h"

#include "engine/core/Files.h"
#include "engine/core/Preferences.h"
#include "persistence/SaveStore.h"
#include "platform/Edition.h"

namespace Marrowvane {

namespace {

int current = 0;  // 0: not read yet
bool migrated = false;

// The first slot that got the old text, or 0. The old one goes only after the new one stands.
int MoveOldSave() {
    if (!Preferences::Has(SaveSlots::LegacyKey)) return 0;
    for (int slot = 1; slot <= SaveSlots::Count; ++slot) {
        const std::string key = SaveSlots::KeyFor(slot);
        if (SaveStore::Has(key)) continue;
        if (!SaveStore::Set(key, Preferences::GetText(SaveSlots::LegacyKey))) {
            Log::Warning("[SaveSlots] 옛 세이브 옮기기 실패: {}", key);
            return 0;
        }
        Preferences::Delete(SaveSlots::LegacyKey);
        Preferences::Flush();
        return slot;
    }
    Log::Warning("[SaveSlots] 빈 슬롯이 없어 옛 세이브({})를 옮기지 않았다 — 슬롯 하나를 지우면 다음 실행에 옮겨진다.", SaveSlots::LegacyKey);
    return 0;
}

// Once in a run: the single save of the game's first days moves into a slot, with its play log.
void MigrateLegacy() {
    if (std::exchange(migrated, true) || SaveStore::ForTests().root || !SaveStore::LegacyPrefs()) return;
    const int slot = MoveOldSave();
    const std::string from = Files::DataFolder() + "/" + SaveSlots::LegacyPlayLog, to = SaveSlots::PlayLogPathFor(std::max(slot, 1));
    if (!Files::Exists(from) || Files::Exists(to)) return;
    if (const Files::Result moved = Files::Rename(from, to); !moved) Log::Warning("[SaveSlots] 옛 세이브 옮기기 실패: {}", moved.error);
}

int Valid(int slot) { return Clamp(slot, 1, SaveSlots::Count); }

} // namespace

int SaveSlots::Current() {
    if (current == 0) current = Valid(Preferences::GetInt(LastSlotKey, 1));
    return current;
}

void SaveSlots::Select(int slot) {
    current = Valid(slot);
    Preferences::SetInt(LastSlotKey, current);
    Preferences::Flush();
}

std::string SaveSlots::KeyFor(int slot) { return std::string(Edition::SavePrefix) + "Save." + std::to_string(Valid(slot)); }

std::string SaveSlots::CurrentKey() {
    MigrateLegacy();
    return KeyFor(Current());
}

bool SaveSlots::Exists(int slot) {
    MigrateLegacy();
    return SaveStore::Has(KeyFor(slot));
}

void SaveSlots::DeleteKeys(const std::string& key) {
    SaveStore::MarkDeleted(key);
    for (const char* tail : {BrokenTail, BackupTail, ""}) SaveStore::Delete(key + tail);  // of its copies, the last one is offered first
}

std::string SaveSlots::PlayLogHead() { return std::string("build-") + Edition::FileHead + "playlog-slot"; }
std::string SaveSlots::PlayLogPathFor(int slot) { return Files::DataFolder() + "/" + PlayLogHead() + std::to_string(slot) + ".json"; }

std::string SaveSlots::PlayLogPath() {
    MigrateLegacy();
    return PlayLogPathFor(Current());
}

void SaveSlots::ResetStatics() {
    current = 0;
    migrated = false;
    anyEnding.reset();
}

} // namespace Marrowvane
