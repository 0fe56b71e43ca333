#pragma once
#include "Engine.h"
#include "persistence/SaveData.h"
#include "run/LevelController.h"

#include <optional>
#include <string>

namespace Marrowvane {

class AscensionSystem;
class AutoBuyer;
class CutlerySpawner;
class EconomyManager;
class SkillTreeSystem;
class UpgradeSystem;

// Loads the selected slot before anything else starts, hands each system its part, and keeps the save current without the
// player ever saving: changes raise a mark, and a marked game is written within ten seconds, an important one within one.
// A save of a newer game is shown and never written over.
//
// Loading stands in SaveLoading.cpp, what a save records in SaveRecord.cpp.
class SaveSystem final : public Component {
public:
    static constexpr int ExecutionOrder = -100;
    static inline Ref<SaveSystem> Instance;

    Ref<EconomyManager> economy;
    Ref<UpgradeSystem> upgrades;
    Ref<SkillTreeSystem> skillTree;
    Ref<AscensionSystem> ascension;
    Ref<CutlerySpawner> forkSpawner;  // of all cutlery
    Ref<LevelController> fruit;       // the level is the fruit that fills the field
    Ref<AutoBuyer> autoBuyer;  // may be absent

    // What the save keeps for the interface.
    int BulkMode() const { return bulkMode; }  // 1, 5, or 0 for as many as the gold pays
    void SetBulkMode(int mode);
    const std::string& PinnedNodeId() const { return pinnedNodeId; }
    void SetPinnedNodeId(const std::string& id);
    bool UpgradesUnlocked() const { return upgradesUnlocked; }
    void UnlockUpgrades();
    bool EndingSeen() const { return endingSeen; }
    void SetEndingSeen(bool seen);
    int HighestLevelIndex() const { return highestLevelIndex; }
    double PlaytimeSeconds() const { return playtimeSeconds; }
    const std::string& LineageId() const { return lineageId; }  // the same for all saves of this game, and for no other's
    Event<> OnProgressChanged;  // a new highest level, or the upgrades were unlocked
    Event<> OnPinnedChanged;

    // Saving.
    void MarkDirty() { isDirty = true; }
    void MarkImportant() { isDirty = isImportant = true; }
    SaveData Record() const;   // the live game as a save would hold it
    SaveData BuildSaveData();  // the same, and the marks are cleared
    void QueueSave();  // in the background
    void Save();       // now
    static void SaveAndLeave();  // before the scene ends, on any way out: what is still to land does so first
    void ResetSave();  // deletes the slot and begins anew
    void WriteTranscendBlob();  // the cycle has ended: the save becomes that of the next one
    void PersistTranscend();    // something changed in the void, or before it
    bool ReadOnly() const { return readOnly; }

    static inline Fresh<bool> Suspended{false};  // nothing is saved by itself; callers of Save ask first
    static bool LoadedFresh() { return loadedFresh; }  // this game began without a readable save

    // Reading.
    static std::optional<SaveData> Parse(std::string_view text, int& readVersion, std::string& error);
    static std::optional<int> ProbeVersion(std::string_view text);

    void Created() override { Instance = this; }
    void Start() override;
    void Update() override;
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    void Quitting() override;
    // To be called in every frame, on the title too: while a disk takes nothing, each scene tells it, and again now and then.
    static void WarnStorage();
    static void ResetStorageWarning();

private:
    void Load();
    void LoadFresh();
    void Import(SaveData&& data);
    SaveData LastingRecord() const;
    SaveData NextCycleRecord() const;
    void WriteNow(const SaveData& data);
    void Subscribe();
    void HookLateSystems();
    bool Writable() const { return hasLoaded && !readOnly; }

    void OnLevelChanged();
    void OnKillResolved(const LevelController::KillInfo& kill);

    bool hasLoaded = false, readOnly = false, isDirty = false, isImportant = false;
    double lastSaveTime = 0;

    std::string lineageId, pinnedNodeId;
    double playtimeSeconds = 0;
    int highestLevelIndex = 0, bulkMode = 1;
    bool upgradesUnlocked = false, endingSeen = false;

    // Parts of systems that don't stand yet. They are written back unchanged until their system takes them.
    struct LatePart { bool waiting = false, hooked = false; };
    SaveData held;
    LatePart relicPart, gardenPart, boonPart;
    template <class System> void Offer(LatePart& part, const SaveData& data);
    template <class System, class Join> void Hook(LatePart& part, const char* name, Join join);
    template <class System, class Part> void Collect(const LatePart& part, SaveData& into) const;

    static inline Fresh<bool> loadedFresh{false};
};

} // namespace Marrowvane
