#pragma once

namespace Marrowvane {

// Plays the game's own scene in a scripted run, by a finger on the field and by what the menus do. Where SimulatedPlayer
// estimates, this one sees what really happens; he needs about a minute for half an hour.
struct ScenePlayer {
    static void Offer();  // the command "play"
};

} // namespace Marrowvane
