/*
 * Pins text handling to exact output: numbers by pattern, templates, Unicode, dates and the names
 * of enumerations. The number patterns and templates run through tables, with the input added to
 * the message on failure. Input that can't be used gives an empty optional, or a replacement
 * character in the case of broken UTF-8.
 */
#include "engine/core/Text.h"

#include "engine/core/Enum.h"
#include "engine/core/Time.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace Engine;

namespace {
enum class Corner { None = -1, UpperLeft, UpperRight, Far = 200 };
enum class Small : unsigned char { A, B = 9 };
} // namespace

TEST(Texts, NumbersFollowTheirPattern) {
    // Ties go away from zero: 0.125 is exact in binary and gives 0.13, where rounding to even
    // would give 0.12. A carry may add a digit, as 999.96 becomes 1000.0, and -0.4 loses its sign
    // when it rounds to 0.
    const struct { double value; const char *pattern, *text; } cases[] = {
        {3.14159, "0.00", "3.14"}, {2, "0.##", "2"}, {2.5, "0.##", "2.5"}, {2.555, "0.##", "2.56"}, {0.125, "0.00", "0.13"},
        {0.5, "0", "1"}, {1.5, "0", "2"}, {0.4, "0", "0"}, {-0.4, "0", "0"}, {-2.5, "0.0", "-2.5"}, {7, "000", "007"},
        {1234567, "#,##0", "1,234,567"}, {123, "#,##0", "123"}, {0, "#,##0", "0"}, {999.96, "0.0", "1000.0"}, {0.05, "0.#", "0.1"},
        {0.04, "0.#", "0"}, {0.25, "0%", "25%"}, {0.0, "0%", "0%"}, {0.0, "0.00%", "0.00%"}, {1e20, "0", "100000000000000000000"}, {0.1, "", "0.1"}, {1e300, "", "1e+300"},
        {0.3f, "0.##", "0.3"}, {-1234.5, "#,##0.0", "-1,234.5"}, {0.5, "#.0", ".5"},
    };
    for (const auto& c : cases) EXPECT_EQ(Text::Number(c.value, c.pattern), c.text) << c.value << " as " << c.pattern;
    EXPECT_EQ(Text::Number(255, "X2"), "FF");
    EXPECT_EQ(Text::Number(10, "X4"), "000A");
    // This is 2^53 + 1, which a double can't hold, so whole numbers must not pass through one on
    // their way to text.
    EXPECT_EQ(Text::Number(std::int64_t(9007199254740993)), "9007199254740993");
    EXPECT_EQ(Text::Number(std::int64_t(9007199254740993), "#,##0"), "9,007,199,254,740,993");
    EXPECT_EQ(Text::Number(INT64_MIN, "0"), "-9223372036854775808");
}

TEST(Texts, ATemplateThatDoesNotFitIsNone) {
    const Text::Argument arguments[] = {std::string("금화"), std::int64_t(7), 2.5};
    // Doubled braces stand for one, so {{{1}}} is an open brace, argument 1 and a close brace.
    // There are three arguments, so {3} is out of range and the whole template gives nothing.
    const struct { const char* form; std::optional<std::string> text; } cases[] = {
        {"{0} {1:00} {2:0.##}", "금화 07 2.5"}, {"{{{1}}}", "{7}"}, {"no holes", "no holes"}, {"{1:X2}", "07"},
        {"{3}", {}}, {"{0", {}}, {"0}", {}}, {"{}", {}}, {"{x}", {}}, {"{-1}", {}}, {"{0 }", {}},
    };
    for (const auto& c : cases) EXPECT_EQ(Text::Format(c.form, arguments), c.text) << c.form;
}

TEST(Texts, KnowCharactersInAllScripts) {
    EXPECT_EQ(Text::Length16("한글a"), 3);
    // One character outside the first 65,536 takes two UTF-16 units, a surrogate pair.
    EXPECT_EQ(Text::Length16("🍓"), 2);
    EXPECT_EQ(Text::ToUtf16("딸기🍓!"), u"딸기🍓!");
    // Cut counts characters as a reader sees them: the e with its combining accent, the a, and the
    // flag made of two code points are three, so just the b goes.
    EXPECT_EQ(Text::Cut("e\u0301a🇰🇷b", 3), "e\u0301a🇰🇷");
    EXPECT_EQ(Text::Cut("ab", 5), "ab");
    EXPECT_EQ(Text::FoldCase("ÄΩЖ가"), "äωж가");
    EXPECT_EQ(Text::Capitalized("éclair d'été"), "Éclair d'été");
    EXPECT_TRUE(Text::IsLetterOrDigit(U'가') && Text::IsLetterOrDigit(U'9') && !Text::IsLetterOrDigit(U'·'));
    // The ideographic space U+3000 is trimmed like the others, while the space inside stays.
    EXPECT_EQ(Text::Trim(" \t\u3000가 나\n"), "가 나");
    EXPECT_EQ(Text::Trim("  "), "");
    EXPECT_EQ(Text::Split("a,,b", ','), (std::vector<std::string_view>{"a", "", "b"}));
    std::size_t at = 0;
    EXPECT_EQ(Text::Next("\xff", at), U'\uFFFD');
    // A broken byte still moves the position on by one, so a loop over such text comes to its end.
    EXPECT_EQ(at, 1u);
}

TEST(Texts, DatesAreTicksSinceTheYearOne) {
    // A tick is 100 nanoseconds, so the addition is 1.2345678 seconds.
    const std::int64_t ticks = 638'396'640'000'000'000 + 12'345'678;  // 2024-01-01 00:00 UTC and a little more
    EXPECT_EQ(Time::FormatTicks(ticks, "yyyy-MM-dd HH:mm"), "2024-01-01 00:00");
    // Eleven minutes before 00:00:01.234 is 23:49:01.234 on the last day of the old year. The
    // milliseconds are cut off, not rounded to 235.
    EXPECT_EQ(Time::FormatTicks(ticks - Time::TicksPerSecond * 60 * 11, "yyyyMMdd-HHmmss-fff"), "20231231-234901-234");
    EXPECT_EQ(Time::FormatTicks(0, "yyyy-MM-dd"), "0001-01-01");
}

TEST(Texts, EnumerationsKnowTheirNames) {
    EXPECT_EQ(Enum::Name(Corner::UpperRight), "UpperRight");
    EXPECT_EQ(Enum::Name(Corner::None), "None");
    EXPECT_EQ(Enum::Parse<Corner>("Far"), Corner::Far);
    // Names are compared with their case, so "far" isn't Far.
    EXPECT_EQ(Enum::Parse<Corner>("far"), std::nullopt);
    EXPECT_EQ(Enum::Parse<Corner>(""), std::nullopt);
    // 2 lies in the gap between UpperRight, which is 1, and Far, which is 200; the other two lie
    // beyond both ends.
    EXPECT_FALSE(Enum::IsDefined(Corner(2)) || Enum::IsDefined(Corner(5000)) || Enum::IsDefined(Corner(-17)));
    EXPECT_EQ(Enum::Name(Small::B), "B");
    EXPECT_FALSE(Enum::IsDefined(Small(240)));
}
