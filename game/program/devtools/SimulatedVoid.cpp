// The simulated player beyond the end of the road. He spends at once on whatever is cheapest, plays each door as soon as it
// opens, and gives up on one that takes him too long.

#include "devtools/SimulatedPlayer.h"

#include "persistence/SaveData.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"

namespace Marrowvane {

constexpr double WayHomeSeconds = 120;

// The tree's last node is free to be held once the road has ended; behind a door its goal decides.
bool SimulatedPlayer::WantsToTranscend() const {
    if (VoidDoors::InAny()) {
        if (cycleRuns >= PlayerChoices::PatienceWithADoor) VoidDoors::GiveUp();
        return VoidDoors::GoalReached;
    }
    return AscensionAdvice::PaysForTheVoid(run.ascension->Jam());
}

void SimulatedPlayer::Transcend() {
    const TranscendSystem::DoorDef* door = VoidDoors::Active();
    const std::string id(door ? door->id : "");
    const auto result = TranscendSystem::Commit(run.level->Table());
    cycles.push_back({cycleStartedAt - started, now - cycleStartedAt, cycleRuns, result.recordDepth, result.dustGained, id, !result.doorCleared.empty()});
    cycleStartedAt = now;
    cycleRuns = 0;
}

void SimulatedPlayer::VisitVoid() {
    AdvanceTo(now + PlayerChoices::VoidSeconds);
    PlayerChoices::SpendStars();
    PlayerChoices::SpendDust();
    PlayerChoices::PickDoor();
    TranscendSystem::Leave();
    LookBack();
    if (VoidDoors::Homeward()) {  // only the scene can play that
        AdvanceTo(now + WayHomeSeconds);
        Reach(Ending);
        VoidDoors::GoalReached = true;
        Transcend();
        return VisitVoid();
    }

    // What a save would have carried over.
    SaveData collection;
    relics->Export(collection);
    if (!VoidPerks::KeepRelics()) {
        collection.relics.clear();
        collection.relicTickets = 0;
    }
    relics->Import(collection);
    run.tree->LoadLevels({});
    run.ascension->LoadState(VoidPerks::StartJam(), true, 0);
}

} // namespace Marrowvane
