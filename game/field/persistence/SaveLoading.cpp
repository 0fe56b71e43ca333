// Reading: which text of the slot is taken, and who receives which part of it.

#include "engine/core/Records.h"
#include "engine/core/Text.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "persistence/SaveMigration.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/Moment.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/Contribution.h"
#include "run/EconomyManager.h"
#include "run/RunRecord.h"
#include "run/UpgradeSystem.h"

#include <charconv>

namespace Marrowvane {

void SaveSystem::Start() {
    Load();
    hasLoaded = true;
    // Told only now, when Load has filled the systems or begun a fresh game.
    RunRecord::OnSaveLoaded();
    Contribution::Forget();
    Subscribe();
    HookLateSystems();
    lastSaveTime = Time::Real();
}

void SaveSystem::Load() {
    readOnly = false;
    // A new id for a fresh game, or for a save that has none; a save that names its own replaces
    // it below.
    lineageId = SaveStore::NewLineage();
    const std::string key = SaveSlots::CurrentKey(), backupKey = key + SaveSlots::BackupTail, brokenKey = key + SaveSlots::BrokenTail;
    if (!SaveStore::Has(key)) return LoadFresh();

    constexpr int Current = SaveData::CurrentVersion;
    // The first copy that can be parsed wins, and the loop ends with its import. Copies that fail
    // are passed over, unless one turns out to come from a newer game.
    for (const SaveStore::Candidate& candidate : SaveStore::ReadChain(key, backupKey)) {
        const std::string_view source = candidate.label;
        int version = 0;
        std::string error;
        std::optional<SaveData> data = Parse(candidate.text, version, error);
        if (!data) {
            // Without a version the optional is empty, and an empty optional is never greater than
            // a number, so such a text goes on to the next copy.
            if (const auto probed = ProbeVersion(candidate.text); probed > Current) {
                // A newer game wrote this save, and it can't be read: nothing will be saved.
                Log::Error("[SaveSystem] 이 빌드(v{})가 못 읽는 새 버전(v{}) 세이브({}, {}) — 이 세이브는 저장하지 않는다.", Current, *probed, source, error);
                // The loop stops here instead of trying older copies, so the player doesn't go on
                // from an old state beside a newer save.
                readOnly = true;
                break;
            }
            // This copy can't be read: the next one is tried.
            Log::Error("[SaveSystem] 세이브({})를 못 읽었다({}) — 다음 후보를 읽는다.", source, error);
            // Only the unreadable main file is put aside. What already lies under the broken key
            // is backed up first, and it is overwritten only if that worked; while Suspended,
            // nothing is written.
            if (source == "file" && !Suspended && SaveStore::Backup(brokenKey, SaveStore::Get(brokenKey).value_or(""), "broken-old"))
                SaveStore::Set(brokenKey, candidate.text);
            continue;
        }
        // An older copy takes the place of the save; the next saving mends the file.
        if (source != "file") Log::Warning("[SaveSystem] 예비 후보({})로 이어간다 — 다음 저장이 원본을 고친다.", source);
        if (version > Current) {
            // A newer game wrote this save: it is played, but nothing will be saved.
            Log::Error("[SaveSystem] 이 빌드(v{})보다 새 버전(v{})의 세이브 — 이 세이브는 저장하지 않는다.", Current, version);
            readOnly = true;
        }
        if (const std::string lineage = SaveStore::Lineage(candidate.text); !lineage.empty()) lineageId = lineage;
        // These writes come after the parse, so a text that can't be read never replaces a backup.
        // A save from a newer game leaves them untouched as well.
        if (!Suspended && !readOnly) {
            // The backup is renewed only from the file or its mirror. A copy from further down the
            // chain, perhaps the backup itself, doesn't overwrite it.
            if (source == "file" || source == "mirror") SaveStore::Set(backupKey, candidate.text);
            SaveStore::Backup(key, candidate.text, "load");
            SaveStore::Backup(key, candidate.text, "daily");
        }
        if (version < Current) Log::Info("[SaveSystem] 세이브를 v{}에서 v{}로 옮겼다.", version, Current);
        return Import(std::move(*data));
    }
    // Either a newer save, which stays as it is behind an empty game; or no copy could be read, and a new game begins.
    Log::Write(Log::Level::Error, readOnly ? "[SaveSystem] 새 버전 세이브 — 빈 판으로 열고 저장하지 않는다."
                                           : "[SaveSystem] 읽을 수 있는 후보가 없다 — 새 게임으로 시작한다(원본은 보관본에).");
    LoadFresh();
}

template <class System> void SaveSystem::Offer(LatePart& part, const SaveData& data) {
    // A system that doesn't exist yet is marked as waiting, and its part stays in held.
    part.waiting = !System::Instance;
    if (System::Instance) System::Instance->Import(data);
}

void SaveSystem::Import(SaveData&& data) {
    loadedFresh = CutlerySpawner::HoldForIntro = false;
    // From here on everything is read from held, since data has been moved from.
    held = std::move(data);
    TranscendSystem::Import(held.transcend);
    economy->LoadGold(held.gold);
    ascension->LoadState(held.jam, held.ascensionAwaitingReentry, held.totalAscensions);
    Offer<RelicSystem>(relicPart, held);

    pinnedNodeId = held.pinnedNodeId;
    playtimeSeconds = held.totalPlaytimeSeconds;
    // The level being played has been reached too: a stored highest of 3 with level 5 becomes 5.
    highestLevelIndex = std::max(held.highestLevelIndex, held.levelIndex);
    // Values other than 0, 1 and 5 fall back to 1.
    bulkMode = held.bulkMode == 0 || held.bulkMode == 5 ? held.bulkMode : 1;
    endingSeen = held.endingSeen;
    if (endingSeen) SaveSlots::NoteEndingSeen();
    upgradesUnlocked = held.upgradesUnlocked;

    if (autoBuyer) {
        autoBuyer->Load(held.autoBuyIds, held.autoUpgradeIds);
        // After Load, so that the lists from the save don't replace what ArmAll switches on.
        if (VoidPerks::ConsumeShopHandArm()) autoBuyer->ArmAll();
    }
    skillTree->LoadLevels(held.treeLevels);
    upgrades->LoadLevels(held.cutleryCounts, held.runUpgrades);
    fruit->LoadState(held.levelIndex, held.levelCurrentHp, held.bestLevelIndex);
    Offer<Garden>(gardenPart, held);
    if (forkSpawner) forkSpawner->Reconcile(nullptr, false);
    Offer<BoonSystem>(boonPart, held);
}

void SaveSystem::LoadFresh() {
    loadedFresh = true;
    CutlerySpawner::HoldForIntro = Moment::Is(Moment::Lesson);  // it lets the first forks go
    held = {};
    // An empty SaveData has version 0, which stands for a save from before versions were kept.
    held.version = SaveData::CurrentVersion;
    // Level 0 with a whole fruit, and -1 for no level beaten yet.
    fruit->LoadState(0, 0, -1);
    TranscendSystem::Import({});
    Offer<RelicSystem>(relicPart, held);
    skillTree->LoadLevels({});
    Offer<Garden>(gardenPart, held);
    Offer<BoonSystem>(boonPart, held);
}

std::optional<SaveData> SaveSystem::Parse(std::string_view text, int& readVersion, std::string& error) {
    // It stays 0 on every failure. On success it is the version found in the text, not the one
    // after the upgrade, so Load can tell an old save from a newer one.
    readVersion = 0;
    SaveData data;
    if (text.empty()) {
        error = "empty";
        return {};
    }
    // Checked before the text is parsed, so an oversized one costs no further work.
    if (text.size() > SaveData::LongestText) {
        error = "too long";
        return {};
    }
    if (!ReadRecord(text, data, error)) return {};
    // A record can be read from a text that has none of its fields; everything then keeps its
    // defaults. This keeps such a text from passing as an empty save.
    if (!SaveMigration::IsSave(text, data.version)) {
        error = "not a save";
        return {};
    }
    readVersion = data.version;
    if (data.version < SaveData::CurrentVersion) SaveMigration::Upgrade(text, data);
    // Last, so the limits also hold for what the upgrade steps wrote.
    KeepInBounds(data);
    return data;
}

// Looks for the number in the plain text, because it is asked only about texts that the record
// reader refused.
std::optional<int> SaveSystem::ProbeVersion(std::string_view text) {
    text = Text::Trim(text);
    // A text that was cut off has no closing brace, and its version isn't trusted.
    if (text.size() < 2 || !text.starts_with('{') || !text.ends_with('}')) return std::nullopt;
    constexpr std::string_view Name = "\"version\"";
    // The word may also stand as a value. In {"a":"version","version":28} the first hit is
    // followed by a comma and skipped, and the second gives 28.
    for (std::size_t at = text.find(Name); at != std::string_view::npos; at = text.find(Name, at + 1)) {
        std::string_view rest = Text::Trim(text.substr(at + Name.size()));
        if (!rest.starts_with(':')) continue;
        rest = Text::Trim(rest.substr(1));
        int version = 0;
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), version);
        if (end == rest.data()) continue;
        // A negative number or one too large for an int ends the search without a version.
        if (error == std::errc() && version >= 0) return version;
        break;
    }
    return std::nullopt;
}

} // namespace Marrowvane
