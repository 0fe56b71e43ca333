#pragma once

#include "Engine.h"

namespace Marrowvane {

// The spoon that stirs the jam by itself, round and round, until the hamster is out of the pot or has something to say.
class HamsterSpoon {
public:
    void Use(Node* spoon, Vec2 potSize);
    void Step(float dt, bool stirring);
    Node* Art() const { return node; }
    float Phase() const { return phase; }          // radians

private:
    static constexpr float Cruise = 0.8f;  // radians a second

    Ref<Node> node;
    Vec2 base, scale, orbit;
    float tipOffset = 0;  // from the spoon's pivot, so that a mirrored spoon keeps its tip in place
    float speed = 1, phase = 0;
};

} // namespace Marrowvane
