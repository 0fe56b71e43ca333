/*
 * Checks the marks that landings leave on a fruit, from the brushes to the finished mask. The
 * first two tests ask ErosionAtlases and a lone ErosionMask for their figures. Those of Marks play
 * on a whole FruitField, stamp at world positions and read the mask back through At. Several
 * compare drawn frames with undrawn ones: stamps may wait while nobody looks, but the mask has to
 * come out the same.
 */
#include "surfaces/ErosionAtlases.h"
#include "tests/surfaces/FruitField.h"

#include <numeric>

namespace Marrowvane {
namespace {

int Sum(const std::vector<std::uint8_t>& pixels) { return std::accumulate(pixels.begin(), pixels.end(), 0); }

TEST(Brushes, EveryKindIsDrawnWithinItsTile) {
    using Draw = std::vector<std::uint8_t> (*)(std::string_view, int, int);
    struct Kinds { Draw draw; int size; std::vector<const char*> names; };
    for (const Kinds& kinds : {Kinds{ErosionAtlases::TearPixels, 64, {"tear", "chip", "chisel", "peel", "scoop", "soft"}},
                               Kinds{ErosionAtlases::CrackPixels, 128, {"branch", "web", "plate", "ice", "stone", "light", "facet", "scratch", "crease", "ladder"}}})
        for (const char* name : kinds.names) {
            SCOPED_TRACE(name);
            const auto strip = kinds.draw(name, kinds.size, 4), first = kinds.draw(name, kinds.size, 1);
            // Drawn again, the strip must be the same to the byte, so no brush may depend on what
            // was drawn before it.
            EXPECT_EQ(strip, kinds.draw(name, kinds.size, 4));
            for (int tile = 0; tile < 4; ++tile) {
                int ink = 0;
                for (int y = 0; y < kinds.size; ++y)
                    for (int x = 0; x < kinds.size; ++x) {
                        // The tiles lie side by side, so a row of the strip is four tiles wide. At
                        // size 64, the texel at x 3 and y 2 of tile 1 is number 2 * 256 + 64 + 3 =
                        // 579.
                        const auto texel = strip[std::size_t(y * kinds.size * 4 + tile * kinds.size + x)];
                        ink += texel;
                        // The first one is the same whatever is drawn beside it.
                        if (tile == 0) { ASSERT_EQ(texel, first[std::size_t(y * kinds.size + x)]); }
                    }
                // Each tile is summed by itself, as a sum over the whole strip would hide an empty
                // one.
                EXPECT_GT(ink, 1000);
            }
        }
    // An unknown name gives a blank strip, and an unknown style below gives the brush of Raw.
    EXPECT_EQ(Sum(ErosionAtlases::TearPixels("nothing", 16, 2)), 0);
    EXPECT_EQ(Sum(ErosionAtlases::CrackPixels("nothing", 16, 2)), 0);
    EXPECT_EQ(ErosionAtlases::Of(99).brush, ErosionAtlases::Of(SurfaceStyle::Raw).brush);
}

TEST(Landings, AreAsStrongAsTheirShareOfTheFruit) {
    const auto* mask = Node::Create("Mask")->Add<ErosionMask>();
    struct Case { float share, intensity, crack; };
    // Shares are held between 0 and 1, so -1 counts as 0 and 5 as 1. The cracks set in above an
    // intensity of 0.3 and grow with the rest of it: (0.347 - 0.3) / 0.7 = 0.067. Turning the
    // intensity back into a share must give the clamped one.
    for (const Case& each : {Case{-1, 0, 0}, Case{0, 0, 0}, Case{0.0069f, 0.3f, 0}, Case{0.01f, 0.347f, 0.067f}, Case{1, 1, 1}, Case{5, 1, 1}}) {
        SCOPED_TRACE(each.share);
        EXPECT_NEAR(mask->Intensity(each.share), each.intensity, 2e-3);
        EXPECT_NEAR(mask->CrackIntensity(each.share), each.crack, 2e-3);
        EXPECT_NEAR(mask->DamageFractionForIntensity(mask->Intensity(each.share)), Clamp01(each.share), 1e-4);
    }
}

// Starts each test on the strawberry with one frame gone by; the kiwi is there as the next fruit
// for a change of level or a kill.
class Marks : public FruitField {
protected:
    void SetUp() override {
        FruitField::SetUp();
        Look(200, 150);
        Grow({"raw strawberry", "raw kiwi"});
        Frame::Step(1.0 / 60);
    }
    // Red, green, blue of the mask there.
    Color32 At(Vec2 world) const {
        // Both the world and the rows of the mask run upward, so nothing is flipped. The point
        // must lie within WorldRect, as the index isn't checked. Stamps that still wait to be
        // drawn don't show here.
        const Rect area = mask->WorldRect();
        const Texture& texture = *mask->MaskTexture();
        const auto pixels = texture.ReadBack();
        const int x = int((world.x - area.x) / area.width * float(texture.Width())), y = int((world.y - area.y) / area.height * float(texture.Height()));
        return pixels[std::size_t(y * texture.Width() + x)];
    }
};

TEST_F(Marks, DeepenWithEveryLandingAndGlowOnlyWhileFresh) {
    mask->StampRaw({0.5f, 0}, 0.5f, 0, 1);
    Frame::Step(1.0 / 60);
    const Color32 first = At({0.5f, 0});
    // A landing takes its share of what is left: half of 255 is 128, and the second takes half of
    // the rest, which makes 0.75 * 255 = 191 below.
    EXPECT_NEAR(first.r, 128, 2);
    EXPECT_EQ(first.g, 0);
    EXPECT_GT(first.b, 250);
    EXPECT_EQ(At({-1, 0}), Color32(0, 0, 0));
    mask->StampRaw({0.5f, 0}, 0.5f, 0, 1);
    Wait(0.5);
    EXPECT_NEAR(At({0.5f, 0}).r, 191, 2);
    EXPECT_EQ(At({0.5f, 0}).b, 0);

    // A plain change of level, with no wipe, empties the mask at once.
    level->SetLevel(1);
    EXPECT_EQ(At({0.5f, 0}), Color32(0, 0, 0));
}

TEST_F(Marks, OfFramesThatNobodySawAreThereWhenSomeoneLooks) {
    Picture::DrawOnlyCaptures(true);
    for (int i = 0; i < 3; ++i) {
        mask->StampRaw({float(i) - 1, 0.5f}, 0.6f, 0, 1);
        Wait(0.1);
    }
    // No frame was drawn, so the three stamps are still waiting. Take draws one, and then each is
    // there with 0.6 * 255 = 153.
    EXPECT_EQ(At({0, 0.5f}).r, 0);
    Take("unseen");
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(At({float(i) - 1, 0.5f}).r, 153, 2) << i;
    EXPECT_LT(At({-1, 0.5f}).b, At({1, 0.5f}).b);  // the older has faded meanwhile
}

TEST_F(Marks, AreTheSameAfterALongTimeUnseen) {
    std::vector<Color32> masks[2];
    for (const bool seen : {true, false}) {
        mask->Clear();
        // The same seed gives both runs the same 480 stamps, so they differ only in whether their
        // frames are drawn.
        Random::Seed(3);
        Picture::DrawOnlyCaptures(!seen);
        for (int frame = 0; frame < 40; ++frame) {
            for (int i = 0; i < 12; ++i) mask->Stamp({Random::Range(-2.f, 2.f), Random::Range(-1.f, 1.f)}, 0.01f);
            Frame::Step(1.0 / 60);
        }
        EXPECT_GT(At({0, 0}).r, 0) << "they don't all wait until someone looks";
        Picture::DrawOnlyCaptures(false);
        Wait(0.5);  // the glow is gone
        masks[seen] = mask->MaskTexture()->ReadBack();
    }
    EXPECT_TRUE(masks[0] == masks[1]);
}

TEST_F(Marks, AreTheSameAfterAKillThatNobodySaw) {
    std::vector<Color32> masks[2];
    for (const bool seen : {true, false}) {
        // Goes back to the first fruit, which also empties the mask for the second run.
        level->SetLevel(0);
        Random::Seed(3);
        Picture::DrawOnlyCaptures(!seen);
        for (int frame = 0; frame < 80; ++frame) {
            // The marks move right by 0.05 a frame, so frame 10 leaves one at -1.5 and frame 20
            // one at -1. The latter is stamped just before Kill in the same frame and still stays
            // for the next fruit, while the one at -1.5 goes with the old. The 60 frames after the
            // kill are enough for the wipe to end.
            mask->StampRaw({float(frame) / 20 - 2, 0}, 1, 0, 0.2f);
            if (frame == 20) Kill();
            Frame::Step(1.0 / 60);
        }
        EXPECT_FALSE(surface->IsWiping());
        Picture::DrawOnlyCaptures(false);
        Wait(0.5);  // the glow is gone
        EXPECT_EQ(At({-1.5f, 0}).r, 0);
        EXPECT_EQ(At({-1, 0}), Color32(255, 0, 0)) << "the landing that killed";
        masks[seen] = mask->MaskTexture()->ReadBack();
    }
    EXPECT_TRUE(masks[0] == masks[1]);
}

TEST_F(Marks, DugDuringAWipeBelongToTheNextFruit) {
    mask->StampRaw({-1, 0}, 1, 0, 1);
    Frame::Step(1.0 / 60);
    Kill();
    Frame::Step(1.0 / 60);
    mask->StampRaw({1, 0}, 1, 0, 1);
    Wait(0.1);
    // Early in the wipe the mask still holds the mark of the old fruit. Once the wipe is over that
    // mark is gone, and the one dug meanwhile is there at full depth.
    EXPECT_EQ(At({-1, 0}).r, 255);
    Wait(1);
    EXPECT_FALSE(surface->IsWiping());
    EXPECT_EQ(At({-1, 0}).r, 0);
    EXPECT_EQ(At({1, 0}).r, 255);
}

} // namespace
} // namespace Marrowvane
