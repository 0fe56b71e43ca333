#pragma once
// What stands in each scene when it is loaded.

namespace Engine { class Camera; }

namespace Marrowvane {

void BuildTitleScene();
void BuildSampleScene();   // the game itself
void BuildGalleryScene();  // for developers: all that windows are made of
void BuildDebrisScene();   // for developers: what landings throw up
void BuildWorkbenchScene();  // for developers: where skins of fruit are made
void OpenWorkbenchIfWanted();  // the switch -workbench

Engine::Camera* AddMainCamera();

} // namespace Marrowvane
