#include "game/Scenes.h"

#include "game/Engine.h"

namespace Marrowvane {

// Each system that a scene is born with adds its node here, with the settings that differ from the class's own:
//     Node::Create("Level")->Add<LevelController>();

void BuildTitleScene() {}

void BuildSampleScene() {}

} // namespace Marrowvane
