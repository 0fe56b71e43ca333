/*
 * Tells from the state of other screens whether something already claims the player's attention,
 * and keeps no state itself. An Instance that is null counts as silent.
 */
#include "companion/Attention.h"

#include "ascension/ceremony/UnlockCeremony.h"
#include "boons/BoonTip.h"
#include "boons/LegendBoonFx.h"
#include "effects/LevelMilestoneFx.h"
#include "effects/ScreenFx.h"
#include "garden/GardenView.h"
#include "hud/HudTip.h"
#include "platform/Moment.h"
#include "platform/TimeDirector.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/SurfaceTierPicker.h"

namespace Marrowvane {

bool Attention::Banner() {
    return (ScreenFx::Instance && ScreenFx::Instance->BannerBusy()) || (LevelMilestoneFx::Instance && LevelMilestoneFx::Instance->Waiting())
        || (UnlockCeremony::Instance && UnlockCeremony::Instance->Waiting());
}

// One yes is enough, and a waiting banner is one. A minimised game counts as taken too, so callers
// hold their lines back until somebody can see them.
bool Attention::Taken() {
    return Moment::Is(Moment::Minimised) || Banner() || BoonTip::IsCovered() || HudTip::Speaks() || (GardenView::Instance && GardenView::Instance->ShowsToast())
        || LegendBoonFx::Playing() || TimeDirector::IsPaused() || StoryPictureOverlay::Busy()
        || PhotosensitivityNotice::Showing() || SurfaceTierPicker::IsOpen();
}

} // namespace Marrowvane
