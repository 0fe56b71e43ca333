// The game itself: what stands in its scene from the start, and who knows whom. Systems that only add to it come from
// EffectsBootstrap.

#include "game/Scenes.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/cutlery/CutleryInstance.h"
#include "game/cutlery/CutlerySpawner.h"
#include "game/cutlery/CutleryTemplate.h"
#include "game/input/ClickRadiusController.h"
#include "game/persistence/SaveSystem.h"
#include "game/platform/IntensityDirector.h"
#include "game/platform/audio/AudioPool.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/run/AutoBuyer.h"
#include "game/run/EconomyManager.h"
#include "game/run/LevelController.h"
#include "game/run/PlayfieldBounds.h"
#include "game/run/RunSystems.h"
#include "game/run/UpgradeSystem.h"

namespace Marrowvane {
namespace {

// The fruit as a plain floor: its rind, tile by tile.
class PlainFloor final : public Component {
public:
    void Start() override {
        floor = GetNode().Add<SpriteRenderer>();
        floor->SetOrder(-1000);
        floor->drawMode = SpriteRenderer::DrawMode::Tiled;
        floor->size = {40, 24};
        if (LevelController::Instance) LevelController::Instance->OnLevelChanged.Add(this, &PlainFloor::Show);
        Show();
    }

private:
    void Show() {
        const LevelDef* level = LevelController::Instance ? LevelController::Instance->CurrentLevel() : nullptr;
        Texture* rind = level && level->fruit ? level->fruit->rindTexture.Get() : nullptr;
        if (!rind) return;
        tile = Sprite::Create(rind, {0.5f, 0.5f}, 36);
        floor->SetSprite(tile);
        floor->color = level->fruit->rindTint;
    }
    Ref<SpriteRenderer> floor;
    Owned<Sprite> tile;
};

} // namespace

void BuildSampleScene() {
    AddMainCamera();
    Node::Create("Audio")->Add<AudioPool>();
    const RunSystems run = RunSystems::Create();
    Node::Create("Intensity")->Add<IntensityDirector>();
    Node::Create("Floor")->Add<PlainFloor>();
    Node::Create("Playfield")->Add<PlayfieldBounds>();

    auto* spawner = Node::Create("Cutlery")->Add<CutlerySpawner>();
    spawner->cutleryPrefab = BuildCutleryTemplate();
    spawner->cutlery = run.upgrades->Table();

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
