/*
 * Completes a gameplay scene with the systems that nobody placed in it. Control comes in through
 * Init, which listens for scene loads and also treats the active scene at once. The one-argument
 * Ensure supplies the standard table, and the other overload does the work for whatever list it is
 * given. Systems made in one walk hang below one root node, each on a child that bears its name,
 * and a single log line lists them.
 */
#include "EffectsBootstrap.h"

#include "engine/core/Scene.h"
#include "Scenes.h"
#include "title/startup/StartScreens.h"

// The systems of the list below.
#include "AchievementWatcher.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/ceremony/UnlockCeremony.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "bonus/FlipSword.h"
#include "boons/BoonCardOverlay.h"
#include "boons/BoonTray.h"
#include "boons/LegendBoonFx.h"
#include "companion/DiVirChatter.h"
#include "companion/TutorialDirector.h"
#include "cutlery/CutleryShadowBatch.h"
#include "effects/BossZoomFx.h"
#include "effects/FxBits.h"
#include "effects/LevelMilestoneFx.h"
#include "effects/MergeFx.h"
#include "effects/StarTwinkle.h"
#include "effects/SurfaceDebris.h"
#include "effects/SurfaceGleams.h"
#include "effects/TableAmbience.h"
#include "garden/Garden.h"
#include "garden/GardenFieldFx.h"
#include "garden/GardenView.h"
#include "hud/DepthDrawer.h"
#include "landing/LandingSpecials.h"
#include "landing/ProjectileFx.h"
#include "platform/FieldExit.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "relics/RelicCeremony.h"
#include "relics/RelicCollectionWindow.h"
#include "settings/SettingsOverlay.h"
#include "story/HomewardDirector.h"
#include "toys/VoidFork.h"
#include "toys/VoidGrab.h"
#include "toys/VoidMagnet.h"
#include "toys/VoidRift.h"
#include "toys/VoidToys.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/dust/DustGreeting.h"

namespace Marrowvane {
namespace {

// Everything that may be missing, in the order of creation. A new system gets a line here.
const std::vector<EffectsBootstrap::System>& Systems() {
    // The table lives in a static local: it is filled once, and later calls return the same
    // vector. TutorialDirector is the one entry here that passes a condition, and
    // TranscendCeremony the one that brings its own ensure function instead of the parts that Of
    // supplies.
    static const std::vector<EffectsBootstrap::System> systems{
        EffectsBootstrap::Of<FxBits>(),
        EffectsBootstrap::Of<SurfaceGleams>(),
        EffectsBootstrap::Of<SurfaceDebris>(),
        EffectsBootstrap::Of<CutleryShadowBatch>(),
        EffectsBootstrap::Of<LandingSpecials>(),
        EffectsBootstrap::Of<ProjectileFx>(),
        EffectsBootstrap::Of<RelicSystem>(),
        EffectsBootstrap::Of<Garden>(),
        EffectsBootstrap::Of<GardenView>(),
        EffectsBootstrap::Of<GardenFieldFx>(),
        EffectsBootstrap::Of<RelicCeremony>(),
        EffectsBootstrap::Of<RelicCollectionWindow>(),
        EffectsBootstrap::Of<TableAmbience>(),
        EffectsBootstrap::Of<UnlockCeremony>(),
        EffectsBootstrap::Of<BossZoomFx>(),
        EffectsBootstrap::Of<FlipSword>(),
        EffectsBootstrap::Of<CrepeDimension>(),
        EffectsBootstrap::Of<CrepeSlam>(),
        EffectsBootstrap::Of<BoonSystem>(),
        EffectsBootstrap::Of<BoonCardOverlay>(),
        EffectsBootstrap::Of<LegendBoonFx>(),
        EffectsBootstrap::Of<BoonTray>(),
        EffectsBootstrap::Of<LevelMilestoneFx>(),
        EffectsBootstrap::Of<DepthDrawer>(),
        EffectsBootstrap::Of<AscensionCeremony>(),
        {.name = "TranscendCeremony", .ensure = TranscendCeremony::Ensure},
        EffectsBootstrap::Of<FieldExit>(),
        EffectsBootstrap::Of<SettingsOverlay>(),
        EffectsBootstrap::Of<TutorialDirector>(StartScreens::Wanted),
        EffectsBootstrap::Of<DiVirChatter>(),
        EffectsBootstrap::Of<MergeFx>(),
        EffectsBootstrap::Of<StarTwinkle>(),
        EffectsBootstrap::Of<VoidRift>(),
        EffectsBootstrap::Of<VoidFork>(),
        EffectsBootstrap::Of<VoidGrab>(),
        EffectsBootstrap::Of<VoidMagnet>(),
        EffectsBootstrap::Of<VoidToys>(),
        EffectsBootstrap::Of<AchievementWatcher>(),
        EffectsBootstrap::Of<HomewardDirector>(),
        EffectsBootstrap::Of<DustGreeting>(),
    };
    return systems;
}

} // namespace

void EffectsBootstrap::Init() {
    // Init may be called more than once: removing before adding leaves one subscription, not one
    // for each call.
    Scenes::OnLoaded.Remove(OnSceneLoaded);
    Scenes::OnLoaded.Add(OnSceneLoaded);
    // Covers a scene that was loaded before Init ran, for which the event has already passed.
    Ensure(Scenes::Active());
}

void EffectsBootstrap::Ensure(Scene* scene) { Ensure(scene, Systems()); }

void EffectsBootstrap::Ensure(Scene* scene, std::span<const System> systems) {
    // Leaves menus and the like alone, and also a gameplay scene that isn't loaded yet.
    if (!IsGameplayScene(scene) || !scene->Loaded()) return;
    Node* root = nullptr;
    std::string made;
    for (const System& system : systems) {
        // This branch has to come before the exists test, because an entry with its own ensure
        // function has no need to fill in exists or add.
        if (system.ensure) {
            system.ensure();
            continue;
        }
        // What exists is never made twice, and this is also how a system placed in the scene by
        // hand takes precedence. The condition is asked anew on every walk, so a system refused at
        // one load can still be made at another.
        if (system.exists() || (system.wanted && !system.wanted())) continue;
        // The pointer is local, so each walk that makes something gets a root of its own.
        if (!root) root = Node::Create(RootName);
        system.add(*Node::Create(std::string(system.name), root));
        // Making FxBits and then Garden gives "FxBits, Garden"; the comma is put in only once
        // there is a name before it.
        made += (made.empty() ? "" : ", ") + std::string(system.name);
    }
    // Entries with their own ensure function don't add to the text, so a walk that ran only those
    // logs nothing.
    if (made.empty()) return;
    Log::Info("[EffectsBootstrap] 씬에 없어서 만들었다: {}. 정상 동작이다 - 전부 연출을 스스로 만들거나 남의 연출을 부를 뿐이다.\n"
              "인스펙터로 조율하려면(가든 수치, 조명 색) 씬에 직접 두면 여기서는 건너뛴다.", made);
}

} // namespace Marrowvane
