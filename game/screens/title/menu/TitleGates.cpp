#include "title/menu/TitleGates.h"

#include "settings/SaveSlotPanel.h"
#include "settings/SettingsWindow.h"
#include "title/startup/BootLogo.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {

bool TitleGates::WindowOpen() { return SaveSlotPanel::IsOpen() || SettingsWindow::IsOpen() || TiledSceneTransition::IsRunning(); }
bool TitleGates::Covered() { return WindowOpen() || BootLogo::Showing() || PhotosensitivityNotice::Showing(); }

} // namespace Marrowvane
