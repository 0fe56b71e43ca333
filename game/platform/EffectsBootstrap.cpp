/*
 * Gives a gameplay scene the systems it lacks. Init subscribes to scene loads and then handles the
 * scene that is open already. The two-argument Ensure walks the table in Systems from top to
 * bottom: an entry either brings its own ensure function, or is made on a new node if it doesn't
 * exist yet and nothing speaks against it. Since systems that exist are passed over, Ensure can
 * run again on the same scene and fills in only what is still absent.
 */
#include "game/platform/EffectsBootstrap.h"

#include "engine/core/Scene.h"
#include "game/Scenes.h"
#include "game/title/startup/StartScreens.h"

// The systems' headers, in the order of the list below.
#include "game/ascension/ceremony/AscensionCeremony.h"
#include "game/ascension/ceremony/UnlockCeremony.h"
#include "game/bonus/CrepeDimension.h"
#include "game/bonus/CrepeSlam.h"
#include "game/bonus/FlipSword.h"
#include "game/boons/BoonCardOverlay.h"
#include "game/boons/BoonTray.h"
#include "game/boons/LegendBoonFx.h"
#include "game/companion/DiVirChatter.h"
#include "game/companion/TutorialDirector.h"
#include "game/cutlery/CutleryShadowBatch.h"
#include "game/effects/BossZoomFx.h"
#include "game/effects/FxBits.h"
#include "game/effects/LevelMilestoneFx.h"
#include "game/effects/MergeFx.h"
#include "game/effects/StarTwinkle.h"
#include "game/effects/SurfaceDebris.h"
#include "game/effects/SurfaceGleams.h"
#include "game/effects/TableAmbience.h"
#include "game/garden/Garden.h"
#include "game/garden/GardenFieldFx.h"
#include "game/garden/GardenView.h"
#include "game/platform/AchievementWatcher.h"
#include "game/platform/FieldExit.h"
#include "game/progression/BoonSystem.h"
#include "game/progression/RelicSystem.h"
#include "game/relics/RelicCeremony.h"
#include "game/relics/RelicCollectionWindow.h"
#include "game/run/LandingSpecials.h"
#include "game/run/ProjectileFx.h"
#include "game/story/HomewardDirector.h"
#include "game/transcend/TranscendCeremony.h"
#include "game/transcend/dust/DustGreeting.h"
#include "game/transcend/toys/VoidFork.h"
#include "game/transcend/toys/VoidGrab.h"
#include "game/transcend/toys/VoidMagnet.h"
#include "game/transcend/toys/VoidRift.h"
#include "game/transcend/toys/VoidToys.h"
#include "game/ui/hud/DepthDrawer.h"
#include "game/ui/settings/SettingsOverlay.h"

namespace Marrowvane {
namespace {

// Everything that may be missing, in the order of creation. To let a system that was just built take part, include its
// header above and take the slashes from its line here.
const std::vector<EffectsBootstrap::System>& Systems() {
    // Built on the first call and kept until the program ends, so the span that Ensure takes of it
    // stays valid. The TranscendCeremony entry sets only a name and an ensure function, which is
    // why Ensure must look at that field before it calls exists or add.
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
    // Taking the handler off first keeps a second Init from subscribing it twice, which would walk
    // the table twice for one load.
    Scenes::OnLoaded.Remove(OnSceneLoaded);
    Scenes::OnLoaded.Add(OnSceneLoaded);
    // The active scene may have finished loading before the handler was added, and then no event
    // would come for it.
    Ensure(Scenes::Active());
}

void EffectsBootstrap::Ensure(Scene* scene) { Ensure(scene, Systems()); }

void EffectsBootstrap::Ensure(Scene* scene, std::span<const System> systems) {
    // Loaded is asked only of a scene that IsGameplayScene has accepted, so the order of the two
    // tests matters.
    if (!IsGameplayScene(scene) || !scene->Loaded()) return;
    Node* root = nullptr;
    std::string made;
    for (const System& system : systems) {
        // Such an entry decides for itself whether there is anything to make. It is called on
        // every walk and never shows up in the log line.
        if (system.ensure) {
            system.ensure();
            continue;
        }
        // An entry without a wanted function has no condition. One that is refused now isn't
        // remembered, so a later Ensure asks it again.
        if (system.exists() || (system.wanted && !system.wanted())) continue;
        // The root comes with the first missing system, so a scene that has them all gets no empty
        // node.
        if (!root) root = Node::Create(RootName);
        system.add(*Node::Create(std::string(system.name), root));
        made += (made.empty() ? "" : ", ") + std::string(system.name);
    }
    // Nothing was added from the table, as on a second walk over a complete scene, so the log
    // stays quiet.
    if (made.empty()) return;
    Log::Info("[EffectsBootstrap] 씬에 없어서 만들었다: {}. 정상 동작이다 - 전부 연출을 스스로 만들거나 남의 연출을 부를 뿐이다.\n"
              "인스펙터로 조율하려면(가든 수치, 조명 색) 씬에 직접 두면 여기서는 건너뛴다.", made);
}

} // namespace Marrowvane
