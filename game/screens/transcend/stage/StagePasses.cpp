/*
 * Draws and alters whole canvases of texels, and keeps nothing from one call to the next. Passes
 * that work out a texel by itself mostly run their rows in parallel, while those that move texels
 * use plain loops, since two of them may land on the same spot. Gather turns a canvas into a list
 * of points, which Fold then places anew for whatever moment it is given. Scenes are indexed by
 * the width of the canvas, so they must have its size.
 */
#include "transcend/stage/StagePasses.h"

#include "engine/core/Ease.h"
#include "engine/core/Jobs.h"

namespace Marrowvane {
namespace {

constexpr int RowsAtOnce = 8, GridStep = 24;

// Calls paint(x, y, texel) for every texel, the rows side by side on several processors.
template <class Paint> void EachTexel(TexelBuffer& to, const Paint& paint) {
    // The batches may run at the same time, so paint may write the texel it is handed, but no
    // other texel and no shared state.
    Jobs::For(to.H, RowsAtOnce, [&](int from, int end) {
        for (int y = from; y < end; ++y) {
            Color32* row = to.Buf.data() + y * to.W;
            for (int x = 0; x < to.W; ++x) paint(x, y, row[x]);
        }
    });
}

std::size_t At(const TexelBuffer& on, int x, int y) { return std::size_t(x + y * on.W); }

} // namespace

// The first leg takes way from 0 to 1, the second from 1 to 2, and clamping holds the place at
// either end beyond that. From (0, 0) to (10, 20) sideways, a way of 1.5 gives (10, 10): all the
// way across, half the way down.
Vec2 StagePasses::AlongL(Vec2 from, Vec2 to, float way, bool sideways) {
    const float first = Clamp01(way), second = Clamp01(way - 1);
    const float across = sideways ? first : second, down = sideways ? second : first;
    return {from.x + across * (to.x - from.x), from.y + down * (to.y - from.y)};
}

void StagePasses::Hold(TexelBuffer& to, const TexelScene& tree, TexelPoint point, float k, float farthest) {
    constexpr float Front = 0.003f, Dither = 0.6f, Ragged = 0.008f;
    constexpr int Free = 6;  // around the point, until the end
    EachTexel(to, [&](int x, int y, Color32& texel) {
        // Edge is about 1 at the point and 0 at the farthest corner, so a rising k lets the tree
        // in from the corners. The small noise frays the front.
        const float e = TT::BayAt(x, y) - 0.5f, edge = e * Ragged + (1 - float(Steps({x, y}, point)) / farthest);
        // Keeps a square of 13 by 13 texels clear while k is below 1, even where the front has
        // already passed.
        const bool free = std::abs(x - point.x) <= Free && std::abs(y - point.y) <= Free && k < 1;
        if (free || edge >= k) texel = {};
        else if (edge > k - Front) texel = TT::Paper;
        else texel = TT::Tone[Clamp(FloorToInt(Clamp01(tree.L[At(to, x, y)]) * 3 + e * Dither + 0.5f), 0, 3)];
    });
}

void StagePasses::Blueprint(TexelBuffer& to, const TexelScene& tree, bool inverted) {
    EachTexel(to, [&](int x, int y, Color32& texel) { texel = (tree.Mask[At(to, x, y)] != 0) != inverted ? TT::Paper : TT::Ink; });
}

void StagePasses::See(TexelBuffer& to, const TexelScene& tree, const TexelScene* world, TexelPoint point, float radius) {
    constexpr float Rim = 6;
    EachTexel(to, [&](int x, int y, Color32& texel) {
        const std::size_t at = At(to, x, y);
        const float inside = radius - float(Steps({x, y}, point));
        if (tree.Mask[at]) texel = TT::Paper;
        else if (world && world->Mask[at] && (inside > Rim || (inside > 0 && TT::BayAt(x, y) < inside / Rim))) texel = TT::Mid;
        else texel = TT::Ink;
    });
}

void StagePasses::ExplodeWorld(TexelBuffer& to, const TexelScene& world, const Shifts& shifts, float sunk) {
    for (int y = 0; y < to.H; ++y)
        for (int x = 0; x < to.W; ++x) {
            const std::size_t at = At(to, x, y);
            if (!world.Mask[at]) continue;
            const TexelPoint shift = shifts[world.Reg[at]];
            // The noise is taken at the old place, so the pattern of sunk texels travels with its
            // region. Where regions overlap, the texel plotted later wins.
            to.Plot(x + shift.x, y + shift.y, TT::BayAt(x, y) < sunk ? TT::Deep : TT::Mid);
        }
}

void StagePasses::ExplodeTree(TexelBuffer& to, const TexelScene& tree, int headerLift, int lift) {
    for (int y = 0; y < to.H; ++y)
        for (int x = 0; x < to.W; ++x) {
            const std::size_t at = At(to, x, y);
            // Rows count from the top, so a lift is subtracted. Region 0 is the header and moves
            // by its own amount.
            if (tree.Mask[at]) to.Plot(x, y - (tree.Reg[at] ? lift : headerLift), TT::Paper);
        }
}

void StagePasses::SwapInkAndPaper(TexelBuffer& to) {
    EachTexel(to, [](int, int, Color32& texel) { texel = texel == TT::Ink ? TT::Paper : texel == TT::Paper ? TT::Ink : texel; });
}

void StagePasses::Negative(TexelBuffer& to) {
    EachTexel(to, [](int, int, Color32& texel) { texel = texel == TT::Ink ? TT::Paper : TT::Ink; });
}

void StagePasses::Dim(TexelBuffer& to, float k) {
    EachTexel(to, [&](int x, int y, Color32& texel) {
        if (TT::BayAt(x, y) >= 0.75f * k) return;
        // Stops at the first match, so a texel falls by one tone at a time. The darkest tone and
        // colours outside the four stay as they are.
        for (int tone = 1; tone < 4; ++tone)
            if (texel == TT::Tone[tone]) return void(texel = TT::Tone[tone - 1]);
    });
}

void StagePasses::Uncover(TexelBuffer& to, TexelPoint centre, float radius) {
    EachTexel(to, [&](int x, int y, Color32& texel) {
        const auto away = float(Steps({x, y}, centre));
        // With a radius of 10, steps 0 to 7 are cleared, 8 and 9 become paper, and the rest is
        // left alone.
        if (away < radius - 2) texel = {};
        else if (away < radius) texel = TT::Paper;
    });
}

// Lines of dots: of each line every other texel.
void StagePasses::Grid(TexelBuffer& to, std::span<const GridPlate> plates, int drift) {
    for (const GridPlate& plate : plates) {
        if (!plate.on) continue;
        for (int y = plate.y0; y < plate.y1; ++y) {
            // Row and odd are counted in the shifted grid, so the dots move along with their lines
            // instead of flickering as drift changes.
            const int row = y - drift - plate.dy, odd = Mod(row + plate.dx, 2);
            if (row % GridStep == 0)
                for (int x = plate.x0 + Mod(plate.x0 + odd, 2); x < plate.x1; x += 2) to.Plot(x, y, TT::Deep);
            else
                for (int x = plate.x0 + Mod(plate.dx - plate.x0, GridStep); x < plate.x1; x += GridStep)
                    if (Mod(x + odd, 2) == 0) to.Plot(x, y, TT::Deep);
        }
    }
}

void StagePasses::Magnify(const TexelBuffer& from, TexelBuffer& to, int x0, int y0, int z, float k) {
    EachTexel(to, [&](int x, int y, Color32& texel) {
        const bool plain = k < 1 && k <= TT::BayAt(x, y);
        // Texels not yet blended in are copied from the same place, so both canvases need the same
        // size and must not be one and the same. Past the border of the source, its last row or
        // column repeats.
        texel = plain ? from.Buf[At(from, x, y)] : from.Buf[At(from, Clamp(x0 + x / z, 0, from.W - 1), Clamp(y0 + y / z, 0, from.H - 1))];
    });
}

// The view must lie within the target, since only the plate's side is checked here. Texels beyond
// the plate, or clear in it, leave what was there.
void StagePasses::Compose(const TexelBuffer& plate, TexelBuffer& to, const TexelRect& view, int panX, int panY, int z) {
    Jobs::For(view.height, RowsAtOnce, [&](int from, int end) {
        for (int j = from; j < end; ++j) {
            const int row = panY + j / z;
            if (row < 0 || row >= plate.H) continue;
            for (int i = 0; i < view.width; ++i) {
                const int column = panX + i / z;
                if (column < 0 || column >= plate.W) continue;
                const Color32 c = plate.Buf[At(plate, column, row)];
                if (c.a) to.Buf[At(to, view.x + i, view.y + j)] = c;
            }
        }
    });
}

void StagePasses::Gather(const TexelBuffer& from, TexelPoint target, std::span<const std::uint8_t> left, std::vector<FoldPoint>& points) {
    constexpr float Kept[] = {0, 0.4f, 0.6f, 1};  // of each tone
    const int farthest = from.StepsToCorner(target), blocks = from.W / Block;
    points.clear();
    for (int y = 0; y < from.H; ++y)
        for (int x = 0; x < from.W; ++x) {
            const Color32 c = from.Buf[At(from, x, y)];
            if (c == TT::Ink) continue;
            const auto block = std::size_t(y / Block * blocks + x / Block);
            // An empty list is allowed: then nothing stays behind.
            if (block < left.size() && left[block]) continue;
            const int tone = TT::ToneOf(c);
            if (TT::H2(7 * x + 3, 5 * y + 1) > Kept[tone]) continue;
            const double way = double(Steps({x, y}, target)) / farthest;
            // The side to turn to is drawn per tile of 8 by 8, so neighbours run together. Near
            // texels start first; a delay of at most 0.42 and a length of at most 0.58 fit into
            // the whole fold, given noise from 0 to 1.
            points.push_back({std::int16_t(x), std::int16_t(y), std::uint8_t(tone), TT::H2(x / 8 + 3, y / 8 + 71) < 0.5f,
                              float(std::pow(way, 0.7) * 0.42), TT::H2(x, y) * 0.13f + 0.45f});
        }
}

void StagePasses::Fold(TexelBuffer& to, std::span<const FoldPoint> points, TexelPoint target, float t, float start, float duration) {
    constexpr float Step = 1 / 30.f, LongestTrail = 3;
    for (const FoldPoint& point : points) {
        const Vec2 from{float(point.x), float(point.y)};
        const float set = start + duration * point.delay, run = duration * point.length;
        // Doubled because AlongL runs from 0 to 2. With the cubic start the corner is reached at a
        // q of about 0.79, so the second leg is very quick.
        const auto placeAt = [&](float q) { return AlongL(from, target, 2 * Ease::InCubic(q), point.sideways); };
        const float q = Clamp01((t - set) / run);
        if (q >= 1) continue;
        if (q <= 0) {
            to.Plot(point.x, point.y, TT::Tone[point.tone]);
            continue;
        }
        // Back points to where the texel was a thirtieth of a second ago. The trail is drawn
        // before the texel itself, so it can't cover it, and the least speed asked for keeps its
        // length above zero in the division.
        const Vec2 at = placeAt(q), back = placeAt(Clamp01((t - Step - set) / run)) - at;
        // The fast ones drag a trail.
        if (std::abs(back.x) + std::abs(back.y) > 0.8f && TT::Tone[point.tone] == TT::Paper && (point.x + point.y) % 3 == 0)
            TexelBuffer::Walk(at, at + back * std::min(1.f, LongestTrail / back.Length()), [&](int x, int y, int) { to.Plot(x, y, TT::Deep); }, 16);
        to.Plot(at, q > 0.6f ? TT::Paper : TT::Tone[point.tone]);
    }
}

void StagePasses::Unfold(TexelBuffer& to, std::span<const UnfoldPoint> points, TexelPoint root, float u) {
    for (const UnfoldPoint& point : points) {
        // A run takes 0.6 of the whole, so a delay of up to 0.4 still arrives by u = 1. Points
        // that haven't set out are not drawn, unlike in Fold.
        const float a = std::min((u - point.delay) / 0.6f, 1.f);
        if (a <= 0) continue;
        to.Plot(AlongL(root, {float(point.x), float(point.y)}, 2 * Ease::OutCubic(a), point.sideways), a < 1 ? TT::Mid : TT::Paper);
    }
}

} // namespace Marrowvane
