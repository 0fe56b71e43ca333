/*
 * Stops game time while the app is paused, and answers a low-memory signal by saving, letting go
 * of the kept world and unloading assets, in that order. Boot puts the component on a node that
 * outlives scene loads, on mobile only. The save and the unload each have a cooldown kept in this
 * file's statics and checked through TakeSlot.
 */
#include "AppSwitchPause.h"

#include "engine/core/Assets.h"
#include "engine/core/Scene.h"
#include "MobileScreenSleep.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "persistence/SaveSystem.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/TranscendStash.h"

#include <limits>

namespace Marrowvane {
namespace {

double nextSaveAt = Time::LongAgo, nextUnloadAt = Time::LongAgo;  // real time
bool unloadPending = false;
Ref<AppSwitchPause> instance;

const char* SaveOnLowMemory(double now) {
    // Suspended is tested first so that a suspended save doesn't use up the cooldown. A missing
    // SaveSystem does use it up, as it is looked for only afterwards.
    if (SaveSystem::Suspended || !AppSwitchPause::TakeSlot(now, nextSaveAt, AppSwitchPause::LowMemorySaveCooldown)) return "skip";
    SaveSystem* saves = FindFirst<SaveSystem>();
    if (!saves) return "skip";
    saves->Save();
    return "on";
}

const char* ReleaseWorld() {
    if (!TranscendStash::HasWorld()) return "none";
    if (AppSwitchPause::WorldInUse()) return "kept";
    TranscendStash::Release();
    return "released";
}

const char* UnloadAssets(double now) {
    if (!AppSwitchPause::TakeSlot(now, nextUnloadAt, AppSwitchPause::LowMemoryUnloadCooldown)) return "cooldown";
    // With a component alive the work is left to its next Update; otherwise nobody would read the
    // flag, so it is done here.
    if (instance) {
        unloadPending = true;
        return "next frame";
    }
    Assets::UnloadUnused();
    return "now";
}

} // namespace

void AppSwitchPause::Boot() {
    if (!Platform::IsMobile()) return;
    nextSaveAt = nextUnloadAt = Time::LongAgo;
    unloadPending = false;
    Node* node = Node::Create("AppSwitchPause");
    node->KeepOverLoads();
    node->Add<AppSwitchPause>();
    node->Add<MobileScreenSleep>();
}

void AppSwitchPause::Created() {
    instance = this;
    Application::OnLowMemory.Add(this, [] { HandleLowMemory(); });
}

void AppSwitchPause::Update() {
    if (std::exchange(unloadPending, false)) Assets::UnloadUnused();
}

void AppSwitchPause::Paused(bool paused) {
    // A repeated signal changes nothing, which keeps Pause and Resume in pairs.
    if (std::exchange(holding, paused) == paused) return;
    if (paused) TimeDirector::Pause(this);
    else TimeDirector::Resume(this);
}

void AppSwitchPause::Destroyed() {
    // Gives back a pause still held, which would otherwise have no owner left to end it.
    if (holding) TimeDirector::Resume(this);
}

void AppSwitchPause::HandleLowMemory() {
    const double now = Time::Real();
    const char* save = SaveOnLowMemory(now);
    const char* world = ReleaseWorld();
    // UnloadAssets does its work as an argument of this call, so taking out the log line would
    // also end the unloading.
    Log::Info("[AppSwitchPause] lowMemory — save {} · world {} · unload {}", save, world, UnloadAssets(now));
}

bool AppSwitchPause::WorldInUse() {
    const AscensionSystem* ascension = AscensionSystem::Instance;
    const AscensionCeremony* ceremony = AscensionCeremony::Instance;
    return (ascension && ascension->AwaitingReentry()) || (ceremony && ceremony->Playing) || TranscendCeremony::Active();
}

// With a cooldown of 10, a call at 50 succeeds and sets nextAt to 60; one at 55 fails without
// moving it, and one at 60 succeeds.
bool AppSwitchPause::TakeSlot(double now, double& nextAt, double cooldown) {
    if (now < nextAt) return false;
    nextAt = now + cooldown;
    return true;
}

} // namespace Marrowvane
