/*
 * Supplies the single small pictures of the effects and the painting helpers behind them. A
 * request looks for a skin's picture where there can be one, then for a kept one, then for a drawn
 * one, and paints from code last. The results are shared by all callers, so they must not be
 * changed or destroyed after use.
 */
#include "effects/art/FxArt.h"

#include "engine/core/Assets.h"
#include "effects/art/FxBaking.h"
#include "kit/UiSprites.h"

namespace Marrowvane {

namespace FxBaking {

Texture* Drawn(std::string_view name) { return Assets::Load<Texture>("Fx/" + std::string(name)); }

Texture* DrawnGrey(std::string_view name, bool fourTones) {
    const Texture* art = Drawn(name);
    if (!art) return nullptr;
    return Paint(art->Width(), art->Height(), [&](int x, int y) {
        const Color32 c = art->Pixel(x, y);
        // Alpha becomes all or nothing here, so soft edges of a drawn picture turn hard.
        if (c.a < 128) return Color32();
        if (!fourTones) return Grey(c.r < 192 ? 170 : 255);
        constexpr int Tones[] = {60, 200, 230, 255};
        // The number of thresholds reached is the index: a red of 170 passes 96 and 160 and gives
        // 230. Only red is read, since the art is taken to be grey.
        return Grey(Tones[CountReached(int(c.r), {96, 160, 224})]);
    });
}

Texture* PaintRows(std::initializer_list<std::string_view> rows, std::initializer_list<Ink> inks) {
    const int height = int(rows.size());
    // The first row sets the width, so there must be one, and no row may be shorter than it.
    return Paint(int(rows.begin()->size()), height, [&](int x, int y) {
        // Paint counts y from the bottom while the rows are written from the top, so y = 0 reads
        // the last row.
        const char letter = rows.begin()[height - 1 - y][std::size_t(x)];
        for (const Ink& ink : inks)
            if (ink.letter == letter) return ink.color;
        return Color32();
    });
}

} // namespace FxBaking

using namespace FxBaking;

namespace {

constexpr Color32 White{255, 255, 255};

Texture* DrawnOr(std::string_view name, Texture* (*paint)()) {
    Texture* drawn = Drawn(name);
    return drawn ? drawn : paint();
}
Sprite* WholeSprite(Texture* texture, Vec2 pivot = {0.5f, 0.5f}) { return Sprite::Create(texture, pivot, FxArt::PixelsPerUnit); }
Texture* Solid(int width, int height) { return Paint(width, height, [](int, int) { return White; }); }

Texture* PaintMine() {
    return PaintRows({".....oo.....", "...ohhboo...", "..ohhbbbbo..", ".obbbbbbbbo.", ".orrrrrrrro.", "oddddddddddo", ".oddddddddo.", "..ooddddoo..", "....oooo...."},
                     {{'o', {0x16, 0x0E, 0x12}}, {'d', {0x2E, 0x1E, 0x1E}}, {'r', {0x3A, 0x2E, 0x36}}, {'b', {0x54, 0x46, 0x50}}, {'h', {0x7E, 0x6E, 0x78}}});
}
Texture* PaintChip() { return PaintRows({".a.", "aba", ".a."}, {{'a', Grey(0xA0)}, {'b', White}}); }
Texture* PaintPunch() { return PaintRows({".w.", "www", ".w."}, {{'w', White}}); }
Texture* PaintSpark() { return Solid(2, 2); }

// A round cloud, lit from the upper left, with a rim of single pixels.
Texture* PaintPuff() {
    return Paint(9, 9, [](int x, int y) {
        const float distance = Distance({float(x), float(y)}, {4, 4});
        // The lit disc is centred up and to the left of the middle, as y grows upwards. Past 3.2
        // only every other texel is set, which breaks up the rim.
        if (distance <= 3.2f) return Grey(Distance({float(x), float(y)}, {3.4f, 4.6f}) <= 3 ? 255 : 210);
        return distance <= 4.3f && (x + y) % 2 == 0 ? Grey(200) : Color32();
    });
}

} // namespace

Sprite* FxArt::Mine() {
    // The skin is asked on each call, before the kept sprite, so a skin that arrives later still
    // takes over.
    if (const UiSkin* skin = UiSprites::Skin(); skin && skin->mine) return skin->mine;
    static Ref<Sprite> kept;
    // The pivot lies 3.5 texels up in the painted 9, the middle of its widest row. A drawn picture
    // gets the same share of its own height.
    return Kept(kept, [] { return WholeSprite(DrawnOr("mine", PaintMine), {0.5f, 3.5f / 9}); });
}
Sprite* FxArt::MineLight() {
    if (const UiSkin* skin = UiSprites::Skin(); skin && skin->mineLight) return skin->mineLight;
    static Ref<Sprite> kept;
    return Kept(kept, [] { return WholeSprite(Solid(2, 1)); });
}
Sprite* FxArt::Dot() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return WholeSprite(Solid(1, 1)); });
}
Sprite* FxArt::UnitSquare() {
    static Ref<Sprite> kept;
    // One pixel to the unit, unlike Dot, which is 1/36 of a unit wide: a scale set on this sprite
    // is its size in the world.
    return Kept(kept, [] { return Sprite::Create(Solid(1, 1), {0.5f, 0.5f}, 1); });
}
Sprite* FxArt::GroundShadow() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return WholeSprite(PaintRows({".aaa.", "aaaaa", ".aaa."}, {{'a', White}})); });
}
Texture* FxArt::Chip() {
    static Ref<Texture> kept;
    return Kept(kept, [] { return DrawnOr("fx_chip", PaintChip); });
}
Texture* FxArt::Spark() {
    static Ref<Texture> kept;
    return Kept(kept, [] { return DrawnOr("fx_spark", PaintSpark); });
}
Texture* FxArt::Puff() {
    static Ref<Texture> kept;
    return Kept(kept, [] { return DrawnOr("fx_puff", PaintPuff); });
}
Texture* FxArt::PunchSmall() {
    static Ref<Texture> kept;
    return Kept(kept, [] { return DrawnOr("fx_punch_S", PaintPunch); });
}

} // namespace Marrowvane
