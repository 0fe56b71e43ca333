#pragma once
// What stands in each scene when it is loaded.

namespace Marrowvane {

void BuildTitleScene();
void BuildSampleScene();
void BuildGalleryScene();  // for developers: all that windows are made of  // the game itself

void AddMainCamera();

} // namespace Marrowvane
