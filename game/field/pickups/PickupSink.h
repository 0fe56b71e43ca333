#pragma once

#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

// The counter that pickups fly into: it hops when they arrive. Many in a short time make one hop, so that a stream of
// coins lets it bob instead of flying off.
class PickupSink final : public Component {
public:
    static constexpr float MinInterval = 0.125f;  // seconds between two hops
    static constexpr int MaxLiftTexels = 2;

    Event<> Punched;  // at every arrival
    void Punch();

    void LateUpdate() override;
    void Disabled() override;

private:
    void PutBack();

    int pending = 0;  // arrivals since the last hop
    double lastKick = Time::LongAgo;
    bool moving = false;
    Vec2 basePosition;  // of the counter, while it moves
    UiSpring lift{SpringPreset::Snap};  // in canvas units
};

} // namespace Marrowvane
