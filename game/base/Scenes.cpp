/*
 * Knows the gameplay scene by its name, with no scene counting as no, and builds the main camera
 * at z = -10.
 */
#include "Scenes.h"

#include "engine/core/Scene.h"
#include "engine/picture/Camera.h"
#include "Engine.h"

namespace Marrowvane {

bool IsGameplayScene(const Scene* scene) { return scene && scene->name == GameplayScene; }

Camera* AddMainCamera() {
    auto* camera = Node::Create("Main Camera")->Add<Camera>();
    camera->main = true;
    camera->GetNode().SetPosition({0, 0, -10});
    return camera;
}

} // namespace Marrowvane
