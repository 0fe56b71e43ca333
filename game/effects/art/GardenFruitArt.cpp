/*
 * Derives a set of recoloured pictures and a juice colour from the texels of one fruit icon. Get
 * paints the set when an icon is first asked for and hands out the same one afterwards. Paint
 * measures the whole picture first, because the gold ramp needs its darkest and lightest texel,
 * and then builds each variant through one shared helper.
 */
#include "game/effects/art/GardenFruitArt.h"

#include "game/effects/art/FxBaking.h"
#include "game/ui/kit/TexelArt.h"

#include <map>

namespace Marrowvane {
namespace {

constexpr Color32 GoldRamp[] = {{0x4A, 0x28, 0x08}, {0x96, 0x5C, 0x0E}, {0xDE, 0x9C, 0x24}, {0xFF, 0xD6, 0x5C}, {0xFF, 0xF6, 0xC4}};
constexpr Color32 RimInk{0xFF, 0xF3, 0xC4, 235}, RimGoldInk{0xFF, 0xFA, 0xDC, 245};

float Lum(float r, float g, float b) { return 0.2126f * r + 0.7152f * g + 0.0722f * b; }
float Lum(Color32 c) { return Lum(c.r, c.g, c.b); }
int Channel(float v) { return Clamp(RoundToInt(v), 0, 255); }

// Paler, flatter, and towards the green of a leaf.
Color32 Unripe(Color32 c) {
    // Squeezes the lightness: 100 becomes 120 and 200 becomes 190. The floor of 1 keeps black from
    // dividing by zero.
    const float light = Lum(c), flat = 0.7f * light + 50, gain = flat / std::max(light, 1.f);
    const auto channel = [&](float v, float leaf) {
        const float pale = (light + (v - light) * 0.4f) * gain;
        // 196 is the luminance of the leaf colour 184, 207, 122, so this goes two fifths of the
        // way to that green at the same lightness.
        return Channel(pale + (flat * leaf / 196 - pale) * 0.4f);
    };
    return {channel(c.r, 184), channel(c.g, 207), channel(c.b, 122), c.a};
}
Color32 Dull(Color32 c) {
    const float light = Lum(c), gain = (0.7f * light + 50) / std::max(light, 1.f);
    const auto channel = [&](float v) { return Channel((light + (v - light) * 0.45f) * gain); };
    return {channel(c.r), channel(c.g), channel(c.b), c.a};
}

GardenFruitArt::Variants Paint(const Sprite& icon, const TexelImage& picture) {
    const auto make = [&](const char* suffix, int border, auto colorAt) {
        // Rows are flipped: in a picture 10 high without a border, row 0 reads row 9. With a
        // border, colorAt is also asked for places outside the picture and must cope with them.
        Texture* texture = FxBaking::Paint(picture.W + 2 * border, picture.H + 2 * border, [&](int x, int y) { return colorAt(x - border, picture.H - 1 - (y - border)); });
        Sprite* sprite = Sprite::Create(texture, {0.5f, 0.5f}, icon.PixelsPerUnit());
        sprite->name = icon.name + suffix;
        return sprite;
    };
    float darkest = 255, lightest = 0;
    float sum[3] = {};
    int solid = 0;
    for (const Color32 c : picture.Px) {
        if (c.a == 0) continue;
        darkest = std::min(darkest, Lum(c)), lightest = std::max(lightest, Lum(c));
        if (c.a > 200) sum[0] += c.r, sum[1] += c.g, sum[2] += c.b, ++solid;
    }
    // Spreads the icon's own range over the five golds; a texel halfway takes the middle one. The
    // factor stays below 5 so that the lightest lands on index 4.
    const auto golden = [&](Color32 c) { return GoldRamp[std::min(int(Clamp01((Lum(c) - darkest) / std::max(lightest - darkest, 1.f)) * 4.999f), 4)].WithAlpha(c.a); };
    const auto each = [&](const char* suffix, auto change) {
        return make(suffix, 0, [&](int x, int y) { return picture.At(x, y).a == 0 ? Color32() : change(picture.At(x, y)); });
    };
    const auto rim = [&](const char* suffix, Color32 ink) {
        const auto on = [&](int x, int y) { return x >= 0 && y >= 0 && x < picture.W && y < picture.H && picture.At(x, y).a != 0; };
        // Inks only empty texels that share a side with a filled one. The border of 1 leaves room
        // where the fruit touches its edge.
        return make(suffix, 1, [&](int x, int y) { return !on(x, y) && (on(x - 1, y) || on(x + 1, y) || on(x, y - 1) || on(x, y + 1)) ? ink : Color32(); });
    };

    GardenFruitArt::Variants made;
    made.ripe = each("_ripe", [](Color32 c) { return c; });
    made.unripe = each("_unripe", Unripe);
    made.gold = each("_gold", golden);
    made.goldUnripe = each("_goldUnripe", [&](Color32 c) { return Dull(golden(c)); });
    made.white = each("_white", [](Color32 c) { return Color32(255, 255, 255, c.a); });
    made.rim = rim("_rim", RimInk);
    made.rimGold = rim("_rimGold", RimGoldInk);
    if (solid > 0) {
        const float r = sum[0] / float(solid), g = sum[1] / float(solid), b = sum[2] / float(solid), light = Lum(r, g, b);
        const auto stronger = [&](float v) { return Channel(light + (v - light) * 1.6f); };
        made.juice = Color32(stronger(r), stronger(g), stronger(b));
    }
    return made;
}

} // namespace

const GardenFruitArt::Variants* GardenFruitArt::Get(Sprite* icon) {
    if (!icon) return nullptr;
    static std::map<std::int64_t, Variants> known;
    // An icon without texels keeps an empty set and is not tried again. Entries of a map stay in
    // place as others are added, so pointers handed out earlier remain valid.
    const auto [at, fresh] = known.try_emplace(icon->Id());
    if (fresh)
        if (const TexelImage* picture = TexelImage::Of(icon)) at->second = Paint(*icon, *picture);
    return &at->second;
}

} // namespace Marrowvane
