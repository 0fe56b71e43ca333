#pragma once

#include "Engine.h"

namespace Marrowvane {

// What landings pay a second, smoothed. The garden's harvest, the gold of kills and the income line stand on it.
class LandingIncome {
public:
    double tau = 8, warmup = 2;  // seconds in which it follows; in the first ones it doesn't trust a lucky start

    void Sample(double gold, double seconds) {
        if (!(seconds > 0)) return;
        const double share = 1 - std::exp(-seconds / std::max(0.01, tau));
        average = Finite(average + (Finite(gold / seconds) - average) * share);
        weight += (1 - weight) * share;
        if (weight > 0.6) best = std::max(best, PerSecond());
    }
    // The average began at 0; dividing by what it has seen so far takes that back.
    double PerSecond() const {
        const double seen = std::max(weight, 1 - std::exp(-std::max(0.0, warmup) / std::max(0.01, tau)));
        return seen > 1e-9 ? Finite(average / seen) : 0;
    }
    double Best() const { return best; }  // outlives runs
    void LoadBest(double saved) { best = saved > 0 && std::isfinite(saved) ? saved : 0; }
    void Restart() { average = weight = 0; }

private:
    double average = 0, weight = 0, best = 0;
};

} // namespace Marrowvane
