/*
 * Dims a colour and weakens its hue in Lab space, blends it towards the background by the fog
 * share, and keeps each result for the next pixel of that colour.
 */
#include "title/waves/Haze.h"

namespace Marrowvane {

Color32 Haze::Encode(SurfaceRamps::Rgb light, int alpha) {
    const auto byte = [](double v) { return Clamp(ToInt(RoundHalfUp(LinearToSrgb(v) * 255)), 0, 255); };
    return {byte(light.r), byte(light.g), byte(light.b), alpha};
}

Color32 Haze::operator()(Color32 color) {
    // The key has no alpha, so pixels that differ only in opacity share an entry and get their own
    // alpha back below.
    const auto [found, fresh] = known.try_emplace(color.WithAlpha(0).Packed());
    if (fresh) {
        const auto own = SurfaceRamps::Lin2Lab(Light(color));
        const auto fade = [&](double from, double to) { return from + (to - from) * fog; };
        found->second = Encode(SurfaceRamps::Lab2Lin({fade(own.L * light, behind.L), fade(own.a * saturation, behind.a), fade(own.b * saturation, behind.b)}));
    }
    return found->second.WithAlpha(color.a);
}

} // namespace Marrowvane
