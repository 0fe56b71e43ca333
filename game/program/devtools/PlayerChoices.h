#pragma once

#include "run/UpgradeSystem.h"

#include <cstdint>
#include <optional>

namespace Marrowvane {

class SkillTreeSystem;
struct BoonOffer;
struct TreeNodeDef;

// What a simple player picks, buys and plays next. He buys the cheapest thing that helps, and takes the rarest card.
struct PlayerChoices {
    static int Card(const BoonOffer& offer);

    struct Purchase { UpgradeSystem::Track track; const CutleryDef* def; double price; };
    static std::optional<Purchase> InShop(const UpgradeSystem& shop, double gold);
    // The next key when half of the jam is enough, else whatever is cheapest; what multiplies may cost three times as much.
    static const TreeNodeDef* InTree(const SkillTreeSystem& tree, std::int64_t jam);

    // In the void. All that can be bought, and the next door.
    static int SpendStars();
    static int SpendDust();
    static void PickDoor();
};

} // namespace Marrowvane
