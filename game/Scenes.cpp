#include "game/Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/Engine.h"
#include "game/platform/audio/AudioPool.h"
#include "game/run/RunSystems.h"

namespace Marrowvane {

// Each system that a scene is born with adds its node here, with the settings that differ from the class's own:
//     Node::Create("Level")->Add<LevelController>();

namespace {

void AddMainCamera() {
    auto* camera = Node::Create("Main Camera")->Add<Camera>();
    camera->main = true;
    camera->GetNode().SetPosition({0, 0, -10});
}

} // namespace

void BuildTitleScene() { AddMainCamera(); }

void BuildSampleScene() {
    AddMainCamera();
    Node::Create("Audio")->Add<AudioPool>();
    RunSystems::Create();
    auto* fork = Node::Create("Fork")->Add<SpriteRenderer>();
    fork->SetSprite(Assets::Load<Sprite>("Art/Cutlery/fork"));
}

} // namespace Marrowvane
