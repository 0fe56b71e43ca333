/*
 * Checks the number rules, drawing operations, animation timing and feed that the story pictures
 * are built on. Small pictures, mostly a single row of pixels, are painted and read back byte by
 * byte, so a change in rounding or blending shows at once. The feed is tested on top: it builds in
 * the background, paces its frames by a clock and has to paint the same pixels for the same time.
 */
#include "engine/core/Jobs.h"
#include "story/canvas/Cv.h"
#include "story/canvas/StoryFeed.h"
#include "story/pictures/Sleeper.h"
#include "story/pictures/TitleMorningScene.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace Marrowvane {
namespace {

using Pixel = std::array<std::uint8_t, 4>;
// Px keeps four bytes per pixel in one flat array, and p.At gives the index of the first, with
// alpha as the fourth.
Pixel At(const Px& p, int x, int y = 0) { const auto* d = &p.D[p.At(x, y)]; return {d[0], d[1], d[2], d[3]}; }
Px Of(std::initializer_list<Pixel> row) {
    Px p(int(row.size()), 1);
    int x = 0;
    for (const Pixel& pixel : row) std::copy(pixel.begin(), pixel.end(), &p.D[p.At(x++, 0)]);
    return p;
}

TEST(StoryNumbers, RoundAsThePicturesNeedIt) {
    EXPECT_EQ(Js::RoundI(2.5), 3);
    // Halves go up, towards positive infinity, where std::round would give -3.
    EXPECT_EQ(Js::RoundI(-2.5), -2);
    struct Case { double value; int byte, clamped; };
    // The two differ only on halves: Byte takes them up, Clamped to the even neighbour, so 2.5
    // gives 3 and 2 while 3.5 gives 4 in both. Either one holds the result within 0 to 255.
    for (const Case& c : {Case{254.4, 254, 254}, Case{254.5, 255, 254}, Case{0.49, 0, 0}, Case{2.5, 3, 2}, Case{3.5, 4, 4}, Case{-3, 0, 0}, Case{300, 255, 255}}) {
        EXPECT_EQ(Js::Byte(c.value), c.byte) << c.value;
        EXPECT_EQ(Js::Clamped(c.value), c.clamped) << c.value;
    }
    // The % operator would leave -1 here, which is no index.
    EXPECT_EQ(Js::Wrap(-1, 32), 31);
    EXPECT_EQ(Js::Hex("#ff8000"), (Js::Rgb{255, 128, 0}));
}

TEST(StoryCanvas, Blends) {
    struct Case { Pixel below; Js::Rgb color; double alpha; Blend mode; Pixel result; };
    // Half red over opaque blue meets in the middle at 128. Screen leaves the ground as it is
    // under black and turns it white under white. DestinationOut takes alpha alone: 200 × (1 -
    // 0.25) = 150.
    for (const Case& c : {Case{{0, 0, 255, 255}, {255, 0, 0}, 0.5, Blend::Over, {128, 0, 128, 255}}, Case{{0, 0, 0, 0}, {9, 8, 7}, 1, Blend::Over, {9, 8, 7, 255}},
                          Case{{10, 20, 30, 255}, {255, 255, 255}, 1, Blend::Screen, {255, 255, 255, 255}},
                          Case{{10, 20, 30, 255}, {0, 0, 0}, 1, Blend::Screen, {10, 20, 30, 255}},
                          Case{{10, 20, 30, 200}, {1, 1, 1}, 0.25, Blend::DestinationOut, {10, 20, 30, 150}}}) {
        Px p = Of({c.below});
        Cv::Fill(p, 0, 0, 1, 1, c.color, c.alpha, c.mode);
        EXPECT_EQ(At(p, 0), c.result);
    }
}

TEST(StoryCanvas, DrawsMirrorsAndCrops) {
    const Px source = Of({{1, 0, 0, 255}, {2, 0, 0, 255}, {3, 0, 0, 255}});
    Px to(6, 1);
    // A negative width runs left from x = 3 and mirrors, so the source's last pixel lands at 0 and
    // its first at 2.
    Cv::Draw(to, source, {3, 0, -3, 1});
    EXPECT_EQ(At(to, 0)[0], 3);
    EXPECT_EQ(At(to, 2)[0], 1);
    EXPECT_EQ(At(to, 3)[3], 0);
    // From 5 back by two covers columns 3 and 4, but not 5 itself.
    Cv::Fill(to, 5, 0, -2, 1, {7, 7, 7});
    EXPECT_EQ(At(to, 3)[0], 7);
    EXPECT_EQ(At(to, 5)[3], 0);
    int left, top;
    // An alpha of 9 is already enough to be kept, and left tells where the box lay in the old
    // picture.
    const Px box = Cv::CropOpaque(Of({{}, {}, {5, 5, 5, 9}, {}}), left, top);
    EXPECT_EQ(box.W, 1);
    EXPECT_EQ(left, 2);
    EXPECT_THROW(Cv::CropOpaque(Px(2, 2)), std::runtime_error);
    // At alpha 3 a red of 1 becomes 1 × 3 / 255 and rounds to 0, so the way back can't restore it.
    // Opaque colours lose nothing.
    Px faint = Of({{1, 200, 0, 3}, {200, 100, 50, 255}});
    Cv::PremulRoundTrip(faint);
    EXPECT_EQ(At(faint, 0)[0], 0);
    EXPECT_EQ(At(faint, 1), (Pixel{200, 100, 50, 255}));
}

TEST(StoryCanvas, StrokesAreSmoothAndStayInside) {
    // Four points on one row make a straight stroke. At width 2 it spans rows 4 and 5, so row 4 is
    // fully covered and row 7 is clear.
    const Cv::StrokeMask line(10, 10, {2, 5}, {4, 5}, {6, 5}, {8, 5}, 2);
    Px to(10, 10);
    line.Apply(to, {255, 0, 0}, 1);
    EXPECT_EQ(to.A(5, 4), 255);
    EXPECT_EQ(to.A(5, 7), 0);
    EXPECT_EQ(Cv::StrokeMask(10, 10, {20, 20}, {21, 20}, {22, 20}, {23, 20}, 2).Size(), 0u);
}

TEST(StorySleeper, BreathesAndBlowsBubbles) {
    EXPECT_EQ(Sleeper::Lift(0), 0);
    EXPECT_EQ(Sleeper::Lift(2.4), 1);
    struct Case { double clock; bool shows; };
    // The bubble is missing at first, shows by 1.3, is gone by 4.2 and is back at 6.8.
    for (const Case& c : {Case{1, false}, Case{1.3, true}, Case{4, true}, Case{4.2, false}, Case{6.8, true}}) EXPECT_EQ(Sleeper::BubbleAt(c.clock).has_value(), c.shows) << c.clock;
    EXPECT_EQ(WindowScene::BirdsAt(4).count, 0u);
    EXPECT_EQ(WindowScene::BirdsAt(12).count, 3u);
}

TEST(StoryFeed, BuildsPacesAndRepeats) {
    StoryFeed one(0), two(0);
    // The pictures are built by background jobs, which have to be done before the feed can be
    // asked for a frame.
    Jobs::FinishAll();
    ASSERT_TRUE(one.Ready());
    EXPECT_TRUE(one.Tick(0)) << "the first frame comes at once";
    EXPECT_FALSE(one.Tick(0.02f));
    // The second 0.02 completes a frame's time. Short ticks add up and aren't lost, and a negative
    // one doesn't turn the clock back.
    EXPECT_TRUE(one.Tick(0.02f));
    EXPECT_FALSE(one.Tick(-1));
    EXPECT_NEAR(one.Clock(), 0.04, 1e-6);
    one.Draw(7);
    two.Draw(7);
    EXPECT_TRUE(std::ranges::equal(one.Picture()->Pixels(), two.Picture()->Pixels()));
    EXPECT_THROW(StoryFeed(5), std::out_of_range);
}

} // namespace
} // namespace Marrowvane
