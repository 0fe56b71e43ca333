/*
 * Turns the palette of the fruit now on the field into the colours its debris takes. Read asks the
 * surface renderer for that palette and hands it to Fill, which stores the plain averages, the
 * juice and two rows of shades ready to show. Of then resolves a name to a stored colour, a fixed
 * one, or one made on the spot by Vivid, Rainbow or Stained. Until a first Fill the stored colours
 * are mere defaults, so the result of Read matters to its caller.
 */
#include "effects/DebrisColors.h"

#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

bool DebrisColors::Read() {
    const SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    if (!renderer) return false;
    const SurfaceRenderer::DebrisPalette palette = renderer->CurrentDebrisPalette();
    // On either early return the colours of the last successful Read stay as they were.
    if (!palette.valid) return false;
    const Color& light = palette.fleshAvgLinear;
    Fill(palette.style, palette.rindRaw, palette.fleshRaw, {light.r, light.g, light.b, light.a}, palette.ramp);
    return true;
}

// The ramp holds the rind in entries 0 to 7 and the flesh in 8 to 15.
void DebrisColors::Fill(SurfaceStyle newStyle, Color newRind, Color newFlesh, Vec4 fleshLight, std::span<const Color, 16> ramp) {
    style = newStyle;
    rind = newRind;
    flesh = newFlesh;
    juice = SurfaceRamps::JuiceOf(fleshLight);
    // The ramp is in linear light, while the shades are stored as sRGB.
    const auto shown = [](Color c) {
        return Color{float(LinearToSrgb(c.r)), float(LinearToSrgb(c.g)), float(LinearToSrgb(c.b))};
    };
    for (std::size_t i = 0; i < 8; ++i) {
        rindShades[i] = shown(ramp[i]);
        fleshShades[i] = shown(ramp[8 + i]);
    }
}

Color DebrisColors::Of(Tint name, float white, float gleam) const {
    // Works by distance from the first name of a row: Rind5 less Rind0 is index 5. The names of a
    // row must therefore stay consecutive in Tint and in the order of their array.
    const auto shade = [&](const auto& shades, Tint first) { return shades[std::size_t(name) - std::size_t(first)]; };
    switch (name) {
        case Tint::None: break;
        case Tint::Rind0: case Tint::Rind1: case Tint::Rind2: case Tint::Rind3:
        case Tint::Rind4: case Tint::Rind5: case Tint::Rind6: case Tint::Rind7: return shade(rindShades, Tint::Rind0);
        case Tint::Flesh0: case Tint::Flesh1: case Tint::Flesh2: case Tint::Flesh3:
        case Tint::Flesh4: case Tint::Flesh5: case Tint::Flesh6: case Tint::Flesh7: return shade(fleshShades, Tint::Flesh0);
        case Tint::Rind: return rind;
        case Tint::Flesh: return flesh;
        case Tint::Juice: return juice;
        case Tint::PaleJuice: return Lerp(juice, White, 0.1f);
        case Tint::GlassRind: return Vivid(rind, 1.2f + 0.25f * white, 1.15f);
        case Tint::JellyRind: return Vivid(rind, 1.35f, 1.12f);
        case Tint::NacreRind: return Vivid(rind, 1.2f, 0.3f);
        case Tint::PaleRind: return Vivid(rind, 1, 1.25f);
        case Tint::BrightFlesh: return Vivid(flesh, 1.2f, 1);
        case Tint::Pane: return Stained(gleam);
        case Tint::Rainbow: return Rainbow(0.3f + 0.12f * white);
        case Tint::PaleRainbow: return Rainbow(0.22f);
        case Tint::White: return White;
        case Tint::Snow: return {0.93f, 0.97f, 1};
        case Tint::Ice: return {0.9f, 0.97f, 1};
        case Tint::Candle: return {1, 0.98f, 0.95f};
        case Tint::Gleam: return {1, 0.95f, 0.75f};
        case Tint::PaleGleam: return {1, 0.95f, 0.8f};
        case Tint::Honey: return Honey;
        case Tint::Nebula: return {0.55f, 0.42f, 1};
        case Tint::StarPink: return Stars[1];
        case Tint::StarBlue: return Stars[2];
        case Tint::Pink: case Tint::Sky: case Tint::Lemon: case Tint::Mint: case Tint::Lilac: return shade(Pastel, Tint::Pink);
    }
    return White;
}

// Names left at None take no place in the mix. A random name such as Rainbow is drawn once here,
// so whoever uses the mix gets that one hue.
DebrisColors::Mix DebrisColors::Of(const Tints& names, float white, float gleam) const {
    Mix mix;
    for (const Tint name : names)
        if (name != Tint::None) mix.colors[mix.count++] = Of(name, white, gleam);
    return mix;
}

// Moves each channel away from the luminance, then brightens. With luminance 0.5, a channel of
// 0.7, saturation 1.2 and gain 1.25 it gives 0.74 and then 0.925. Saturation 0 would give grey.
Color DebrisColors::Vivid(Color c, float saturation, float gain) {
    const float luma = Luminance(c);
    const auto channel = [&](float v) { return Clamp01((luma + (v - luma) * saturation) * gain); };
    return {channel(c.r), channel(c.g), channel(c.b)};
}

// Rotates the colour about the grey axis; 0.57735 is one over the root of three. A grey has equal
// channels and comes back unchanged.
Color DebrisColors::Turned(Color c, float radians) {
    const float middle = (c.r + c.g + c.b) / 3, cosine = std::cos(radians), sine = 0.57735f * std::sin(radians);
    const auto channel = [&](float v, float before, float after) {
        return Clamp01(v * cosine + sine * (before - after) + (1 - cosine) * middle);
    };
    return {channel(c.r, c.b, c.g), channel(c.g, c.r, c.b), channel(c.b, c.g, c.r)};
}

Color DebrisColors::Stained(float gleam) const {
    switch (Random::Range(0, 5)) {
        case 0: return rindShades[3];
        case 1: return rindShades[4];
        // At gleam 0 the angle is 0, so both turned panes equal shade 4.
        case 2: return Turned(rindShades[4], 0.7f * gleam);
        case 3: return Turned(rindShades[4], -0.7f * gleam);
        default: return Lead;
    }
}

} // namespace Marrowvane
