// The way back through the levels, on which the cutlery says goodbye, and the last fork's way to the first fruit.

#include "story/HomewardDirector.h"

#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "hud/DepthDrawer.h"
#include "hud/LevelHpBarController.h"
#include "hud/RightPanelController.h"
#include "input/GameCursor.h"
#include "landing/LandingSpecials.h"
#include "platform/TimeDirector.h"
#include "progression/VoidDoors.h"
#include "run/LevelController.h"
#include "story/homeward/HomewardArmy.h"
#include "story/homeward/HomewardErasure.h"
#include "story/homeward/HomewardFarewell.h"
#include "story/homeward/HomewardRoad.h"
#include "story/homeward/HomewardVeil.h"

namespace Marrowvane {
namespace {

constexpr float HopPeriod = 1.6f, LastForkPeriod = 1.25f;
constexpr double FirstStopAfter = 1.1, FirstStopAfterLoad = 0.4;
constexpr double SilenceBeforeEnd = 2.4;  // on the first fruit, before the last hop
constexpr float DrawerSeconds = 0.35f;
constexpr double FallsByItself = 5;  // where no fork is left to fell it

} // namespace

void HomewardDirector::ResumeReturn() {
    const int at = level->LevelIndex();
    level->BeginHomewardReturn(at);
    BeginReturn(at, true);
}

void HomewardDirector::BeginReturn(int start, bool resumed) {
    Enter(Phase::Return);
    stops = HomewardRoad::Stops(level->Table(), start);
    const int count = int(stops.size()), seed = VoidDoors::HomewardSeed();
    LevelHpBarController::DoorChipHidden = true;
    VoidDoors::SetHomeward(OnReturn, seed, count + 1);
    GameCursor::Hidden = false;
    if (HamsterCompanion::Instance) HamsterCompanion::Instance->Scripted = true;

    veil->LiftPot();
    veil->OpenField();
    veil->ThinOut();
    veil->Fade({0.4f, 0.5f, 0.55f}, resumed ? 0.6f : 1.1f);
    veil->StartDrone();
    if (RightPanelController::Instance) RightPanelController::Instance->ShowShopTab();
    if (DepthDrawer::Instance) DepthDrawer::Instance->BeginRewind(start);
    if (LandingSpecials::Instance) LandingSpecials::Instance->ClearNow();

    // After a load, the stops before it count as done, and as many pieces are left as would be.
    farewellBase = 0;
    if (resumed) {
        AddCheek();
        army->Regroup(count + 1);
        farewellBase = std::max(0, int(HomewardRoad::Stops(level->Table(), std::max(0, seed - 1)).size()) - count);
    } else {
        army->Take();
    }
    army->ForgetHops();
    farewellDone = farewellBase;
    farewellTotal = std::max(1, farewellBase + count);
    erasure->Begin();
    if (resumed) {
        erasure->Advance(FarewellProgress(), true);
        StartRoutine(HideErasedLater());
    }
    BeginStop(0, Time::Real() + (resumed ? FirstStopAfterLoad : FirstStopAfter));
    if (stops.empty()) SkipStops();
}

void HomewardDirector::BeginStop(std::size_t next, double when) {
    stop = next;
    stopStart = when;
    stopSeconds = HomewardRoad::StopSeconds(int(stop), int(stops.size()));
    level->homewardNext.reset();
    if (stop + 1 < stops.size()) level->homewardNext = stops[stop + 1];
}

// A road that begins below the first boss has none: only the last fork goes it.
void HomewardDirector::SkipStops() {
    Enter(Phase::Final);
    fruitSince = phaseAt;
    army->Dismiss();
    farewellDone = farewellTotal;
    erasure->Advance(1, true);
    panelEraseAt = Time::Real() + 0.3;
}

// What its owners build after a load is hidden again.
Routine HomewardDirector::HideErasedLater() {
    co_await NextFrame();
    co_await NextFrame();
    erasure->Repeat();
}

// --- Every frame of the way ---

void HomewardDirector::TickReturn() {
    if (TimeDirector::IsPaused()) return Postpone(double(Time::RealDelta()));
    if (level->IsKilling()) return;
    const double now = Time::Real();
    if (panelEraseAt > 0 && now >= panelEraseAt) {
        panelEraseAt = -1;
        erasure->ErasePanel();
        if (RightPanelController::Instance) veil->Dissolve(RightPanelController::Instance->GetNode(), HomewardErasure::Seconds);
    }
    if (phase == Phase::Final && level->LevelIndex() == 0) {
        if (finalKillAt < 0) {
            finalKillAt = now + SilenceBeforeEnd;
            veil->Fade({}, 1.6f);
            army->HopAt(army->LastFork(), finalKillAt);
        }
        if (now < finalKillAt) return;
    }
    if (phase == Phase::Final && now - fruitSince > FallsByItself) return level->ForceKill();
    if (phase == Phase::Return) {
        if (now < stopStart) return;
        if (now - stopStart > double(3 * stopSeconds) + 1.5) return level->ForceKill();
    }
    army->Drive(phase == Phase::Return ? HopPeriod : LastForkPeriod);
}

// The way home waits for a player who looks at a menu.
void HomewardDirector::Postpone(double seconds) {
    army->Postpone(seconds);
    for (double* due : {&stopStart, &panelEraseAt, &finalKillAt, &fruitSince})
        if (*due > 0) *due += seconds;
}

// With everybody hopping, a stop takes about its time. The last fork needs one hop for each fruit.
double HomewardDirector::LandingDamage() const {
    if (!level || level->IsKilling()) return 0;
    if (phase == Phase::Final) return level->MaxHp() * 1.01;
    if (phase != Phase::Return || Time::Real() < stopStart) return 0;
    return level->MaxHp() / std::max(1.0, double(stopSeconds) * army->Size() / double(HopPeriod));
}

void HomewardDirector::OnReturnKill(int killed) {
    fruitSince = Time::Real();
    if (DepthDrawer::Instance) DepthDrawer::Instance->RewindTo(level->LevelIndex(), DrawerSeconds);
    if (killed == 0) {
        Enter(Phase::Ending);
        StartRoutine(Ending());
        return;
    }
    if (phase != Phase::Return) return;

    farewellDone = farewellBase + int(stop) + 1;
    const auto leaving = army->Leave(HomewardRoad::Leaving(army->Queued(), std::max(1, int(stops.size() - stop))));
    for (const auto& piece : leaving)
        if (piece && army->EmptiesTier(*piece)) erasure->EraseRow(piece->def);
    farewell->Send(leaving, level->LastHitPosition());
    erasure->Advance(FarewellProgress(), false);
    if (stop + 1 < stops.size()) BeginStop(stop + 1, Time::Real());
    else BeginFinal();
}

void HomewardDirector::BeginFinal() {
    Enter(Phase::Final);
    army->PlainLastFork();
    const double now = Time::Real();
    panelEraseAt = now + double(HomewardFarewell::RiseSeconds + HomewardFarewell::HoverSeconds) + 0.4;
    army->HopAt(army->LastFork(), now + double(LastForkPeriod) + 0.6);
}

} // namespace Marrowvane
