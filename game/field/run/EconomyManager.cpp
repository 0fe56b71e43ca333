/*
 * Keeps the run's gold balance and announces income, spending, resets and loads through
 * OnGoldChanged. Income and loaded saves pass ToGold, which turns NaN and negatives into 0. Resets
 * and loads share NotifyRestored, so that listeners can tell them from play.
 */
#include "run/EconomyManager.h"

namespace Marrowvane {

void EconomyManager::Created() {
    Instance = this;
    gold = double(startingGold);
}

double EconomyManager::ToGold(double gold) {
    if (!(gold > 0)) return 0;
    return gold < 1e15 ? Round(gold) : Finite(gold);
}

void EconomyManager::AddGold(double amount) {
    if (!(amount > 0)) return;
    gold = ToGold(gold + amount);
    OnGoldChanged(gold);
}

bool EconomyManager::TrySpendGold(double amount) {
    // The negated range also refuses NaN; a price of 0 passes and still raises the event.
    if (!(amount >= 0 && amount <= gold)) return false;
    gold = std::max(0.0, gold - amount);
    OnGoldChanged(gold);
    return true;
}

void EconomyManager::ResetGold() {
    gold = 0;
    NotifyRestored();
}

void EconomyManager::LoadGold(double saved) {
    if (saved < 0) {
        Log::Warning("[EconomyManager] 세이브 골드 {}가 음수다 — 옛 long 상한을 넘겨 뒤집힌 값이라 그 상한(9.22Qi)으로 되살린다.", saved);
        saved = 9.223372036854775808e18;
    }
    gold = ToGold(saved);
    NotifyRestored();
}

void EconomyManager::NotifyRestored() {
    restoring = true;
    OnGoldChanged(gold);  // an error in a listener doesn't get out of the event
    restoring = false;
}

} // namespace Marrowvane
