#include "bonus/FlipArc.h"

#include "platform/FieldScale.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr float GoldenAngle = 2.3999631f;
constexpr float PlantTilt = 9;     // degrees, either way
constexpr float TravelShare = 0.72f;  // of the range: a spot so far off is far enough
constexpr float FieldInset = 0.3f;    // blade heights

float RandomTilt() { return Random::Range(-PlantTilt, PlantTilt); }

} // namespace

// A curve from the starting height down to the ground, whose top lies near the peak.
float FlipArc::HeightAt(float t) const {
    const float control = std::max(1.05f * startHeight, 2 * peak - 0.5f * startHeight);
    return (1 - t) * (1 - t) * startHeight + 2 * t * (1 - t) * control;
}

float FlipArc::LongestArming() const {
    constexpr float Share = 0.4f;
    return Distance(from + Vec2{0, startHeight}, GroundAt(Share) + Vec2{0, HeightAt(Share)});
}

FlipArc FlipArc::Next(Vec2 ground, float height, float spin, int flips, float bladeHeight) {
    const auto n = float(flips);
    FlipArc arc{ground, PickTarget(ground, Range(flips), FieldInset * bladeHeight), Seconds(flips), height};
    arc.peak = Clamp(2.2f + 0.15f * n, 2.2f, 4.2f) * FieldScale::Value();
    arc.spinFrom = spin;
    const float turns = std::min(12.f, 2 + 0.8f * n) * (Random::Value() < 0.5f ? -360.f : 360.f);
    arc.spinTo = PlantedAngle(spin + turns, RandomTilt());
    return arc;
}

FlipArc FlipArc::Carry(Vec2 ground, float spin, float bladeHeight) {
    const float range = Random::Range(2.5f, 4.5f);
    FlipArc arc{ground, PickTarget(ground, range, FieldInset * bladeHeight), 0.75f, 0, 1.3f * bladeHeight, spin};
    arc.spinTo = PlantedAngle(spin + 720, RandomTilt());
    return arc;
}

Vec2 FlipArc::PickTarget(Vec2 from, float range, float inset) {
    const float start = Random::Value() * 2 * Pi;
    Vec2 best = from;
    float farthest = -1;
    for (int i = 0; i < 12; ++i) {
        const float angle = start + float(i) * GoldenAngle;
        const Vec2 way{std::cos(angle), std::sin(angle)};
        const float reach = std::min(range, EdgeDistance(from, way, PlayfieldBounds::PlayfieldRect, inset));
        if (reach <= farthest) continue;
        farthest = reach;
        best = from + way * reach;
        if (reach >= TravelShare * range) break;
    }
    return best;
}

float FlipArc::EdgeDistance(Vec2 from, Vec2 way, const Rect& field, float inset) {
    float least = std::numeric_limits<float>::max();
    const auto look = [&](float at, float step, float low, float length) {
        if (std::abs(step) <= 1e-4f) return;
        const float margin = std::min(inset, length / 2);
        least = std::min(least, ((step > 0 ? low + length - margin : low + margin) - at) / step);
    };
    look(from.x, way.x, field.x, field.width);
    look(from.y, way.y, field.y, field.height);
    return least == std::numeric_limits<float>::max() ? 0 : std::max(least, 0.f);
}

} // namespace Marrowvane
