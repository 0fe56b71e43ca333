#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/sound/Sound.h"
#include "Engine.h"

#include <array>
#include <optional>

namespace Marrowvane {

class RunningBorder;

// Draws the hand to the jam pot: a border runs around it, marks breathe outside, and a heart beats. All of it grows as the
// pointer comes near.
class HomewardInvitation {
public:
    void Begin(Node* pot);
    void Tick(float loudness);
    void End();

private:
    float Nearness() const;

    Ref<Node> spot;
    Ref<RunningBorder> border;
    std::array<Ref<Image>, 4> marks;
    Owned<Clip> heartbeat;
    double begunAt = 0;
    std::optional<int> beat;  // the last one
};

} // namespace Marrowvane
