#pragma once

#include "Engine.h"

namespace Marrowvane {

// Whether it is time to ascend. There is one answer: the words below the pot, the hamster and the tutorial all ask here.
//
// The fruit must take long, and the jam must be worth the way: about as much as all that the tree has cost so far. So whoever
// always follows the advice has more each time. Where the shop has nothing left to buy, a fruit need not take as long, and once
// the jam pays for the tree's last node, which leads into the void, 40 seconds are enough. A boss or a door's goal that will fall
// soon comes first, and so does a boon that was just chosen.
struct AscensionAdvice {
    static constexpr std::int64_t FirstJam = 100;  // pays for a handful of nodes
    // Seconds for one fruit, from its first hit to its last.
    static constexpr double Patience = 180, PatienceWithoutShop = 90, PatienceWithAFortune = 60, PatienceBeforeTheVoid = 40, PatienceWithABoss = 240, PatienceWithADoor = 600;
    static constexpr std::int64_t Fortune = 30;  // times what the tree has cost: it is worth more than any fruit
    static constexpr double BoonSeconds = 60;

    static bool Given(bool before = false);  // what was advised a moment ago isn't taken back lightly
    static std::int64_t LeastJam();
    static bool PaysForTheVoid(std::int64_t jam);  // the road has ended, and no door is being played
};

} // namespace Marrowvane
