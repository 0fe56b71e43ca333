#include "engine/picture/CanvasDrawing.h"

#include <algorithm>
#include <utility>

namespace Engine {
namespace {

float AreaOf(const Rect& part) { return part.width * part.height; }

// What one leaves of another, if that is a rectangle again.
bool Cut(Rect& part, const Rect& by) {
    float left = part.Left(), right = part.Right(), bottom = part.Bottom(), top = part.Top();
    const bool across = by.Left() <= left && by.Right() >= right, up = by.Bottom() <= bottom && by.Top() >= top;
    if (up && by.Left() <= left) left = by.Right();
    else if (up && by.Right() >= right) right = by.Left();
    else if (across && by.Bottom() <= bottom) bottom = by.Top();
    else if (across && by.Top() >= top) top = by.Bottom();
    else return false;
    part = Rect::FromEdges(left, bottom, right, top);
    return true;
}

} // namespace

void ChangedParts::Add(const Rect& part) {
    // Whole pixels: those whose middle lies inside.
    const auto edge = [](float at, float end) { return std::ceil(std::clamp(at, 0.f, end) - 0.5f); };
    const float left = edge(part.Left(), screen.width), right = edge(part.Right(), screen.width);
    const float bottom = edge(part.Bottom(), screen.height), top = edge(part.Top(), screen.height);
    if (all || left >= right || bottom >= top) return;
    parts[count++] = Rect::FromEdges(left, bottom, right, top);
    constexpr float pass = 0.01f;  // what one more part costs, in screens
    while (JoinTwo(pass * AreaOf(screen))) {}
    if (count > Most) JoinTwo(AreaOf(screen));
    KeepApart();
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

// What is half transparent would be darker where it is painted twice.
void ChangedParts::KeepApart() {
    for (int a = 0; a < count; ++a)
        for (int b = 0; b < a; ++b) {
            if (!parts[a].Overlaps(parts[b]) || Cut(parts[a], parts[b]) || Cut(parts[b], parts[a])) continue;
            parts[b] = parts[a].With(parts[b]);
            parts[a] = parts[--count];
            return KeepApart();
        }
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
