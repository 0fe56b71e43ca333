/*
 * Draws fruit in each style and compares the pictures pixel by pixel. The Surfaces tests run once
 * per style number, which also picks the fruit from Looks; each sets the picture's size, grows its
 * levels, stamps or kills, and takes pictures between the steps. The TexelTarget tests compare no
 * pixels: they change what the surface must do and ask after a frame whether the texel pass is in
 * use. The static TexelPass::Unavailable forces direct drawing when it is true.
 */
#include "engine/core/Enum.h"
#include "tests/surfaces/FruitField.h"

namespace Marrowvane {
namespace {

// By the styles' numbers, each with a fruit that tells it well.
constexpr const char* Looks[SurfaceStyleCount] = {
    "raw strawberry", "tanghulu strawberry", "frozen watermelon", "glass pomegranate", "wax banana", "gilded orange", "pixel watermelon", "stone durian",
    "food apple", "crystal dragonfruit", "cosmic pineapple", "jelly grape", "nacre grape", "soda kiwi", "stained apple", "lava strawberry", "popit kiwi",
    "knit strawberry", "crepe banana"};

class Surfaces : public FruitField, public testing::WithParamInterface<int> {
protected:
    // Hides the base's Look rather than overriding it, so the tests of TexelTarget, which ask
    // about the pass after plain frames, don't get DrawOnlyCaptures.
    void Look(int width, int height, int pixels = 1) {
        FruitField::Look(width, height, pixels);
        Picture::DrawOnlyCaptures(true);
    }
    std::string Name(const char* state) const { return fmt::format("{:02} {} {}", GetParam(), Looks[GetParam()], state); }
};
// The range's end is left out, so the numbers fit Looks. A new style without a row there would
// leave a null pointer at the end of the array.
INSTANTIATE_TEST_SUITE_P(, Surfaces, testing::Range(0, SurfaceStyleCount));

void Land(ErosionMask& mask, int count) {
    // A frame passes at every fourth mark, so a hundred marks fall within 25 frames; the half
    // second afterwards lets them settle.
    for (int i = 0; i < count; ++i) {
        mask.Stamp({Random::Range(-2.f, 2.f), Random::Range(-1.2f, 1.2f)}, 0.002f);
        if (i % 4 == 0) Frame::Step(1.0 / 60);
    }
    for (int i = 0; i < 30; ++i) Frame::Step(1.0 / 60);
}

// With PICTURES=FOLDER this is the sheet of all looks: untouched, after a hundred landings, and torn away.
TEST_P(Surfaces, AreDrawnAtEveryTierAndKeepTheirMarks) {
    Look(200, 130);
    Log::Capture log;
    for (SurfaceTierId tier : {SurfaceTierId::A, SurfaceTierId::B, SurfaceTierId::C}) {
        SurfaceTier::SetOverride(tier);
        Grow({Looks[GetParam()], "raw kiwi"});
        const std::string at(Enum::Name(tier));
        const Shot whole = Take(Name((at + " untouched").c_str()));
        EXPECT_GT(whole.Count(whole.At(0, 0)), 0);
        Land(*mask, 100);
        const Shot dug = Take(Name((at + " dug").c_str()));
        int changed = 0;
        for (std::size_t i = 0; i < dug.pixels.size(); ++i) changed += dug.pixels[i] != whole.pixels[i];
        EXPECT_GT(changed, int(dug.pixels.size()) / 20) << "marks can be seen";
        EXPECT_LT(changed, int(dug.pixels.size()) * 3 / 4) << "and so can the fruit";
        // A fifth of a second is less than a wipe such as Raw's lasts, which is 0.62 seconds, so
        // the picture catches the tear on its way and the kiwi behind it.
        Kill({-1, 0.5f});
        Wait(0.2);
        Take(Name((at + " torn").c_str()));
        DestroyNow(root);
    }
    EXPECT_EQ(log.Count(Log::Level::Error), 0) << (log.lines.empty() ? "" : log.lines[0].text);
}

TEST_P(Surfaces, LookTheSameTexelByTexelAndAtTheScreensResolution) {
    Look(120, 90, 3);
    Grow({Looks[GetParam()], "raw kiwi"});
    Frame::Step(1.0 / 60);
    Land(*mask, 12);
    Kill({0.1f, 0.2f});
    Wait(0.15);
    // One moment, drawn both ways.
    const auto shot = [&](bool texelByTexel) {
        std::vector<Color32> taken;
        TexelPass::Unavailable = !texelByTexel;
        Picture::Capture([&](int, int, std::span<const Color32> pixels) { taken.assign(pixels.begin(), pixels.end()); });
        // A step of zero draws without moving time on, so both pictures show the same wipe and
        // marks. Knit is drawn directly in both cases.
        Frame::Step(0);
        EXPECT_EQ(surface->TexelPassActive(), texelByTexel && SurfaceStyle(GetParam()) != SurfaceStyle::Knit);
        return taken;
    };
    const auto small = shot(true), direct = shot(false);
    int different = 0;  // but for the rounding of shadows
    const auto apart = [](int a, int b) { return std::abs(a - b) > 2; };
    for (std::size_t i = 0; i < small.size(); ++i) different += apart(small[i].r, direct[i].r) || apart(small[i].g, direct[i].g) || apart(small[i].b, direct[i].b);
    EXPECT_EQ(different, 0);
}

// The front is where the rules say it is: what lies beyond is whole, what lies within isn't.
TEST_P(Surfaces, TearExactlyAtTheFront) {
    constexpr int width = 300, height = 200;
    Look(width, height);
    Grow({Looks[GetParam()], "raw kiwi"});
    Frame::Step(1.0 / 60);
    const Shot whole = Take();
    const Vec2 origin{-2, 0};
    Kill(origin);
    while (surface->WipeRindRadius() < 2.5f) Frame::Step(1.0 / 240);
    // The picture shows the front after the frame's own step.
    const Shot torn = Take(Name("front"));
    const float radius = surface->WipeRindRadius();
    int within = 0, withinTorn = 0, beyond = 0, beyondTorn = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // 36 pixels make one unit, measured from the middle of the picture to the middle of a
            // pixel. The bands of 0.045 on both sides of the front are thus about 1.6 pixels
            // thick.
            const Vec2 at{(float(x) + 0.5f - width / 2) / 36, (float(y) + 0.5f - height / 2) / 36};
            const float past = radius - Distance(at, origin);
            const bool changed = torn.At(x, y) != whole.At(x, y);
            if (past > 0 && past < 0.045f) ++within, withinTorn += changed;
            if (past < 0 && past > -0.045f) ++beyond, beyondTorn += changed;
        }
    ASSERT_GT(within, 100);
    EXPECT_GT(withinTorn, within * 7 / 10);
    // Cracks and shadows run ahead of some fronts.
    EXPECT_LT(beyondTorn, beyond * (SurfaceStyle(GetParam()) == SurfaceStyle::Cosmic ? 11 : 4) / 10);
}

// --- The small picture behind the large one ---

class TexelTarget : public FruitField {};

TEST_F(TexelTarget, OnlyGrowsAndStandsBackWhereSurfacesBend) {
    Look(640, 360, 3);
    Grow({"raw apple", "knit apple", "jelly apple"});
    const auto active = [&] { Frame::Step(1.0 / 60); return surface->TexelPassActive(); };
    EXPECT_TRUE(active());
    surface->SetPinch({}, 0.5f, 3);
    EXPECT_FALSE(active());
    surface->SetPinch({}, 0, 3);
    EXPECT_TRUE(active());
    // Level 1 is knit, which goes without the pass even at rest.
    level->SetLevel(1);
    EXPECT_FALSE(active());
    level->SetLevel(2);
    EXPECT_TRUE(active());
    // The third knob must be above 0 for a ripple to be taken up.
    SurfaceTier::SetKnob({1, 1, 1, 1});
    surface->PushRipple({}, 1);
    EXPECT_FALSE(active());
}

TEST_F(TexelTarget, GivesUpForGoodWhereNoneCanBeMade) {
    Look(64, 48);
    Grow({"raw apple"});
    Log::Capture log;
    Texture::failTargets = true;
    // The first frame fails, warns and sets Unavailable; the second no longer tries, hence one
    // warning. The flag stays when targets can be made again.
    Frame::Step(1.0 / 60);
    Frame::Step(1.0 / 60);
    Texture::failTargets = false;
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
    Frame::Step(1.0 / 60);
    EXPECT_FALSE(surface->TexelPassActive());
    EXPECT_TRUE(TexelPass::Unavailable);
}

} // namespace
} // namespace Marrowvane
