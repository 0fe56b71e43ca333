/*
 * Copies a save of the demo into a free slot and fits it to the longer road. Available and Read
 * only peek at the demo's keys. ImportInto checks the slot and hands over to ImportKey, which
 * parses the save, adapts it, writes it under the target key and confirms that it is there.
 */
#include "persistence/DemoSaveImport.h"

#include "engine/core/Records.h"
#include "persistence/SaveMigration.h"
#include "persistence/SaveSystem.h"
#include "platform/Edition.h"

namespace Marrowvane {

namespace {

const DemoSaveImport::Road DemoRoad{Edition::DemoLevels, Edition::DemoLastSurface, Edition::DemoLastFruit};

// While it stands, older saves are read as those of the demo.
struct AsDemo {
    // The flag is global, so it is tied to a scope: every return, also one from inside the loop in
    // ReadSave, clears it again.
    AsDemo() { SaveMigration::ReadingDemo = true; }
    ~AsDemo() { SaveMigration::ReadingDemo = false; }
};

std::vector<SaveStore::Candidate> TextsOf(const std::string& demoKey) { return SaveStore::PeekChain(demoKey, demoKey + SaveSlots::BackupTail); }

// The last level of the demo is as far as its picture goes.
void ShowLastLevel(auto& save, const DemoSaveImport::Road& demo) {
    if (demo.levels < 1 || save.highestLevelIndex < demo.levels - 1 || demo.lastSurface.empty() || demo.lastFruit.empty()) return;
    save.reachSurfaceId = demo.lastSurface;
    save.reachFruitId = demo.lastFruit;
}

// The first that can be read counts, and none when a newer game wrote it.
std::optional<SaveData> ReadSave(const std::string& demoKey) {
    const AsDemo asDemo;
    for (const auto& [source, text] : TextsOf(demoKey)) {
        int version = 0;
        std::string error;
        if (auto data = SaveSystem::Parse(text, version, error)) return version <= SaveData::CurrentVersion ? data : std::nullopt;
    }
    return {};
}

} // namespace

std::string DemoSaveImport::KeyFor(int demoSlot) {
    return std::string(Edition::SavePrefix) + "Demo.Save." + std::to_string(Clamp(demoSlot, 1, SaveSlots::Count));
}

bool DemoSaveImport::Available() {
    if (Edition::QaRun || Edition::TakeRun) return false;
    for (int slot = 1; slot <= SaveSlots::Count; ++slot)
        if (SaveStore::PeekHas(KeyFor(slot))) return true;
    return false;
}

SaveSlots::Summary DemoSaveImport::Read(int demoSlot) {
    const std::string key = KeyFor(demoSlot);
    if (!SaveStore::PeekHas(key)) return {};
    const AsDemo asDemo;
    SaveSlots::Summary summary = SaveSlots::ReadFirst(TextsOf(key), key);
    summary.newer = false;
    // Adapt ends with the same call, so the summary shows the surface and fruit that the imported
    // save will have.
    if (summary) ShowLastLevel(*summary.data, DemoRoad);
    return summary;
}

bool DemoSaveImport::ImportInto(int demoSlot, int targetSlot) {
    return !SaveSlots::Exists(targetSlot) && ImportKey(KeyFor(demoSlot), SaveSlots::KeyFor(targetSlot));
}

bool DemoSaveImport::ImportKey(const std::string& demoKey, const std::string& targetKey) {
    if (SaveStore::Has(targetKey)) return false;
    std::optional<SaveData> data = ReadSave(demoKey);
    if (!data) {
        Log::Warning("[DemoSaveImport] {}을 못 읽었다 — 가져오지 않는다.", demoKey);
        return false;
    }
    Adapt(*data, DemoRoad);
    // With its own lineage, two copies of one demo save are different games, also to PlayLog,
    // which tells games apart by it.
    data->lineageId = SaveStore::NewLineage();
    // Only now, with a save in hand, are the target's keys cleared: a failed read leaves them as
    // they were.
    SaveSlots::DeleteKeys(targetKey);
    std::string text;
    WriteRecord(text, *data);
    SaveStore::Set(targetKey, text);
    SaveStore::Flush();
    // No result is taken from Set or Flush, so the key's presence decides whether the import
    // counts.
    if (!SaveStore::Has(targetKey)) return false;
    Log::Info("[DemoSaveImport] {} → {} (최고 처치 L{} · 환생 {})", demoKey, targetKey, data->bestLevelIndex + 1, data->totalAscensions);
    return true;
}

void DemoSaveImport::Adapt(SaveData& data, const Road& demo) {
    data.endingSeen = false;
    data.levelCurrentHp = 0;  // a whole fruit
    if (demo.levels < 1) return;
    // With 30 levels the best kill can be index 29, while the level reached or played may be 30,
    // the first beyond the demo.
    data.bestLevelIndex = std::min(data.bestLevelIndex, demo.levels - 1);
    data.highestLevelIndex = std::min(data.highestLevelIndex, demo.levels);
    data.levelIndex = std::min(data.levelIndex, demo.levels);
    ShowLastLevel(data, demo);
}

} // namespace Marrowvane
