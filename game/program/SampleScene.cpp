// The game itself: what stands in its scene from the start, and who knows whom. Systems that only add to it come from
// EffectsBootstrap.

#include "Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "HudScene.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "bonus/HotTime.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "cutlery/CutleryTemplate.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberPopup.h"
#include "effects/PokeFx.h"
#include "effects/ScreenFx.h"
#include "effects/TableAmbience.h"
#include "input/ClickRadiusController.h"
#include "minions/MiniFruitController.h"
#include "minions/MiniFruitManager.h"
#include "minions/MiniFruitTemplate.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSystem.h"
#include "pickups/PickupSink.h"
#include "pickups/PickupSystem.h"
#include "platform/IntensityDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

// The fruit under everything, and the marks in it.
void AddFruit(LevelController* level) {
    Node* node = Node::Create("Fruit");
    node->SetActive(false);
    auto* surface = node->Add<SurfaceRenderer>();
    surface->fruit = level;
    surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
    surface->quadSize = {60, 48};  // more than any screen shows, in whole tiles of its pattern; what isn't seen costs nothing
    auto* mask = node->Add<ErosionMask>();
    mask->surface = surface;
    mask->fruit = level;
    mask->stampMaterial = Assets::Load<Material>("Materials/ErosionStamp");
    node->SetActive(true);
}

// Where cutlery may stand: between the panels.
void AddPlayfield(const HudScene& hud) {
    Node* node = Node::Create("Playfield");
    node->SetActive(false);
    auto* bounds = node->Add<PlayfieldBounds>();
    bounds->canvas = hud.canvas;
    bounds->leftPanel = hud.strip;
    bounds->rightPanel = hud.shop;
    node->SetActive(true);
}

// The light falls on the fruit alone: cutlery, coins and numbers stay clear.
void AddLight() {
    Node* node = Node::Create("Light");
    node->SetActive(false);
    auto* light = node->Add<TableAmbience>();
    light->tintSortingOrder = CutleryInstance::ShadowSortingOrder - 10;
    node->SetActive(true);
}

void AddMinions(SkillTreeSystem* tree) {
    auto* minions = Node::Create("Minions")->Add<MiniFruitManager>();
    minions->minionPrefab = BuildMiniFruitTemplate();
    minions->spawnPoint = &minions->GetNode();
    minions->skillTree = tree;
}

} // namespace

void BuildSampleScene() {
    AddMainCamera();
    Node::Create("Audio")->Add<AudioPool>();
    const RunSystems run = RunSystems::Create();
    Node::Create("Intensity")->Add<IntensityDirector>();
    AddFruit(run.level);
    AddLight();

    auto* spawner = Node::Create("Cutlery")->Add<CutlerySpawner>();
    spawner->cutleryPrefab = BuildCutleryTemplate();
    spawner->cutlery = run.upgrades->Table();

    AddMinions(run.tree);

    auto* save = Node::Create("Save")->Add<SaveSystem>();
    save->economy = run.economy;
    save->upgrades = run.upgrades;
    save->skillTree = run.tree;
    save->ascension = run.ascension;
    save->forkSpawner = spawner;
    save->fruit = run.level;
    save->autoBuyer = run.autoBuyer;
    Node::Create("PlayLog")->Add<PlayLog>();

    const HudScene hud = HudScene::Build(run, save);
    AddPlayfield(hud);
    auto* pickups = Node::Create("Pickups")->Add<PickupSystem>();
    pickups->goldTarget = hud.goldText;
    pickups->goldSink = hud.goldText->Get<PickupSink>();
    pickups->jamTarget = hud.jamPot;
    pickups->jamSink = hud.jamCounter->Get<PickupSink>();
    pickups->goldSprite = Assets::Load<Sprite>("Art/Hud/coin");
    Node::Create("ScreenFx")->Add<ScreenFx>();
    Node::Create("Burst")->Add<LevelBurstFx>();
    Node::Create("Impacts")->Add<ImpactFx>();
    Node::Create("Pokes")->Add<PokeFx>();
    Node::Create("Numbers")->Add<NumberPopup>()->goldAnchor = hud.goldText;
    Node::Create("HotTime")->Add<HotTime>();
    SkillTreeWindow::AddToScene(run, hud.shop);

    auto* hand = Node::Create("Hand")->Add<ClickRadiusController>();
    hand->indicatorRenderer = Node::Create("Ring")->Add<SpriteRenderer>();
    hand->skillTree = run.tree;
}

} // namespace Marrowvane
