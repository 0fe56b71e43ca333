#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/Stage.h"
#include "engine/core/Maths.h"

namespace Engine {

// --- Meshes ---

int MeshBuilder::AddVertex(Vec2 position, Color32 color, Vec2 uv) {
    vertices.push_back({{position, 0}, color, uv});
    return int(vertices.size()) - 1;
}

void MeshBuilder::AddTriangle(int a, int b, int c) {
    indices.insert(indices.end(), {std::uint32_t(a), std::uint32_t(b), std::uint32_t(c)});
}

void MeshBuilder::AddQuad(const Rect& place, Color32 color, const Rect& uv) {
    const auto first = std::uint32_t(vertices.size());
    vertices.resize(first + 4);
    Vertex* corner = &vertices[first];
    const float left = place.Left(), right = place.Right(), bottom = place.Bottom(), top = place.Top();
    corner[0] = {{left, bottom}, color, {uv.Left(), uv.Bottom()}};
    corner[1] = {{left, top}, color, {uv.Left(), uv.Top()}};
    corner[2] = {{right, top}, color, {uv.Right(), uv.Top()}};
    corner[3] = {{right, bottom}, color, {uv.Right(), uv.Bottom()}};
    const std::size_t firstIndex = indices.size();
    indices.resize(firstIndex + 6);
    std::uint32_t* index = &indices[firstIndex];
    index[0] = index[3] = first;
    index[1] = first + 1;
    index[2] = index[4] = first + 2;
    index[5] = first + 3;
}

void MeshEffect::MarkDirty() {
    for (Component* component : GetNode().Components())
        if (component->Is<Graphic>()) static_cast<Graphic*>(component)->MarkMesh();
}

// --- Graphics ---

void Graphic::SetColor(Color value) {
    if (color == value) return;
    color = value;
    MarkMesh();
}

Material* Graphic::GetMaterial() const {
    Material* own = material;
    return own ? own : Material::DefaultCanvas();
}

void Graphic::SetMaterial(Material* value) {
    material = value == Material::DefaultCanvas() ? nullptr : value;
    MarkMaterial();
}

ShaderValues* Graphic::Values() {
    if (!values) {
        values = std::make_unique<ShaderValues>();
        MarkMaterial();
    }
    return values.get();
}

float Graphic::InheritedAlpha() const { return CanvasGroup::Above(GetNode()).alpha; }

Rect Graphic::PixelRect() const {
    const Node& node = GetNode();
    const Rect rect = node.LocalRect();
    const Canvas* canvas = node.GetCanvas();
    const Affine& place = node.ToWorld();
    if (!canvas || !canvas->pixelPerfect || place.b != 0 || place.c != 0 || place.a == 0 || place.d == 0) return rect;
    const auto whole = [&](Vec2 corner) {
        const Vec2 screen = place.Apply(corner);
        return node.ToLocal({Round(screen.x), Round(screen.y)});
    };
    const Vec2 low = whole(rect.Min()), high = whole(rect.Max());
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

void Graphic::MarkLayout() { Layout::Mark(&GetNode()); }

void Graphic::Fill(MeshBuilder& mesh) { mesh.AddQuad(GetNode().LocalRect(), color); }

void Graphic::Enabled() {
    GetNode().MakeRect();
    meshDirty = true;
    Stage::Changed(GetNode());
    MarkLayout();
}

void Graphic::Disabled() {
    if (!GetNode().Active()) Pointers::ForgetInactive();
    Stage::Changed(GetNode());
    MarkLayout();
}

} // namespace Engine
