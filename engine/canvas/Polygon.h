#pragma once
// Convex shapes on the screen, to cut by.

#include "engine/canvas/Graphic.h"

#include <array>
#include <vector>

namespace Engine {

// Corners counter-clockwise.
struct Polygon {
    static constexpr int Most = 16;
    std::array<Vec2, Most> corners{};
    int count = 0;

    static Polygon Of(const Affine& place, const Rect& rect);
    bool Contains(Vec2 point) const;
    bool Contains(const Rect& rect) const;
    Rect Bounds() const;
    Polygon CutBy(const Polygon& other) const;
    bool operator==(const Polygon&) const = default;
};

// The triangles of a mesh, put onto the screen and cut to a shape.
void CutMesh(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, const Affine& place, const Polygon& shape, MeshBuilder& out);

} // namespace Engine
