/*
 * Plans the way back over the levels as plain arithmetic: Stops groups them by surface from the
 * top down, StopSeconds stretches the later stops, and Leaving divides the pieces among the stops
 * that remain.
 */
#include "story/homeward/HomewardRoad.h"

#include "run/LevelTable.h"

namespace Marrowvane {

std::vector<int> HomewardRoad::Stops(const LevelTable* table, int from) {
    if (!table || table->Count() == 0) return {};
    const std::vector<LevelDef>& levels = table->levels;
    int firstBoss = 0;
    while (firstBoss < table->Count() - 1 && !levels[std::size_t(firstBoss)].isBoss) ++firstBoss;
    if (from < firstBoss) return {};

    std::vector<int> stops{from};
    for (int last = table->Count() - 1; last >= 0;) {
        // A group shares one surface. Its last boss stands for it, or else its last level.
        int stop = -1, first = last;
        for (; first >= 0 && levels[std::size_t(first)].surface == levels[std::size_t(last)].surface; --first)
            if (stop < 0 && levels[std::size_t(first)].isBoss) stop = first;
        if (stop < 0) stop = last;
        // The start is in the list already; stops at or above it, or below the first boss, are
        // left out.
        if (stop < from && stop >= firstBoss) stops.push_back(stop);
        last = first;
    }
    return stops;
}

float HomewardRoad::StopSeconds(int stop, int stops) {
    return stops < 2 ? LastStopSeconds : Lerp(FirstStopSeconds, LastStopSeconds, float(stop) / float(stops - 1));
}

int HomewardRoad::Leaving(int queued, int stopsLeft) {
    if (queued < 1) return 0;
    const double left = stopsLeft;
    // About the same fraction goes each time: 15 pieces over 4 stops leave as 8, 4, 2 and 1. One
    // is kept for each later stop while there are enough.
    const int staying = stopsLeft < 2 ? 0 : std::max(stopsLeft - 1, RoundToInt(std::pow(double(queued) + 1, (left - 1) / left)) - 1);
    return Clamp(queued - staying, 1, queued);
}

} // namespace Marrowvane
