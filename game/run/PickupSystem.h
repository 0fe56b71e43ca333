#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct FruitDef;

// Carries coins, jam and seeds from the field to where they count. Not built yet: abstract, so rewards are paid at once.
class PickupSystem : public Component {
public:
    static inline Ref<PickupSystem> Instance;

    virtual void SpawnGold(Vec2 at, double gold) = 0;
    virtual void SpawnJam(Vec2 at, std::int64_t jam, Color fruitColor, const FruitDef* fruit) = 0;
    virtual std::int64_t JamInFlight() const = 0;

    // At an ascension: jam still arrives, coins and seeds are lost.
    virtual void FlushJam() = 0;
    virtual void DiscardGold() = 0;
    virtual void DiscardSeeds() = 0;
};

} // namespace Marrowvane
