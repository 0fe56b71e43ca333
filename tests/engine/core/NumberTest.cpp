/*
 * Pins number helpers, colors and the random source to known results, mostly by tables that pair
 * an input with what each function must give. Rounding is tried on ties, conversions at and beyond
 * the ends of their types, and colors also by going to another form and back. The random test
 * depends on its order: one shared generator is seeded, saved, restored and at last scripted, so
 * each draw follows from the ones before it.
 */
#include "engine/core/Geometry.h"
#include "engine/core/Maths.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Numbers, RoundInFourWays) {
    // Ties tell the functions apart: -1.5 goes to -2 as the even neighbour, to -1 when halves go
    // up, and to -2 when they go away from zero.
    const struct { double value, even, up, away; } cases[] = {{0.5, 0, 1, 1}, {1.5, 2, 2, 2}, {-0.5, 0, 0, -1}, {-1.5, -2, -1, -2}, {2.4, 2, 2, 2}};
    for (const auto& c : cases) {
        EXPECT_EQ(Round(c.value), c.even) << c.value;
        EXPECT_EQ(RoundHalfUp(c.value), c.up) << c.value;
        EXPECT_EQ(RoundHalfAway(c.value), c.away) << c.value;
    }
}

TEST(Numbers, ConversionsSaturate) {
    EXPECT_EQ(ToInt(1e20), INT_MAX);
    EXPECT_EQ(ToInt(-1e20), INT_MIN);
    EXPECT_EQ(ToInt(-INFINITY), INT_MIN);
    EXPECT_EQ(ToInt(NAN), 0);
    EXPECT_EQ(ToInt(-2.9), -2);
    // The fraction is cut off toward zero, so this gives 2147483646 and isn't saturated yet.
    EXPECT_EQ(ToInt(2147483646.5), INT_MAX - 1);
    EXPECT_EQ(ToLong(1e19), INT64_MAX);
    EXPECT_EQ(AddSat(INT_MAX, 1), INT_MAX);
    EXPECT_EQ(AddSat(INT_MIN, -1), INT_MIN);
    EXPECT_EQ(MulSat<std::int64_t>(INT64_MAX, -2), INT64_MIN);
    EXPECT_EQ(Finite(INFINITY), std::numeric_limits<double>::max());
    EXPECT_EQ(Finite(NAN), 0);
}

// To the last digit, all around and far beyond the first turn.
TEST(Numbers, SineAndCosineOfAnyAngle) {
    for (int i = -100'000; i <= 100'000; ++i) {
        // Reaches 370 radians either way, nearly 59 turns. The tolerance below is about half a
        // float step just under 1, the best a float can do there.
        const float angle = float(i) * 0.0037f;
        const SineCosine turn(angle);
        ASSERT_NEAR(turn.sine, std::sin(double(angle)), 3.1e-8) << angle;
        ASSERT_NEAR(turn.cosine, std::cos(double(angle)), 3.1e-8) << angle;
    }
    EXPECT_EQ(SineCosine(0).sine, 0);
    EXPECT_EQ(SineCosine(0).cosine, 1);
}

TEST(Numbers, CurvesLandExactly) {
    EXPECT_EQ(MoveTowards(1, 2, 5), 2);
    EXPECT_EQ(Mod(-1, 5), 4);
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
    EXPECT_TRUE(Approximately(1, 1 + 5e-7f));
    EXPECT_FALSE(Approximately(1, 1.00001f));
    for (const double v : {0.0, 0.002, 0.5, 1.0}) EXPECT_NEAR(LinearToSrgb(SrgbToLinear(v)), v, 1e-12);
}

TEST(Colors, AreReadFromTexts) {
    // A short form doubles each digit: 8 becomes 0x88, which is 136, and C becomes 0xCC, which is
    // 204.
    const struct { const char* text; Color32 color; } cases[] = {
        {"#f80", {255, 136, 0}}, {"#F80C", {255, 136, 0, 204}}, {"#102030", {16, 32, 48}}, {"#10203040", {16, 32, 48, 64}}, {"Orange", {255, 165, 0}}};
    for (const auto& c : cases) {
        Color color;
        EXPECT_TRUE(Color::Parse(c.text, color)) << c.text;
        EXPECT_EQ(Color32(color), c.color) << c.text;
    }
    Color untouched(0.1f, 0.2f, 0.3f);
    for (const char* text : {"", "#", "#12345", "#ggg", "nocolor"}) EXPECT_FALSE(Color::Parse(text, untouched)) << text;
    EXPECT_EQ(untouched, Color(0.1f, 0.2f, 0.3f));
    for (const Color32 color : {Color32(200, 100, 50), Color32(0, 128, 255), Color32(77, 77, 77), Color32(10, 250, 20)}) {
        float h, s, v;
        Color(color).ToHsv(h, s, v);
        EXPECT_EQ(Color32(Color::FromHsv(h, s, v)), color);
    }
}

TEST(Chance, RepeatsFromItsSeedItsStateAndItsScript) {
    // Braces evaluate from left to right, so the draws come in the same order on each call.
    const auto series = [] { return std::array{Random::Value(), Random::Range(-5.f, 5.f), float(Random::Range(0, 1000)), Random::InUnitDisc().x}; };
    Random::Seed(42);
    const auto first = series();
    const auto state = Random::Save();
    const auto second = series();
    EXPECT_NE(first, second);
    Random::Restore(state);
    EXPECT_EQ(series(), second);
    Random::Seed(42);
    EXPECT_EQ(series(), first);

    // Each draw takes the next number: Roll(0.1) gets 0 and hits, Range(10, 20) gets 0.5 and gives
    // 15, Range(0, 100) stays at 99 because its end is excluded, and Roll(0.2) misses because 0.2
    // isn't below 0.2.
    Random::Script({0, 0.5f, 0.99999994f, 0.2f});
    EXPECT_FALSE(Random::Roll(0));  // draws nothing
    EXPECT_TRUE(Random::Roll(0.1f));
    EXPECT_EQ(Random::Range(10, 20), 15);
    EXPECT_EQ(Random::Range(0, 100), 99);
    EXPECT_FALSE(Random::Roll(0.2f));
}
