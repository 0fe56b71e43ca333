/*
 * Answers on the spot whether something already has the player's eyes, by asking the effects and
 * overlays themselves; nothing is stored here. Banner is the narrow question, and Taken starts
 * with it and adds tips, cards, pauses and open panels, so whatever makes Banner true makes Taken
 * true.
 */
#include "game/companion/Attention.h"

#include "game/ascension/ceremony/UnlockCeremony.h"
#include "game/boons/BoonCardOverlay.h"
#include "game/boons/BoonTip.h"
#include "game/boons/LegendBoonFx.h"
#include "game/effects/LevelMilestoneFx.h"
#include "game/effects/ScreenFx.h"
#include "game/platform/TimeDirector.h"
#include "game/story/overlay/StoryPictureOverlay.h"
#include "game/surfaces/SurfaceTierPicker.h"
#include "game/title/startup/PhotosensitivityNotice.h"
#include "game/ui/kit/HudTip.h"

namespace Marrowvane {

bool Attention::Banner() {
    // An Instance that is unset counts as not busy.
    return (ScreenFx::Instance && ScreenFx::Instance->BannerBusy()) || (LevelMilestoneFx::Instance && LevelMilestoneFx::Instance->Waiting())
        || (UnlockCeremony::Instance && UnlockCeremony::Instance->Waiting());
}

bool Attention::Taken() {
    return Banner() || BoonTip::IsCovered() || HudTip::Showing() || BoonCardOverlay::Showing() || LegendBoonFx::Playing() || TimeDirector::IsPaused()
        || StoryPictureOverlay::Busy() || PhotosensitivityNotice::Showing() || SurfaceTierPicker::IsOpen();
}

} // namespace Marrowvane
