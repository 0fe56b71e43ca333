/*
 * Draws a quadratic curve between two nodes as a chain of separate bars, each a quad of two
 * triangles. Fill works in this node's own space and draws nothing while an end is missing.
 */
#include "kit/BezierLineUI.h"

namespace Marrowvane {

void AddBar(MeshBuilder& mesh, Vec2 from, Vec2 to, float thickness, Color32 ink) {
    const Vec2 way = to - from, side = Vec2{-way.y, way.x}.Normalized() * (thickness / 2);
    const int first = mesh.AddVertex(from - side, ink);
    mesh.AddVertex(from + side, ink);
    mesh.AddVertex(to + side, ink);
    mesh.AddVertex(to - side, ink);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

void BezierLineUI::Set(Node* a, Node* b) {
    pointA = a;
    pointB = b;
    MarkMesh();
}

void BezierLineUI::Fill(MeshBuilder& mesh) {
    if (!pointA || !pointB || segments < 1) return;
    const Vec2 a = GetNode().ToLocal(pointA->Position().XY()), b = GetNode().ToLocal(pointB->Position().XY()), d = b - a;
    // The control point lies to the left of the way from a to b. From (0, 0) to (100, 0) at 0.18
    // it is (50, 18), and the curve itself passes through (50, 9).
    const Vec2 left = Vec2{-d.y, d.x}.Normalized(), bow = (a + b) / 2 + left * (d.Length() * curveStrength);
    const Color32 ink = GetColor();
    Vec2 from = a;
    for (int i = 1; i <= segments; ++i) {
        const float t = float(i) / float(segments), u = 1 - t;
        const Vec2 to = a * (u * u) + bow * (2 * t * u) + b * (t * t);
        AddBar(mesh, from, to, thickness, ink);
        from = to;
    }
}

} // namespace Marrowvane
