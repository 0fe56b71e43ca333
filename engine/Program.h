#pragma once
// The program around a game: from the command line to the exit status.

#include "engine/core/Geometry.h"

#include <string>

namespace Engine {

struct Game {
    std::string title;
    void (*startup)();         // defines the scenes and adds the hooks
    Vec2 (*window)();          // the size that the player chose for it; none: the whole screen
    std::string (*damage)();   // what of its files is damaged, so that playing would harm a save; empty: nothing
};

int Run(int argc, char** argv, const Game& game);

// Makes the parts of the engine known to each other. Called once in a process, by the program and by the tests.
void Install();

} // namespace Engine
