#pragma once

#include "progression/TranscendSystem.h"

#include <optional>
#include <string>
#include <string_view>

namespace Marrowvane {

// The doors of the void lead into challenge runs. One is picked in the void and played in the next cycle, by its own rules.
struct VoidDoors {
    using DoorDef = TranscendBoard::DoorDef;

    static bool IsCleared(std::string_view id);
    static int ClearedCount() { return int(TranscendSystem::State.cleared.size()); }
    static const DoorRecord* RecordOf(std::string_view id);  // none where nobody was yet

    // The next one.
    static bool PickNext(std::string_view id);  // the picked one again: none
    static const std::string& NextId() { return TranscendSystem::State.nextDoor; }

    // The one that is played. It locks the transcend until its goal is reached.
    static const DoorDef* Active();
    static bool InAny() { return Active() != nullptr; }
    static bool In(std::string_view id) { return !TranscendSystem::State.doorGaveUp && TranscendSystem::State.activeDoor == id; }
    static bool CanGiveUp();
    static bool GiveUp();
    static inline bool GoalReached = false;      // the next transcend clears it
    static inline bool AnnouncePending = false;  // it has just been entered

    // Its rules. They hold until the void is left, for the scene that is still seen.
    static bool ForkOnly() { return Rules(TranscendBoard::ForkDoor); }
    static bool BossOnly() { return Rules(TranscendBoard::BossDoor); }
    static bool OneBlade() { return Rules(TranscendBoard::BladeDoor); }
    static bool Homeward() { return In(TranscendBoard::HomewardDoor); }

    // How far the way home has come: 0, 1 at the seed, 2 on the return.
    static int HomewardPhase() { return TranscendSystem::State.homeward; }
    static int HomewardSeed() { return TranscendSystem::State.homewardSeed; }
    static int HomewardPieces() { return TranscendSystem::State.homewardPieces; }
    static void SetHomeward(int phase, int seed, int pieces);
    static void MarkHomewardCleared() { GoalReached = GoalReached || Homeward(); }

    // What the course of a cycle tells them.
    static void OnProgressKill(int index);
    struct Outcome { std::string cleared; bool first = false; };  // empty: none
    static Outcome EndCycle();
    static void EnterNext();
    static void ForgetPending();
    static void Resume();  // after a load: what was reached, or is still to be told

private:
    static bool Rules(std::string_view id) { return sceneRules ? *sceneRules == id : In(id); }
    static DoorRecord& EnsureRecord(std::string_view id);
    static void ClearHomeward();

    static inline std::optional<std::string> sceneRules;  // the door that ended with the scene; empty: none
};

} // namespace Marrowvane
