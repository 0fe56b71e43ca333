#pragma once

#include "game/Engine.h"

#include <string_view>

namespace Marrowvane {

// Shards that fly from a landing. Not built yet: abstract, so none fly.
class ProjectileFx : public Component {
public:
    static inline Ref<ProjectileFx> Instance;
    virtual void OnLanding(Vec2 at, double damage, std::string_view cutleryId, bool mayChain) = 0;
};

} // namespace Marrowvane
