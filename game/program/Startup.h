#pragma once

#include <string>

namespace Marrowvane {

// Tells the engine which scenes the game has and what its systems do at the start. Called once in a process, first of all.
void Startup();

// The first table that is missing or cut, or empty. A game that played without it would take from a save what the table names.
std::string DamagedTable();

} // namespace Marrowvane
