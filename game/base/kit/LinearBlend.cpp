/*
 * Corrects alphas meant for gamma blending so that they look the same in linear blending. While
 * the switch is off, as it is at first, Dark returns its alpha unchanged and Over only clamps it.
 */
#include "kit/LinearBlend.h"

#include "engine/picture/Material.h"

namespace Marrowvane {

namespace {
bool linear = false;
}

bool LinearBlend::Linear() { return linear; }
void LinearBlend::SetLinear(bool value) { linear = value; }
void LinearBlend::ResetStatics() { linear = false; }

float LinearBlend::ToLinear(float x) { return x <= 0.04045f ? x / 12.92f : std::pow((x + 0.055f) / 1.055f, 2.4f); }
float LinearBlend::ToGamma(float x) { return x <= 0.0031308f ? x * 12.92f : 1.055f * std::pow(x, 1 / 2.4f) - 0.055f; }

// In linear space a veil of 0.5 becomes about 0.78.
float LinearBlend::Dark(float a) { return linear ? 1 - std::pow(1 - Clamp01(a), 2.2f) : a; }

float LinearBlend::Over(float a, float fg, float bg) {
    a = Clamp01(a);
    if (!linear) return a;
    const float front = ToLinear(fg), back = ToLinear(bg);
    // Equal luminances would divide by zero, and between them the alpha changes no brightness
    // anyway.
    if (std::abs(front - back) < 0.00001f) return a;
    // Blends in gamma space first, then solves for the alpha that gives the same result in linear
    // space: white over black at 0.5 becomes 0.21.
    return Clamp01((ToLinear(a * fg + (1 - a) * bg) - back) / (front - back));
}

float LinearBlend::FloorLum() {
    static const ShaderId id("_FxFloorLumS");
    const float published = GlobalShaderValues().GetFloat(id);
    return published > 0 ? published : 0.5f;
}

float LinearBlend::Lum(Color32 c) { return Luminance(c) / 255; }

Color32 LinearBlend::OverColor(Color32 c, float bg) { return c.WithAlpha(RoundToInt(Over(c.a / 255.f, Lum(c), bg) * 255)); }
Color32 LinearBlend::DarkColor(Color32 c) { return c.WithAlpha(RoundToInt(Dark(c.a / 255.f) * 255)); }

} // namespace Marrowvane
