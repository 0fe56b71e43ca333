// Writing: the marks, when the game is written, and what happens when a disk fails.

#include "persistence/SaveSystem.h"

#include "engine/core/Preferences.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "effects/ScreenFx.h"
#include "garden/Garden.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/UpgradeSystem.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

// Real seconds since the last record was taken, not since the change that raised the mark.
constexpr double SaveInterval = 10, ImportantSaveInterval = 1;

// The ScreenFx that showed the last toast. Another instance gets its own at once, so a new scene
// doesn't wait out the pause of the old one.
Ref<ScreenFx> storageWarnedOn;  // none while all is well
double storageWarnedAt = 0;

std::string TextOf(const SaveData& data) {
    std::string text;
    WriteRecord(text, data);
    return text;
}

} // namespace

void SaveSystem::SetBulkMode(int mode) {
    // The exchange hands back the old mode, so choosing the same one again raises no mark.
    if (std::exchange(bulkMode, mode) != mode) MarkDirty();
}

void SaveSystem::SetPinnedNodeId(const std::string& id) {
    if (pinnedNodeId == id) return;
    pinnedNodeId = id;
    MarkDirty();
    OnPinnedChanged();
}

void SaveSystem::UnlockUpgrades() {
    if (std::exchange(upgradesUnlocked, true)) return;
    MarkImportant();
    OnProgressChanged();
}

void SaveSystem::SetEndingSeen(bool seen) {
    // A value set before the load is only taken over: it came from no change in play and needs no
    // write.
    if (seen && !endingSeen && hasLoaded) MarkImportant();
    endingSeen = seen;
    if (seen) SaveSlots::NoteEndingSeen();
}

// What changes all the time, such as gold and hit points, only raises the plain mark; purchases,
// run resets and entering the game hurry the save. Relics, garden and boons are missing here
// because they may appear later: HookLateSystems joins them.
void SaveSystem::Subscribe() {
    const auto dirty = [this](auto&&...) { MarkDirty(); };
    const auto important = [this](auto&&...) { MarkImportant(); };
    economy->OnGoldChanged.Add(this, dirty);
    upgrades->OnUpgradesChanged.Add(this, important);
    skillTree->OnTreeChanged.Add(this, important);
    ascension->OnPointsChanged.Add(this, dirty);
    fruit->OnLevelChanged.Add(this, &SaveSystem::OnLevelChanged);
    fruit->OnHpChanged.Add(this, dirty);
    fruit->OnKillResolved.Add(this, &SaveSystem::OnKillResolved);
    AscensionSystem::OnRunReset.Add(this, important);
    AscensionSystem::OnEnterGame.Add(this, important);
    if (autoBuyer) autoBuyer->OnChanged.Add(this, dirty);
    TranscendSystem::Changed.Add(this, dirty);
}

void SaveSystem::OnLevelChanged() {
    // While Suspended the highest level stays as it was. The mark is raised all the same, but
    // Update leaves it until saving is allowed again.
    if (!Suspended && fruit->LevelIndex() > highestLevelIndex) {
        highestLevelIndex = fruit->LevelIndex();
        OnProgressChanged();
    }
    MarkDirty();
}

void SaveSystem::OnKillResolved(const LevelController::KillInfo& kill) {
    TranscendSystem::OnProgressKill(kill.index, kill.isBoss, kill.final, fruit->Table());
    if (kill.isBoss || kill.final || (kill.firstEver && kill.entersNewGroup)) MarkImportant();
}

void SaveSystem::Update() {
    playtimeSeconds += TimeDirector::PlayedSeconds();
    // This and the warning stand before the early return, so late systems are joined and a failing
    // disk is told even while nothing may be saved.
    HookLateSystems();
    WarnStorage();
    if (Suspended || readOnly || !isDirty) return;
    // While writes fail, an important mark loses its hurry, so a bad disk is tried every ten
    // seconds and not every second.
    const bool hurries = isImportant && !SaveStore::LastWriteFailed();
    // An important change 0.4 s after the last save waits another 0.6 s; one that comes 3 s after
    // it is queued in this very frame.
    if (Time::Real() - lastSaveTime >= (hurries ? ImportantSaveInterval : SaveInterval)) QueueSave();
}

void SaveSystem::QueueSave() {
    // The marks fall when the text is handed over, not when it reaches the disk. That loses
    // nothing: a text that no place took stays in the store's memory and is queued again. When the
    // game isn't writable, nothing is built and the marks stay up.
    if (Writable()) SaveStore::Queue(SaveSlots::CurrentKey(), TextOf(BuildSaveData()));
}

void SaveSystem::WriteNow(const SaveData& data) {
    SaveStore::Set(SaveSlots::CurrentKey(), TextOf(data));
    SaveStore::Flush();
}

void SaveSystem::Save() {
    if (Writable()) WriteNow(BuildSaveData());
}

SaveData SaveSystem::BuildSaveData() {
    // Cleared before the record is taken, so that a mark raised while it is built would survive.
    // Queued and immediate saves both restart the interval here.
    isDirty = isImportant = false;
    lastSaveTime = Time::Real();
    return Record();
}

// --- A transcend ---

// The scene still shows the cycle that ended, so from here on it writes none of its own saves: only the next cycle's, as
// often as the player changes something in the void.
void SaveSystem::WriteTranscendBlob() {
    if (readOnly) {
        Log::Error("[SaveSystem] 새 버전 세이브를 읽기만 하는 중 — 초월 블롭을 쓰지 않는다");
        return;
    }
    // This makes Writable() false, so neither Save nor QueueSave can put the ended cycle over the
    // new record, and PersistTranscend takes its other branch.
    hasLoaded = false;
    const std::string key = SaveSlots::CurrentKey();
    // With saving suspended, the stored text is set aside before the next line replaces it.
    if (Suspended) SaveStore::Backup(key, SaveStore::Get(key).value_or(""), "transcend-suspended");
    WriteNow(NextCycleRecord());
}

// Works in two states. After WriteTranscendBlob the live scene no longer counts, so the next
// cycle's record is written anew, and only if the slot still exists: a deleted one isn't brought
// back. In a loaded game the perks are applied to the live systems first and then saved.
void SaveSystem::PersistTranscend() {
    if (readOnly) return;
    if (!hasLoaded) {
        if (SaveStore::Has(SaveSlots::CurrentKey())) WriteNow(NextCycleRecord());
        return;
    }
    // Raises the jam to the start amount and never lowers it: with a start of 10, a player with 3
    // gets 10 and one with 12 keeps 12.
    if (ascension->Jam() < VoidPerks::StartJam())
        ascension->LoadState(VoidPerks::StartJam(), ascension->AwaitingReentry(), ascension->TotalAscensions());
    // The order matters: without an auto buyer the arm isn't consumed.
    if (autoBuyer && VoidPerks::ConsumeShopHandArm()) autoBuyer->ArmAll();
    Save();
}

// --- The program's life ---

void SaveSystem::SaveAndLeave() {
    // Save() itself doesn't look at Suspended, so each way into it must ask first.
    if (Suspended) return;
    CrepeDimension::EndNow();
    if (Instance) Instance->Save();
}

// Who comes back soon goes on as if nothing had been. Only a tower that nobody steers any more comes down at once.
void SaveSystem::Paused(bool paused) {
    if (Suspended || !paused) return;
    // Before the save, so that the record holds the landing.
    if (CrepeSlam::Instance) CrepeSlam::Instance->LandNow();
    Save();
    // Taken after Save(), so the day's copy is made from what the store holds now.
    const std::string key = SaveSlots::CurrentKey();
    if (Writable() && SaveStore::MobileBranch()) SaveStore::BackupOncePerDay(key, SaveStore::Get(key).value_or(""), "quit");
}

void SaveSystem::Focused(bool focused) {
    // Doesn't wait for the interval, since the player may not come back.
    if (!Suspended && !focused && isDirty) QueueSave();
}

void SaveSystem::Quitting() {
    if (Suspended || readOnly) return;
    // When a transcend has already written the next cycle, Save() does nothing here, and the
    // backup below copies that record.
    SaveAndLeave();
    const std::string key = SaveSlots::CurrentKey();
    SaveStore::Backup(key, SaveStore::Get(key).value_or(""), "quit");
}

void SaveSystem::ResetSave() {
    // First of all, or a save on the way out would write the old game back into the slot just
    // deleted.
    hasLoaded = false;
    SaveSlots::DeleteKeys(SaveSlots::CurrentKey());
    SaveStore::Flush();
    TimeDirector::ReleaseAll();
    Scenes::Reload();
}

// --- A failing disk ---

void SaveSystem::WarnStorage() {
    constexpr float seconds = 8;
    constexpr double again = 180;
    if (!SaveStore::LastWriteFailed()) return ResetStorageWarning();
    // Without a ScreenFx nothing is noted, so the warning comes as soon as one exists. The same
    // one repeats it after 180 seconds.
    if (!ScreenFx::Instance || (storageWarnedOn == ScreenFx::Instance && Time::Real() - storageWarnedAt < again)) return;
    storageWarnedOn = ScreenFx::Instance;
    storageWarnedAt = Time::Real();
    ScreenFx::Instance->ShowToast(Loc::T("save.warn.storage"), seconds, BannerPriority::Warning, Topic::Unsaved);
}

// Once a write has succeeded, the next failure is told at once, even within the 180 seconds.
void SaveSystem::ResetStorageWarning() { storageWarnedOn = nullptr; }

// --- Systems that appear after the load ---

template <class System, class Join> void SaveSystem::Hook(LatePart& part, const char* name, Join join) {
    // Called every frame; hooked keeps a system from being subscribed twice.
    if (part.hooked || !System::Instance) return;
    System& system = *System::Instance;
    // The part that waited is imported once, and before join, so that changes announced by the
    // import don't mark the game as changed.
    if (std::exchange(part.waiting, false)) {
        system.Import(held);
        Log::Warning("[SaveSystem] {}이 Load 뒤에 생겨 늦게 넣었다 — EffectsBootstrap 등록을 확인할 것.", name);
    }
    join(system);
    part.hooked = true;
}

void SaveSystem::HookLateSystems() {
    // Before the load, held has no parts to give.
    if (!hasLoaded) return;
    Hook<RelicSystem>(relicPart, "RelicSystem", [this](RelicSystem& relics) { relics.OnChanged.Add(this, &SaveSystem::MarkImportant); });
    Hook<Garden>(gardenPart, "Garden", [this](Garden& garden) {
        // The lambdas drop the event's arguments. A harvest or a planting raises only the plain
        // mark, unlike relics and boons.
        garden.OnHarvest.Add(this, [this](int) { MarkDirty(); });
        garden.OnPlanted.Add(this, [this](int, SeedSource) { MarkDirty(); });
    });
    Hook<BoonSystem>(boonPart, "BoonSystem", [this](BoonSystem& boons) { boons.OnChanged.Add(this, &SaveSystem::MarkImportant); });
}

} // namespace Marrowvane
