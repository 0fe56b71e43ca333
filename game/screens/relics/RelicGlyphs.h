#pragma once

#include "Engine.h"

#include <array>
#include <string_view>

namespace Marrowvane {

// The ten shapes that a relic's picture can have. Each is a square of codes, the upper row first; whoever paints it chooses a
// colour for each code.
struct RelicGlyphs {
    static constexpr int Size = 32;
    enum Code : std::uint8_t { Empty, Base, Shade, Light, Detail, Accent, Spec, Outline };
    using Grid = std::array<Code, Size * Size>;

    struct Inks {
        Color base, accent{0.4f, 0.26f, 0.15f};
    };

    static const Grid& Of(std::string_view shape);  // of one that nobody knows: the coin, and a word in the log
    static Inks InksOf(std::string_view shape);
};

} // namespace Marrowvane
