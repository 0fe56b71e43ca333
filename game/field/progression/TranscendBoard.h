#pragma once

#include "progression/TreeEffect.h"

#include <array>
#include <optional>
#include <string_view>

namespace Marrowvane {

// The board of the void, as it is drawn and sold: a trunk that lights up with every transcend and with depth, branches bought
// with stars, doors into challenge runs, and a shop for dust. Its numbers are part of the game's rules, so they stand in code.
struct TranscendBoard {
    // What saves call the doors, and the star nodes that the rules ask for.
    static constexpr std::string_view ForkDoor = "c1", BossDoor = "c2", BladeDoor = "c3", HomewardDoor = "c4";
    static constexpr std::string_view FirstStar = "s1", ThirdStar = "s3", FourthStar = "s4", FifthStar = "s5";

    // A node of the trunk: one of five star nodes, the gate, or one of eight depth nodes behind it.
    struct TrunkDef {
        std::string_view id;
        int star = 0;           // 1 to 5 for a star node
        int depth = 0;          // the depth that lights a depth node
        bool gate = false;
        bool hasSub = false;    // its branches have a name of their own
        std::string_view door;  // must be cleared before it lights
    };
    static const std::array<TrunkDef, 14> Trunk;
    static constexpr std::array<int, 8> DepthLevels{100, 125, 150, 175, 200, 225, 250, 275};
    static constexpr int CountSegments = 5, HomewardLevel = DepthLevels.back();

    // What a star buys. Three entries are no branches but lead to a door.
    enum class Glyph { None, Gem, Rain, Arrow, Crown, Rack, M5, M6, Jar, Hand, Sprout, Rift, Dot, Gem2, Ring, Magnet, Grab, Fork };
    struct BranchDef {
        std::string_view id, at, req;  // the trunk node it hangs on, and what must be lit, cleared or owned
        int column = 0;                // its column beside the trunk; negative: to the left
        bool up = false;               // drawn above its node
        Glyph picture = Glyph::None;
        std::string_view door;
    };
    static const std::array<BranchDef, 15> Branches;

    // A challenge run with a rule of its own.
    struct DoorDef {
        std::string_view id, roman;
        int goalLevel = 1;  // the level whose kill clears it; 1: something else does
        int needCount = 0;  // star nodes lit
        bool needGate = false;
        int needCleared = 0, needDepth = 0;  // doors cleared, depth nodes lit
        bool Open() const;
    };
    static const std::array<DoorDef, 4> Doors;

    // What dust buys. Without an effect on the skill tree, an item works by its name.
    struct ShopDef {
        std::string_view id, group, needTrunk;
        std::optional<TreeEffect> effect;
        float value = 0;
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
    static const std::array<ShopDef, 39> Shop;
    static constexpr std::string_view StarStrip = "stars";
    static bool IsStar(const ShopDef* item) { return item && item->group == StarStrip; }

    struct BoardGroupDef { std::string_view id, trunk; };  // a shelf of the shop, and the node that opens it
    static constexpr std::array<BoardGroupDef, 6> BoardGroups{{{"hand", "s1"}, {"honey", "s2"}, {"legion", "s3"}, {"dim", "s4"},
                                                               {"harvest", "s5"}, {"star", "gate"}}};

    // None for an unknown id.
    static const TrunkDef* TrunkById(std::string_view id);
    static const BranchDef* BranchById(std::string_view id);
    static const DoorDef* DoorById(std::string_view id);
    static const ShopDef* ShopById(std::string_view id);
    static const BoardGroupDef* BoardGroupById(std::string_view id);
    static const TrunkDef* DepthNode(int index);  // from 0

    // Moments of a cycle that are timed.
    static constexpr std::string_view SplitFirstBoss = "boss1", SplitHoney = "honey", SplitGarden = "garden", SplitTableEnd = "end";

    // The helpers that four of the branches send onto the field. Seconds and world units.
    static constexpr float RiftEveryMin = 50, RiftEveryMax = 70, RiftLifeSeconds = 8, RiftZoneSeconds = 5, RiftAreaFraction = 1 / 3.f;
    static constexpr double RiftMult = 5;
    static constexpr float ForkChargeSeconds = 40, ForkSeconds = 6;
    static constexpr int GrabMax = 20;
    static constexpr std::array<double, 4> GrabPoundSeconds{0.5, 0.75, 1, 1.75};
    static constexpr float GrabEverySeconds = 30, GrabFirstSeconds = 15;
    static constexpr float ToyGapSeconds = 6, ToyMaxWaitSeconds = 20;
    static constexpr float MagnetChargeSeconds = 24, MagnetSeconds = 6, MagnetReachFraction = 1 / 3.f, MagnetPileRadius = 0.9f;
};

} // namespace Marrowvane
