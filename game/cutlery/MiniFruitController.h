#pragma once

#include "game/Engine.h"

#include <vector>

namespace Marrowvane {

// A small fruit that helps on the field. Not built yet: abstract, so there are none.
class MiniFruitController : public Component {
public:
    static inline std::vector<MiniFruitController*> All;
    virtual void Cheer(float delay) = 0;
};

} // namespace Marrowvane
