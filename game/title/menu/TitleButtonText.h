#pragma once
#include "engine/canvas/TextGraphic.h"

namespace Marrowvane {

// The large letters on the title's buttons. Their pixels are those of the title's art, and smaller only where a text is too long.
struct TitleButtonText {
    static void Fit(Engine::Label* label);  // again after its text changed
};

} // namespace Marrowvane
