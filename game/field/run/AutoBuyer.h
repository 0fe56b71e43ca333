#pragma once

#include "Engine.h"

#include <string>
#include <vector>

namespace Marrowvane {

class EconomyManager;
class UpgradeSystem;
struct CutleryDef;
struct TreeNodeDef;

// Spends gold for the player, on the tiers that the skill tree has automated. It sleeps until something changed.
class AutoBuyer final : public Component {
public:
    static inline Ref<AutoBuyer> Instance;

    Ref<UpgradeSystem> upgrades;
    Ref<EconomyManager> economy;
    float periodSeconds = 0.3f;  // the least real time between two rounds

    Event<> OnChanged;  // a switch was turned

    // Two switches for each tier: its pieces, and its upgrades.
    using Ids = std::vector<std::string>;
    bool IsBuyOn(std::string_view cutleryId) const { return Contains(buyOn, cutleryId); }
    bool IsUpgradeOn(std::string_view cutleryId) const { return Contains(upgradeOn, cutleryId); }
    const Ids& BuyOnIds() const { return buyOn; }
    const Ids& UpgradeOnIds() const { return upgradeOn; }
    int OnCount() const { return int(buyOn.size() + upgradeOn.size()); }
    void SetBuy(std::string_view cutleryId, bool on) { Set(buyOn, cutleryId, on); }
    void SetUpgrade(std::string_view cutleryId, bool on) { Set(upgradeOn, cutleryId, on); }
    void ArmAll();
    void AppendAllIds(Ids& buyIds, Ids& upgradeIds) const;
    void Load(const Ids& buyIds, const Ids& upgradeIds);

    static bool IsUnlocked(std::string_view cutleryId);  // the skill tree has automated the tier

    void Created() override { Instance = this; }
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void Fields(auto& f) { f("upgrades", upgrades), f("economy", economy), f("periodSeconds", periodSeconds); }

private:
    static bool Contains(const Ids& ids, std::string_view id);
    static bool Add(Ids& ids, std::string_view id);  // false when it was there
    void Set(Ids& ids, std::string_view id, bool on);
    void Wake();
    void OnGoldChanged(double gold);
    void OnNodePurchased(const TreeNodeDef& node, int level);
    void Evaluate();
    void BuyUpgradesCheapestFirst(const CutleryDef& def);

    Ids buyOn, upgradeOn;
    double nextEvaluate = 0;
    bool woken = false;
};

} // namespace Marrowvane
