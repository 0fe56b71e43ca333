#pragma once
// Where the game's assets/ lies on this machine.

#include <string>

namespace Engine::AssetFolder {

std::string Find();     // empty when it is nowhere
std::string Missing();  // empty, or a sentence that names the places where it was sought in vain

} // namespace Engine::AssetFolder
