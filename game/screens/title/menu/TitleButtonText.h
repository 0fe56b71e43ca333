#pragma once
#include "engine/canvas/TextGraphic.h"

#include <span>

namespace Marrowvane {

// The large letters on the title's buttons. Their pixels are those of the title's art, and smaller only where a text is too
// long: then on all buttons.
struct TitleButtonText {
    static void Fit(std::span<Engine::Label* const> labels);  // again after a text or a button's width changed
};

} // namespace Marrowvane
