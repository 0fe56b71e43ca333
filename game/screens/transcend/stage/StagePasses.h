#pragma once

#include "kit/TexelBuffer.h"
#include "transcend/stage/TexelScene.h"

#include <array>

namespace Marrowvane {

// One of the plates into which the void's grid is broken.
struct GridPlate {
    int x0, x1, y0, y1;  // its texels, without the last column and row
    int dx, dy;          // how far its lines are shifted
    bool on;
};

// A texel that folds into a point: it waits, then runs there along an L, ever faster.
struct FoldPoint {
    std::int16_t x, y;
    std::uint8_t tone;
    bool sideways;       // runs across first
    float delay, length; // parts of the whole fold
};

// A texel that grows out of a point.
struct UnfoldPoint {
    std::int16_t x, y;
    bool sideways;
    float delay;
};

// What changes a whole canvas at once. A clear texel shows the real screen below the stage.
struct StagePasses {
    // The tree in four tones closes in on a point, as k goes from 0 to 1; `farthest` is the way to the farthest corner.
    static void Hold(TexelBuffer& to, const TexelScene& tree, TexelPoint point, float k, float farthest);
    static void Blueprint(TexelBuffer& to, const TexelScene& tree, bool inverted);
    // The tree's lines, and within a diamond around the point those of the field, if any.
    static void See(TexelBuffer& to, const TexelScene& tree, const TexelScene* world, TexelPoint point, float radius);
    // The field's lines, each region shifted by its own way; those sunk are darker.
    using Shifts = std::array<TexelPoint, 7>;
    static void ExplodeWorld(TexelBuffer& to, const TexelScene& world, const Shifts& shifts, float sunk);
    static void ExplodeTree(TexelBuffer& to, const TexelScene& tree, int headerLift, int lift);

    static void SwapInkAndPaper(TexelBuffer& to);
    static void Negative(TexelBuffer& to);  // ink becomes paper, all else ink
    static void Dim(TexelBuffer& to, float k);  // up to three quarters of the texels become a tone darker
    static void Uncover(TexelBuffer& to, TexelPoint centre, float radius);  // clears a diamond with a rim of paper
    static void Grid(TexelBuffer& to, std::span<const GridPlate> plates, int drift);

    // `from` z times as large, from its texel (x, y) on; k blends it in.
    static void Magnify(const TexelBuffer& from, TexelBuffer& to, int x, int y, int z, float k);
    // The same of a part of the canvas, over what is there.
    static void Compose(const TexelBuffer& plate, TexelBuffer& to, const TexelRect& view, int panX, int panY, int z);

    // All texels but ink set out for a point, thinned by their tone; `left` marks blocks of 16 × 16 that stay behind.
    static void Gather(const TexelBuffer& from, TexelPoint target, std::span<const std::uint8_t> left, std::vector<FoldPoint>& points);
    static void Fold(TexelBuffer& to, std::span<const FoldPoint> points, TexelPoint target, float t, float start, float duration);
    static void Unfold(TexelBuffer& to, std::span<const UnfoldPoint> points, TexelPoint root, float u);
    static constexpr int Block = 16;
    // A place on the way from one point to another along an L: 1 is its corner, 2 its end.
    static Vec2 AlongL(Vec2 from, Vec2 to, float way, bool sideways);
};

} // namespace Marrowvane
