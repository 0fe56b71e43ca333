/*
 * Paints the flames around the jam pot into a small texel layer. Build makes the grid, its texture
 * and the image that shows it; Put and PutOver take places in the pot's picture and shift them by
 * the layer's corner. PotFire keeps no pixels: beat and a flame's index pick its shape, and the
 * rows go into the layer it is handed. Painting changes the texels alone, so the texture needs
 * Upload afterwards.
 */
#include "pickups/PotPainting.h"

#include <vector>

namespace Marrowvane {

namespace {

// Edge, body and core of a flame in front of the pot, the top row first; and how high those behind it are.
const std::vector<std::string_view> Flames[] = {
    {" e ", " b ", "ebe", "bcb"},
    {" e ", "eb ", "ebe", "bcb", "bcb"},
    {"  e", " e ", " be", "ebb", "bcb", "bcb"},
    {" e ", " be", "ebe", "bcb", "bcb"},
    {"e  ", " b ", "ebe", "bcb"},
};
constexpr int FlameHeights[] = {2, 3, 4, 3, 2};

} // namespace

void PotLayer::Build(const char* name, Node* parent, int width, int height) {
    texels = TexelGrid(std::max(width, 1), std::max(height, 1));
    texture = Texture::Create(texels.W, texels.H);
    texture->name = name;
    image = Node::CreateRect(name, parent)->Add<RawImage>();
    image->SetTexture(texture);
    image->takesPointers = false;
}

void PotLayer::Put(int x, int y, Color32 c) { texels.Put(x - left, y - top, c); }

void PotLayer::PutOver(int x, int y, Color32 c) {
    x -= left;
    y -= top;
    if (c.a == 0 || !texels.Inside(x, y)) return;
    Color32& below = texels.At(x, y);
    // An opaque colour, or one on an empty texel, replaces what is there; blending with an empty
    // texel would mix in its meaningless colour.
    if (c.a == 255 || below.a == 0) below = c;
    else below = Color32(Lerp(Color(below), Color(c), float(c.a) / 255)).WithAlpha(std::max(below.a, c.a));
}

void PotFire::InFront(PotLayer& layer, std::span<const int> columns, std::span<const int> bottomRow) const {
    const Colors& colors = hot ? Hot : Calm;
    for (int i = 0; i < int(columns.size()); ++i) {
        const int c = columns[std::size_t(i)], base = bottomRow[std::size_t(std::min(c + 1, int(bottomRow.size()) - 1))];
        // The index shifts the phase so that flames do not flicker in step: at beat 0 the first
        // five show shapes 0, 3, 1, 1 and 4.
        const auto& rows = Flames[(beat + 2 * i + i % 3) % 5];
        const int count = int(rows.size()) + taller;
        for (int j = 0; j < count; ++j) {
            const std::string_view row = j < int(rows.size()) ? rows[std::size_t(j)] : "bcb";
            const auto colourOf = [&](char ink) {
                if (ink == 'c') return colors.core;
                if (ink == 'b') return colors.body;
                return j == 0 ? colors.tip : colors.edge;
            };
            // The last row lands one below base: 4 rows with base 20 fill 18 to 21, and taller
            // adds rows at the top end.
            for (int k = 0; k < 3; ++k)
                if (const char ink = row[std::size_t(k)]; ink != ' ') layer.Put(c + k, base + j - count + 2, colourOf(ink));
        }
    }
}

void PotFire::Behind(PotLayer& layer, std::span<const int> columns, std::span<const int> bottomRow) const {
    if (bottomRow.empty()) return;
    const Colors& colors = hot ? Hot : Calm;
    for (int i = 0; i < int(columns.size()); ++i) {
        const int c = Clamp(columns[std::size_t(i)], 0, int(bottomRow.size()) - 1), step = (beat + int(float(i) * 0.37f * 13)) % 5;
        // Odd steps get the uneven row, so heights 2, 3, 4, 3, 2 become 2, 4, 4, 4, 2.
        const int tall = FlameHeights[step] + taller + (uneven ? step % 2 : 0), foot = bottomRow[std::size_t(c)] + 2;
        for (int j = 0; j < tall; ++j) {
            layer.Put(c, foot - j, j == 0 ? colors.core : j == tall - 1 ? colors.edge : colors.body);
            if (j < tall - 2) layer.Put(c + 1, foot - j, j == 0 ? colors.body : colors.edge);
        }
        if (hot && step == 2) layer.Put(c, foot - tall, colors.tip);
    }
}

} // namespace Marrowvane
