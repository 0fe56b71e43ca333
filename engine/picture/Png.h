#pragma once
// Pictures in files. Rows count from the bottom.

#include "engine/core/Geometry.h"

#include <span>
#include <string>
#include <vector>

namespace Engine::Png {

// Empty when it worked, else what was wrong.
std::string Read(const std::string& path, int& width, int& height, std::vector<Color32>& pixels);
std::string Write(const std::string& path, int width, int height, std::span<const Color32> pixels);

} // namespace Engine::Png
