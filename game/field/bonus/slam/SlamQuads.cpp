/*
 * Collects coloured rectangles in layout units and turns them into one mesh. A frame calls Begin,
 * then Add in painting order, then Commit, which asks for the rebuild that runs Fill.
 */
#include "bonus/slam/SlamQuads.h"

#include "bonus/slam/SlamLayout.h"

namespace Marrowvane {

SlamQuads* SlamQuads::Make(Node& canvas) {
    Node* node = Node::CreateRect("Quads", &canvas);
    node->SetPivot({0, 0});
    node->Stretch();
    auto* quads = node->Add<SlamQuads>();
    quads->takesPointers = false;
    quads->quads.reserve(1024);
    return quads;
}

void SlamQuads::Add(float x, float y, float width, float height, Color32 color) {
    if (width > 0 && height > 0 && color.a > 0) quads.push_back({x, y, width, height, color});
}

void SlamQuads::Commit() {
    // A list that has just become empty needs one more rebuild, or the last rectangles would stay
    // on screen.
    if (shown || !quads.empty()) MarkMesh();
    shown = !quads.empty();
}

void SlamQuads::Fill(MeshBuilder& mesh) {
    const float scale = SlamLayout::Scale();
    for (const Quad& quad : quads) {
        // The mesh wants the lower left corner, which is y + height in a layout that counts
        // downwards.
        const Vec2 corner = SlamLayout::ToScreen({quad.x, quad.y + quad.height});
        mesh.AddQuad({corner.x, corner.y, quad.width * scale, quad.height * scale}, quad.color);
    }
}

} // namespace Marrowvane
