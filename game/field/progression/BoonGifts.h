#pragma once

#include "Engine.h"

#include <functional>
#include <vector>

namespace Marrowvane {

struct CutleryDef;

// Who may take what a card gives, to hand it out in a scene of its own. What it refuses is given at once.
class BoonGifts : public Component {
public:
    static inline Ref<BoonGifts> Taker;

    using Tiers = std::vector<const CutleryDef*>;
    using SpawnBatch = std::function<void(const Tiers& tiers, int each)>;
    virtual bool TakeTickets(int added) = 0;
    virtual bool TakeLegion(const Tiers& tiers, int count, const SpawnBatch& spawn) = 0;
    virtual bool TakePortal() = 0;
};

} // namespace Marrowvane
