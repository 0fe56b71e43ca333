#pragma once

#include "game/Engine.h"

#include <functional>

namespace Marrowvane {

// The camera's dive onto a killed boss. Not built yet: abstract, so bosses fall at once.
class BossZoomFx : public Component {
public:
    static inline Ref<BossZoomFx> Instance;
    virtual void Play(std::function<void()> explode, bool firstSight) = 0;  // calls it exactly once
};

} // namespace Marrowvane
