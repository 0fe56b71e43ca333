#include "game/ui/text/LocalizedText.h"

#include "engine/canvas/TextGraphic.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {

void LocalizedText::Apply() {
    auto* label = GetNode().Get<Label>();
    if (label && !key.empty()) label->SetText(Loc::T(key));
}

} // namespace Marrowvane
