#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// The line from a node to one that needs it: solid once the child is owned, dotted before. It can draw itself out from the
// parent, and a light can run along it.
class TreeLinkUI final : public Graphic {
public:
    static constexpr float PulseSeconds = 0.2f;

    // Both are siblings of what holds the link; they don't move.
    void Set(Node* parent, Node* child, float thickness, float inset);
    void SetInsets(float atParent, float atChild);  // left free at the ends
    void SetDotted(bool value);
    void Grow(double startTime, float seconds);
    void Pulse();

    void Update() override;
    void Fill(MeshBuilder& mesh) override;

private:
    Ref<Node> pointA, pointB;
    float thickness = 6, insetA = 0, insetB = 0;
    bool dotted = false, pulsing = false, growing = false;
    double pulseStart = Time::LongAgo, growStart = Time::LongAgo;
    float growSeconds = 0.01f;
};

} // namespace Marrowvane
