#pragma once
#include "story/canvas/Cv.h"

namespace Marrowvane {

// A drawing as it looks from afar: how much light and colour it keeps, and how far it fades into what is behind it.
struct Distance { double light, saturation, fog; };
Px InHaze(const Px& picture, const Distance& distance, Js::Rgb behind);

} // namespace Marrowvane
