#include "engine/picture/CanvasDrawing.h"

#include <algorithm>
#include <utility>

namespace Engine {
namespace {

float AreaOf(const Rect& part) { return part.width * part.height; }

} // namespace

void ChangedParts::Add(const Rect& part) {
    const float left = std::max(part.Left(), 0.f), right = std::min(part.Right(), screen.width);
    const float bottom = std::max(part.Bottom(), 0.f), top = std::min(part.Top(), screen.height);
    if (all || left >= right || bottom >= top) return;
    parts[count++] = Rect::FromEdges(left, bottom, right, top);
    constexpr float pass = 0.01f;  // what one more part costs, in screens
    while (JoinTwo(pass * AreaOf(screen))) {}
    if (count > Most) JoinTwo(AreaOf(screen));
    if (AreaOf(parts[0]) >= AreaOf(screen)) AddAll();
}

void ChangedParts::Add(const ChangedParts& others) {
    if (others.all) AddAll();
    else for (const Rect& part : others.Parts()) Add(part);
}

void ChangedParts::AddAll() {
    all = true;
    parts[0] = screen;
    count = 1;
}

// Those two that lose least by it, if that isn't more than `waste`.
bool ChangedParts::JoinTwo(float waste) {
    int first = -1, second = -1;
    for (int a = 0; a < count; ++a)
        for (int b = a + 1; b < count; ++b) {
            const float more = AreaOf(parts[a].With(parts[b])) - AreaOf(parts[a]) - AreaOf(parts[b]);
            if (more > waste) continue;
            waste = more;
            first = a;
            second = b;
        }
    if (first < 0) return false;
    parts[first] = parts[first].With(parts[second]);
    parts[second] = parts[--count];
    return true;
}

} // namespace Engine
