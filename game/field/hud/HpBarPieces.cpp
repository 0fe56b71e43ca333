/*
 * Keeps up to 40 crumbs in a fixed array and draws them as blocks on the texel grid. Add and Step
 * mark the mesh when the pieces change, and Fill builds it from those still alive. A piece needs a
 * life above 0, since Fill divides by it.
 */
#include "hud/HpBarPieces.h"

#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

constexpr float Texel = UiMotion::Texel;

// By its upper left corner, y upwards.
void AddBlock(MeshBuilder& mesh, float x, float y, float w, float h, Color color) { mesh.AddQuad({x, y - h, w, h}, color); }

} // namespace

void HpBarPieces::Add(const Piece& piece) {
    if (count == MaxPieces) return;
    list[std::size_t(count++)] = piece;
    MarkMesh();
}

void HpBarPieces::Step(float dt) {
    if (count == 0) return;
    int kept = 0;
    for (int i = 0; i < count; ++i) {
        Piece piece = list[std::size_t(i)];
        piece.age += dt;
        if (piece.life <= piece.age) continue;
        piece.velocity.y += piece.gravity * dt;
        piece.at += piece.velocity * dt;
        // Survivors move up in their order, so the first count entries stay without gaps. When the
        // last piece dies the mesh is still marked below, which clears it.
        list[std::size_t(kept++)] = piece;
    }
    count = kept;
    MarkMesh();
}

void HpBarPieces::Fill(MeshBuilder& mesh) {
    mesh.Clear();
    const Rect area = GetNode().LocalRect();
    for (int i = 0; i < count; ++i) {
        const Piece& piece = list[std::size_t(i)];
        const float left = area.Left() + Round(piece.at.x / Texel) * Texel, top = area.Top() - Round(piece.at.y / Texel) * Texel;
        // It fades over the last quarter of its life.
        const float fade = (piece.age - 0.75f * piece.life) / (0.25f * piece.life);
        // With a life of 0.4 s a piece keeps its alpha until 0.3 and has half of it at 0.35.
        const Color color = piece.color.WithAlpha(piece.color.a * (1 - Clamp01(fade)));
        const float side = float(piece.size) * Texel;
        // Two crossing bars make a plus of 3 by 3 texels.
        if (piece.shape == Shape::Drop && piece.size == 2) {
            AddBlock(mesh, left + Texel, top, Texel, 3 * Texel, color);
            AddBlock(mesh, left, top - Texel, 3 * Texel, Texel, color);
        } else if (piece.shape == Shape::Sliver) {
            AddBlock(mesh, left, top, 2 * side, Texel, color);
        } else {
            AddBlock(mesh, left, top, side, side, color);
        }
    }
}

} // namespace Marrowvane
