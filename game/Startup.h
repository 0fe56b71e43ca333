#pragma once

namespace Marrowvane {

// Tells the engine which scenes the game has and what its systems do at the start. Called once in a process, first of all.
void Startup();

} // namespace Marrowvane
