#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace Marrowvane {

// The board of the void, as it is drawn: a trunk that lights up with every transcend and with depth, branches that stars buy,
// and doors into challenge runs. Its numbers are part of the game's rules, so they stand in code. What the branches give is
// in VoidPerks.h, what happens behind a door in VoidDoors.h.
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

    enum class Vis { Hidden, Locked, Open, Owned };  // how the gate and the branches stand

    // None for an unknown id.
    template <class Table> static auto* Find(const Table& table, std::string_view id) {
        const auto found = std::find_if(table.begin(), table.end(), [&](const auto& def) { return def.id == id; });
        return found == table.end() ? nullptr : &*found;
    }
    static const TrunkDef* TrunkById(std::string_view id);
    static const BranchDef* BranchById(std::string_view id);
    static const DoorDef* DoorById(std::string_view id);
    static const TrunkDef* DepthNode(int index);  // from 0
};

} // namespace Marrowvane
