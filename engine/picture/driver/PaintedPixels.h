#pragma once
// How many pixels are painted, for measurements. Worked out from the corners of what is drawn, as few drivers can tell.

#include "engine/core/Geometry.h"

#include <span>

namespace Engine::Gpu {

struct PaintedPixels {
    static inline bool counted = false;
    static inline Affine place;  // of what is drawn now, in the world

    static void AddPlaced(std::span<const Vec2> corners);  // of a convex shape
    static void AddPlaced(const Rect& rect);
    static void Add(Rect pixels);  // of the target
    static void AddAll();
    static double Take();  // all so far; the next count begins

private:
    static inline double sum = 0;
};

} // namespace Engine::Gpu
