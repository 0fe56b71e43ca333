#pragma once

#include "Engine.h"

#include <optional>
#include <string_view>

namespace Marrowvane {

// Reminds a player who has come far and never ascended that one can: soon after each start of the game, then ever more seldom.
// Only play counts.
class AscendNudges {
public:
    void Arm();            // a few times a second during a run
    void Tick();           // every frame
    bool Due() const { return wait == 0.0; }
    void Taught();         // how to ascend: the first reminder doesn't come right behind it
    std::string_view Line() const;
    void Said();  // it could be read; the clock starts anew

private:
    static int SeenCount();
    static double Gap();  // seconds to the next one
    bool FarEnough();

    static constexpr int Unknown = -2;
    std::optional<double> wait;  // seconds of play until the next one
    int repeats = 0;             // after all lines were said
    int startLevel = Unknown;
};

} // namespace Marrowvane
