// The game itself: what stands in its scene from the start, and who knows whom. Systems that only add to it come from
// EffectsBootstrap.

#include "game/Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/ascension/tree/SkillTreeWindow.h"
#include "game/bonus/HotTime.h"
#include "game/cutlery/CutleryInstance.h"
#include "game/cutlery/CutlerySpawner.h"
#include "game/cutlery/CutleryTemplate.h"
#include "game/effects/ImpactFx.h"
#include "game/effects/LevelBurstFx.h"
#include "game/effects/NumberPopup.h"
#include "game/effects/ScreenFx.h"
#include "game/effects/TableAmbience.h"
#include "game/effects/PokeFx.h"
#include "game/input/ClickRadiusController.h"
#include "game/minions/MiniFruitController.h"
#include "game/minions/MiniFruitManager.h"
#include "game/minions/MiniFruitTemplate.h"
#include "game/persistence/PlayLog.h"
#include "game/persistence/SaveSystem.h"
#include "game/platform/IntensityDirector.h"
#include "game/platform/audio/AudioPool.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/run/AutoBuyer.h"
#include "game/run/EconomyManager.h"
#include "game/run/LevelController.h"
#include "game/run/PickupSink.h"
#include "game/run/PickupSystem.h"
#include "game/run/PlayfieldBounds.h"
#include "game/run/RunSystems.h"
#include "game/run/UpgradeSystem.h"
#include "game/surfaces/ErosionMask.h"
#include "game/surfaces/SurfaceRenderer.h"
#include "game/ui/hud/HudScene.h"

namespace Marrowvane {
namespace {

// The fruit under everything, and the marks in it.
void AddFruit(LevelController* level) {
    Node* node = Node::Create("Fruit");
    // Switched on at the end, when surface and mask have all their fields, so neither is active
    // half set up. The mask also needs the surface made before it.
    node->SetActive(false);
    auto* surface = node->Add<SurfaceRenderer>();
    surface->fruit = level;
    surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
    surface->quadSize = {28, 16};  // what the smallest screen shows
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
    // Tied to the shadows' order: if that were 50, the tint would get 40, and it stays below them
    // when the constant changes.
    light->tintSortingOrder = CutleryInstance::ShadowSortingOrder - 10;
    node->SetActive(true);
}

void AddMinions(SkillTreeSystem* tree) {
    // The node isn't switched off while it is put together, so MiniFruitManager has to get through
    // Add without these fields. Its spawn point is its own node.
    auto* minions = Node::Create("Minions")->Add<MiniFruitManager>();
    minions->minionPrefab = BuildMiniFruitTemplate();
    minions->spawnPoint = &minions->GetNode();
    minions->skillTree = tree;
}

} // namespace

// The order follows who needs whom: the run's systems come first, the spawner before the save, the
// save before the HUD, and the HUD before the playfield, pickups, numbers and tree window. A block
// can move up only as far as the last thing it uses.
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
    // All pointers are set before HudScene::Build gets the save, so the HUD isn't built on one
    // that is half connected.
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
    // For gold, target and sink are on the same node. For jam they differ: the pot is the target,
    // while the sink sits on the counter. The HUD has to have put a PickupSink on both the gold
    // text and the jam counter for Get to find it.
    pickups->goldSink = hud.goldText->Get<PickupSink>();
    pickups->jamTarget = hud.jamPot;
    pickups->jamSink = hud.jamCounter->Get<PickupSink>();
    pickups->goldSprite = Assets::Load<Sprite>("Art/Hud/coin");
    Node::Create("ScreenFx")->Add<ScreenFx>();
    Node::Create("Burst")->Add<LevelBurstFx>();
    Node::Create("Impacts")->Add<ImpactFx>();
    Node::Create("Pokes")->Add<PokeFx>();
    // Anchored at the same text that is the gold's target above, so numbers and pickups agree on
    // the place.
    Node::Create("Numbers")->Add<NumberPopup>()->goldAnchor = hud.goldText;
    Node::Create("HotTime")->Add<HotTime>();
    SkillTreeWindow::AddToScene(run, hud.shop);

    auto* hand = Node::Create("Hand")->Add<ClickRadiusController>();
    // The ring gets a node of its own, so it can be placed or switched off without touching the
    // hand.
    hand->indicatorRenderer = Node::Create("Ring")->Add<SpriteRenderer>();
    hand->skillTree = run.tree;
}

} // namespace Marrowvane
