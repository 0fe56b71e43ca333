#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// Four short dashes that run clockwise around a rectangle.
class RunningBorder final : public Component {
public:
    static constexpr int Pieces = 4, DashTexels = 5;
    static constexpr float BaseSpeed = 18;  // texels a second

    static RunningBorder* Attach(Node* target);
    bool Running = false;
    float SpeedScale = 1;
    void Pulse(float seconds);  // runs at least this long
    void SetInk(Color ink);

    void LateUpdate() override;

private:
    void Hide();

    std::array<Ref<Image>, Pieces * 2> parts;  // two for each dash, so that it can turn a corner
    float offset = 0;
    double pulseUntil = Time::LongAgo;
    bool shown = false;
};

} // namespace Marrowvane
