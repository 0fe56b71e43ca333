/*
 * Compares the canvas with the cover each frame and switches it only when the two disagree.
 */
#include "kit/HideWhenCovered.h"

#include "platform/Moment.h"

namespace Marrowvane {

void HideWhenCovered::LateUpdate() {
    if (auto* canvas = GetNode().Get<Canvas>()) {
        const bool covered = Moment::Covered();
        if (canvas->EnabledSelf() == covered) canvas->SetEnabled(!covered);
    }
}

} // namespace Marrowvane
