/*
 * Leads the way home as a state machine: Begin hooks up the pot and the kill events, and Update
 * then runs whatever the current phase needs. Kills and stalls end the road through EnterSeed,
 * holding the pot starts the pouch routine, and the return and the ending follow. Enter stamps
 * each phase with real time, while the road itself is measured in game time. Progress is stored
 * through VoidDoors, from which Resume picks it up.
 */
#include "story/HomewardDirector.h"

#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "hud/LevelHpBarController.h"
#include "hud/PotAscend.h"
#include "input/GameCursor.h"
#include "kit/UiScale.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"
#include "settings/SettingsOverlay.h"
#include "story/homeward/HomewardActors.h"
#include "story/homeward/HomewardArmy.h"
#include "story/homeward/HomewardErasure.h"
#include "story/homeward/HomewardFarewell.h"
#include "story/homeward/HomewardField.h"
#include "story/homeward/HomewardInvitation.h"
#include "story/homeward/HomewardVeil.h"

namespace Marrowvane {
namespace {

constexpr double ShortestRoad = 20, StallSeconds = 15;  // seconds of game time
constexpr double InviteDelay = 6;

} // namespace

HomewardDirector::HomewardDirector()
    : veil(std::make_unique<HomewardVeil>(*this)), invitation(std::make_unique<HomewardInvitation>()), actors(std::make_unique<HomewardActors>()),
      army(std::make_unique<HomewardArmy>()), farewell(std::make_unique<HomewardFarewell>(*veil)), erasure(std::make_unique<HomewardErasure>()) {}
HomewardDirector::~HomewardDirector() = default;

int HomewardDirector::SeedIndex() { return TranscendSystem::HomewardLevel - 1; }

// A second director destroys itself. Destroyed then finds that it isn't the Instance and leaves
// the first one's state alone.
void HomewardDirector::Created() {
    if (Instance) return Destroy(this);
    Instance = this;
    Lead();
}

void HomewardDirector::Start() {
    level = LevelController::Instance;
    TranscendSystem::Changed.Add(this, &HomewardDirector::OnTranscendChanged);
    UiScale::Resized.Add(this, &HomewardDirector::ScreenResized);
    if (VoidDoors::Homeward() && level) Begin();
}

void HomewardDirector::OnTranscendChanged() {
    const bool homeward = VoidDoors::Homeward();
    if (!homeward) hamsterLeft = false;
    // `begun` lets the road start once per scene, even after GiveUp. Later phases than Forward are
    // not given up when the transcend state changes.
    if (phase == Phase::Off && !begun && level && homeward && !TranscendSystem::State.inVoid) Begin();
    else if (phase == Phase::Forward && !homeward) GiveUp();
}

void HomewardDirector::Enter(Phase next) {
    phase = next;
    phaseAt = Time::Real();
}

// The pot can no longer end the run: it waits for the seed.
void HomewardDirector::Begin() {
    hamsterLeft = false;
    begun = true;
    Enter(Phase::Forward);
    // The action is static and can outlive this director, so it holds a Ref and checks it before
    // the call.
    PotAscend::HoldAction = [self = Ref<HomewardDirector>(this)] {
        if (self) self->OnPotHeld();
    };
    PotAscend::HoldReady = false;
    AscensionSystem::OnEnterGame.Add(this, &HomewardDirector::OnEnterGame);
    level->OnKillResolved.Add(this, [this](const LevelController::KillInfo&) { OnProgressKill(); });
    level->OnHomewardKill.Add(this, [this](int killed, bool) { OnReturnKill(killed); });
    levelSince = forwardAt = Time::Now();
    FillTree();
    // Before the game is entered again the army isn't filled; OnEnterGame does that, and restarts
    // both clocks so that the wait doesn't count as road.
    if (!AscensionSystem::Instance || AscensionSystem::Instance->AwaitingReentry()) return;
    FillArmy();
    Resume();
}

// The event handlers stay attached. OnProgressKill and OnEnterGame check the phase and do nothing
// once it is Off.
void HomewardDirector::GiveUp() {
    phase = Phase::Off;
    PotAscend::HoldAction = {};
    PotAscend::HoldReady = false;
}

// Raises every node to its maximum, except those that unlock transcending, which keep the level
// they have. The list names all nodes, changed or not, and is loaded only when at least one level
// differs.
void HomewardDirector::FillTree() const {
    SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree) return;
    IdLevels full;
    bool changed = false;
    for (const TreeNodeDef* node : tree->Nodes()) {
        const int owned = tree->GetLevel(*node), wanted = node->effect == TreeEffect::TranscendUnlock ? owned : node->maxLevel;
        full.push_back({node->id, wanted});
        changed |= wanted != owned;
    }
    if (changed) tree->LoadLevels(full);
}

void HomewardDirector::FillArmy() {
    SaveSystem* save = SaveSystem::Instance;
    if (save && !save->UpgradesUnlocked()) save->UnlockUpgrades();
    if (UpgradeSystem::Instance) UpgradeSystem::Instance->FillAll();
}

void HomewardDirector::OnEnterGame() {
    if (phase == Phase::Off) return;
    FillArmy();
    levelSince = forwardAt = Time::Now();
}

void HomewardDirector::Resume() {
    const int stored = VoidDoors::HomewardPhase(), seed = VoidDoors::HomewardSeed();
    if (stored == OnReturn) return ResumeReturn();
    // With no usable seed stored, the road simply runs from its beginning.
    if (stored != AtSeed || seed < 0) return;
    if (CutlerySpawner::Instance) CutlerySpawner::Instance->Settle();  // the army was there before
    EnterSeed(seed, true);
}

// --- The road ends at its seed, or where the player gets no further ---

bool HomewardDirector::ReachedSeed() const { return level->LevelIndex() >= SeedIndex() && Time::Now() - forwardAt >= ShortestRoad; }

// Each kill restarts the stall clock but not forwardAt. Reaching the last level after 12 s
// therefore doesn't end the road yet: TickForward does so once 20 s have passed.
void HomewardDirector::OnProgressKill() {
    if (phase != Phase::Forward || level->InPreview()) return;
    levelSince = Time::Now();
    if (ReachedSeed()) EnterSeed(level->LevelIndex(), false);
}

void HomewardDirector::TickForward() {
    // A preview pushes levelSince along with the time, so it doesn't count as stalling: with 10 of
    // the 15 s gone, 5 are still left afterwards. A stall ends the road at the current level, even
    // one below SeedIndex.
    if (level->InPreview()) levelSince += double(Time::Delta());
    else if (!level->IsKilling() && (Time::Now() - levelSince >= StallSeconds || ReachedSeed())) EnterSeed(level->LevelIndex(), false);
}

void HomewardDirector::Update() {
    MoveHamster();
    // Clock() subtracts these seconds, which makes the scripted movements wait while a menu is
    // open.
    if (SettingsOverlay::PopupOpen()) menuSeconds += double(Time::RealDelta());
    switch (phase) {
        case Phase::Off: return;
        case Phase::Forward: TickForward(); break;
        case Phase::Seed:
            // After a load EnterSeed sets phaseAt 5 s back, so 1 of the 6 s remains. A pause
            // doesn't stop this count, it only holds back the invitation.
            if (Time::Real() - phaseAt >= InviteDelay && !TimeDirector::IsPaused()) BeginInvite();
            TickSeedField();
            break;
        case Phase::Invite:
            TickSeedField();
            invitation->Tick(veil->Now().interface);
            break;
        case Phase::Return:
        case Phase::Final: TickReturn(); break;
        case Phase::Pouch:
        case Phase::Ending: break;  // their routines lead
    }
    FollowCheek();
    farewell->Tick(FarewellProgress());
    // The comparison relies on the order of the Phase values: what comes after Pouch must be
    // declared after it.
    veil->Tick(phase > Phase::Pouch ? 0.8f : 1);
}

// Whatever it held is free again.
void HomewardDirector::Destroyed() {
    if (Instance != this) return;
    Instance = nullptr;
    if (level) level->EndHomeward();
    GiveUp();
    ReleaseGame();
    LevelHpBarController::DoorChipHidden = false;
    TimeDirector::Resume(this);
    HomewardActors::ResetShaders();
}

// These settings are static and would outlast the scene. PlayEnding and Destroyed both come
// through here, so it has to bear being called twice.
void HomewardDirector::ReleaseGame() {
    veil->Lift();
    CutlerySpawner::HomewardBudget = 0;
    CutlerySpawner::HomewardHold = false;
    GameCursor::Hidden = false;
}

} // namespace Marrowvane
