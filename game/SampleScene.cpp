// The game itself: what stands in its scene from the start, and who knows whom. Systems that only add to it come from
// EffectsBootstrap.

#include "game/Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/cutlery/CutleryInstance.h"
#include "game/cutlery/CutlerySpawner.h"
#include "game/cutlery/CutleryTemplate.h"
#include "game/effects/LevelBurstFx.h"
#include "game/effects/NumberPopup.h"
#include "game/input/ClickRadiusController.h"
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
#include "game/ui/kit/CounterText.h"
#include "game/ui/kit/UiKit.h"

namespace Marrowvane {
namespace {

// The fruit under everything, and the marks in it.
void AddFruit(LevelController* level) {
    Node* node = Node::Create("Fruit");
    node->SetActive(false);
    auto* surface = node->Add<SurfaceRenderer>();
    surface->fruit = level;
    surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
    auto* mask = node->Add<ErosionMask>();
    mask->surface = surface;
    mask->fruit = level;
    mask->stampMaterial = Assets::Load<Material>("Materials/ErosionStamp");
    node->SetActive(true);
}

// The gold as a plain number in the upper right corner, where coins fly to.
class PlainGoldCounter final : public Component {
public:
    static Node* Build() {
        Canvas* canvas = UiKit::MakeOverlayCanvas(Node::Create("Gold"), 10, false);
        Label* text = UiKit::MakeLine(&canvas->GetNode(), "", TextRole::Title, TextAnchor::MiddleRight, UiKit::GoldInk);
        UiFonts::Outline(text, {0.1f, 0.05f, 0.05f}, TextRole::Title);
        Node& node = text->GetNode();
        node.SetAnchor({1, 1}), node.SetPivot({1, 1});
        node.SetSizeDelta({360, 60}), node.SetAnchoredPosition({-48, -72});
        node.Add<CounterText>(), node.Add<PickupSink>(), node.Add<PlainGoldCounter>();
        return &node;
    }
    void Update() override {
        if (EconomyManager::Instance) Get<CounterText>()->Set(EconomyManager::Instance->Gold());
    }
};

} // namespace

void BuildSampleScene() {
    AddMainCamera();
    Node::Create("Audio")->Add<AudioPool>();
    const RunSystems run = RunSystems::Create();
    Node::Create("Intensity")->Add<IntensityDirector>();
    AddFruit(run.level);
    Node::Create("Playfield")->Add<PlayfieldBounds>();

    auto* spawner = Node::Create("Cutlery")->Add<CutlerySpawner>();
    spawner->cutleryPrefab = BuildCutleryTemplate();
    spawner->cutlery = run.upgrades->Table();

    Node* gold = PlainGoldCounter::Build();
    auto* pickups = Node::Create("Pickups")->Add<PickupSystem>();
    pickups->goldTarget = gold;
    pickups->goldSink = gold->Get<PickupSink>();
    pickups->goldSprite = Assets::Load<Sprite>("Art/Hud/coin");
    Node::Create("Burst")->Add<LevelBurstFx>();
    Node::Create("Numbers")->Add<NumberPopup>()->goldAnchor = gold;

    auto* save = Node::Create("Save")->Add<SaveSystem>();
    save->economy = run.economy;
    save->upgrades = run.upgrades;
    save->skillTree = run.tree;
    save->ascension = run.ascension;
    save->forkSpawner = spawner;
    save->fruit = run.level;
    save->autoBuyer = run.autoBuyer;

    auto* hand = Node::Create("Hand")->Add<ClickRadiusController>();
    hand->indicatorRenderer = Node::Create("Ring")->Add<SpriteRenderer>();
    hand->skillTree = run.tree;
}

} // namespace Marrowvane
