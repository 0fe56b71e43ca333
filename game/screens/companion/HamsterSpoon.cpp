/*
 * Stirs the spoon along a flat ellipse, easing in and out; at speed 0 it rests where it is and
 * later goes on from that phase.
 */
#include "companion/HamsterSpoon.h"

#include "kit/UiMotion.h"

namespace Marrowvane {

void HamsterSpoon::Use(Node* spoon, Vec2 potSize) {
    constexpr Vec2 orbitOfPot{0.3f, 0.09f};
    constexpr float tipAlongWidth = 0.75f;
    node = spoon;
    base = node->AnchoredPosition();
    scale = node->LocalScale();
    orbit = potSize * orbitOfPot;
    // Distance from the pivot to the tip.
    tipOffset = scale.x * (tipAlongWidth - node->Pivot().x) * node->Size().x;
}

// On the far half of its way it faces the other side.
void HamsterSpoon::Step(float dt, bool stirring) {
    constexpr float startsIn = 1 / 0.9f;
    speed = MoveTowards(speed, stirring ? 1 : 0, dt / startsIn);
    if (speed <= 0) return;
    phase += dt * speed * Cruise;
    const float along = std::cos(phase), side = along >= 0 ? 1 : -1;
    node->SetLocalScale({side * scale.x, scale.y});
    // Mirroring throws the tip back by twice tipOffset; adding that much cancels it, so the tip
    // glides on without a jump.
    const Vec2 moved{(1 - along) * orbit.x + (1 - side) * tipOffset, std::sin(phase) * orbit.y};
    node->SetAnchoredPosition(base + UiMotion::Snap(moved));
}

} // namespace Marrowvane
