#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"

#include <array>
#include <span>

namespace Marrowvane {

// A colour by its name.
enum class Tint : std::uint8_t {
    None,
    Rind0, Rind1, Rind2, Rind3, Rind4, Rind5, Rind6, Rind7,  // shades of the fruit, dark to light
    Flesh0, Flesh1, Flesh2, Flesh3, Flesh4, Flesh5, Flesh6, Flesh7,
    Rind, Flesh, Juice, PaleJuice,  // its plain averages
    GlassRind, JellyRind, NacreRind, PaleRind, BrightFlesh,  // and what surfaces make of them
    Pane, Rainbow, PaleRainbow,     // another one each time
    White, Snow, Ice, Candle, Gleam, PaleGleam, Honey, Nebula, StarPink, StarBlue,
    Pink, Sky, Lemon, Mint, Lilac,  // pastels
};

using Tints = std::array<Tint, 5>;  // as many as are named

// The colours in which a fruit breaks: eight shades of its rind and of its flesh, dark to light, and its juice.
struct DebrisColors {
    SurfaceStyle style = SurfaceStyle::Raw;
    Color rind, flesh, juice;  // the plain averages
    std::array<Color, 8> rindShades, fleshShades;

    bool Read();  // from what is on the field now; false when nothing is
    void Fill(SurfaceStyle style, Color rind, Color flesh, Vec4 fleshLight, std::span<const Color, 16> ramp);

    // In a look that shows so much of white and of gleaming, 0 to 1.
    Color Of(Tint name, float white, float gleam) const;
    struct Mix {
        std::array<Color, std::tuple_size_v<Tints>> colors;
        std::size_t count = 0;
        operator std::span<const Color>() const { return std::span(colors).first(count); }
    };
    Mix Of(const Tints& names, float white, float gleam) const;

    static constexpr Color Pastel[] = {
        {1, 0.78f, 0.86f}, {0.78f, 0.9f, 1}, {1, 0.94f, 0.7f}, {0.78f, 0.96f, 0.84f}, {0.9f, 0.82f, 1}};
    static constexpr Color Stars[] = {{1, 1, 1}, {1, 0.72f, 0.9f}, {0.66f, 0.9f, 1}};
    static constexpr Color Honey{1, 0.76f, 0.36f}, Lead{0.98f, 0.74f, 0.3f}, White{1, 1, 1};

    static Color Vivid(Color color, float saturation, float gain);
    static Color Turned(Color color, float radians);  // its hue
    static Color Rainbow(float saturation) { return Color::FromHsv(Random::Value(), saturation, 1); }
    // Of stained glass: two shades, two neighbours in hue, and the lead.
    Color Stained(float gleam) const;
};

} // namespace Marrowvane
