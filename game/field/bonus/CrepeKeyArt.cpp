#include "bonus/CrepeKeyArt.h"

#include "bonus/CrepeColors.h"

#include <unordered_map>

namespace Marrowvane {

namespace {

constexpr Color32 Cream = CrepeColors::Cream, Light = CrepeColors::Light, Shade = CrepeColors::Shade, LayerLine{255, 236, 226},
    Berry{250, 190, 202}, BerryLight{255, 224, 232}, BerryDark{232, 140, 162};
constexpr int ShineSteps = 24;
constexpr float Nothing = -1, Outline = 0.16f, Dark = 0.3f;

float LightAt(const TexelImage& fork, int x, int y) {
    if (x < 0 || y < 0 || x >= fork.W || y >= fork.H) return Nothing;
    const Color32 c = fork.At(x, y);
    return c.a < 128 ? Nothing : Luminance(c) / 255;
}

// Lit from the left, and the dark parts in layers.
Color32 Baked(float luminance, int row, bool fromTop, bool leftEdge, bool rightEdge) {
    if (fromTop) return rightEdge ? Cream : Light;
    if (luminance >= Dark) return leftEdge ? Light : rightEdge ? Shade : Cream;
    if (row % 3 == 2) return leftEdge ? Light : rightEdge ? Shade : LayerLine;
    return leftEdge ? BerryLight : rightEdge ? BerryDark : Berry;
}

CrepeKeyArt::Key Bake(const TexelImage& fork, int scale, float shine, Color32 syrup, bool calm) {
    const int width = fork.W * scale, height = fork.H * scale;
    CrepeKeyArt::Key key{TexelImage(width, height), {float(width) / 2, float(height)}};
    const auto luminance = [&](int x, int y) { return LightAt(fork, FloorToInt(float(x) / float(scale)), y / scale); };
    int lowest = 0;
    for (int y = 0; y < fork.H; ++y)
        for (int x = 0; x < fork.W; ++x)
            if (LightAt(fork, x, y) >= Outline) lowest = y;

    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float here = luminance(x, y);
            if (here < Outline) continue;
            const bool left = luminance(x - 1, y) >= Outline, right = luminance(x + 1, y) >= Outline;
            Color32 c = y / scale == lowest ? syrup : Baked(here, y, y / scale < 2, right && !left, left && !right);
            if (shine >= 0 && std::abs(float(x + y) / float(width + height) - shine) < 0.06f) c = TexelArt::Mix(c, CrepeColors::White, calm ? 0.35f : 0.8f);
            key.image.At(x, y) = c;
        }
    key.image = key.image.WithOutline(CrepeColors::Ink).WithOutline(CrepeColors::White);
    key.anchor += {2, 2};  // each outline moves it by one
    return key;
}

} // namespace

const CrepeKeyArt::Key* CrepeKeyArt::Get(Sprite* fork, int scale, float shine, int syrup, bool calm) {
    static std::unordered_map<std::int64_t, Key> cache;
    const TexelImage* source = TexelImage::Of(fork);
    if (!source) return nullptr;
    const int step = shine >= 0 ? RoundToInt(shine * ShineSteps) : -1, tip = Mod(syrup, int(CrepeColors::Syrups.size()));
    const std::int64_t id = std::int64_t(calm) | std::int64_t(tip) << 1 | std::int64_t(step + 2) << 4 | std::int64_t(scale) << 12 | fork->Id() << 20;
    auto found = cache.find(id);
    if (found == cache.end()) found = cache.emplace(id, Bake(*source, scale, shine, CrepeColors::Syrups[std::size_t(tip)], calm)).first;
    return &found->second;
}

} // namespace Marrowvane
