// Pictures painted by code: their sizes, and the rules that others rely on.

#include "effects/art/GardenFruitArt.h"
#include "effects/art/GardenSprites.h"
#include "effects/art/HoneyArt.h"
#include "kit/TexelArt.h"
#include "kit/UiSprites.h"
#include "run/LevelTable.h"

#include <gtest/gtest.h>

#include <map>

namespace Marrowvane {
namespace {

// Asks the painters for pictures and checks their sizes and single texels, reading the texels
// through TexelImage::Of. Besides the looks, the tests hold the painters to rules that callers
// lean on: steps out of range give the nearest picture, the same request gives the same object,
// and a skin's own picture goes before a painted one.
Vec2 SizeOf(Sprite* sprite) { return sprite->PixelRect().Size(); }

TEST(HoneyArt, AGlintRunsOverTheJar) {
    // Drops shrink as the step grows. A step below the range gives the largest, one above it the
    // smallest.
    EXPECT_EQ(SizeOf(HoneyArt::Drop(-3)), (Vec2{9, 9}));
    EXPECT_EQ(SizeOf(HoneyArt::Drop(9)), (Vec2{2, 2}));
    EXPECT_EQ(HoneyArt::DropSize(7), 2);
    EXPECT_EQ(SizeOf(HoneyArt::Ring(3)), (Vec2{29, 29}));
    const Vec2 jar = SizeOf(HoneyArt::Jar());
    // The glint moves along the jar's width and height together. If these added up to 40, there
    // would be 42 / 3 + 1 = 15 frames.
    EXPECT_EQ(float(HoneyArt::GlintFrames()), std::floor((jar.x + jar.y - 4 + 6) / 3) + 1);
    const auto bright = [](int frame) {
        const TexelImage* glint = TexelImage::Of(HoneyArt::Glint(frame));
        return std::count_if(glint->Px.begin(), glint->Px.end(), [](Color32 c) { return c.a > 0; });
    };
    // The first and the last frame are empty, so the glint comes and goes without a jump.
    EXPECT_EQ(bright(0), 0);
    EXPECT_GT(bright(HoneyArt::GlintFrames() / 2), 5);
    EXPECT_EQ(bright(HoneyArt::GlintFrames() - 1), 0);
}

TEST(GardenFruitArt, AnIconHasAllItsLooks) {
    EXPECT_EQ(GardenFruitArt::Get(nullptr), nullptr);
    Texture* texture = Texture::Create(1, 1);
    // One white texel is enough to see the tint of the unripe look in a single colour, and the
    // shape of the rim.
    texture->Pixels()[0] = {255, 255, 255};
    Sprite* icon = Sprite::Create(texture, {0.5f, 0.5f}, 36);
    const GardenFruitArt::Variants* looks = GardenFruitArt::Get(icon);
    // The second request must return the same set, not paint another.
    EXPECT_EQ(GardenFruitArt::Get(icon), looks);
    EXPECT_EQ(TexelImage::Of(looks->unripe)->At(0, 0), Color32(223, 234, 194));
    const TexelImage* rim = TexelImage::Of(looks->rim);
    ASSERT_EQ(rim->W, 3);
    // The rim is one texel wider on each side than the icon. Only the four direct neighbours of
    // the texel are filled; the corners and the middle stay clear.
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) EXPECT_EQ(rim->At(x, y).a > 0, (x + y) % 2 == 1);
}

TEST(GardenFruitArt, GoldenFruitShines) {
    constexpr Color32 shining{0xDE, 0x9C, 0x24}, outline{0x4A, 0x28, 0x08};
    for (const FruitDef& fruit : LevelTable::Shared().Fruits())
        for (Sprite* icon : {fruit.icon.Get(), GardenFruitArt::Small(fruit.icon, 14)}) {
            const TexelImage* golden = TexelImage::Of(GardenFruitArt::Get(icon)->gold);
            std::map<std::uint32_t, int> shades;
            int bright = 0, all = 0;
            for (const Color32 c : golden->Px) {
                // Clear texels and the dark outline say nothing about the shine and are left out
                // of both counts.
                if (c.a == 0 || c == outline) continue;
                // The three channels are packed into one number, so the size of the map is the
                // number of different colours.
                ++all, ++shades[std::uint32_t(c.r) << 16 | std::uint32_t(c.g) << 8 | c.b];
                // Red alone is compared. Of 101 counted texels, at least 51 must reach it.
                bright += c.r >= shining.r;
            }
            EXPECT_GT(bright, all / 2) << fruit.id;
            EXPECT_GE(shades.size(), 3u) << fruit.id << " keeps its shading";
        }
}

TEST(GardenSprites, TheSkinComesFirst) {
    EXPECT_EQ(GardenSprites::Hash(0, 0, 0), 0);
    // Neighbouring steps may share one picture; steps outside the range get the smallest or the
    // largest.
    EXPECT_EQ(GardenSprites::Gleam(4), GardenSprites::Gleam(5));
    EXPECT_EQ(SizeOf(GardenSprites::Gleam(-3)), (Vec2{3, 3}));
    EXPECT_EQ(SizeOf(GardenSprites::Gleam(9)), (Vec2{7, 7}));

    // A skin without pictures makes the painters do the work. Both skins are static because
    // UiSprites is given their address.
    static const UiSkin bare;
    UiSprites::SetSkin(&bare);
    EXPECT_EQ(SizeOf(GardenSprites::SoilField()), (Vec2{120, 159}));
    EXPECT_EQ(SizeOf(GardenSprites::GachaMachine()), (Vec2{40, 36}));
    const TexelImage* ticket = TexelImage::Of(GardenSprites::TicketCrop());
    EXPECT_EQ(ticket->At(5, 3).a, 0);
    EXPECT_EQ(ticket->At(5, 4).a, 255);  // doubled, in the middle of the square
    EXPECT_EQ(ticket->At(5, 28).a, 0);

    static UiSkin drawn;
    drawn.gardenSoil = Sprite::Create(Texture::Create(8, 8), {0.5f, 0.5f}, 100);
    UiSprites::SetSkin(&drawn);
    // The very sprite of the skin must come back, not a painted one or a copy.
    EXPECT_EQ(GardenSprites::SoilField(), drawn.gardenSoil);
    // Lets go of the test's skin, or later tests would get its pictures.
    UiSprites::ResetStatics();
}

} // namespace
} // namespace Marrowvane
