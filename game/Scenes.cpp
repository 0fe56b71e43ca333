/*
 * Makes a node with a camera at z = -10 and marks it as main.
 */
#include "game/Scenes.h"

#include "engine/picture/Camera.h"
#include "game/Engine.h"

namespace Marrowvane {

Camera* AddMainCamera() {
    auto* camera = Node::Create("Main Camera")->Add<Camera>();
    camera->main = true;
    camera->GetNode().SetPosition({0, 0, -10});
    return camera;
}

} // namespace Marrowvane
