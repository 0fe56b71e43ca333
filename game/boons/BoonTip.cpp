/*
 * Tells whether something covers the field, by asking the windows in turn until one says yes. It
 * keeps no state, so the answer holds only for the moment of the call.
 */
#include "game/boons/BoonTip.h"

#include "game/ascension/ceremony/AscensionCeremony.h"
#include "game/ascension/tree/SkillTreeWindow.h"
#include "game/devtools/TestRoom.h"
#include "game/relics/RelicCollectionWindow.h"
#include "game/story/overlay/StoryPictureOverlay.h"
#include "game/title/transition/TiledSceneTransition.h"
#include "game/ui/settings/SettingsOverlay.h"

namespace Marrowvane {

// Each window that can cover the field adds its question here.
bool BoonTip::IsCovered() {
    // The ceremony is asked through its instance, which must exist before Playing is read.
    return SkillTreeWindow::PanelOpen() || RelicCollectionWindow::IsOpen() || SettingsOverlay::PopupOpen() || StoryPictureOverlay::IsOpen()
        || TestRoom::IsOpen() || TiledSceneTransition::IsRunning()
        || (AscensionCeremony::Instance && AscensionCeremony::Instance->Playing);
}

} // namespace Marrowvane
