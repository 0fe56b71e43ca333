#pragma once
// What stands in each scene when it is loaded.

#include <string_view>

namespace Engine {
class Camera;
class Scene;
}

namespace Marrowvane {

constexpr std::string_view TitleScene = "TitleScene", GameplayScene = "SampleScene";  // the names by which they are loaded
bool IsGameplayScene(const Engine::Scene* scene);

void BuildTitleScene();
void BuildSampleScene();   // the game itself
void BuildGalleryScene();  // for developers: all that windows are made of
void BuildDebrisScene();   // for developers: what landings throw up
void BuildWorkbenchScene();  // for developers: where skins of fruit are made
void OpenWorkbenchIfWanted();  // the switch -workbench

Engine::Camera* AddMainCamera();

} // namespace Marrowvane
