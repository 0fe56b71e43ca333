/*
 * Looks up the text of the key and gives it to the label; without label or key nothing changes.
 */
#include "text/LocalizedText.h"

#include "engine/canvas/TextGraphic.h"
#include "text/Loc.h"

namespace Marrowvane {

void LocalizedText::Apply() {
    auto* label = GetNode().Get<Label>();
    if (label && !key.empty()) label->SetText(Loc::T(key));
}

} // namespace Marrowvane
