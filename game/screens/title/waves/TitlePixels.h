#pragma once
#include "engine/picture/Sprite.h"
#include "kit/TexelGrid.h"
#include "title/waves/TitleFruitWaveMath.h"

#include <cstdint>
#include <vector>

namespace Marrowvane {

// A picture that the title's sea is made of, in memory. Hit tests ask it for single pixels.
struct TitlePixels : TexelGrid {
    Owned<Sprite> sprite;  // made over its part of the texture that it was read from, when somebody shows it
    Rect sourceRect;       // that part

    TitlePixels() = default;
    TitlePixels(int width, int height) : TexelGrid(width, height), sourceRect(0, 0, float(width), float(height)) {}

    bool Opaque(int column, int row) const { return At(column, row).a > 0; }
    double Diagonal() const { return std::hypot(W, H); }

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
