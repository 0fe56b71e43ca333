/*
 * Holds the timing of the wipes as plain functions of style, time and size, without any state. A
 * table gives each style its duration and the size of its shards. From these come the radius of
 * the front, the radius of the hole in the under layer, and the speed at which a chain of wipes
 * catches up. Front and hole run on separate curves with their own delays, so whoever changes one
 * has to look at the other.
 */
#include "surfaces/WipeLaws.h"

#include "engine/core/Ease.h"

namespace Marrowvane {
namespace {

struct Law {
    SurfaceStyle style;
    float seconds, shatterCell;
};
using enum SurfaceStyle;
// The style's number is the index into this table, so rows must keep the order of the enum. In the
// hole's radius, shatterCell counts just for styles that shatter.
constexpr Law Laws[] = {
    {Raw, 0.62f, 1.25f},
    {Tanghulu, 1.3f, 1},
    {Frozen, 1.2f, 0.6f},
    {Glass, 1.25f, 0.78f},
    {Wax, 1.3f, 0.95f},
    {Gilded, 0.75f, 1.25f},
    {Pixel, 0.62f, 1.25f},
    {Stone, 1.35f, 1.25f},
    {Food, 0.62f, 1.25f},
    {Crystal, 1.2f, 0.55f},
    {Cosmic, 1.05f, 1.25f},
    {Jelly, 1, 1.25f},
    {Nacre, 0.8f, 1.25f},
    {Soda, 1.1f, 1.25f},
    {Stained, 1.25f, 0.38f},
    {Lava, 1.3f, 0.45f},
    {Popit, 0.85f, 1.25f},
    {Knit, 1, 1.25f},
    {Crepe, 0.45f, 1.25f},
};
static_assert(Enum::InOrder(Laws, &Law::style), "a surface without its row, or in another's place");
// A number outside the enum gets the first or the last row instead of reading past the table.
const Law& Of(SurfaceStyle style) { return Laws[std::clamp(int(style), 0, SurfaceStyleCount - 1)]; }

constexpr float ShatterSpeed = 15;     // units a second
constexpr float ShatterEverywhere = 0.85f;  // seconds; soon after, what the front hasn't reached breaks too
constexpr float UnderHoleSafety = 0.42f;

} // namespace

// Clamped, so callers may pass times from before the start or after the end of a curve.
float WipeLaws::EaseOut(float u) { return Ease::OutQuad(Clamp01(u)); }
float WipeLaws::EaseInOut(float u) { return SmoothStep(0, 1, u); }
float WipeLaws::WipeDurationOf(SurfaceStyle style) { return Of(style).seconds; }
float WipeLaws::ShatterCell(SurfaceStyle style) { return Of(style).shatterCell; }
float WipeLaws::ChainCatchSpeed(float duration, int levels) { return Clamp(duration / (0.1f / float(std::max(levels, 1))), 1.4f, 12.f); }

bool WipeLaws::Shatters(SurfaceStyle style) {
    return style == Tanghulu || style == Frozen || style == Glass || style == Wax || style == Stone || style == Crystal || style == Stained || style == Lava;
}

float WipeLaws::WipeFrontRadius(SurfaceStyle style, float t, float maxRadius) {
    if (t <= 0) return 0;
    // Shards break at a fixed speed in units, not as a share of the radius: after 0.5 seconds the
    // front stands at 0.39 * 15 = 5.85 units. A larger field therefore takes longer to cross.
    if (Shatters(style)) return Clamp((t - 0.11f) * ShatterSpeed, 0.f, maxRadius);
    switch (style) {
        // The times in these cases are shorter than the durations in the table, so the front has
        // reached maxRadius before the wipe ends.
        case SurfaceStyle::Gilded: case SurfaceStyle::Nacre: return maxRadius * EaseOut(t / 0.5f);
        case SurfaceStyle::Pixel: return maxRadius * EaseOut(t / 0.55f);
        case SurfaceStyle::Cosmic: return Clamp((t / 0.9f - 0.03f) * maxRadius, 0.f, maxRadius);
        case SurfaceStyle::Jelly: case SurfaceStyle::Soda: return maxRadius * EaseInOut(t / 0.75f);
        case SurfaceStyle::Knit: return maxRadius * EaseInOut(t / 0.55f);
        case SurfaceStyle::Crepe: return maxRadius * EaseOut(t / 0.32f);
        default: return maxRadius * EaseOut(t / 0.45f);
    }
}

float WipeLaws::WipeFrontRadius(Mode mode, SurfaceStyle style, float t, float maxRadius) {
    if (mode == KillWipe) return WipeFrontRadius(style, t, maxRadius);
    if (mode == DimensionEntry) return t <= 0 ? 0 : maxRadius * EaseOut(t / DimensionEnterSeconds);
    // On the way out the circle shrinks, fast at first: at half the time a quarter of the radius
    // is left.
    const float left = 1 - Clamp01(t / DimensionExitSeconds);
    return t <= 0 ? maxRadius : maxRadius * left * left;
}

// Besides real radii this gives -1, during a dimension's exit and once shards break everywhere.
// For knit it also raises the flag that goes to the shader with the radius.
float WipeLaws::UnderHoleRadius(Mode mode, SurfaceStyle style, float t, float maxRadius, float texel, bool& knit) {
    knit = false;
    if (mode == DimensionExit) return -1;
    if (t < 0) return 0;
    if (mode == DimensionEntry) return maxRadius * EaseOut(t / DimensionEnterSeconds) + 0.06f + UnderHoleSafety;
    // The margins are added once the curve has left 0. Otherwise a hole as wide as the margins
    // would open at the origin during the delay.
    const auto hole = [](float radius, float margin) { return radius > 0 ? radius + margin + UnderHoleSafety : 0; };
    // Glass after 0.5 seconds: 0.44 * 15 = 6.6, plus 1.5 * 0.78 = 1.17 for the shards and 0.42 on
    // top, makes 8.19.
    if (Shatters(style)) return t > ShatterEverywhere ? -1 : hole((t - 0.06f) * ShatterSpeed, 1.5f * ShatterCell(style));
    switch (style) {
        case SurfaceStyle::Gilded: case SurfaceStyle::Nacre: return hole(maxRadius * EaseOut((t - 0.18f) * 2), 0.34f);
        // This curve and the cosmic one have no delay, so their margin is there from time 0.
        case SurfaceStyle::Pixel: return maxRadius * EaseOut(t / 0.55f) + 0.08f + UnderHoleSafety;
        case SurfaceStyle::Cosmic: return (t / 0.9f + 0.14f) * maxRadius + UnderHoleSafety;
        case SurfaceStyle::Jelly: case SurfaceStyle::Soda: return hole(maxRadius * EaseInOut((t - 0.2f) / 0.75f), 0.4f);
        case SurfaceStyle::Knit: knit = true; return hole(maxRadius * EaseInOut((t - 0.12f) / 0.55f), 6 * texel);
        case SurfaceStyle::Crepe: return hole(maxRadius * EaseOut((t - 0.05f) / 0.32f), 0.235f);
        // With a radius of 6.5 at 0.365 seconds, the curve is half through and eased to 0.75:
        // 4.875 + 0.6 + 0.42 = 5.895.
        default: return hole(maxRadius * EaseOut((t - 0.14f) / 0.45f), 0.6f);
    }
}

} // namespace Marrowvane
