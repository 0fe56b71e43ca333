#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Engine {

// A corner of a mesh: 24 bytes.
struct Vertex {
    Vec3 position;
    Color32 color{255, 255, 255, 255};
    Vec2 uv;
};
static_assert(sizeof(Vertex) == 24);

// Triangles for a mesh renderer, the canvas or direct drawing. No side is ever culled.
// Fill `vertices` and `indices`, then call Changed; the arrays keep their room.
class Mesh final : public Object {
public:
    static Mesh* Create();

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    struct Part { std::uint32_t firstIndex, indexCount; };
    std::vector<Part> parts;  // empty: everything is one part
    Rect bounds{-1e6f, -1e6f, 2e6f, 2e6f};  // never recomputed

    void Clear() { vertices.clear(); indices.clear(); parts.clear(); }
    // Two triangles; corners in the order lower left, upper left, upper right, lower right.
    void AddQuad(const Rect& place, const Rect& uv, Color32 color, float z = 0);
    void Changed(bool dropAfterUpload = false) { ++version; drop = dropAfterUpload; }

    std::uint32_t version = 0;
    bool drop = false;
    struct Driver;
    Driver* driver = nullptr;

private:
    Mesh() = default;
    ~Mesh() override;
};

} // namespace Engine
