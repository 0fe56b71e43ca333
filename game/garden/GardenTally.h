#pragma once

namespace Marrowvane {

// The harvest that is counted up beside the shelf. So far there is none.
struct GardenTally {
    static double HeldGold() { return 0; }  // credited, but still on its way to the counter
};

} // namespace Marrowvane
