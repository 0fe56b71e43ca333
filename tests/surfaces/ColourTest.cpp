/*
 * Checks how the colours of a surface are worked out and how the shaders hear of the chosen tier.
 * SurfaceRamps::Build turns two colours of a fruit into a ramp of shades, PaletteIndex turns the
 * pixels of a pattern into palette numbers, and ComputeStats sums up a fruit from its textures.
 * The small textures for this come from Drawn. The tier tests work on SurfaceTier and
 * GameSettings, whose state is shared, so what one call sets is still there for the next.
 */
#include "engine/picture/Material.h"
#include "platform/GameSettings.h"
#include "surfaces/SurfaceLooks.h"
#include "surfaces/SurfaceRamps.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

constexpr Vec4 Red{0.7f, 0.05f, 0.06f, 1}, Cream{0.9f, 0.8f, 0.55f, 1};

// Rows run from the top, and all must be as long as the first, which sets the width. A letter
// without an ink throws. The caller owns the texture.
Texture* Drawn(std::vector<std::string> rows, const std::map<char, Color32>& inks) {
    Texture* texture = Texture::Create(int(rows[0].size()), int(rows.size()));
    std::vector<Color32> pixels;
    for (const std::string& row : rows)
        for (char letter : row) pixels.push_back(inks.at(letter));
    texture->UploadTopFirst(pixels);
    return texture;
}

// The channels go in as they are, so the colour has to be linear already, as the ramps are.
double LightnessOf(Color c) { return SurfaceRamps::Lin2Lab({c.r, c.g, c.b}).L; }

TEST(SurfaceColours, EveryStyleHasShadesFromDarkToLightAtEveryTier) {
    for (int style = 0; style < SurfaceStyleCount; ++style)
        for (SurfaceTierId tier : {SurfaceTierId::A, SurfaceTierId::B, SurfaceTierId::C}) {
            SCOPED_TRACE(fmt::format("style {} tier {}", style, int(tier)));
            const auto ramp = SurfaceRamps::Build(Red, Cream, SurfaceStyle(style), tier);
            if (SurfaceStyle(style) == SurfaceStyle::Food) {  // shows the fruit's own colours
                EXPECT_EQ(ramp[0], ramp[15]);
                continue;
            }
            // Shades 0 to 7 and 8 to 15 are two separate runs, so 7 isn't compared with 8. The
            // 1e-3 lets neighbours be equally light.
            for (std::size_t row : {0, 8})
                for (std::size_t i = row; i < row + 7; ++i) EXPECT_LT(LightnessOf(ramp[i]), LightnessOf(ramp[i + 1]) + 1e-3) << i;
        }
}

TEST(SurfaceColours, TiersChangeVividShadesAlone) {
    const auto at = [](SurfaceStyle style, SurfaceTierId tier) { return SurfaceRamps::Build(Red, Cream, style, tier); };
    EXPECT_EQ(at(SurfaceStyle::Raw, SurfaceTierId::A), at(SurfaceStyle::Raw, SurfaceTierId::C));
    const auto gold = at(SurfaceStyle::Gilded, SurfaceTierId::A);
    const SurfaceRamps::Rgb exact = SurfaceRamps::HexLin("#dea03a");
    EXPECT_NEAR(gold[4].r, exact.r, 1e-6);
    // At B the contrast shrinks, and gold keeps more of its colour than wax.
    const auto chroma = [](Color c) { const auto lab = SurfaceRamps::Lin2Lab({c.r, c.g, c.b}); return std::hypot(lab.a, lab.b); };
    // The share of its chroma that shade 3 still has at B, where 1 would be no loss: gold gives up
    // about 5 percent and wax 14.
    const auto kept = [&](SurfaceStyle style) { return chroma(at(style, SurfaceTierId::B)[3]) / chroma(at(style, SurfaceTierId::A)[3]); };
    EXPECT_NEAR(kept(SurfaceStyle::Gilded), 0.951, 0.01);
    EXPECT_NEAR(kept(SurfaceStyle::Wax), 0.86, 0.01);
}

TEST(SurfaceColours, LoseChromaAndNeverLightnessWhereNoScreenCanShowThem) {
    // A chroma of 0.5 is more than a screen can show here. The result has to keep the lightness of
    // 0.7 and the hue of 2.2 radians and give way in chroma alone.
    const auto shown = SurfaceRamps::Lin2Lab(SurfaceRamps::Lch(0.7, 0.5, 2.2));
    EXPECT_NEAR(shown.L, 0.7, 1e-3);
    EXPECT_NEAR(std::atan2(shown.b, shown.a), 2.2, 1e-2);
    EXPECT_LT(std::hypot(shown.a, shown.b), 0.3);
}

TEST(SurfaceColours, APatternIsCountedFromItsCommonestColour) {
    const std::map<char, Color32> inks{{'k', {0, 0, 0}}, {'r', {200, 0, 0}}, {'y', {255, 220, 0}}, {'w', {255, 255, 255}}, {'p', {210, 10, 10}}};
    struct Case { const char* what; std::vector<std::string> rows; std::vector<std::uint8_t> bottomFirst; };
    // The commonest colour gets 8, darker ones count down from it and lighter ones up. In the
    // second case the lower row rryw comes first with 8, 8, 9, 10, and the black at the end of the
    // upper row gets 7. In the third the reddish p is one colour too many and shares the 8 of r.
    for (const Case& each : std::vector<Case>{
             {"one colour", {"rr"}, {8, 8}},
             {"darker and lighter", {"rrrk", "rryw"}, {8, 8, 9, 10, 8, 8, 8, 7}},
             {"a fifth colour goes to its nearest", {"rrrkk", "yywwp"}, {9, 9, 10, 10, 8, 8, 8, 8, 7, 7}},
             {"of two equally common ones, the darker", {"yk"}, {9, 8}}}) {
        SCOPED_TRACE(each.what);
        Owned<Texture> texture = Drawn(each.rows, inks);
        EXPECT_EQ(SurfaceRamps::PaletteIndex(*texture), each.bottomFirst);
    }
}

TEST(SurfaceColours, AFruitIsKnownByItsRindAndTheBrightHalfOfItsFlesh) {
    const std::map<char, Color32> inks{{'k', {0, 0, 0}}, {'g', {128, 128, 128}}, {'w', {255, 255, 255}}};
    Owned<Texture> rind = Drawn({"gg"}, inks), flesh = Drawn({"kkww"}, inks), dark = Drawn({"kkkk"}, inks), locked = Drawn({"ww"}, inks);
    const auto stats = SurfaceLooks::ComputeStats(rind, flesh);
    EXPECT_FLOAT_EQ(stats.rindAvg.r, 128 / 255.f);
    // Only the brighter half of kkww counts, so the average is pure white and not grey.
    EXPECT_EQ(stats.fleshAvg, Color::White());
    EXPECT_EQ(stats.fleshFlatten, 1);
    EXPECT_EQ(SurfaceLooks::ComputeStats(flesh, dark).fleshFlatten, 1);
    EXPECT_EQ(SurfaceLooks::ComputeStats(dark, flesh).fleshFlatten, 0);

    // Pixels that can't be read are told of once, and grey stands in.
    Log::Capture log;
    // Apply(true) gives up the readable pixels, which is how the test gets a texture that can't be
    // read.
    locked->Apply(true);
    // The rind can be read here and still comes out grey, so one unreadable texture is enough to
    // replace both. This call and the next meet the same texture, yet the log may hold only one
    // warning.
    EXPECT_EQ(SurfaceLooks::ComputeStats(rind, locked).rindAvg, Color(0.7f, 0.7f, 0.7f));
    EXPECT_EQ(SurfaceLooks::PaletteIndexFor(locked), nullptr);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
}

// --- Tiers ---

TEST(SurfaceTiers, TellTheShadersWhatThePlayerCanBear) {
    const auto global = [](const char* name) { return GlobalShaderValues().GetVector(name); };
    SurfaceTier::SetOverride(SurfaceTierId::A);
    EXPECT_FLOAT_EQ(global("_SurfTier").z, 0.8f);
    EXPECT_EQ(global("_FxHi").x, 1);
    GameSettings::SetReduceFlashing(true);
    GameSettings::SetMotion(1);
    // Brings the two settings to the shaders: _SurfTier.z falls from 0.8 to 0 and _FxHi.x from 1
    // to 0, although the tier is still A.
    SurfaceTier::Changed();
    EXPECT_EQ(global("_SurfTier").z, 0);
    EXPECT_EQ(global("_FxHi").x, 0);
    EXPECT_EQ(global("_ComfortCalm").x, 1);
    EXPECT_EQ(global("_SurfKnob").z, 0.5f);
    EXPECT_EQ(global("_FxViv").x, 1);
    // An id that is no tier falls back to B. Current returns a reference to a shared tier, so the
    // addresses can be compared.
    SurfaceTier::SetOverride(SurfaceTierId(7));
    EXPECT_EQ(&SurfaceTier::Current(), &SurfaceTier::B);
}

TEST(SurfaceTiers, AnnounceOnlyWhatIsNew) {
    int heard = 0;
    SurfaceTier::OnChanged.Add(nullptr, [&] { ++heard; });
    // Counts the calls that a single change sets off, as heard starts from 0 each time.
    const auto news = [&](auto change) { heard = 0; change(); return heard; };
    EXPECT_EQ(news([] { SurfaceTier::SetKnob({1, 1, 0.5f, 1}); }), 1);
    EXPECT_EQ(news([] { SurfaceTier::SetKnob({1, 1, 0.5f, 1}); }), 0);
    EXPECT_EQ(news([] { SurfaceTier::SetDark(SurfaceTier::Dark()); }), 1);  // it now is an override
    EXPECT_EQ(news([] { SurfaceTier::SetDark(SurfaceTier::Dark()); }), 0);
    EXPECT_EQ(news([] { SurfaceTier::ClearDarkOverride(); }), 1);
    EXPECT_EQ(news([] { SurfaceTier::SetOverride({}); }), 0);
}

} // namespace
} // namespace Marrowvane
