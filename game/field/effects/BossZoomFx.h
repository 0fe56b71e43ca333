#pragma once

#include "kit/UiScale.h"

#include <functional>

namespace Marrowvane {

// A boss doesn't just fall: the camera steps back, everything holds its breath, and it bursts while the camera comes home.
// When bosses fall in quick succession, each gets less of it, down to a nudge.
class BossZoomFx : public Component {
public:
    static inline Ref<BossZoomFx> Instance;
    float zoomOutSize = 7;  // half the height of the view; phones step back by a share of their own
    float zoomOutSeconds = 0.55f, holdSeconds = 0.45f, zoomInSeconds = 0.4f;

    // Bursts the boss at the height of the zoom, or at once when there can't be one. A run that ends meanwhile drops it.
    virtual void Play(std::function<void()> explode, bool firstSight);
    void Cancel();
    bool IsPlaying() const { return phase != Phase::Idle; }
    static float ZoomFactor(const Camera* camera);  // how much more it sees than at rest

    void Created() override;
    void Update() override;

private:
    enum class Phase { Idle, Out, Hold, In, Punch };
    void MoveBaseSize(UiScale::CameraRested& rested);
    void Begin(Phase next) { phase = next; elapsed = 0; }
    void BeginZoom(float timing, float inwards, float amplitude);
    void Explode();
    void Finish();

    Phase phase = Phase::Idle;
    float elapsed = 0;
    float out = 0, hold = 0, in = 0;  // seconds of this zoom
    Ref<Camera> camera;
    float baseSize = -1, target = 0;
    std::function<void()> explosion;
    double lastExplosion = Time::LongAgo;
};

} // namespace Marrowvane
