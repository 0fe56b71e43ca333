/*
 * Switches its node's canvas off while BoonTip reports being covered and on again afterwards,
 * writing only on a change.
 */
#include "game/ui/kit/HideWhenCovered.h"

#include "game/boons/BoonTip.h"

namespace Marrowvane {

void HideWhenCovered::LateUpdate() {
    if (auto* canvas = GetNode().Get<Canvas>()) {
        const bool covered = BoonTip::IsCovered();
        if (canvas->EnabledSelf() == covered) canvas->SetEnabled(!covered);
    }
}

} // namespace Marrowvane
