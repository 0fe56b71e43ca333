#pragma once

#include "game/Engine.h"
#include "game/effects/FxWeight.h"

namespace Marrowvane {

// The burst of a killed fruit. Not built yet: abstract, so it falls quietly.
class LevelBurstFx : public Component {
public:
    static inline Ref<LevelBurstFx> Instance;
    virtual void MoveCameraBase(Vec3 rest) = 0;  // a running shake returns to this place
    virtual void Shake(float amplitude, float seconds, FxWeight weight) = 0;  // of the camera, in world units
    virtual Vec2 ShakeOffset() const { return {}; }  // by which the camera is off its place now
    virtual void Burst(Rect field, Vec2 origin, Color rind, Color flesh, bool firstEver, bool rare) = 0;
};

} // namespace Marrowvane
