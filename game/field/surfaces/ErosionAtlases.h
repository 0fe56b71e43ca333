#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine { class Texture; }

namespace Marrowvane {

// The brushes that tear and crack a fruit's skin: strips of drawn variants, the same in every run, and which of them
// belong to a style.
struct ErosionAtlases {
    static constexpr int TearSize = 64, TearVariants = 4, CrackSize = 128, CrackVariants = 8;

    struct Span { float low, high; };
    // How a surface breaks.
    struct Break {
        std::string_view brush, crack;
        Span crackChance;  // that a landing cracks it, from a weak to a hard one
        Span crackScale;
        float JitterDegrees(float base) const { return brush == "chip" || brush == "chisel" ? 26 : base; }
        bool CrackRotates() const { return crack != "ladder"; }  // a run in a knitted cloth hangs down
    };
    static const Break& Of(int style);
    static const Break& Of(SurfaceStyle style) { return Of(int(style)); }

    // Coverage, one byte a texel, bottom row first: `variants` tiles side by side.
    static std::vector<std::uint8_t> TearPixels(std::string_view kind, int size, int variants);
    static std::vector<std::uint8_t> CrackPixels(std::string_view kind, int size, int variants);
    static Texture* ToTexture(std::span<const std::uint8_t> pixels, int width, int height, std::string name);
};

} // namespace Marrowvane
