#include "relics/RelicIcons.h"

#include "engine/core/Assets.h"
#include "progression/RelicCatalog.h"

#include <map>
#include <optional>

namespace Marrowvane {
namespace {

// Relics with colours of their own, by name; the others have those of their shape.
struct OwnInks {
    std::string_view id;
    Color base;
    std::optional<Color> accent{};
};
constexpr OwnInks Own[] = {
    {"apple_corer", {0.78f, 0.82f, 0.8f}, Color{0.72f, 0.2f, 0.2f}},
    {"bamboo_skewer", {0.88f, 0.78f, 0.5f}, Color{0.46f, 0.52f, 0.24f}}, {"bent_nail", {0.58f, 0.56f, 0.54f}},
    {"birdseed_bell", {0.9f, 0.78f, 0.4f}}, {"bottle_cap", {0.86f, 0.3f, 0.26f}}, {"brass_funnel", {0.88f, 0.72f, 0.36f}},
    {"brass_trowel", {0.86f, 0.7f, 0.32f}}, {"butter_knife", {0.96f, 0.92f, 0.72f}},
    {"chef_sharpener", {0.88f, 0.9f, 0.96f}, Color{0.78f, 0.18f, 0.18f}},
    {"chipped_cup", {0.9f, 0.88f, 0.82f}, Color{0.44f, 0.56f, 0.72f}},
    {"clay_shard", {0.76f, 0.46f, 0.32f}, Color{0.42f, 0.24f, 0.16f}}, {"clover", {0.32f, 0.82f, 0.36f}},
    {"copper_ladle", {0.86f, 0.52f, 0.28f}}, {"cork", {0.8f, 0.62f, 0.42f}}, {"creased_ticket", {0.86f, 0.82f, 0.7f}},
    {"crystal_jar", {0.68f, 0.92f, 1}}, {"dew_bottle", {0.7f, 0.92f, 0.98f}}, {"double_print", {0.72f, 0.92f, 1}},
    {"double_yolk", {0.98f, 0.9f, 0.78f}}, {"duck_timer", {1, 0.86f, 0.3f}},
    {"dull_whetstone", {0.62f, 0.62f, 0.64f}, Color{0.42f, 0.27f, 0.15f}}, {"egg_carton", {0.66f, 0.62f, 0.56f}},
    {"eternal_pot", {0.64f, 0.42f, 0.92f}, Color{0.3f, 0.18f, 0.42f}}, {"fairy_can", {0.38f, 0.9f, 0.8f}},
    {"foil_wrapper", {0.82f, 0.84f, 0.88f}}, {"frost_lens", {0.74f, 0.92f, 1}}, {"gilded_foil", {1, 0.86f, 0.46f}},
    {"gold_tooth", {1, 0.84f, 0.42f}}, {"golden_dice", {1, 0.8f, 0.22f}},
    {"golden_ticket", {1, 0.78f, 0.2f}, Color{0.52f, 0.32f, 0.06f}},
    {"grandma_jar", {0.84f, 0.24f, 0.36f}, Color{0.96f, 0.9f, 0.8f}}, {"greenhouse_frame", {0.62f, 0.86f, 0.72f}},
    {"greenhouse_glass", {0.56f, 0.96f, 0.8f}}, {"honey_spoon", {1, 0.74f, 0.22f}}, {"honeycomb", {0.96f, 0.58f, 0.12f}},
    {"iron_whetstone", {0.55f, 0.63f, 0.78f}, Color{0.22f, 0.22f, 0.26f}}, {"last_cherry", {0.9f, 0.16f, 0.26f}},
    {"lucky_stub", {1, 0.86f, 0.42f}}, {"map_piece", {0.92f, 0.8f, 0.58f}},
    {"master_blade", {1, 0.88f, 0.55f}, Color{0.2f, 0.13f, 0.22f}}, {"old_watering_can", {0.45f, 0.66f, 0.42f}},
    {"piggy_bank", {1, 0.62f, 0.7f}}, {"queen_comb", {1, 0.66f, 0.18f}}, {"rainbow_seed", {0.98f, 0.55f, 0.95f}},
    {"rubber_band", {0.98f, 0.82f, 0.36f}}, {"seed_pouch", {0.72f, 0.54f, 0.32f}}, {"side_plate", {0.8f, 0.88f, 0.96f}},
    {"silk_glove", {0.96f, 0.8f, 0.86f}}, {"silver_spoon", {0.8f, 0.88f, 1}},
    {"smith_axe", {0.9f, 0.62f, 0.3f}, Color{0.26f, 0.18f, 0.14f}}, {"star_crumb", {1, 0.9f, 0.56f}},
    {"steel_cleaver", {0.74f, 0.78f, 0.84f}, Color{0.2f, 0.18f, 0.2f}}, {"sugar_cube", {0.97f, 0.95f, 0.9f}},
    {"sugar_tower", {1, 0.78f, 0.88f}}, {"sun_lamp", {1, 0.94f, 0.58f}},
    {"surgeon_grip", {0.62f, 0.84f, 0.92f}, Color{0.18f, 0.24f, 0.3f}}, {"tea_strainer", {0.8f, 0.86f, 0.8f}},
    {"toothpick", {0.93f, 0.8f, 0.56f}, Color{0.62f, 0.45f, 0.25f}}, {"torn_jackpot", {1, 0.62f, 0.62f}},
    {"twin_stem", {0.7f, 0.9f, 0.3f}}, {"wax_stub", {0.98f, 0.94f, 0.82f}}, {"wooden_dice", {0.78f, 0.55f, 0.32f}},
};
static_assert(std::ranges::is_sorted(Own, {}, &OwnInks::id));

Color32 Paint(RelicGlyphs::Code code, const RelicGlyphs::Inks& inks) {
    const Color base = inks.base;
    const auto towards = [&base](Color other, float t) { return Color32(Lerp(base, other, t).WithAlpha(1)); };
    switch (code) {
        case RelicGlyphs::Empty: return {0, 0, 0, 0};
        case RelicGlyphs::Base: return base;
        case RelicGlyphs::Shade: return towards(Color::Black(), 0.34f);
        case RelicGlyphs::Light: return towards(Color::White(), 0.42f);
        case RelicGlyphs::Detail: return towards(Color::Black(), 0.66f);
        case RelicGlyphs::Accent: return inks.accent;
        case RelicGlyphs::Spec: return towards(Color::White(), 0.85f);
        case RelicGlyphs::Outline: return Color32(Lerp(Lerp(base, Color::Black(), 0.8f), {0.05f, 0.04f, 0.05f}, 0.6f).WithAlpha(1));
    }
    return {};
}

Sprite* Bake(const RelicDef& relic, bool silhouette) {
    const RelicGlyphs::Grid& codes = RelicGlyphs::Of(relic.icon);
    const RelicGlyphs::Inks inks = RelicIcons::Palette(relic);
    std::array<Color32, RelicGlyphs::Size * RelicGlyphs::Size> rows;
    std::ranges::transform(codes, rows.begin(), [&](RelicGlyphs::Code code) {
        return silhouette && code != RelicGlyphs::Empty ? Color32(0, 0, 0) : Paint(code, inks);
    });
    Texture* texture = Texture::Create(RelicGlyphs::Size, RelicGlyphs::Size);
    texture->name = "RelicIcon_" + relic.id + (silhouette ? "_silhouette" : "");
    texture->UploadTopFirst(rows);
    return Sprite::Create(texture, {0.5f, 0.5f}, RelicGlyphs::Size);
}

Sprite* Drawn(const RelicDef& relic) { return relic.id.empty() ? nullptr : Assets::Load<Sprite>("Relics/Icons/" + relic.id); }

// None when nobody can read the picture.
Sprite* Blackened(const Sprite& art) {
    const Texture* from = art.GetTexture();
    if (!from || !from->Readable()) return nullptr;
    const Rect& area = art.PixelRect();
    const int left = RoundToInt(area.x), bottom = RoundToInt(area.y), width = RoundToInt(area.width), height = RoundToInt(area.height);
    Texture* texture = Texture::Create(width, height, TextureFormat::Rgba8, from->filter);
    texture->name = from->name + "_silhouette";
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) texture->Pixels()[std::size_t(y * width + x)] = {0, 0, 0, from->Pixel(left + x, bottom + y).a};
    texture->Apply();
    return Sprite::Create(texture, {0.5f, 0.5f}, art.PixelsPerUnit());
}

using Kept = std::map<std::string, Ref<Sprite>, std::less<>>;

template <class Make> Sprite* Once(Kept& kept, const RelicDef* relic, Make make) {
    if (!relic) return nullptr;
    Ref<Sprite>& sprite = kept[relic->id];
    if (!sprite) sprite = make(*relic);
    return sprite;
}

} // namespace

Sprite* RelicIcons::Get(const RelicDef* relic) {
    static Kept kept;
    return Once(kept, relic, [](const RelicDef& of) {
        Sprite* drawn = Drawn(of);
        return drawn ? drawn : Bake(of, false);
    });
}

Sprite* RelicIcons::Silhouette(const RelicDef* relic) {
    static Kept kept;
    return Once(kept, relic, [](const RelicDef& of) {
        const Sprite* drawn = Drawn(of);
        Sprite* black = drawn ? Blackened(*drawn) : nullptr;
        return black ? black : Bake(of, true);
    });
}

RelicGlyphs::Inks RelicIcons::Palette(const RelicDef& relic) {
    RelicGlyphs::Inks inks = RelicGlyphs::InksOf(relic.icon);
    if (const auto* own = std::ranges::lower_bound(Own, relic.id, {}, &OwnInks::id); own != std::end(Own) && own->id == relic.id) {
        inks.base = own->base;
        if (own->accent) inks.accent = *own->accent;
    }
    return inks;
}

} // namespace Marrowvane
