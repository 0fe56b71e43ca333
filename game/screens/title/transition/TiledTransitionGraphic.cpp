/*
 * Draws a grid of tiles that grow while turning until they cover the area, and later shrink away,
 * in a wave from the top right corner. The owner calls Configure, then BeginPhase, then Advance
 * with each frame's time. These only change state and mark the mesh; Fill rebuilds all tiles from
 * phase and elapsed time, so no tile has state of its own.
 */
#include "title/transition/TiledTransitionGraphic.h"

#include "engine/canvas/Canvas.h"

namespace Marrowvane {

void TiledTransitionGraphic::Created() {
    SetColor(Color::Black());
    takesPointers = true;
}

void TiledTransitionGraphic::Configure(int gridColumns, int gridRows, float spreadSeconds, float tweenSeconds, float overlapInPixels) {
    columns = Clamp(gridColumns, 1, MaxGridAxis);
    rows = Clamp(gridRows, 1, MaxGridAxis);
    waveSpread = std::max(0.f, spreadSeconds);
    // The minimum keeps the division in EvaluatePose away from zero.
    tileDuration = std::max(MinimumTileDuration, tweenSeconds);
    overlapPixels = std::max(0.f, overlapInPixels);
    MarkMesh();
}

void TiledTransitionGraphic::BeginPhase(Phase phase) {
    currentPhase = phase;
    phaseElapsed = 0;
    MarkMesh();
}

void TiledTransitionGraphic::Advance(float unscaledDelta) {
    // Negative steps count as zero, and time stops at the end of the phase.
    phaseElapsed = Clamp(phaseElapsed + std::max(0.f, unscaledDelta), 0.f, TotalDuration());
    MarkMesh();
}

void TiledTransitionGraphic::SnapCovered() {
    currentPhase = Phase::Covered;
    phaseElapsed = TotalDuration();
    MarkMesh();
}

float TiledTransitionGraphic::NormalizedDistanceFromTopRight(int column, int row, int gridColumns, int gridRows, Vec2 canvasSize) {
    const int c = std::max(1, gridColumns), r = std::max(1, gridRows);
    const Vec2 cell{std::max(0.f, canvasSize.x) / float(c), std::max(0.f, canvasSize.y) / float(r)};
    const auto way = [&](int right, int up) { return std::hypot(cell.x * float(right), cell.y * float(up)); };
    // The way to the farthest tile, so results run from 0 at the top right to 1 at the bottom
    // left. In a 2 by 2 grid on 6 by 8 the cells are 3 by 4 and this is 5; the upper left tile
    // gets 3 / 5 = 0.6. A single tile has no way to go and gets 0.
    const float far = way(c - 1, r - 1);
    return far > 0 ? way(c - 1 - Clamp(column, 0, c - 1), r - 1 - Clamp(row, 0, r - 1)) / far : 0;
}

TiledTransitionGraphic::Pose TiledTransitionGraphic::EvaluatePose(Phase phase, float elapsed, float delay, float duration) {
    // With a delay of 0.55 and a duration of 0.2, an elapsed time of 0.65 is halfway: scale 0.5
    // and 90 degrees when covering.
    const float s = SmoothStep(0, 1, (elapsed - std::max(0.f, delay)) / std::max(MinimumTileDuration, duration));
    switch (phase) {
        case Phase::Covering: return {s, 180 * s};
        // Half a turn lays a rectangle onto itself, so a full tile fills its cell exactly.
        case Phase::Covered: return {1, 180};
        // Starts from the covered pose and turns on the same way to 360, so nothing jumps between
        // phases.
        case Phase::Revealing: return {1 - s, 180 + 180 * s};
        case Phase::Hidden: break;
    }
    return {0, 0};
}

void TiledTransitionGraphic::Fill(MeshBuilder& mesh) {
    mesh.Clear();
    const Rect area = GetNode().LocalRect();
    // The mesh is already cleared, so leaving here draws nothing.
    if (currentPhase == Phase::Hidden || area.width <= 0 || area.height <= 0) return;
    const Canvas* canvas = GetNode().GetCanvas();
    const float overlap = overlapPixels / (canvas ? canvas->ScaleFactor() : 1);
    // The overlap, turned from pixels into canvas units, widens each tile on all sides so that no
    // seams show between neighbours.
    const Vec2 cell{area.width / float(columns), area.height / float(rows)}, half = cell / 2 + Vec2{overlap, overlap};
    const Color32 ink = GetColor();
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const float delay = NormalizedDistanceFromTopRight(column, row, columns, rows, area.Size()) * waveSpread;
            const Pose pose = EvaluatePose(currentPhase, phaseElapsed, delay, tileDuration);
            if (pose.scale <= 1e-4f) continue;
            const Vec2 centre{area.x + cell.x * (float(column) + 0.5f), area.y + cell.y * (float(row) + 0.5f)};
            const float cosine = std::cos(pose.degrees * DegToRad), sine = std::sin(pose.degrees * DegToRad);
            const auto corner = [&](float x, float y) {
                const Vec2 p{half.x * pose.scale * x, half.y * pose.scale * y};
                return mesh.AddVertex(centre + Vec2{p.x * cosine - p.y * sine, p.y * cosine + p.x * sine}, ink);
            };
            // The four calls must stay in this order, for the triangles count on from the first
            // index around the tile.
            const int first = corner(-1, -1);
            corner(-1, 1);
            corner(1, 1);
            corner(1, -1);
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first, first + 2, first + 3);
        }
}

} // namespace Marrowvane
