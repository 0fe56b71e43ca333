#pragma once

#include "game/Engine.h"

#include <functional>
#include <vector>

namespace Marrowvane {

struct CutleryDef;

// The short scenes of legendary boons. One that is about to play may take over what its card gives, and hands it out when
// its animation lands. So far there are none, and every card gives at once.
class LegendBoonFx : public Component {
public:
    using Tiers = std::vector<const CutleryDef*>;
    using SpawnBatch = std::function<void(const Tiers& tiers, int each)>;
    static bool TakeTickets(int) { return false; }
    static bool TakeLegion(const Tiers&, int, const SpawnBatch&) { return false; }
    static bool TakePortal() { return false; }
};

} // namespace Marrowvane
