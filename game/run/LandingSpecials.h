#pragma once

#include "game/Engine.h"

#include <string_view>

namespace Marrowvane {

// Shockwaves, mines, lightning and the like. Not built yet: abstract, so landings are plain.
class LandingSpecials : public Component {
public:
    static inline Ref<LandingSpecials> Instance;
    virtual void SampleSpot(Vec2 at, double& goldFactor, double& damageFactor, bool withZones) = 0;
    virtual bool IsStarSpot(Vec2 at, float pad) const = 0;  // within this far of a zone of the garden or the void
    virtual void OnLanding(Vec2 at, double gold, double damage, std::string_view cutleryId, bool mayChain, int weight) = 0;
};

} // namespace Marrowvane
