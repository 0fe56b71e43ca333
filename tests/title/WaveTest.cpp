#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "kit/Mulberry.h"
#include "platform/GameSettings.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitleFruitWaves.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Maths = TitleFruitWaveMath;
using Phase = TitleSurferEncounterMotion::Phase;
constexpr double Endless = std::numeric_limits<double>::infinity();

TEST(TitleWaveMath, TheSurfaceRepeatsAndKeepsItsLimits) {
    const TitleWaveSettings usual;
    for (auto layer : usual.layers) {
        const int period = Maths::WavePeriod(layer.wave);
        for (double depth : {1.0, 8.0})
            for (double x = -100; x < 500; x += 7.3) {
                const double y = Maths::SurfaceY(x, layer.wave, {0, depth});
                EXPECT_NEAR(y, Maths::SurfaceY(x + period, layer.wave, {0, depth}), 1e-9);
                EXPECT_GE(y, 112);
                EXPECT_LE(y, 192);
            }
        // Drawn and felt at the same place, however far it has drifted.
        EXPECT_NEAR(Maths::SampleWaveY(60, layer.wave, 1000, {}), Maths::SurfaceY(60 - 1000 * layer.wave.drift, layer.wave, {}), 1e-6);
    }
}

TEST(TitleWaveMath, ASpriteLeavesTheWaterWithItsHighestPixel) {
    const auto flat = [](double) { return 100.0; };
    const auto cross = [](int column, int row) { return column == 2 || row == 2; };
    const auto gap = [&](double y) { return Maths::SpriteSurfaceGap({.x = 50, .y = y}, 5, 5, cross, flat).gap; };
    EXPECT_NEAR(gap(110), 7.625, 1e-9);  // the middle of the first screen pixel
    EXPECT_LT(gap(102), 0);
    EXPECT_EQ(Maths::SpriteSurfaceGap({.x = 50, .y = 100}, 5, 5, [](int, int) { return false; }, flat).gap, Endless);
    struct Case { double before, now; Maths::Crossing crossing; };
    for (const Case& c : {Case{Endless, -1, Maths::Crossing::Exit}, Case{-1, 0, Maths::Crossing::Entry}, Case{-2, -1, Maths::Crossing::None}})
        EXPECT_EQ(Maths::WaterCrossing(c.before, c.now), c.crossing);
}

TEST(TitleWaveTile, FruitKeepTheirColoursOrFadeIntoTheSky) {
    TitlePixels icon(2, 1);
    icon.At(0, 0) = {200, 60, 40};
    const auto tinted = [&](TitleWaveTile::Look look) { return TitleWaveTile::Tint(icon, look, 140); };
    const Color32 same = tinted({1, 1, 0}).At(0, 0), gone = tinted({1, 1, 1}).At(0, 0);
    EXPECT_NEAR(same.r, 200, 1);
    EXPECT_NEAR(same.g, 60, 1);
    EXPECT_EQ(gone, TitleWaveTile::BackgroundColor(140));
    EXPECT_EQ(tinted({1, 1, 0}).At(1, 0).a, 0);
}

TEST(TitleWaveTile, StampsGoOnAtTheOtherSide) {
    TitlePixels tile(10, 4), art(6, 2);
    std::fill(art.Px.begin(), art.Px.end(), Color32{1, 2, 3});
    TitleWaveTile::Stamp(tile, art, 6, 3);
    EXPECT_EQ(std::count(tile.Px.begin(), tile.Px.end(), Color32(1, 2, 3)), 6) << "what is below the tile is cut off";
    EXPECT_TRUE(tile.Opaque(9, 3) && tile.Opaque(0, 3) && tile.Opaque(1, 3));
    EXPECT_EQ(TitleWaveTile::Blend({100, 0, 0, 128}, {0, 0, 0, 255}), Color32(50, 0, 0, 255));
}

// Two bands with holes drift over each other. Wherever one is the first that is opaque, it must be seen.
TEST(TitleSeaView, ShowsWhateverNothingHides) {
    Mulberry chance(7);
    std::array<TitlePixels, 2> tiles;
    for (TitlePixels& tile : tiles) {
        tile = TitlePixels(300, TitleLayout::ReferenceHeight);
        for (int row = 120; row < tile.H; ++row)
            for (int left = 0; left < tile.W;) {
                const bool fruit = chance.Next() < 0.95f;
                for (int end = left + 1 + int(chance.Next() * 40); left < std::min(end, tile.W); ++left)
                    if (fruit) tile.At(left, row) = {9, 9, 9};
            }
    }
    const TitleSeaView::Band bands[] = {TitleSeaView::Band::Of(tiles[0]), TitleSeaView::Band::Of(tiles[1])};
    const auto holds = [](const TitleSeaView::OfStrips<TitleSeaView::Line>& lines, float x, int row) {
        const auto& line = lines[std::size_t((row - 108) / TitleSeaView::StripRows)];
        return std::ranges::any_of(line, [&](const auto& one) { return one.from <= x && x < one.to; });
    };
    TitleSeaView view;
    int painted = 0, points = 0;
    for (const Vec2 drift : {Vec2{0, 0}, {17.3f, 255.9f}, {299.99f, 120.5f}}) {
        view.Begin(-48, 432);
        const auto front = view.Add(bands[0], drift.x), back = view.Add(bands[1], drift.y);
        for (int row = 108; row < 216; ++row)
            for (float x = -47.9f; x < 432; x += 0.7f) {
                const auto opaque = [&](const TitlePixels& tile, float by) { return tile.Opaque(Mod(FloorToInt(x - by), tile.W), row); };
                const bool first = opaque(tiles[0], drift.x), second = opaque(tiles[1], drift.y);
                ASSERT_TRUE(holds(first ? front : second ? back : view.Open(), x, row)) << x << ", " << row;
                painted += holds(front, x, row) + holds(back, x, row) + holds(view.Open(), x, row);
                ++points;
            }
    }
    EXPECT_LT(painted, 1.5 * points) << "and not all of the rest";
}

TEST(TitleSurferJump, HopsTurnsAndMindsTheCeiling) {
    const auto highest = [](TitleSurferJumpMotion jump, double ceiling) {
        double top = 0;
        for (int i = 0; i < 500 && jump.airborne; ++i) {
            jump.Step(0.01, ceiling);
            top = std::max(top, jump.height);
        }
        return top;
    };
    TitleSurferJumpMotion jump;
    jump.Click(0);
    EXPECT_NEAR(highest(jump, 1000), 30.25, 0.05);
    EXPECT_NEAR(highest(jump, 12), 12, 0.01);
    for (int i = 0; i < 3; ++i) jump.Click(25);
    EXPECT_EQ(jump.velocity, 100);
    EXPECT_EQ(jump.spinRemaining, 720) << "two turns at most";
    jump.Step(0.25, 1000);
    EXPECT_NEAR(jump.rotation, 180, 1e-6);
    jump.Step(0.1, 0);
    EXPECT_FALSE(jump.airborne);
}

TEST(TitleSurferEncounter, FallsDivesAndComesBack) {
    const auto sea = [](double) { return 150.0; };
    TitleSurferEncounterMotion fall;
    fall.Hit(10, 100, -1);
    EXPECT_EQ(fall.x, 32);
    TitleSurferEncounterMotion::Events events;
    for (int i = 0; i < 300 && !events.enteredWave; ++i) events = fall.Step(0.02, sea, {192, 130}, 12, 2);
    EXPECT_EQ(fall.phase, Phase::Submerged);
    events = fall.Step(5, sea, {192, 130}, 12, 2);
    EXPECT_TRUE(events.leftWave && events.landedBoard);
    EXPECT_FALSE(fall.Recovering());
    EXPECT_EQ(fall.x, 192);
}

struct TitleSea : testing::Test {
    void SetUp() override {
        Scenes::Load("TitleScene");
        Step(3);
        waves = FindFirst<TitleFruitWaves>();
        ASSERT_TRUE(waves && waves->IsReady());
    }
    static void Step(int frames) { for (int i = 0; i < frames; ++i) Frame::Step(0.02); }
    // A tap on the surfer, wherever it is.
    void Press() {
        const auto at = waves->surfer.At();
        const int finger = Input::Feed::TouchBegin(waves->View()->WorldToScreen(TitleLayout::ToWorld(at.x, at.y)));
        Input::Feed::TouchEnd(finger);
        Step(1);
    }
    Ref<TitleFruitWaves> waves;
};

TEST_F(TitleSea, IsPaintedAnewOnlyWhenItsFruitChange) {
    TitleWaveSettings settings = waves->Settings();
    const int before = waves->TileBakeCount();
    settings.speed = 20;
    settings.layers[0].show = false;
    waves->ApplySettings(settings);
    EXPECT_EQ(waves->TileBakeCount(), before);
    settings.pileHeight = 4;
    waves->ApplySettings(settings);
    EXPECT_EQ(waves->TileBakeCount(), before + 1);
}

TEST_F(TitleSea, StandsStillWithoutMotionButTheSurferStillHops) {
    const double travel = waves->Travel();
    waves->Tick(1, 2);
    EXPECT_EQ(waves->Travel(), travel);
    waves->Tick(1, 0);
    EXPECT_NEAR(waves->Travel(), travel + 0.05 * 10, 1e-6) << "a stall moves it by one short step";
    GameSettings::SetMotion(2);
    Press();
    Step(2);
    EXPECT_GT(waves->surfer.Jump().height, 0);
}

TEST_F(TitleSea, CutleryLeapsAndSplashesTwice) {
    for (int i = 0; i < 400 && waves->cutlery.EntrySplashes() == 0; ++i) waves->Tick(0.02f, 0);
    EXPECT_EQ(waves->cutlery.ExitSplashes(), 1);
    EXPECT_EQ(waves->cutlery.EntrySplashes(), 1);
    EXPECT_GT(waves->fragments.ActiveCount(), 0);
}

TEST_F(TitleSea, AFruitKnocksTheSurferOffAndItReturns) {
    bool wet = false, returned = false;
    for (int i = 0; i < 1500 && !returned; ++i) {
        // Keeps it up until something hits.
        if (!waves->surfer.Encounter().Recovering() && waves->surfer.Jump().height < 25 && !wet) Press();
        Step(1);
        wet |= waves->surfer.Encounter().phase == Phase::Submerged;
        returned = wet && !waves->surfer.Encounter().Recovering();
    }
    EXPECT_TRUE(returned);
    EXPECT_EQ(waves->surfer.Jump().height, 0);
}

} // namespace
} // namespace Marrowvane
