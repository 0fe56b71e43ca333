#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The bar of the fruit's hit points at the top. Not built yet: abstract, so there is none.
class LevelHpBarController : public Component {
public:
    static inline Ref<LevelHpBarController> Instance;
    virtual Node* BarRect() const = 0;
};

} // namespace Marrowvane
