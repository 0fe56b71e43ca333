#pragma once

#include "Engine.h"
#include "effects/FxFatigue.h"

namespace Engine {
class Camera;
}

namespace Marrowvane {

// The one shake of the main camera. It runs on real time, fades out, and leaves the camera exactly where it stood.
class CameraShake {
public:
    void Begin(float amplitude, float seconds, FxWeight weight);  // in world units
    void MoveBase(Vec3 rest) { if (shaking) base = rest; }        // something else placed the camera meanwhile
    void Step();
    void Stop();
    Vec2 Offset() const { return offset; }

private:
    FxFatigue fatigue{2.5f, 4, 0.03f};
    Ref<Camera> camera;
    Vec3 base;
    Vec2 offset;
    bool shaking = false;
    float peak = 0, duration = 0.35f;
    double start = Time::LongAgo;
};

} // namespace Marrowvane
