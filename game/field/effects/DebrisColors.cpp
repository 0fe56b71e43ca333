#include "effects/DebrisColors.h"

#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

bool DebrisColors::Read() {
    const SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    if (!renderer) return false;
    const SurfaceRenderer::DebrisPalette palette = renderer->CurrentDebrisPalette();
    if (!palette.valid) return false;
    const Color& light = palette.fleshAvgLinear;
    Fill(palette.style, palette.rindRaw, palette.fleshRaw, {light.r, light.g, light.b, light.a}, palette.ramp);
    return true;
}

void DebrisColors::Fill(SurfaceStyle newStyle, Color newRind, Color newFlesh, Vec4 fleshLight, std::span<const Color, 16> ramp) {
    style = newStyle;
    rind = newRind, flesh = newFlesh;
    juice = SurfaceRamps::JuiceOf(fleshLight);
    const auto shown = [](Color c) { return Color{float(LinearToSrgb(c.r)), float(LinearToSrgb(c.g)), float(LinearToSrgb(c.b))}; };
    for (std::size_t i = 0; i < 8; ++i) R[i] = shown(ramp[i]), F[i] = shown(ramp[8 + i]);
}

Color DebrisColors::Vivid(Color c, float saturation, float gain) {
    const float luma = Luminance(c);
    const auto channel = [&](float v) { return Clamp01((luma + (v - luma) * saturation) * gain); };
    return {channel(c.r), channel(c.g), channel(c.b)};
}

Color DebrisColors::Turned(Color c, float radians) {
    const float middle = (c.r + c.g + c.b) / 3, cosine = std::cos(radians), sine = 0.57735f * std::sin(radians);
    const auto channel = [&](float v, float before, float after) { return Clamp01(v * cosine + sine * (before - after) + (1 - cosine) * middle); };
    return {channel(c.r, c.b, c.g), channel(c.g, c.r, c.b), channel(c.b, c.g, c.r)};
}

Color DebrisColors::Stained(float gleam) const {
    switch (Random::Range(0, 5)) {
        case 0: return R[3];
        case 1: return R[4];
        case 2: return Turned(R[4], 0.7f * gleam);
        case 3: return Turned(R[4], -0.7f * gleam);
        default: return Lead;
    }
}

} // namespace Marrowvane
