#pragma once

#include "game/Engine.h"

#include <string_view>

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

// Prepares what the game will draw before it is first seen.
struct FirstUseWarmup {
    static void Run(Material* surface, Mesh* quad, std::string_view softKeyword);
    static void WarmTier(Material* surface, Mesh* quad, std::string_view softKeyword, bool calm);
};

} // namespace Marrowvane
