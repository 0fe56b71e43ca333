// The credits, over the pages of the settings.
#include "game/ui/settings/SettingsWindow.h"

#include "game/ui/settings/WindowParts.h"

namespace Marrowvane {

void SettingsWindow::OpenCredits() {}
void SettingsWindow::CloseCredits() {
    if (creditsRoot) creditsRoot->SetActive(false);
}

} // namespace Marrowvane
