#include "engine/canvas/Polygon.h"

#include <algorithm>

namespace Engine {
namespace {

// How far a point lies inside an edge; not negative: inside.
float Inside(Vec2 from, Vec2 to, Vec2 point) { return Cross(to - from, point - from); }

Vertex Between(const Vertex& a, const Vertex& b, float t) {
    return {a.position + (b.position - a.position) * t, Color32(Lerp(Color(a.color), Color(b.color), t)), Lerp(a.uv, b.uv, t)};
}
Vec2 Between(Vec2 a, Vec2 b, float t) { return Lerp(a, b, t); }
Vec2 PlaceOf(Vec2 corner) { return corner; }
Vec2 PlaceOf(const Vertex& corner) { return corner.position.XY(); }

// Keeps what lies inside one edge.
template <class Corner> int CutByEdge(const Corner* in, int count, Corner* out, int most, Vec2 from, Vec2 to) {
    int kept = 0;
    for (int i = 0; i < count; ++i) {
        const Corner& a = in[i];
        const Corner& b = in[(i + 1) % count];
        const float depthA = Inside(from, to, PlaceOf(a)), depthB = Inside(from, to, PlaceOf(b));
        if (depthA >= 0 && kept < most) out[kept++] = a;
        if ((depthA < 0) != (depthB < 0) && kept < most) out[kept++] = Between(a, b, depthA / (depthA - depthB));
    }
    return kept;
}

} // namespace

Polygon Polygon::Of(const Affine& place, const Rect& rect) {
    Polygon shape;
    shape.count = 4;
    const Vec2 corners[] = {rect.Min(), {rect.Right(), rect.Bottom()}, rect.Max(), {rect.Left(), rect.Top()}};
    for (int i = 0; i < 4; ++i) shape.corners[std::size_t(i)] = place.Apply(corners[i]);
    if (place.Determinant() < 0) std::reverse(shape.corners.begin(), shape.corners.begin() + 4);
    return shape;
}

bool Polygon::Contains(Vec2 point) const {
    for (int i = 0; i < count; ++i)
        if (Inside(corners[std::size_t(i)], corners[std::size_t((i + 1) % count)], point) < 0) return false;
    return count > 2;
}

bool Polygon::Contains(const Rect& rect) const {
    return Contains(rect.Min()) && Contains(rect.Max()) && Contains({rect.Left(), rect.Top()}) && Contains({rect.Right(), rect.Bottom()});
}

Rect Polygon::Bounds() const {
    if (!count) return {};
    Vec2 low = corners[0], high = corners[0];
    for (int i = 1; i < count; ++i) {
        const Vec2 corner = corners[std::size_t(i)];
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

Polygon Polygon::CutBy(const Polygon& other) const {
    Polygon shape = *this;
    for (int i = 0; i < other.count && shape.count; ++i) {
        const Polygon whole = shape;
        shape = {};
        shape.count = CutByEdge(whole.corners.data(), whole.count, shape.corners.data(), Most, other.corners[std::size_t(i)],
                                other.corners[std::size_t((i + 1) % other.count)]);
    }
    return shape;
}

void CutMesh(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, const Affine& place, const Polygon& shape, MeshBuilder& out) {
    constexpr int most = 3 + Polygon::Most;
    out.Clear();
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        Vertex rooms[2][most];
        int count = 3;
        for (int c = 0; c < 3; ++c) {
            rooms[0][c] = vertices[indices[i + std::size_t(c)]];
            rooms[0][c].position = place.Apply(rooms[0][c].position.XY());
        }
        Vertex *from = rooms[0], *to = rooms[1];
        for (int edge = 0; edge < shape.count && count; ++edge) {
            count = CutByEdge(from, count, to, most, shape.corners[std::size_t(edge)], shape.corners[std::size_t((edge + 1) % shape.count)]);
            std::swap(from, to);
        }
        const int first = out.VertexCount();
        out.vertices.insert(out.vertices.end(), from, from + count);
        for (int corner = 2; corner < count; ++corner) out.AddTriangle(first, first + corner - 1, first + corner);
    }
}

} // namespace Engine
