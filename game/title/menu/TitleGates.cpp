/*
 * Answers whether something lies over the title; a running scene transition counts as an open
 * window, and Covered adds the two startup screens to that.
 */
#include "game/title/menu/TitleGates.h"

#include "game/title/startup/BootLogo.h"
#include "game/title/startup/PhotosensitivityNotice.h"
#include "game/title/transition/TiledSceneTransition.h"
#include "game/ui/settings/SaveSlotPanel.h"
#include "game/ui/settings/SettingsWindow.h"

namespace Marrowvane {

bool TitleGates::WindowOpen() { return SaveSlotPanel::IsOpen() || SettingsWindow::IsOpen() || TiledSceneTransition::IsRunning(); }
bool TitleGates::Covered() { return WindowOpen() || BootLogo::Showing() || PhotosensitivityNotice::Showing(); }

} // namespace Marrowvane
