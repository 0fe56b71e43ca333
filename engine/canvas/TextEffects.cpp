#include "engine/canvas/TextGraphic.h"

namespace Engine {
namespace {

// Puts copies of the whole mesh behind it, each moved and in one colour; the alpha of what is copied counts.
void CopyBehind(MeshBuilder& mesh, Color color, std::initializer_list<Vec2> moves) {
    static auto& vertices = *new std::vector<Vertex>;
    static auto& indices = *new std::vector<std::uint32_t>;
    vertices.clear();
    indices.clear();
    const auto copy = [&](Vec2 move, const Color32* tint) {
        const auto first = std::uint32_t(vertices.size());
        for (Vertex vertex : mesh.vertices) {
            vertex.position += Vec3(move);
            if (tint) vertex.color = tint->WithAlpha(tint->a * vertex.color.a / 255);
            vertices.push_back(vertex);
        }
        for (std::uint32_t index : mesh.indices) indices.push_back(first + index);
    };
    const Color32 tint = color;
    for (Vec2 move : moves) copy(move, &tint);
    copy({}, nullptr);
    mesh.vertices = vertices;
    mesh.indices = indices;
}

} // namespace

void Outline::Modify(MeshBuilder& mesh) {
    CopyBehind(mesh, color, {{distance.x, distance.y}, {distance.x, -distance.y}, {-distance.x, distance.y}, {-distance.x, -distance.y}});
}

void Shadow::Modify(MeshBuilder& mesh) { CopyBehind(mesh, color, {distance}); }

} // namespace Engine
