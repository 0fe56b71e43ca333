#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// A straight line as a rectangle of its own.
void AddBar(MeshBuilder& mesh, Vec2 from, Vec2 to, float thickness, Color32 ink);

// A thick curve between two rectangles.
class BezierLineUI final : public Graphic {
public:
    Ref<Node> pointA, pointB;
    float thickness = 6, curveStrength = 0.18f;
    int segments = 16;
    void Set(Node* a, Node* b);
    void Fill(MeshBuilder& mesh) override;
};

} // namespace Marrowvane
