// The way back: the void darkens and folds into its origin, which waits while the scene loads, travels to the root of the new
// tree and unfolds it there.

#include "engine/core/Ease.h"
#include "engine/device/Device.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {

void TranscendStage::DrawWholeVoid(double vt, float debrisAge) {
    DrawVoidBack(vt, 1, debrisAge);
    if (!theVoid) return;
    theVoid->DrawTree(vt, -1);
    theVoid->ComposeWorld(1);
}

// Goes through OutOk, OutClose and OutMove in turn, and from OutMove on keeps only the dot,
// however long the wait is.
void TranscendStage::RenderOut(float to, double vt, float debrisAge) {
    if (to < OutOk) {
        DrawWholeVoid(vt, debrisAge);
        StagePasses::Dim(*tb, Clamp01(to / OHold));
        if (theVoid) theVoid->DrawOriginOver(vt);
    } else if (to < OutClose) {
        DrawWholeVoid(vt, debrisAge);
        if (Flash()) StagePasses::Negative(*tb);
    } else if (to < OutMove) {
        // Once, at the start of the fold: draws the void whole and gathers it, debris too, as here
        // the pieces fold in with the rest instead of flying on.
        if (!closeReady) {
            DrawWholeVoid(vt, debrisAge);
            Snapshot(origin, false);
            closeReady = true;
        }
        tb->Fill(TT::Ink);
        DrawFold(origin, to, OutClose, OutMove);
    } else {
        tb->Fill(TT::Ink);
        tb->Dot(origin, TT::Paper);
    }
}

// The lines of the new window become texels that grow out of its root.
void TranscendStage::BuildUnfold(TexelPoint newRoot, const Rect& panel, const Rect& viewport, std::span<const Rect> nodes, std::span<const Vec4> edges) {
    newTreeRoot = newRoot;
    // A mask, so that a texel where lines cross or edges meet gives one point and not several.
    std::vector<std::uint8_t> mask(tb->Buf.size());
    const auto line = [&](Vec2 from, Vec2 to) {
        TexelBuffer::Walk(ScreenToTexel(from), ScreenToTexel(to), [&](int x, int y, int) {
            if (x >= 0 && x < GW() && y >= 0 && y < GH()) mask[std::size_t(x + y * GW())] = 1;
        });
    };
    const auto outline = [&](const Rect& r) {
        const Vec2 leftTop{r.Left(), r.Top()}, rightBottom{r.Right(), r.Bottom()};
        line(r.Min(), rightBottom);
        line(rightBottom, r.Max());
        line(r.Max(), leftTop);
        line(leftTop, r.Min());
    };
    outline(panel);
    line({viewport.Left(), viewport.Top()}, viewport.Max());
    for (const Vec4& edge : edges) line({edge.x, edge.y}, {edge.z, edge.w});
    for (const Rect& node : nodes) {
        outline(node);
        // A second frame 2 px inside, where the shorter side leaves more than 1 px between its
        // opposite lines.
        if (std::min(node.width, node.height) > 5 * px) outline(node.Grown(-2 * px));
    }

    // Gives each point a figure that grows with its steps from the root: 0 there, 0.23 at half of
    // far, 0.4 at far. The choice by hash holds for blocks of 8 by 8 texels.
    const int far = tb->StepsToCorner(newRoot);
    unfoldPoints.clear();
    for (int y = 0; y < GH(); ++y)
        for (int x = 0; x < GW(); ++x)
            if (mask[std::size_t(x + y * GW())])
                unfoldPoints.push_back({std::int16_t(x), std::int16_t(y), TT::H2(x / 8 + 9, y / 8 + 5) < 0.5f,
                                        float(std::pow(double(Steps({x, y}, newRoot)) / far, 0.8) * 0.4)});
}

// Needs the root and the points from BuildUnfold. Before OutUnfold the dot runs from the old
// origin to the new root; then the lines unfold, and from OutPaint on Uncover works over them,
// with a reach that ends 4 steps past the corner.
void TranscendStage::RenderReveal(float to) {
    tb->Fill(TT::Ink);
    if (to < OutUnfold) {
        DrawTravel(origin, newTreeRoot, Ease::Seg(to, OutMove, OutUnfold));
        return;
    }
    StagePasses::Unfold(*tb, unfoldPoints, newTreeRoot, Ease::Seg(to, OutUnfold, OutPaint));
    if (to < OutPaint) return;
    const int far = tb->StepsToCorner(newTreeRoot) + 4;
    StagePasses::Uncover(*tb, newTreeRoot, Ease::InCubic(Ease::Seg(to, OutPaint, OutEnd)) * float(far));
}

} // namespace Marrowvane
