#pragma once

#include <string>

namespace Marrowvane {

// Tells the engine which scenes the game has and what its systems do at the start. Called once in a process, first of all.
void Startup();

// The first table that is missing, cut or empty, or a kind of file that is missing. A game that played without a table would take
// from a save what it names; without the others nobody could read or see what is going on.
std::string DamagedFile();

} // namespace Marrowvane
