#pragma once

namespace Marrowvane {

// Keeps the void's world while the player is elsewhere. So far there is none.
struct TranscendStash {
    static bool HasWorld() { return false; }
    static void Release() {}
};

} // namespace Marrowvane
