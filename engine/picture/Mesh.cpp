/*
 * Makes meshes, has the driver release its share when one is destroyed, and appends quads, after
 * which the caller still has to call Changed.
 */
#include "engine/picture/Mesh.h"

#include "engine/picture/driver/PictureDriver.h"

namespace Engine {

Mesh* Mesh::Create() { return new Mesh; }

Mesh::~Mesh() { PictureDriver::Release(*this); }

void Mesh::AddQuad(const Rect& place, const Rect& uv, Color32 color, float z) {
    // Indices count from the vertices already present: a second quad starts at 4 and adds 4 5 6
    // and 4 6 7.
    const auto first = std::uint32_t(vertices.size());
    vertices.push_back({{place.x, place.y, z}, color, {uv.x, uv.y}});
    vertices.push_back({{place.x, place.Top(), z}, color, {uv.x, uv.Top()}});
    vertices.push_back({{place.Right(), place.Top(), z}, color, {uv.Right(), uv.Top()}});
    vertices.push_back({{place.Right(), place.y, z}, color, {uv.Right(), uv.y}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

} // namespace Engine
