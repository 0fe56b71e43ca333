// How much the screen flashes, and that "Reduce flashing" keeps it calm.

#include "devtools/flashes/FlashTour.h"

#include <cmath>

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Feeds a FlashMeter hand-painted pictures, one for each sixtieth of a second, and checks its
// worst reading against what a viewer would call calm. The time is an argument, so these tests run
// without a clock or a scene. The last test plays the same tour twice, with and without the
// setting, and compares the share of the screen that flashes.
TEST(FlashMeter, TellsWhatFlashes) {
    constexpr int Width = 48, Height = 32;
    const struct {
        const char* what;
        // Each flash is a dark half followed by a bright half.
        double flashes;     // a second
        int low, high;      // of brightness, 0 to 255
        // The area decides as much as the rate: 24 by 16 is a quarter of the 48 by 32 screen and
        // counts, 10 by 6 is about 4 percent and doesn't.
        int width, height;  // of what flashes, from the middle
        bool calm;
    } cases[] = {
        {"all of it", 4, 60, 200, 48, 32, false},
        {"a quarter in the middle", 4, 60, 200, 24, 16, false},
        {"a corner's worth", 4, 60, 200, 10, 6, true},
        {"seldom", 2.5, 60, 200, 48, 32, true},
        {"hardly", 10, 100, 120, 48, 32, true},
        {"stripes that are a third of it", 10, 0, 255, 48, 12, false},
        {"all of it, where it is dark", 4, 10, 70, 48, 32, true},
    };
    for (const auto& each : cases) {
        // A new meter for each case, since Worst would carry the reading of an earlier case over.
        FlashMeter meter;
        std::vector<Color32> picture(Width * Height, Color32{100, 100, 100});
        for (int frame = 0; frame < 120; ++frame) {
            // At 4 flashes a second a period lasts 15 frames: frames 0 to 7 are low, 8 to 14 high.
            const bool bright = std::fmod(frame / 60.0 * each.flashes, 1) >= 0.5;
            const auto light = std::uint8_t(bright ? each.high : each.low);
            // Only the middle rectangle is repainted; the grey around it never changes. A height
            // of 12 covers rows 10 to 21.
            for (int y = (Height - each.height) / 2; y < (Height + each.height) / 2; ++y)
                for (int x = (Width - each.width) / 2; x < (Width + each.width) / 2; ++x) picture[std::size_t(y * Width + x)] = {light, light, light};
            meter.See(frame / 60.0, Width, Height, picture);
        }
        EXPECT_EQ(meter.Worst().Calm(), each.calm) << each.what << ": " << meter.Worst().turns << " turns, " << meter.Worst().share;
    }
}

// Where every other spot turns dark as its neighbour turns bright, no larger part of the screen changes.
TEST(FlashMeter, SeesACrowdThatFlickers) {
    constexpr int Width = 320, Height = 160, Spot = 8;
    for (const bool crowded : {false, true}) {
        FlashMeter meter;
        std::vector<Color32> picture(Width * Height);
        for (int frame = 0; frame < 120; ++frame) {
            for (int y = 0; y < Height; ++y)
                for (int x = 0; x < Width; ++x) {
                    // The checkerboard swaps every 6 frames, so a spot goes dark and bright again
                    // 5 times a second. Uncrowded, only the columns left of x = 64 flicker, which
                    // is the share of 0.2 expected below.
                    const bool dark = (x / Spot + y / Spot + frame / 6) % 2 && (crowded || x < Width / 5);
                    picture[std::size_t(y * Width + x)] = dark ? Color32{60, 40, 90} : Color32{240, 210, 120};
                }
            meter.See(frame / 60.0, Width, Height, picture);
        }
        // Neighbours cancel each other out, so no turns are counted; the share alone gives the
        // flicker away.
        EXPECT_EQ(meter.Worst().turns, 0);
        EXPECT_NEAR(meter.Worst().share, crowded ? 1 : 0.2, 0.01);
    }
}

// A grown tree fells fruits faster than they can be seen.
TEST(FlashTour, FruitsThatFallInQuickSuccessionFlashOnlyWithoutTheSetting) {
    FlashTour calm, lively;
    // The two tours differ in the word "off" alone, so a difference in the readings comes from the
    // setting.
    ASSERT_EQ(calm.Choose("rush early phone"), "");
    ASSERT_EQ(lively.Choose("rush early phone off"), "");
    const FlashMeter::Reading with = calm.Run().at(0).reading, without = lively.Run().at(0).reading;
    EXPECT_TRUE(with.Calm()) << with.turns << " turns, " << with.share;
    EXPECT_GT(without.share, with.share + 0.1f) << "nothing flashes here, so nothing is proved";
}

} // namespace
} // namespace Marrowvane
