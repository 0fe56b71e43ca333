#pragma once

#include "cutlery/CutlerySpawner.h"
#include "devtools/testroom/TestPanel.h"
#include "garden/Garden.h"
#include "persistence/IdLevelEntry.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/TranscendSave.h"
#include "surfaces/SurfaceTier.h"

#include <optional>
#include <vector>

namespace Engine {
class Clip;
class SoundSource;
}

namespace Marrowvane {

class TestRoom;

// One visit to the test room: what the run was before, the fruit that is tried, and the controls. These stand in files of
// their own, named for what they try.
class TestVisit {
public:
    explicit TestVisit(TestRoom& room) : room(room) {}
    void Begin();
    void End();

    void ReadKeys();
    void Step();

private:
    void KeepRun();
    void RestoreRun();
    void CollectData();
    static void ClearField();
    void ShowFruit();  // with all its hit points, and without a mark
    void AddControls();

    // TestVisitRun.cpp
    void AddFruitControls();
    void AddCutleryControls();
    void AddShadowControls();
    std::string HpWords() const;
    void PlayAscension();

    // TestVisitGarden.cpp
    void AddGardenControls();
    void AddRelicControls();

    // TestVisitLook.cpp
    void AddWoundControls();
    void AddTierControls();
    void AddErosionControls();
    void AddTextureControls();

    // TestVisitSound.cpp
    void AddSoundControls();
    Clip* ClipAt(int index) const;
    void Play(int clip) const;
    Routine Alternate();
    void Adopt(int clip, bool destroys) const;

    TestRoom& room;
    TestPanel panel;

    // The fruit that is tried.
    const FruitDef* fruit = nullptr;
    const SurfaceDef* surface = nullptr;
    bool boss = false;

    bool throwing = false;  // every piece hops by itself
    bool offStage = false;  // the panel is, while a run ends
    Ref<Label> hp;
    double nextRefresh = 0;

    // All that the road has.
    std::vector<const FruitDef*> fruits;
    std::vector<const SurfaceDef*> surfaces;
    std::vector<Clip*> clips;
    int clipA = 0, clipB = 1;
    Ref<SoundSource> voice;

    struct {
        std::optional<RelicSystem::Snapshot> relics;
        std::optional<Garden::Snapshot> garden;
        std::shared_ptr<const BoonSystem::Snapshot> boons;
        std::optional<CutlerySpawner::Snapshot> cutlery;
        IdLevels counts, upgrades, tree;
        TranscendSave transcend;
        double landingGold = 0, hp = 0, gold = 0;
        int level = 0, bestLevel = -1, ascensions = 0;
        std::int64_t jam = 0;
        bool awaiting = false, doorGoal = false, doorAnnounce = false;
    } before;
};

} // namespace Marrowvane
