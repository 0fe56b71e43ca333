#pragma once
// What stands in each scene when it is loaded.

namespace Marrowvane {

void BuildTitleScene();
void BuildSampleScene();  // the game itself

void AddMainCamera();

} // namespace Marrowvane
