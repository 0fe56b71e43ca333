#pragma once

namespace Marrowvane {

// What lies over the title and takes its input.
struct TitleGates {
    static bool WindowOpen();  // slots, settings, or the way into the game
    static bool Covered();     // … or one of the screens of the start
};

} // namespace Marrowvane
