/*
 * Checks the painted story pictures: that they repeat exactly, cover their frame, and put light,
 * glow and outline where they belong. Most of the checks paint onto a ground of known colour and
 * then look at single pixels, so what was left untouched can be told from what was drawn.
 * Comparing whole pixel buffers shows that a result depends on its inputs alone.
 */
#include "kit/TT.h"
#include "story/canvas/StoryScene.h"
#include "story/homeward/HomewardSeedArt.h"
#include "story/pictures/HamsterAura.h"
#include "story/pictures/HamsterLighting.h"
#include "story/pictures/PlanetArt.h"
#include "story/pictures/RoomBeam.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

Px Plain(int w, int h, Js::Rgb color) {
    Px p(w, h);
    Cv::Fill(p, 0, 0, w, h, color);
    return p;
}

TEST(StoryPictures, ComeOutTheSameEveryTimeAndFillTheFrame) {
    for (int picture = 1; picture <= 4; ++picture) {
        // The scene is painted at some earlier time first and then at 10.3 into the same frame.
        // Anything kept from the first time would make the results for 2 and 77.7 differ.
        const auto paint = [&](double earlier) {
            const auto scene = StoryScene::Create(picture);
            scene->Build(StoryArtSet::Load());
            // Magenta marks what no layer has covered; a pixel still in that colour fails below.
            Px frame = Plain(StoryScene::OutW, StoryScene::OutH, {255, 0, 255});
            scene->Render(frame, earlier);
            scene->Render(frame, 10.3);
            return frame;
        };
        const Px frame = paint(2);
        EXPECT_EQ(frame.D, paint(77.7).D) << picture;
        for (std::size_t i = 0; i < frame.D.size(); i += 4)
            ASSERT_TRUE(frame.D[i + 3] == 255 && !(frame.D[i] == 255 && frame.D[i + 1] == 0 && frame.D[i + 2] == 255)) << picture;
    }
}

TEST(StoryPictures, TheRoomIsLitFromItsWindow) {
    struct Case { double x, y; bool lit; };
    for (const Case& c : {Case{30, 30, false}, Case{5, 60, false}, Case{90, 50, true}, Case{150, 85, true}, Case{150, 20, false}, Case{30, 100, false}})
        EXPECT_EQ(RoomBeam(c.x, c.y) > 0, c.lit) << c.x << ' ' << c.y;
}

TEST(StoryPlanets, HaveRoomForTheirRingAndTurnRound) {
    using Fruit = PlanetArt::Fruit;
    struct Case { Fruit fruit; int diameter, size; };
    for (const Case& c : {Case{Fruit::Orange, 10, 16}, Case{Fruit::Grape, 10, 16}, Case{Fruit::Grape, 100, 122}}) {
        // The last argument is the turn. Adding Tau goes once round and has to give the same
        // bytes.
        const Px planet = PlanetArt::Create(c.fruit, c.diameter, 1);
        // The picture is wider than the planet to leave room for the ring: 16 for a diameter of
        // 10, 122 for 100. Its corner stays clear.
        EXPECT_EQ(planet.W, c.size);
        EXPECT_EQ(planet.A(0, 0), 0);
        EXPECT_EQ(planet.A(c.size / 2, c.size / 2), 255);
        EXPECT_EQ(planet.D, PlanetArt::Create(c.fruit, c.diameter, 1 + Js::Tau).D);
    }
}

TEST(StoryHamster, GlowsAroundAndKeepsItsOutline) {
    Px figure(6, 6);
    // Made while the figure is still empty, so it has no shape to glow around and must draw
    // nothing even at full strength.
    HamsterAura none(figure, 2);
    Cv::Fill(figure, 1, 1, 4, 4, {200, 180, 160});
    HamsterAura aura(figure, 2);
    const Px dark = Plain(80, 80, {10, 10, 30});
    Px frame = dark;
    none.Draw(frame, 30, 30, 1, 1);
    // A strength of 0 leaves the frame untouched as well, which gives the checks below a clean
    // start.
    aura.Draw(frame, 30, 30, 1, 0);
    EXPECT_EQ(frame.D, dark.D);
    aura.Draw(frame, 30, 30, 1, 1);
    EXPECT_GT(frame.D[frame.At(30, 36)], 20) << "beside it";
    EXPECT_EQ(frame.D[frame.At(36, 36)], 10) << "behind it";
    EXPECT_EQ(frame.D[frame.At(2, 2)], 10) << "far away";

    // The top row gets the outline's colour. At strength 0 the light changes nothing; at full
    // strength that row keeps its red of 63 while the body loses some of its 200.
    Cv::Fill(figure, 1, 1, 4, 1, {63, 20, 30});
    EXPECT_EQ(HamsterLighting::Create(figure, {60, 40, 90}, 0, true).D, figure.D);
    const Px lit = HamsterLighting::Create(figure, {60, 40, 90}, 1, true);
    EXPECT_EQ(lit.D[lit.At(2, 1)], 63);
    EXPECT_LT(lit.D[lit.At(2, 4)], 200);
}

TEST(HomewardSeedArt, DrawsOnlyTheSeedAndItsOutline) {
    constexpr int size = 48;
    constexpr Color32 ground{1, 2, 3};
    const auto draw = [&](HomewardSeedArt::View view) {
        // The centre is set here for every view, so the calls below name only what differs.
        view.centre = {72, 72};
        std::vector<Color32> texels(std::size_t(size) * size, ground);
        HomewardSeedArt::Render(texels, size, size, view);
        return texels;
    };
    const auto texels = draw({});
    const auto at = [&](int x, int y) { return texels[std::size_t(y * size + x)]; };
    struct Case { int x, y; Color32 color; };
    // Read along row 24, the seed goes from ground to outline, middle tone, deep tone and ground
    // again.
    for (const Case& c : {Case{23, 10, ground}, Case{15, 24, ground}, Case{17, 24, TT::Ink}, Case{18, 24, TT::Mid}, Case{29, 24, TT::Deep}, Case{31, 24, ground}})
        EXPECT_EQ(at(c.x, c.y), c.color) << c.x << ' ' << c.y;
    // A first column behind the last is an empty range, and nothing is drawn.
    EXPECT_EQ(draw({.firstColumn = 30, .lastColumn = 20}), std::vector<Color32>(std::size_t(size) * size, ground));
    EXPECT_EQ(draw({.zoom = 48, .tilt = 0.4f}), draw({.zoom = 48, .tilt = 0.4f}));
}

} // namespace
} // namespace Marrowvane
