#include "hud/PixelQuads.h"

namespace Marrowvane {

void PixelQuads::Add(float x, float y, float w, float h, Color32 color) {
    const float left = Round(x), top = Round(y), right = Round(x + w), bottom = Round(y + h);
    if (left < right && top < bottom && color.a > 0) quads.push_back({left, top, right - left, bottom - top, color});
}

void PixelQuads::Commit() {
    if (quads == committed) return;
    committed = quads;
    MarkMesh();
}

void PixelQuads::Fill(MeshBuilder& mesh) {
    mesh.Clear();
    const Rect area = GetNode().LocalRect();
    for (const Quad& quad : committed) mesh.AddQuad({area.Left() + quad.x, area.Top() - quad.y - quad.h, quad.w, quad.h}, quad.color);
}

} // namespace Marrowvane
