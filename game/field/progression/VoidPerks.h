#pragma once

#include "progression/TranscendSystem.h"
#include "progression/TreeEffect.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Marrowvane {

// What the void gives for good, and what it asks for it: a star for each branch, dust for what the shop has. Most of it
// works through the getters below, the rest through the skill tree.
struct VoidPerks {
    using BranchDef = TranscendBoard::BranchDef;

    // --- The shop ---

    // A row has the price and what it buys side by side: each level adds `value` to an effect of the skill tree. Without
    // an effect it is for the getter that asks for its id.
    struct Item {
        std::string_view id, group, needTrunk;
        std::optional<TreeEffect> effect;
        double value = 0;
        std::string_view unit;           // "percent", "multiplier", "count" or "seconds"
        std::array<double, 3> costs{};   // of each level; else the price is base × mul^level
        std::string_view icon, badge;
        double base = 0, mul = 0;
        int max = 0;                     // 0 for no limit
        int linearFrom = 0;              // from here on the price rises evenly
        int needCount = 0, needDepth = 0;
        bool needTree = false;           // works only on what the skill tree has
        int MaxLevel() const;
        bool Open() const;
    };
    static const std::array<Item, 39> Shop;
    static const Item* ItemById(std::string_view id);  // none for an unknown one
    static constexpr std::string_view StarStrip = "stars";
    static bool IsStar(const Item* item) { return item && item->group == StarStrip; }

    struct Shelf { std::string_view id, trunk; };  // a group of items, and the node that opens it
    static constexpr std::array<Shelf, 6> Shelves{{{"hand", "s1"}, {"honey", "s2"}, {"legion", "s3"}, {"dim", "s4"}, {"harvest", "s5"}, {"star", "gate"}}};
    static const Shelf* ShelfById(std::string_view id);

    static int Level(const Item& item);  // how often it was bought
    static double Cost(const Item& item);
    static bool Maxed(const Item& item);   // it can't be more, or more of it would change nothing
    static bool CanBuy(const Item& item);
    static bool TryBuy(const Item& item);
    static bool AnyAffordable();
    static const Item* StarGuideCandidate();  // the first star that a new player could buy

    // --- Branches. Each costs a star ---

    static bool Owns(std::string_view branch);
    static TranscendBoard::Vis BranchVis(const BranchDef& branch);
    static bool CanBuy(const BranchDef& branch);
    static bool TryBuy(const BranchDef& branch);

    // --- What it gives ---

    // On every landing: a factor of the lit trunk, one of the stars that dust bought, and two items.
    static inline double GoldLayer = 1, DamageLayer = 1;
    static inline double TrunkMultiplier = 1, StarMultiplier = 1;
    static double TrunkMultiplierAt(int segments) { return segments < 1 ? 1 : 5.0 * segments; }
    static double StarMultiplierThrough(const Item* star);  // of all up to this one
    static double WeightMultiplier() { return 1 + Given("weight") * TranscendSystem::Count(); }
    static double Power();  // the first item's share of it
    static double NextCycleMultiplier();

    // To the skill tree, which adds it to what its own nodes give.
    struct TreeGift { TreeEffect effect; float value; int level; bool needTree; };
    static const std::vector<TreeGift>& TreeGifts() { return treeGifts; }
    static inline int Version = 0;  // counts up whenever anything here changes

    // For nodes of the trunk that are lit.
    static std::int64_t StartJam();
    static bool KeepRelics() { return TranscendSystem::TrunkLitId(TranscendBoard::ThirdStar); }
    static int TicketMultiplier();
    static int UpgradeCapBonus() { return 3 * TranscendSystem::LitSegments() + int(Given("upcap")); }
    static int MultCapBonus() { return 2 * TranscendSystem::LitSegments() + int(Given("cap")); }

    // For branches, and for doors that were cleared.
    static inline bool CircleFromStart = false;
    static inline float CursorFactor = 1, FlightFactor = 1;
    static inline int MergeBreak = 0;  // grades that merging gains
    static float RackMult();           // on how much cutlery there may be
    static double KingBossFactor();    // on what bosses take
    static bool RoyalBoons() { return Owns("royal"); }
    static bool ShopHand() { return Owns("shopHand"); }
    static bool ConsumeShopHandArm();  // true once, when the shop may begin to buy by itself
    static bool FieldHand() { return Owns("fieldHand"); }

    // Toys that come onto the field by themselves (toys/VoidToys.h).
    static bool RiftOwned() { return Owns("rift"); }
    static bool ForkOwned() { return Owns("fork"); }
    static bool GrabOwned() { return Owns("grab"); }
    static bool MagnetOwned() { return Owns("magnet"); }

    static double HoneyFinal() { return 1 + Given("honey"); }  // on honey time

    static void Refresh();  // works out anew what is kept in fields above

private:
    static double Given(std::string_view item);  // by all its levels
    static double StarProduct(const Item* last);

    static inline std::vector<TreeGift> treeGifts;
};

} // namespace Marrowvane
