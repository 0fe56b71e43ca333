#pragma once

namespace Marrowvane {

// What differs between the editions of the game.
struct Edition {
    static constexpr const char* SaveFolder = "saves";        // below the folder of the player's data
    static constexpr const char* SavePrefix = "Marrowvane.";  // of the keys of saves, slots and story records
    static constexpr const char* FileHead = "";               // of the play log's files
    // The demo, from which a slot may be taken over: how many levels it has, and what its last one is. 0: as many as the game.
    static constexpr int DemoLevels = 0;
    static constexpr const char *DemoLastSurface = "", *DemoLastFruit = "";
    static constexpr bool QaRun = false, TakeRun = false;
};

} // namespace Marrowvane
