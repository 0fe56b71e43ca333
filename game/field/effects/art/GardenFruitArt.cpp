/*
 * Turns the icon of a fruit into the looks the garden needs: ripe, unripe and golden copies, a
 * silhouette, rims, a juice colour and small versions. Pixels are read as a TexelImage, recoloured
 * or shrunk, and written to new textures whose rows run the other way, hence the flips. Pixels
 * darker than OutlineLight are taken for the icon's outline and handled apart from the flesh.
 * Results are remembered by the icon's id, so a later change to the picture under the same id does
 * not show.
 */
#include "effects/art/GardenFruitArt.h"

#include "effects/art/FxBaking.h"
#include "kit/TexelArt.h"

#include <map>

namespace Marrowvane {
namespace {

// From dark to light. The first tone is kept for the outline, the other four are shared out by
// rank.
constexpr Color32 GoldRamp[] = {{0x4A, 0x28, 0x08}, {0x96, 0x5C, 0x0E}, {0xDE, 0x9C, 0x24}, {0xFF, 0xD6, 0x5C}, {0xFF, 0xF6, 0xC4}};
constexpr Color32 Outline{0x2A, 0x14, 0x20};
// On the scale of 0 to 255. The Outline colour above lies below it too, as its strongest channel
// is 42.
constexpr float OutlineLight = 45;  // of any icon, at most
constexpr Color32 RimInk{0xFF, 0xF3, 0xC4, 235}, RimGoldInk{0xFF, 0xFA, 0xDC, 245};

int Channel(float v) { return Clamp(RoundToInt(v), 0, 255); }

// Paler, flatter, and towards the green of a leaf.
Color32 Unripe(Color32 c) {
    // Brightness is squeezed as well as lifted: 100 becomes 120, while 200 becomes 190. The max
    // avoids a division by zero on black.
    const float light = Luminance(c), flat = 0.7f * light + 50, gain = flat / std::max(light, 1.f);
    const auto channel = [&](float v, float leaf) {
        const float pale = (light + (v - light) * 0.4f) * gain;
        // The leaf colour is scaled to the pixel's new brightness before 40 percent of it is mixed
        // in, so shading survives. A grey of 100 ends as 117, 123, 102.
        return Channel(pale + (flat * leaf / 196 - pale) * 0.4f);
    };
    return {channel(c.r, 184), channel(c.g, 207), channel(c.b, 122), c.a};
}
Color32 Dull(Color32 c) {
    // The same squeeze of brightness as in Unripe but without the leaf, so that unripe gold stays
    // yellowish instead of turning green.
    const float light = Luminance(c), gain = (0.7f * light + 50) / std::max(light, 1.f);
    const auto channel = [&](float v) { return Channel((light + (v - light) * 0.45f) * gain); };
    return {channel(c.r), channel(c.g), channel(c.b), c.a};
}

GardenFruitArt::Variants Paint(const Sprite& icon, const TexelImage& picture) {
    const auto make = [&](const char* suffix, int border, auto colorAt) {
        // colorAt gets coordinates of the picture, which leave its range in the border: with a
        // height of 10 and a border of 1, the rows run from 10 down to -1.
        Texture* texture = FxBaking::Paint(picture.W + 2 * border, picture.H + 2 * border,
                                           [&](int x, int y) { return colorAt(x - border, picture.H - 1 - (y - border)); });
        Sprite* sprite = Sprite::Create(texture, {0.5f, 0.5f}, icon.PixelsPerUnit());
        sprite->name = icon.name + suffix;
        return sprite;
    };
    std::vector<float> lights;  // within the outline
    float sum[3] = {};
    int solid = 0;
    for (const Color32 c : picture.Px) {
        if (c.a == 0) continue;
        if (Luminance(c) >= OutlineLight) lights.push_back(Luminance(c));
        // Faint pixels at the edges stay out of the average that becomes the juice.
        if (c.a > 200) {
            sum[0] += c.r;
            sum[1] += c.g;
            sum[2] += c.b;
            ++solid;
        }
    }
    // The search by equal_range in golden needs the lights in order.
    std::ranges::sort(lights);
    // By its rank among the fruit's own lights: dark ones shine as well.
    const auto golden = [&](Color32 c) {
        if (Luminance(c) < OutlineLight) return GoldRamp[0].WithAlpha(c.a);
        const auto same = std::ranges::equal_range(lights, Luminance(c));
        // The middle of the first and last place among equal lights, so a fruit of one flat colour
        // ranks 0.5 and not at an end of the ramp. The list cannot be empty here, because the
        // pixel asked about is itself in it.
        const float rank = float(same.begin() - lights.begin() + same.end() - lights.begin()) / 2 / float(lights.size());
        return GoldRamp[1 + CountReached(rank, {0.2f, 0.6f, 0.88f})].WithAlpha(c.a);
    };
    const auto each = [&](const char* suffix, auto change) {
        return make(suffix, 0, [&](int x, int y) { return picture.At(x, y).a == 0 ? Color32() : change(picture.At(x, y)); });
    };
    const auto rim = [&](const char* suffix, Color32 ink) {
        const auto on = [&](int x, int y) { return x >= 0 && y >= 0 && x < picture.W && y < picture.H && picture.At(x, y).a != 0; };
        // Only the four direct neighbours count, so the rim stays thin and open at outer corners.
        // The border of one pixel gives it room where the fruit touches the edge of its icon.
        return make(suffix, 1, [&](int x, int y) { return !on(x, y) && (on(x - 1, y) || on(x + 1, y) || on(x, y - 1) || on(x, y + 1)) ? ink : Color32(); });
    };

    GardenFruitArt::Variants made;
    made.ripe = each("_ripe", [](Color32 c) { return c; });
    // Keeps the icon's own outline. Plain gold goes without this, as golden has a tone for the
    // outline.
    const auto inside = [](auto change) { return [=](Color32 c) { return Luminance(c) < OutlineLight ? c : change(c); }; };
    made.unripe = each("_unripe", inside(Unripe));
    made.gold = each("_gold", golden);
    made.goldUnripe = each("_goldUnripe", inside([&](Color32 c) { return Dull(golden(c)); }));
    made.white = each("_white", [](Color32 c) { return Color32(255, 255, 255, c.a); });
    made.rim = rim("_rim", RimInk);
    made.rimGold = rim("_rimGold", RimGoldInk);
    if (solid > 0) {
        const float r = sum[0] / float(solid), g = sum[1] / float(solid), b = sum[2] / float(solid), light = Luminance(Color{r, g, b});
        // Averaging dulls a colour, so each channel is pushed away from grey: with a light of 120,
        // a mean red of 180 becomes 216. If no pixel is solid enough, the default juice stays.
        const auto stronger = [&](float v) { return Channel(light + (v - light) * 1.6f); };
        made.juice = Color32(stronger(r), stronger(g), stronger(b));
    }
    return made;
}

// Each new pixel takes the colour that covers most of its place; the old outline counts for nothing.
TexelImage Shrink(const TexelImage& from, int pixels) {
    // The longer side gets the wanted number of pixels: 32 by 20 at 12 has a step of 2.67 and
    // becomes 12 by 8. Taking off 0.01 keeps a rounding error from adding an empty row or column.
    const float step = float(std::max(from.W, from.H)) / float(pixels);
    TexelImage to(CeilToInt(float(from.W) / step - 0.01f), CeilToInt(float(from.H) / step - 0.01f));
    for (int y = 0; y < to.H; ++y)
        for (int x = 0; x < to.W; ++x) {
            std::vector<std::pair<Color32, float>> shares;
            float covered = 0;
            const float left = float(x) * step, top = float(y) * step;
            for (int fromY = int(top); fromY < std::min(from.H, CeilToInt(top + step)); ++fromY)
                for (int fromX = int(left); fromX < std::min(from.W, CeilToInt(left + step)); ++fromX) {
                    const Color32 c = from.At(fromX, fromY);
                    if (c.a == 0 || Luminance(c) < OutlineLight) continue;
                    // The area of the old pixel that lies within the new one. With a step of 2.5,
                    // the second column spans 2.5 to 5, so old column 2 counts for half its width.
                    const float share = (std::min(float(fromX + 1), left + step) - std::max(float(fromX), left))
                                        * (std::min(float(fromY + 1), top + step) - std::max(float(fromY), top));
                    covered += share;
                    const auto same = std::find_if(shares.begin(), shares.end(), [&](const auto& other) { return other.first == c; });
                    const float weight = share * (1 + std::abs(Luminance(c) - 120) / 480);  // lights and shadows make the shape
                    if (same == shares.end()) shares.push_back({c, weight});
                    else same->second += weight;
                }
            // Coverage is summed without the extra weight, so light and shadow sway the colour but
            // not the silhouette. Less than half covered stays transparent.
            if (covered >= step * step / 2) {
                to.At(x, y) = std::max_element(shares.begin(), shares.end(), [](const auto& a, const auto& b) { return a.second < b.second; })->first;
            }
        }
    return to;
}

} // namespace

Sprite* GardenFruitArt::Small(Sprite* icon, int pixels) {
    static std::map<std::pair<std::int64_t, int>, Ref<Sprite>> known;
    const TexelImage* picture = TexelImage::Of(icon);
    if (!picture || pixels < 1) return nullptr;
    return FxBaking::Kept(known[{icon->Id(), pixels}], [&] {
        // The outline is added after shrinking, so it is not thinned or blurred with the rest.
        const TexelImage small = Shrink(*picture, pixels).WithOutline(Outline);
        Sprite* sprite = Sprite::Create(FxBaking::Paint(small.W, small.H, [&](int x, int y) { return small.At(x, small.H - 1 - y); }),
                                        {0.5f, 0.5f}, icon->PixelsPerUnit());
        sprite->name = icon->name + std::to_string(pixels);
        return sprite;
    });
}

const GardenFruitArt::Variants* GardenFruitArt::Get(Sprite* icon) {
    if (!icon) return nullptr;
    static std::map<std::int64_t, Variants> known;
    // The entry is made even if the picture cannot be read; it then holds no sprites and the
    // default juice, and is not tried again. Callers may hold on to the pointer, since entries of
    // a std::map do not move.
    const auto [at, fresh] = known.try_emplace(icon->Id());
    if (fresh)
        if (const TexelImage* picture = TexelImage::Of(icon)) at->second = Paint(*icon, *picture);
    return &at->second;
}

} // namespace Marrowvane
