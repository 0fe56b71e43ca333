/*
 * Keeps the jam balance and moves play between a run and the wait in the skill tree. Ascend pays
 * out the wall's jam, clears the run and raises awaitingReentry; EnterGame lowers the flag and
 * starts the next run. Each returns at once when the flag already stands its way, so neither can
 * happen twice in a row. LoadState sets the same fields from a save, without the events that end
 * or begin a run.
 */
#include "run/AscensionSystem.h"

#include "cutlery/CutlerySpawner.h"
#include "garden/GardenView.h"
#include "pickups/JamPot.h"
#include "pickups/PickupSystem.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "run/EconomyManager.h"
#include "run/JamMath.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

bool AscensionSystem::Experienced() const { return totalAscensions >= 1 || TranscendSystem::Count() > 0; }

// Nothing while the tree is open: Ascend has paid the wall by then.
std::int64_t AscensionSystem::WallJamPreview() const { return awaitingReentry || !fruit ? 0 : fruit->WallJam(); }
std::int64_t AscensionSystem::JamInFlight() const {
    const std::int64_t fromField = PickupSystem::Instance ? PickupSystem::Instance->JamInFlight() : 0;
    return JamMath::Add(fromField, GardenView::Instance ? GardenView::Instance->JamInFlight() : 0);
}
std::int64_t AscensionSystem::JamIfAscendNow() const { return JamMath::Add(JamMath::Add(jam, JamInFlight()), WallJamPreview()); }

void AscensionSystem::GrantJam(std::int64_t amount) {
    if (amount < 1) return;
    jam = JamMath::Add(jam, amount);
    OnPointsChanged();
}

// A negative amount is refused because subtracting it would add jam.
bool AscensionSystem::TrySpend(std::int64_t amount) {
    if (!awaitingReentry && !TranscendSystem::FlowingTree()) return false;
    if (amount < 0 || jam < amount) return false;
    jam -= amount;
    OnPointsChanged();
    return true;
}

// The pending kill is completed first, so banking and WallJam see the fruit as it is afterwards.
// The wall is paid before the fruit is reset, since its worth is read from the fruit.
void AscensionSystem::Ascend() {
    if (awaitingReentry) return;
    if (fruit) fruit->CompletePendingKill();
    BankWhatFlies();
    PayWallJam();
    OnRunReset();
    if (economy) economy->ResetGold();
    if (upgrades) upgrades->ResetForAscension();
    if (CutlerySpawner::Instance) CutlerySpawner::Instance->ResetForAscension();
    if (fruit) fruit->ResetForAscension();
    totalAscensions = AddSat(totalAscensions, 1);
    awaitingReentry = true;
    TimeDirector::Pause(this);
    OnPointsChanged();
}

void AscensionSystem::BankWhatFlies() {
    PickupSystem* pickups = PickupSystem::Instance;
    if (!pickups) return;
    pickups->FlushJam();
    pickups->DiscardGold();
    pickups->DiscardSeeds();
}

// lastWallJam is written even when it is 0, so it never tells of an earlier ascension.
void AscensionSystem::PayWallJam() {
    lastWallJam = fruit ? fruit->WallJam() : 0;
    if (lastWallJam <= 0) return;
    if (JamPot::Instance) JamPot::Instance->Receive(lastWallJam, {.animate = false});
    else GrantJam(lastWallJam);
}

void AscensionSystem::EnterGame() {
    if (!awaitingReentry) return;
    awaitingReentry = false;
    TimeDirector::Resume(this);
    if (fruit) fruit->ApplyStartLine();
    OnPointsChanged();
    OnEnterGame();
}

void AscensionSystem::LoadState(std::int64_t savedJam, bool awaiting, int ascensions) {
    totalAscensions = ascensions;
    jam = savedJam < 0 ? std::numeric_limits<std::int64_t>::max() : savedJam;  // an old balance that overflowed
    awaitingReentry = awaiting;
    if (awaiting) TimeDirector::Pause(this);
    else TimeDirector::Resume(this);
    // Raised only around the event, so that listeners can ask Restoring() while it runs.
    restoring = true;
    OnPointsChanged();
    restoring = false;
}

} // namespace Marrowvane
