#pragma once

#include "run/UpgradeSystem.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace Marrowvane {

class AscensionSystem;
class SkillTreeSystem;
struct BoonOffer;
struct TreeNodeDef;

// How somebody plays, in the real scene and in the simulated one; docs/balance.md tells of both hands. Lengths in world units, times
// in seconds.
struct PlayerHand {
    std::string_view name;
    float speed;           // of the finger
    double harvestEvery;
    int flips = 3;         // of the great sword
    bool obeys = true;     // ascends as soon as the game advises it, and never else
    double patience = 150, thoughts = 40;  // who doesn't: for one fruit, and between losing it and giving up
    double opening = 40;   // title and first windows
    double learning = 600; // until the hand has its full speed

    float SpeedAfter(double seconds) const;  // of play
};

// What a simple player picks, buys and plays next, and how long that takes him. He buys the cheapest thing that helps, and takes the
// rarest card.
struct PlayerChoices {
    static const PlayerHand Quick, Easy;

    static constexpr double LookEvery = 1;        // at the shop
    static constexpr int BuysALook = 4;
    static constexpr double BuySeconds = 0.4;     // one hand is at the shop, and the fruit has to wait
    static constexpr double CardSeconds = 4, HarvestSeconds = 1.5;
    static constexpr double Obedience = 5;        // from the advice to the hold
    static constexpr double VoidSeconds = 60;
    static constexpr int PatienceWithADoor = 25;  // runs
    static double TreeSeconds(int bought);

    static int Card(const BoonOffer& offer);

    struct Purchase { UpgradeSystem::Track track; const CutleryDef* def; double price; };
    static std::optional<Purchase> InShop(const UpgradeSystem& shop, double gold);
    static std::optional<Purchase> Buy(UpgradeSystem& shop, double gold);  // late in a run, as many as are small change
    // The next key when half of the jam is enough, else whatever is cheapest; what multiplies may cost three times as much.
    static const TreeNodeDef* InTree(const SkillTreeSystem& tree, std::int64_t jam);
    static int SpendJam(SkillTreeSystem& tree, const AscensionSystem& ascension);

    // In the void. All that can be bought, and the next door.
    static int SpendStars();
    static int SpendDust();
    static void PickDoor();

    // "3h", "90m" or "600s".
    static std::optional<double> ReadTime(std::string_view time);
};

} // namespace Marrowvane
