#pragma once
#include "engine/picture/Sprite.h"
#include "Engine.h"
#include "title/waves/TitleFruitWaveMath.h"

#include <cstdint>
#include <vector>

namespace Marrowvane {

// A picture that the title's sea is made of, in memory; its first row is the top one. Hit tests ask it for single pixels.
struct TitlePixels {
    int width = 0, height = 0;
    std::vector<Color32> colors;
    Owned<Sprite> sprite;  // made over its part of the texture that it was read from, when somebody shows it
    Rect sourceRect;       // that part

    bool Opaque(int column, int row) const { return At(column, row).a > 0; }
    bool Inside(int column, int row) const { return column >= 0 && row >= 0 && column < width && row < height; }
    const Color32& At(int column, int row) const { return colors[std::size_t(row) * std::size_t(width) + std::size_t(column)]; }
    Color32& At(int column, int row) { return colors[std::size_t(row) * std::size_t(width) + std::size_t(column)]; }
    double Diagonal() const { return std::hypot(width, height); }

    static TitlePixels Empty(int width, int height);
    // Throws when the texture is missing or shows nothing. Cropped: its opaque box.
    static TitlePixels Read(Texture* texture, bool crop);
    TitlePixels Slice(int left, int top, int sliceWidth, int sliceHeight) const;
    // Over a whole texture that it was read from.
    void MakeSprite(Texture* texture, std::string name, Vec2 pivot = {0.5f, 0.5f});
};

// The fruit of one band, painted once: ten loose rows of icons along the surface, the farther the hazier.
struct TitleWaveTile {
    struct Look {
        float light, saturation, fog;
        bool operator==(const Look&) const = default;
    };
    static TitlePixels Bake(const TitleFruitWaveMath::Layer& layer, const Look& look, const TitleFruitWaveMath::Settings& settings,
                            const std::vector<TitlePixels>& icons, std::uint32_t seed);

    static Color32 BackgroundColor(double y);  // of the sky behind a row
    static TitlePixels Tint(const TitlePixels& source, const Look& look, double fogRow);
    static void Stamp(TitlePixels& tile, const TitlePixels& art, int left, int top);  // goes on at the other side
    static Color32 Blend(Color32 source, Color32 destination);
};

} // namespace Marrowvane
