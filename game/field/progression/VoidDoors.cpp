/*
 * Runs the challenge doors through a cycle, on top of the saved state that TranscendSystem holds.
 * PickNext notes a door, EnterNext makes it the active one, OnProgressKill watches for its goal,
 * and EndCycle books the result and clears the active door. Between EndCycle and EnterNext,
 * sceneRules keeps the rules of the door just played. GoalReached and AnnouncePending are not part
 * of the save, so Resume works them out again.
 */
#include "progression/VoidDoors.h"

#include "persistence/PlayLog.h"

namespace Marrowvane {

namespace {
TranscendSave& State = TranscendSystem::State;
}

bool TranscendBoard::DoorDef::Open() const {
    using System = TranscendSystem;
    return System::TrunkLit() >= needCount && (!needGate || System::Gate()) && VoidDoors::ClearedCount() >= needCleared && System::DepthLit() >= needDepth;
}

bool VoidDoors::IsCleared(std::string_view id) { return std::ranges::find(State.cleared, id) != State.cleared.end(); }

const DoorRecord* VoidDoors::RecordOf(std::string_view id) {
    const auto found = std::ranges::find(State.doorRecords, id, &DoorRecord::id);
    return found == State.doorRecords.end() ? nullptr : &*found;
}

// The way home has no level for its goal.
static bool Reaches(const VoidDoors::DoorDef& door, int index) { return door.goalLevel > 1 && index + 1 >= door.goalLevel; }

DoorRecord& VoidDoors::EnsureRecord(std::string_view id) {
    const auto found = std::ranges::find(State.doorRecords, id, &DoorRecord::id);
    return found == State.doorRecords.end() ? State.doorRecords.emplace_back(DoorRecord{std::string(id), 0, 0}) : *found;
}

// --- The player's choice ---

bool VoidDoors::PickNext(std::string_view id) {
    const DoorDef* door = TranscendBoard::DoorById(id);
    if (!door || !door->Open() || IsCleared(id)) return false;
    // Picking works as a toggle: the same id a second time empties the choice.
    State.nextDoor = State.nextDoor == id ? std::string_view() : id;
    TranscendSystem::Changed();
    return true;
}

const VoidDoors::DoorDef* VoidDoors::Active() { return State.doorGaveUp || State.activeDoor.empty() ? nullptr : TranscendBoard::DoorById(State.activeDoor); }

// What was won is kept, and nobody turns back on the way home.
bool VoidDoors::CanGiveUp() { return Active() && !GoalReached && !(Homeward() && State.homeward > 0); }

bool VoidDoors::GiveUp() {
    if (!CanGiveUp()) return false;
    // The door has to be fetched before the flag is set, because Active() returns null from then
    // on.
    const DoorDef* door = Active();
    State.doorGaveUp = true;
    PlayLog::RecordEvent("door.giveup." + std::string(door->id), float(State.cycleSeconds));
    TranscendSystem::Changed();
    return true;
}

// --- The way home ---

void VoidDoors::SetHomeward(int phase, int seed, int pieces) {
    State.homeward = phase;
    State.homewardSeed = seed;
    State.homewardPieces = pieces;
    TranscendSystem::Changed();
}

void VoidDoors::ClearHomeward() {
    State.homeward = State.homewardPieces = 0;
    State.homewardSeed = -1;
}

// --- The course of a cycle ---

void VoidDoors::OnProgressKill(int index) {
    const DoorDef* door = Active();
    if (!door || State.inVoid) return;
    DoorRecord& record = EnsureRecord(door->id);
    // The index counts from 0 and the record from 1: index 4 is stored as 5 and reaches a goal
    // level of 5.
    record.best = std::max(record.best, index + 1);
    GoalReached = GoalReached || Reaches(*door, index);
}

VoidDoors::Outcome VoidDoors::EndCycle() {
    Outcome outcome;
    if (const DoorDef* door = Active(); door && GoalReached) {
        // Whether it is the first time must be settled before the id joins the cleared list, which
        // thus gets each door once.
        outcome = {std::string(door->id), !IsCleared(door->id)};
        if (outcome.first) State.cleared.emplace_back(door->id);
        DoorRecord& record = EnsureRecord(door->id);
        // A time of 0 means that there is none yet; otherwise only a shorter one replaces it.
        if (!(record.clear > 0) || record.clear > State.cycleSeconds) record.clear = State.cycleSeconds;
    }
    // Taken before the active door is cleared. An empty string here still counts as set, so
    // Rules() doesn't fall back to In().
    sceneRules = State.doorGaveUp ? std::string() : State.activeDoor;
    State.activeDoor.clear();
    State.doorGaveUp = GoalReached = false;
    ClearHomeward();
    return outcome;
}

void VoidDoors::EnterNext() {
    sceneRules.reset();
    State.doorGaveUp = false;
    const DoorDef* door = TranscendBoard::DoorById(State.nextDoor);
    // Checked again on entry, since the pick may be stale by now; a door that fails leaves an
    // ordinary cycle.
    State.activeDoor = door && door->Open() && !IsCleared(door->id) ? std::string(door->id) : std::string();
    State.nextDoor.clear();
    ClearHomeward();
    AnnouncePending = !State.activeDoor.empty();
}

void VoidDoors::ForgetPending() {
    sceneRules.reset();
    GoalReached = AnnouncePending = false;
}

void VoidDoors::Resume() {
    ForgetPending();
    const DoorDef* door = Active();
    if (!door || State.inVoid) return;
    // The best index of the cycle stands in for the kills before the load; below 0 there were
    // none, and the door is announced again.
    GoalReached = Reaches(*door, State.cycleBest);
    AnnouncePending = State.cycleBest < 0;
}

} // namespace Marrowvane
