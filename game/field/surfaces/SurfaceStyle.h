#pragma once
#include "engine/core/Enum.h"

namespace Marrowvane {

// How the skin of a fruit looks, breaks and sounds. Saves and shaders know these numbers.
enum class SurfaceStyle {
    Raw, Tanghulu, Frozen, Glass, Wax, Gilded, Pixel, Stone, Food, Crystal,
    Cosmic, Jelly, Nacre, Soda, Stained, Lava, Popit, Knit, Crepe,
};
constexpr int SurfaceStyleCount = Engine::Enum::Count<SurfaceStyle>();

} // namespace Marrowvane
