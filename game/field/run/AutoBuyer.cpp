/*
 * Buys pieces and upgrades for the automated tiers whose switches are on. Changes of gold,
 * switches and tree nodes only set a flag; Update turns it into at most one round per period,
 * however many changes came in between. A round walks the tiers in table order, pieces before
 * upgrades, so earlier tiers have the first claim on the gold. Switches may be on for tiers that
 * are still locked, as the unlock is checked only when buying.
 */
#include "run/AutoBuyer.h"

#include "persistence/PlayLog.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/EconomyManager.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

using Track = UpgradeSystem::Track;

// --- Switches ---

bool AutoBuyer::Contains(const Ids& ids, std::string_view id) { return std::find(ids.begin(), ids.end(), id) != ids.end(); }

// Empty and repeated ids are refused, so one std::erase turns a switch off and OnCount counts each
// switch once.
bool AutoBuyer::Add(Ids& ids, std::string_view id) {
    if (id.empty() || Contains(ids, id)) return false;
    ids.emplace_back(id);
    return true;
}

// Wakes only when the list really changed; setting a switch to what it already is raises no event.
void AutoBuyer::Set(Ids& ids, std::string_view id, bool on) {
    if (on ? Add(ids, id) : std::erase(ids, id) > 0) Wake();
}

void AutoBuyer::Wake() {
    woken = true;
    OnChanged();
}

void AutoBuyer::AppendAllIds(Ids& buyIds, Ids& upgradeIds) const {
    if (!upgrades || !upgrades->Table()) return;
    for (const CutleryDef& def : upgrades->Table()->tiers) {
        buyIds.push_back(def.id);
        upgradeIds.push_back(def.id);
    }
}

void AutoBuyer::ArmAll() {
    if (!upgrades || !upgrades->Table()) return;
    for (const CutleryDef& def : upgrades->Table()->tiers) {
        Add(buyOn, def.id);
        Add(upgradeOn, def.id);
    }
    Wake();
}

// The lists given must not be this object's own, as those are cleared before anything is copied.
void AutoBuyer::Load(const Ids& buyIds, const Ids& upgradeIds) {
    buyOn.clear();
    upgradeOn.clear();
    for (const std::string& id : buyIds) Add(buyOn, id);
    for (const std::string& id : upgradeIds) Add(upgradeOn, id);
    Wake();
}

bool AutoBuyer::IsUnlocked(std::string_view cutleryId) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree && tree->IsCutleryAutomated(cutleryId);
}

// --- What wakes it ---

void AutoBuyer::Enabled() {
    if (economy) economy->OnGoldChanged.Add(this, &AutoBuyer::OnGoldChanged);
    SkillTreeSystem::Purchased.Add(this, &AutoBuyer::OnNodePurchased);
}

void AutoBuyer::Disabled() {
    if (economy) economy->OnGoldChanged.Remove(this, &AutoBuyer::OnGoldChanged);
    SkillTreeSystem::Purchased.Remove(this, &AutoBuyer::OnNodePurchased);
}

// Sets the flag without Wake, because OnChanged is for switches and gold changes far more often.
void AutoBuyer::OnGoldChanged(double) { woken = true; }

// Only a node's first level arms the tier, so further levels don't undo what the player has
// switched off.
void AutoBuyer::OnNodePurchased(const TreeNodeDef& node, int level) {
    if (level != 1 || node.effect != TreeEffect::CutleryAutoUnlock) return;
    // Both calls stand outside the || below, which would skip the second once the first returned
    // true.
    const bool buys = Add(buyOn, node.effectTarget), upgrades = Add(upgradeOn, node.effectTarget);
    if (buys || upgrades) Wake();
}

// --- Buying ---

void AutoBuyer::Update() {
    // These returns leave woken set, so a change that came during a pause or too early is still
    // acted on later.
    if (!woken || OnCount() == 0 || !upgrades || !upgrades->Table() || !SkillTreeSystem::Instance || TimeDirector::IsPaused()) return;
    if (Time::Real() < nextEvaluate) return;
    // Cleared before buying, so a gold change raised by the round's own purchases asks for another
    // round.
    woken = false;
    nextEvaluate = Time::Real() + periodSeconds;

    // The play log counts what happens now as automatic, also when the round ends by an error.
    struct Marked {
        ~Marked() { PlayLog::AutoPurchasing = false; }
    } marked;
    PlayLog::AutoPurchasing = Platform::IsMobile();
    Evaluate();
}

void AutoBuyer::Evaluate() {
    for (const CutleryDef& def : upgrades->Table()->tiers) {
        if (!upgrades->IsUnlocked(&def) || !IsUnlocked(def.id)) continue;
        if (IsBuyOn(def.id)) upgrades->TryPurchase(Track::Count, &def, upgrades->MaxAffordable(Track::Count, &def));
        if (IsUpgradeOn(def.id)) BuyUpgradesCheapestFirst(def);
    }
}

// Always the cheapest track, in steps that don't let it overtake the next cheapest, and that stop where a new track opens.
void AutoBuyer::BuyUpgradesCheapestFirst(const CutleryDef& def) {
    constexpr double None = std::numeric_limits<double>::infinity();
    for (int round = 0; round < 64; ++round) {
        Track cheapest{};
        double price = None, second = None;
        for (Track track : UpgradeSystem::UpgradeTracks) {
            if (upgrades->GetLevel(track, &def) >= upgrades->OpenLevel(track, &def)) continue;
            const double cost = upgrades->Cost(track, &def, 1);
            if (!(cost > 0)) continue;
            // Keeps the two lowest prices: 30, 20, 25 end as price 20 and second 25. On a tie the
            // earlier track stays cheapest.
            if (cost < price) {
                second = price;
                price = cost;
                cheapest = track;
            } else {
                second = std::min(second, cost);
            }
        }
        // With nothing on sale the price is still infinite, so this also ends the loop.
        if (price > (economy ? economy->Gold() : 0)) return;

        int wanted = upgrades->MaxAffordable(cheapest, &def);
        if (wanted < 1) return;
        if (second < None) {
            // The difference of two totals is the price of one more level. With levels at 10, 16
            // and 26 and a second price of 20, two are bought: 16 is within 20, 26 is not.
            int step = 1;
            while (step < wanted && upgrades->Cost(cheapest, &def, step + 1) - upgrades->Cost(cheapest, &def, step) <= second) ++step;
            wanted = step;
        }
        // Stops where a closed track reaches its required level, so the next round can compare it
        // too. At level 3 of a required 5, a wanted 6 becomes 2.
        for (Track next : UpgradeSystem::UpgradeTracks)
            if (UpgradeSystem::ChainSource(next) == cheapest && !upgrades->IsOpen(next, &def))
                wanted = std::min(wanted, std::max(1, UpgradeSystem::ChainRequired(next) - upgrades->GetLevel(cheapest, &def)));
        if (upgrades->TryPurchase(cheapest, &def, wanted) < 1) return;
    }
}

} // namespace Marrowvane
