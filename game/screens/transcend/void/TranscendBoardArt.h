#pragma once

#include "kit/TexelBuffer.h"

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

namespace Engine { class Sprite; }

namespace Marrowvane {

// The pictures of the dust shop. They are those of the jam tree, in the void's tones; each is read once.
struct TranscendBoardArt {
    struct Art {
        int W = 0, H = 0;
        std::vector<std::int8_t> Tones;  // top row first; −1 clear, 0 the darkest, 3 the lightest
    };
    static const Art* Get(std::string_view name);  // none for a missing one
    static Art Reduce(const Sprite& picture);

    // Which of the void's tones an art's tones become.
    using Map = std::array<std::uint8_t, 4>;
    static constexpr Map Lit{1, 2, 3, 3}, Dim{1, 1, 2, 2}, Inv{0, 0, 1, 1};
    static void Draw(TexelBuffer& to, const Art* art, int x, int y, const Map& map);
};

} // namespace Marrowvane
