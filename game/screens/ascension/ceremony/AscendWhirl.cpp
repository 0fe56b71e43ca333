/*
 * Computes how a cloth winds into a sink and turns its pieces into triangles. Whirl leads from a
 * place on the screen to where that bit of cloth lay, and for distances also back. WhirlNet is
 * used in a fixed order: Begin, then Add or AddSquares for each piece, then Finished. Each corner
 * holds both its place on the screen and its place in the flat picture, so the winding comes from
 * the corners alone. Near the sink the net is made of rings, farther out of a plain grid.
 */
#include "ascension/ceremony/AscendWhirl.h"

namespace Marrowvane {

namespace {

struct Span { float least, most; };

// The nearest point is `from` clamped into the box, so inside it the distance is 0. The farthest
// is the corner across the centre: in a box from 0 to 10, {4, 2} is sqrt(36 + 64) = 10 from it.
Span DistancesOf(const Rect& box, Vec2 from) {
    const Vec2 nearest{Clamp(from.x, box.Left(), box.Right()), Clamp(from.y, box.Bottom(), box.Top())};
    const Vec2 farthest{from.x < box.Centre().x ? box.Right() : box.Left(), from.y < box.Centre().y ? box.Top() : box.Bottom()};
    return {Distance(nearest, from), Distance(farthest, from)};
}

// The box around a bent mesh is larger than the mesh, so tests with it may keep one too many but
// don't lose one.
Rect Around(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return Rect::FromEdges(std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y}), std::max({a.x, b.x, c.x, d.x}), std::max({a.y, b.y, c.y, d.y}));
}

} // namespace

// The inverse of SourceDistance, found by halving, which needs that to grow with the distance.
// Cloth that is already swallowed gives 0.
float Whirl::SeenDistance(float source) const {
    constexpr float exact = 0.25f;  // pixels
    if (source <= rho * (1 + well)) return 0;
    // It lies between where it would be in the deepest part of the well, and without any.
    float low = std::sqrt(std::max(0.f, std::pow(source / (1 + well), 2.f) - rho * rho)), high = std::sqrt(source * source - rho * rho);
    while (high - low > exact) {
        const float middle = (low + high) / 2;
        (SourceDistance(middle) < source ? low : high) = middle;
    }
    return low;
}

Vec2 Whirl::Source(Vec2 seen) const {
    const Vec2 from = seen - sink;
    // At least half a pixel, as the sink itself would divide by 0. The turn grows with the
    // logarithm of the stretch, so cloth that isn't stretched isn't turned.
    const float distance = std::max(from.Length(), 0.5f), wide = SourceDistance(distance) / distance, turn = -kappa * std::log(wide);
    const float c = std::cos(turn), s = std::sin(turn);
    return sink + wide * Vec2{c * from.x - s * from.y, s * from.x + c * from.y};
}

// `from` is the least distance from the sink at which Add starts its rings.
void WhirlNet::Begin(const PixelBox& seen, float from) {
    view = {float(seen.x), float(seen.y), float(seen.width), float(seen.height)};
    nearest = from;
    mesh->Clear();
}

const Mesh& WhirlNet::Finished() {
    mesh->Changed();
    return *mesh;
}

void WhirlNet::Take(const Mark& mark) {
    // The number is split over two channels: 300 becomes 44 and 1. Alpha holds the shadow, 0.2 as
    // 51, and 255 means none.
    ink = {mark.id % 256, mark.id / 256, 0, mark.shadow > 0 ? RoundToInt(mark.shadow * 255) : 255};
    beside = mark.beside;
}

void WhirlNet::AddSquares(const PixelBox& piece, const Mark& mark, const Whirl& whirl, std::span<const Vec2> corners, float side,
                          const std::function<bool(Vec2 source)>& hidden) {
    const Rect lay{float(piece.x), float(piece.y), float(piece.width), float(piece.height)};
    const Span pulled = DistancesOf(lay, whirl.sink), visible = DistancesOf(view, whirl.sink);
    // Nothing of the piece can be in view if the farthest visible point shows cloth nearer than
    // the piece, or if the piece's farthest point is already nearer than the view.
    if (whirl.SourceDistance(visible.most) < pulled.least || whirl.SeenDistance(pulled.most) < visible.least) return;
    Take(mark);
    for (const Vec2 low : corners) {
        const Vec2 middle = low + Vec2{side, side} / 2, high = low + Vec2{side, side};
        const float distance = Distance(middle, whirl.sink);
        // A square reaches 0.71 of its side from its middle, so a whole side either way is sure to
        // include it. This cheap test spares most of the work of Source.
        if (whirl.SourceDistance(distance + side) < pulled.least || whirl.SourceDistance(std::max(0.f, distance - side)) > pulled.most) continue;
        const Vec2 seen[] = {low, {low.x, high.y}, high, {high.x, low.y}};
        const Vec2 a = whirl.Source(seen[0]), b = whirl.Source(seen[1]), c = whirl.Source(seen[2]), d = whirl.Source(seen[3]);
        // `hidden` is asked last, and about the middle alone, so a square is left out or kept as a
        // whole.
        if (!Around(a, b, c, d).Overlaps(lay) || hidden(whirl.Source(middle))) continue;
        // The four corners are added one after another, so the triangles can count on from the
        // first.
        const std::uint32_t first = AddCorner(seen[0], a).number;
        AddCorner(seen[1], b);
        AddCorner(seen[2], c);
        AddCorner(seen[3], d);
        mesh->indices.insert(mesh->indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
}

void WhirlNet::Add(const PixelBox& piece, const Mark& mark, const Whirl& whirl) {
    const float left = float(piece.x), top = float(piece.y), right = float(piece.Right()), bottom = float(piece.Bottom());
    Take(mark);
    // Without any pull the piece is one rectangle, seen where it lay.
    if (whirl.rho <= 0 && whirl.well <= 0) {  // it still lies there
        for (Vec2 corner : {Vec2{left, top}, {left, bottom}, {right, bottom}, {right, top}}) AddCorner(corner, corner);
        const auto last = std::uint32_t(mesh->vertices.size());
        mesh->indices.insert(mesh->indices.end(), {last - 4, last - 3, last - 2, last - 4, last - 2, last - 1});
        return;
    }
    // AddCorner moves everything by `beside`. Measuring the view from a sink moved the other way
    // gives the same distances.
    const Span lay = DistancesOf({left, top, right - left, bottom - top}, whirl.sink), visible = DistancesOf(view, whirl.sink - beside);
    // Only rings that are both in view and within the piece are needed.
    float at = std::max({nearest, visible.least, whirl.SeenDistance(lay.least)}), end = std::min(visible.most, whirl.SeenDistance(lay.most));
    if (end <= at) return;
    constexpr float far = 1.25f;  // of what is swallowed: beyond that pieces are hardly bent
    // Here the whole piece lies outside what is swallowed, so AddPlain can rely on distances above
    // 0.
    if (lay.least > far * whirl.rho * (1 + whirl.well)) return AddPlain(piece, whirl);
    FindDirections(piece, whirl.sink);
    // A straight edge between two corners lies inside its circle by about angle² / 8 of the
    // radius: at 0.1 radians and 800 pixels, 1 pixel. The last ring is moved out by that.
    end = end * (1 + angle * angle / 8) + 1;  // threads around the sink are straight between their corners

    // Closer together near the sink, where the cloth winds most.
    const float widest = screen.y / 27, closest = widest / 5;
    // Only the last two rings are needed, so they take turns: `i % 2` is the new one, the other
    // the one before.
    Thread both[2];
    AddThread(both[0], whirl, at);
    for (int i = 1; at < end; ++i) {
        at = std::min(end, at + Clamp(at / 4, closest, widest));
        AddThread(both[i % 2], whirl, at);
        AddMeshes(both[1 - i % 2], both[i % 2], piece, whirl.SourceDistance(at) * angle * angle / 8 + 1);
    }
}

// Over the piece as it lay, so that it holds nothing else.
void WhirlNet::AddPlain(const PixelBox& piece, const Whirl& whirl) {
    // No cell is larger than `widest`: with 40, a piece 100 wide gets 3 columns. The lower limit
    // keeps a tiny screen from dividing by 0.
    const int widest = std::max(1, int(screen.y / 27)), columns = 1 + piece.width / widest, rows = 1 + piece.height / widest;
    const auto first = std::uint32_t(mesh->vertices.size());
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const Vec2 lay{float(piece.x) + float(piece.width * column) / float(columns), float(piece.y) + float(piece.height * row) / float(rows)};
            const Vec2 from = lay - whirl.sink;
            // The way of Source in reverse: here the ratio is seen to source, so the same -kappa
            // turns the cloth the other way.
            const float distance = from.Length(), seen = whirl.SeenDistance(distance) / distance, turn = -whirl.kappa * std::log(seen);
            const float c = std::cos(turn), s = std::sin(turn);
            AddCorner(whirl.sink + seen * Vec2{c * from.x - s * from.y, s * from.x + c * from.y}, lay);
            // The last row and column only close the cells before them.
            if (row == rows || column == columns) continue;
            const std::uint32_t corner = first + std::uint32_t(row * (columns + 1) + column), below = corner + std::uint32_t(columns) + 1;
            mesh->indices.insert(mesh->indices.end(), {corner, below, below + 1, corner, below + 1, corner + 1});
        }
}

// From the sink to all of the piece.
void WhirlNet::FindDirections(const PixelBox& piece, Vec2 sink) {
    constexpr float finest = 0.1f, spare = 1.1f;
    float middle = 0, half = Pi;
    const auto angleOf = [&](float x, float y) { return std::atan2(y - sink.y, x - sink.x); };
    // With the sink inside the piece the full circle stays.
    if (!piece.Contains(FloorToInt(sink.x), FloorToInt(sink.y))) {
        middle = angleOf(float(piece.x) + float(piece.width) / 2, float(piece.y) + float(piece.height) / 2);
        half = 0;
        // The remainder takes differences the short way round, as angles jump at Pi: 3.1 and -3.1
        // are 0.08 apart, not 6.2.
        for (int x : {piece.x, piece.Right()})
            for (int y : {piece.y, piece.Bottom()}) half = std::max(half, std::abs(std::remainder(angleOf(float(x), float(y)) - middle, 2 * Pi)));
        half = std::min(Pi, half * spare);
    }
    // A full circle asks for 63 threads; if the limit is lower, the angle between them grows
    // instead.
    threads = Clamp(CeilToInt(2 * half / finest), 2, MostThreads);
    angle = 2 * half / float(threads);
    // One more direction than gaps, so both edges have theirs; on a full circle first and last
    // coincide.
    for (int i = 0; i <= threads; ++i) {
        const float towards = middle - half + angle * float(i);
        directions[std::size_t(i)] = {std::cos(towards), std::sin(towards)};
    }
}

WhirlNet::Corner WhirlNet::AddCorner(Vec2 seen, Vec2 source) {
    const Vec2 at = seen + beside;
    // Only the visible place is moved by `beside`; the source still points at the piece. Both are
    // turned to y upwards.
    mesh->vertices.push_back({{at.x, screen.y - at.y}, ink, {source.x / screen.x, 1 - source.y / screen.y}});
    return {at, source, std::uint32_t(mesh->vertices.size() - 1)};
}

void WhirlNet::AddThread(Thread& thread, const Whirl& whirl, float distance) {
    // All corners of a ring share one distance, so stretch and turn are worked out once. The
    // directions are those in the flat cloth, and the turn leads to the screen.
    const float source = whirl.SourceDistance(distance), turn = whirl.kappa * std::log(source / distance), c = std::cos(turn), s = std::sin(turn);
    for (int i = 0; i <= threads; ++i) {
        const Vec2 from = directions[std::size_t(i)], turned{c * from.x - s * from.y, s * from.x + c * from.y};
        thread[std::size_t(i)] = AddCorner(whirl.sink + distance * turned, whirl.sink + source * from);
    }
}

// Those that show some of the piece. The slack is how far threads bend between their corners.
void WhirlNet::AddMeshes(const Thread& inner, const Thread& outer, const PixelBox& piece, float slack) {
    const Rect lay = Rect(float(piece.x), float(piece.y), float(piece.width), float(piece.height)).Grown(slack);
    for (std::size_t i = 0; i < std::size_t(threads); ++i) {
        const Corner &a = inner[i], &b = inner[i + 1], &c = outer[i], &d = outer[i + 1];
        // The first test compares where the cloth lay, the second where it is seen. Corners of a
        // skipped mesh stay in the list without being drawn by it.
        if (!Around(a.source, b.source, c.source, d.source).Overlaps(lay) || !Around(a.seen, b.seen, c.seen, d.seen).Overlaps(view)) continue;
        mesh->indices.insert(mesh->indices.end(), {a.number, c.number, d.number, a.number, d.number, b.number});
    }
}

} // namespace Marrowvane
