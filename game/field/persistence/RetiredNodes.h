#pragma once
#include "persistence/SaveData.h"

namespace Marrowvane {

// Skill-tree nodes that the game no longer has. assets/Data/RetiredNodes names them by the version that took them away, each
// with the jam that its ranks had cost: "honey_1:60,100;". The last row of a table is the sum of all.
struct RetiredNodes {
    static std::string Damaged();  // the first table that is missing or not whole, if any: with it, a save would lose its jam
    struct Refund {
        int nodes = 0;
        std::int64_t ranks = 0, jam = 0;
    };
    static Refund Return(SaveData& data, int version);     // removes those of this version, and pays them back
    static void ReturnWholeTree(SaveData& data, int version);  // … and all others: the tree begins anew
};

} // namespace Marrowvane
