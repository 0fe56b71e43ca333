#pragma once
#include "Engine.h"

#include <vector>

namespace Marrowvane {

class LevelTable;

// The way back down the levels: where it stops, and how many pieces say goodbye at each stop.
struct HomewardRoad {
    static constexpr float FirstStopSeconds = 0.75f, LastStopSeconds = 1.3f;

    // From a level down to the group of the first boss, one level for each group. None when it begins below that boss.
    static std::vector<int> Stops(const LevelTable* table, int from);
    static float StopSeconds(int stop, int stops);
    // Roughly an equal share at every stop, and at least one; the last stop takes them all. `stopsLeft` counts this one.
    static int Leaving(int queued, int stopsLeft);
};

} // namespace Marrowvane
