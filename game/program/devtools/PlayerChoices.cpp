/*
 * Decides what a simulated player buys, picks and does next, with no input and no state kept
 * between calls. The choosers InShop, InTree and Card only look at what they are given. Buy,
 * SpendJam, SpendStars and SpendDust also carry the purchases out, through the game's own systems.
 * What is dearer than the purse or still locked is passed over, so an empty answer or a zero means
 * that there is nothing to do now.
 */
#include "devtools/PlayerChoices.h"

#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"

#include <charconv>

namespace Marrowvane {

const PlayerHand PlayerChoices::Quick{.name = "quick", .speed = 15, .harvestEvery = 40, .flips = 5};
const PlayerHand PlayerChoices::Easy{.name = "easy", .speed = 9, .harvestEvery = 240};

// The speed rises in a straight line from half to full while the hand learns, then stays there.
// With speed 9 and 600 s of learning it is 4.5 at the start, 6.75 after 300 s and 9 from 600 s on.
// The lower bound of one second keeps a learning time of zero from dividing by zero.
float PlayerHand::SpeedAfter(double seconds) const {
    constexpr float Beginners = 0.5f;  // of the full one, at the very start
    return speed * Lerp(Beginners, 1, float(Clamp01(seconds / std::max(1.0, learning))));
}

double PlayerChoices::TreeSeconds(int bought) {
    constexpr double Look = 15, Node = 1.5;
    constexpr int NodesThatTakeTime = 20;
    // No purchase takes 15 s, ten take 30 s, and from twenty on it stays at 45 s.
    return Look + Node * std::min(bought, NodesThatTakeTime);
}

int PlayerChoices::Card(const BoonOffer& offer) {
    int best = -1;
    for (int i = 0; i < int(offer.cards.size()); ++i) {
        const auto rarity = [&](int card) { return offer.cards[std::size_t(card)]->rarity; };
        // Strictly greater, so the leftmost of equally rare cards wins; -1 is left when all are
        // taken.
        if (!offer.taken[std::size_t(i)] && (best < 0 || rarity(i) > rarity(best))) best = i;
    }
    return best;
}

std::optional<PlayerChoices::Purchase> PlayerChoices::InShop(const UpgradeSystem& shop, double gold) {
    using Track = UpgradeSystem::Track;
    std::optional<Purchase> best;
    for (const CutleryDef& def : shop.Table()->tiers) {
        if (!shop.IsUnlocked(&def)) continue;
        for (int t = 0; t < UpgradeSystem::TrackCount; ++t) {
            const auto track = Track(t);
            if (shop.GetLevel(track, &def) >= shop.OpenLevel(track, &def)) continue;
            // The other tracks of a tier wait until at least one piece of it has been bought.
            if (track != Track::Count && shop.GetCountLevel(&def) == 0) continue;
            // The limit is the purse at first and then the best price so far. At equal prices the
            // later find replaces the earlier one.
            if (const double cost = shop.Cost(track, &def, 1); cost <= (best ? best->price : gold)) best = {track, &def, cost};
        }
    }
    return best;
}

std::optional<PlayerChoices::Purchase> PlayerChoices::Buy(UpgradeSystem& shop, double gold) {
    const auto what = InShop(shop, gold);
    // Ten levels at once when a single one costs less than a twentieth of the gold: with 1000 gold
    // a price of 49 buys ten, a price of 50 buys one. The price handed back is still that of one
    // level.
    if (!what || shop.TryPurchase(what->track, what->def, what->price * 20 < gold ? 10 : 1) == 0) return {};
    return what;
}

namespace {

constexpr double WorthOfAKey = 0.5, LoveOfMultipliers = 3;

// The first thing to buy on the way to a goal.
const TreeNodeDef* Towards(const SkillTreeSystem& tree, const TreeNodeDef* goal) {
    // Walks down through the first unmet requirement until it meets an unlocked node. A
    // requirement of level 0 still asks for level 1. If all are met and the goal is locked all the
    // same, the goal itself comes back and the caller has to check it.
    if (!goal || tree.IsUnlocked(goal)) return goal;
    for (const NodeRequirement& need : goal->requirements)
        if (tree.GetLevel(*need.node) < std::max(1, need.level)) return Towards(tree, need.node);
    return goal;
}

} // namespace

const TreeNodeDef* PlayerChoices::InTree(const SkillTreeSystem& tree, std::int64_t jam) {
    const auto affordable = [&](const TreeNodeDef* node) {
        // The node that unlocks transcending is left out, because it isn't bought here but held
        // down in the ceremony.
        return tree.GetLevel(*node) < node->maxLevel && tree.GetCost(node) <= jam && tree.IsUnlocked(node) && node->effect != TreeEffect::TranscendUnlock;
    };
    const TreeNodeDef* best = Towards(tree, tree.NextKeyNode());
    // With 100 jam a step towards the key is taken at a price of 50, but not at 51; then the
    // cheapest node is looked for instead.
    if (best && affordable(best) && double(tree.GetCost(best)) <= WorthOfAKey * double(jam)) return best;
    const auto dear = [&](const TreeNodeDef* node) {
        // A big node or a multiplier for 30 counts as 10 and so wins against a plain one for 11.
        return double(tree.GetCost(node)) / (node->isBig || node->effectUnit == "multiplier" ? LoveOfMultipliers : 1);
    };
    best = nullptr;
    for (const TreeNodeDef* node : tree.Nodes())
        if (affordable(node) && (!best || dear(node) < dear(best))) best = node;
    return best;
}

int PlayerChoices::SpendJam(SkillTreeSystem& tree, const AscensionSystem& ascension) {
    int bought = 0;
    // The jam is asked for anew before each choice, since every purchase changes what can be paid
    // and what is unlocked. A refused purchase ends the loop, which would otherwise try the same
    // node for ever.
    for (const TreeNodeDef* node; (node = InTree(tree, ascension.Jam())) && tree.TryPurchase(node->id);) ++bought;
    return bought;
}

int PlayerChoices::SpendStars() {
    int spent = TranscendSystem::TryBreakGate();
    for (const TranscendSystem::BranchDef& branch : TranscendSystem::Branches) spent += VoidPerks::TryBuy(branch);
    return spent;
}

int PlayerChoices::SpendDust() {
    constexpr int MostAVisit = 100;  // a hand grows tired
    int bought = 0;
    for (; bought < MostAVisit; ++bought) {
        const VoidPerks::Item* best = nullptr;
        // Searched again after each purchase, because prices and what may be bought can change
        // with it.
        for (const VoidPerks::Item& item : VoidPerks::Shop)
            if (VoidPerks::CanBuy(item) && (!best || VoidPerks::Cost(item) < VoidPerks::Cost(*best))) best = &item;
        if (!best || !VoidPerks::TryBuy(*best)) break;
    }
    return bought;
}

void PlayerChoices::PickDoor() {
    if (!VoidDoors::NextId().empty()) return;  // picked again, it would be none
    for (const TranscendSystem::DoorDef& door : TranscendSystem::Doors)
        if (VoidDoors::PickNext(door.id)) return;
}

std::optional<double> PlayerChoices::ReadTime(std::string_view time) {
    double amount = 0;
    const auto [unit, error] = std::from_chars(time.data(), time.data() + time.size(), amount);
    // What follows the number has to be exactly the unit: "1.5h" gives 5400, while "90" and "10 m"
    // give nothing.
    const std::string_view rest(unit, std::size_t(time.data() + time.size() - unit));
    const double seconds = rest == "h" ? 3600 : rest == "m" ? 60 : rest == "s" ? 1 : 0;
    if (error != std::errc() || !(amount > 0) || seconds == 0) return {};
    return amount * seconds;
}

} // namespace Marrowvane
