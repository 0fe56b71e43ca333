/*
 * Adds up, in pixels, the area of what is drawn while `counted` is on. Corners go through `place`
 * into the world, through the view of the current target to −1 … 1 and on to its pixels; there the
 * shape is cut at the four edges of what may be touched, and the area left is added to `sum`.
 * PictureDriver::Use sets `place`, so a shape has to be added after the Use it is drawn with and
 * before the next one. The working lists are static and keep their room, which allows one thread
 * at a time.
 */
#include "engine/picture/driver/PaintedPixels.h"

#include "engine/picture/driver/Gpu.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace Engine::Gpu {
namespace {

// What lies at the inner side of one edge: `distance` is negative beyond it.
template <class Distance> void Cut(std::vector<Vec2>& shape, const Distance& distance) {
    static std::vector<Vec2> left;
    left.clear();
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const Vec2 from = shape[i], to = shape[(i + 1) % shape.size()];
        const float a = distance(from), b = distance(to);
        if (a >= 0) left.push_back(from);
        // The signs of a and b differ here, so a − b is never 0. With a = 3 and b = −1 the new
        // corner lies 3/4 of the way from `from` to `to`.
        if ((a >= 0) != (b >= 0)) left.push_back(from + (to - from) * (a / (a - b)));
    }
    shape.swap(left);
}

// Sums cross products around the outline. The sign depends on the way round, which a mirrored
// model turns about, hence the absolute value; fewer than three corners give 0.
double AreaOf(const std::vector<Vec2>& shape) {
    double twice = 0;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        twice += double(a.x) * double(b.y) - double(b.x) * double(a.y);
    }
    return std::abs(twice) / 2;
}

Rect Common(const Rect& a, const Rect& b) {
    const float left = std::max(a.Left(), b.Left()), bottom = std::max(a.Bottom(), b.Bottom());
    // Without the lower limit of 0, rectangles that lie apart in both directions would get two
    // negative sides, and their product would count as painted.
    return {left, bottom, std::max(0.f, std::min(a.Right(), b.Right()) - left), std::max(0.f, std::min(a.Top(), b.Top()) - bottom)};
}

Rect Drawable(const Target& target) {
    const Rect all{float(target.x), float(target.y), float(target.width), float(target.height)};
    return target.clipped ? Common(all, target.clip) : all;
}

} // namespace

void PaintedPixels::AddPlaced(std::span<const Vec2> corners) {
    if (!counted) return;
    const Target& target = CurrentTarget();
    const Rect inside = Drawable(target);
    static std::vector<Vec2> shape;
    shape.clear();
    for (const Vec2 corner : corners) {
        const Vec2 at = target.view.Apply(place.Apply(corner));  // −1 … 1
        shape.push_back({float(target.x) + (at.x + 1) / 2 * float(target.width), float(target.y) + (at.y + 1) / 2 * float(target.height)});
    }
    Cut(shape, [&](Vec2 at) { return at.x - inside.Left(); });
    Cut(shape, [&](Vec2 at) { return inside.Right() - at.x; });
    Cut(shape, [&](Vec2 at) { return at.y - inside.Bottom(); });
    Cut(shape, [&](Vec2 at) { return inside.Top() - at.y; });
    sum += AreaOf(shape);
}

void PaintedPixels::AddPlaced(const Rect& rect) {
    const Vec2 corners[] = {rect.Min(), {rect.Right(), rect.Bottom()}, rect.Max(), {rect.Left(), rect.Top()}};
    AddPlaced(corners);
}

void PaintedPixels::Add(Rect pixels) {
    if (const Target& target = CurrentTarget(); target.clipped) pixels = Common(pixels, target.clip);
    if (counted) sum += double(pixels.width) * double(pixels.height);
}

void PaintedPixels::AddAll() { Add(Drawable(CurrentTarget())); }

double PaintedPixels::Take() { return std::exchange(sum, 0); }

} // namespace Engine::Gpu
