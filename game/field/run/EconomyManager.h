#pragma once

#include "Engine.h"

namespace Marrowvane {

// The run's gold: a whole number that never turns negative and never overflows.
class EconomyManager final : public Component {
public:
    static inline Ref<EconomyManager> Instance;

    std::int64_t startingGold = 0;

    Event<double> OnGoldChanged;  // the balance after each change
    bool Restoring() const { return restoring; }  // the event tells of a reset or a load, not of play

    double Gold() const { return gold; }
    void AddGold(double amount);
    bool TrySpendGold(double amount);
    void ResetGold();
    void LoadGold(double saved);

    // Every amount of gold passes this rounding: whole below 10^15, never above the largest finite number.
    static double ToGold(double gold);

    void Created() override;
    void Fields(auto& f) { f("startingGold", startingGold); }

private:
    void NotifyRestored();

    double gold = 0;
    bool restoring = false;
};

} // namespace Marrowvane
