#pragma once

#include "game/Engine.h"

#include <functional>

namespace Engine {
class Camera;
}

namespace Marrowvane {

// The camera's dive onto a killed boss. Not built yet: abstract, so bosses fall at once.
class BossZoomFx : public Component {
public:
    static inline Ref<BossZoomFx> Instance;
    virtual bool IsPlaying() const = 0;
    virtual void MoveBaseSize(float halfHeight) = 0;  // the screen changed while it plays
    static float ZoomFactor(const Camera*) { return 1; }  // how much closer than at rest; below 1 while it dives
    virtual void Play(std::function<void()> explode, bool firstSight) = 0;  // calls it exactly once
};

} // namespace Marrowvane
