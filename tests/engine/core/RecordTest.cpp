/*
 * Turns records into JSON text and back, and pins both directions. Save and Track name their
 * members in Fields, which WriteRecord and ReadRecord go through, and the defaulted comparison
 * lets a test check a whole record at once. Reading is lenient about values and strict about form:
 * an unknown name or an unsuitable value is passed over, while a broken text gives an error and
 * leaves the record as it was.
 */
#include "engine/core/Records.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

#include <cmath>
#include <cstring>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

enum class Corner { Left, Right = 5 };

struct Track {
    std::string id;
    int level = 1;
    // One list serves both directions, as f may write the member or fill it. A member left out
    // here would be neither written nor read.
    void Fields(auto& f) { f("id", id); f("level", level); }
    bool operator==(const Track&) const = default;
};

struct Save {
    bool pixel = true;
    std::int64_t ticks = 0;
    std::uint64_t hash = 0;
    std::uint8_t small = 0;
    float gain = 1;
    double gold = 0;
    std::string name;
    Corner corner = Corner::Left;
    std::vector<Track> tracks;
    std::vector<bool> flags;
    std::array<int, 2> pair{};
    Track best;
    void Fields(auto& f) {
        f("pixel", pixel); f("ticks", ticks); f("hash", hash); f("small", small); f("gain", gain); f("gold", gold); f("name", name);
        f("corner", corner); f("tracks", tracks); f("flags", flags); f("pair", pair); f("best", best);
    }
    bool operator==(const Save&) const = default;
};

std::string Write(const Save& save) {
    std::string text;
    WriteRecord(text, save);
    return text;
}

// Begins with a default Save, so whatever the text lacks or can't supply keeps its default.
Save Read(std::string_view text) {
    Save save;
    std::string error;
    EXPECT_TRUE(ReadRecord(text, save, error)) << error;
    return save;
}

} // namespace

TEST(Records, AreWrittenInTheOrderOfTheirFields) {
    Save save;
    save.tracks = {{"황금", 2}};
    save.flags = {true, false};
    // Ends in a control character, which is written as an escape, and in a byte that isn't valid
    // UTF-8, which becomes U+FFFD.
    save.name = "a\"b\\\n\x01\xff";
    // The replacement character stands in an ordinary literal, because a raw one would keep its
    // escape as six plain characters.
    EXPECT_EQ(Write(save), R"({"pixel":true,"ticks":0,"hash":0,"small":0,"gain":1,"gold":0,"name":"a\"b\\\n\u0001)" "\uFFFD"
                           R"(","corner":0,"tracks":[{"id":"황금","level":2}],"flags":[true,false],"pair":[0,0],"best":{"id":"","level":1}})");
    std::string pretty;
    WriteRecord(pretty, save.tracks[0], true);
    EXPECT_EQ(pretty, "{\n    \"id\": \"황금\",\n    \"level\": 2\n}");
}

TEST(Records, ReadBackIdentically) {
    Save save;
    save.pixel = false;
    save.ticks = INT64_MIN;
    save.hash = UINT64_MAX;
    save.small = 255;
    save.corner = Corner::Right;
    save.tracks = {{"a", -1}, {"b", INT_MAX}};
    save.flags = {false, true};
    save.pair = {3, 4};
    save.best = {"c", 7};
    for (int i = 0; i < 20'000; ++i) {  // any bits that are a number
        // The first draw leaves the top bit clear. The shifted byte flips any of the upper eight
        // bits, so negative numbers and large exponents come up too.
        const std::uint32_t bits = std::uint32_t(Random::Range(0, INT32_MAX)) ^ std::uint32_t(Random::Range(0, 256)) << 24;
        std::memcpy(&save.gain, &bits, sizeof bits);
        const std::uint64_t wide = std::uint64_t(bits) << 32 | std::uint32_t(Random::Range(0, INT32_MAX));
        std::memcpy(&save.gold, &wide, sizeof wide);
        // NaN doesn't equal even itself, and infinity is written as a finite number, so neither
        // could pass the comparison.
        if (!std::isfinite(save.gain) || !std::isfinite(save.gold)) continue;
        ASSERT_EQ(Read(Write(save)), save) << Write(save);
    }
    save.gold = NAN;
    save.gain = INFINITY;
    EXPECT_EQ(Read(Write(save)).gold, 0);
    EXPECT_EQ(Read(Write(save)).gain, std::numeric_limits<float>::max());
}

TEST(Records, TakeWhatFitsAndKeepTheRest) {
    // Null or a wrong type leaves the default, and a null inside a list still makes a default
    // entry. Numbers out of range go to the nearest end: 300 becomes 255 and 1e30 becomes
    // INT64_MAX.
    const struct { const char* text; Save expected; } cases[] = {
        {"{}", {}},
        {R"({"unknown":[{"x":1}],"gain":2.5})", {.gain = 2.5f}},
        {R"({"tracks":null,"name":null,"best":null})", {}},
        {R"({"tracks":[null,{"level":4}]})", {.tracks = {{}, {"", 4}}}},
        {R"({"pixel":"no","ticks":"x","gain":true})", {}},
        {R"({"small":300,"ticks":1e30,"corner":5})", {.ticks = INT64_MAX, .small = 255, .corner = Corner::Right}},
        {R"({"best":{"level":2},"pixel":false})", {.pixel = false, .best = {"", 2}}},
    };
    for (const auto& c : cases) EXPECT_EQ(Read(c.text), c.expected) << c.text;
}

// A text of a stranger must not keep the game busy: twice as many names take twice as long.
TEST(Records, ReadingTakesTimeByTheLengthAlone) {
    std::string text = "{\"rows\":[{}";
    for (int i = 0; i < 300'000; ++i) text += ",{}";
    text += "]";
    // Comparing each name with all the earlier ones would take about 45 billion steps for 300,000
    // names, far beyond the time allowed below.
    for (int i = 0; i < 300'000; ++i) text += ",\"k" + std::to_string(i) + "\":0";
    const double began = Time::Stopwatch();
    // The one known field stands last, so its value shows that everything before it was passed
    // over correctly.
    EXPECT_EQ(Read(text + ",\"gain\":2}"), Save{.gain = 2});
    EXPECT_LT(Time::Stopwatch() - began, 10);
}

TEST(Records, ABrokenTextIsAMessageAndLeavesTheRecordAlone) {
    // Nesting this deep could exhaust the stack of a reader that calls itself for each level
    // without a limit.
    const std::string deep(100'000, '[');
    for (const std::string& text : {std::string(), std::string("{\"gain\":2"), std::string("[]"), std::string("{\"gain\":2}x"),
                                    std::string("{\"name\":\"\xff\"}"), deep, deep + std::string(100'000, ']')}) {
        Save save;
        std::string error;
        EXPECT_FALSE(ReadRecord(text, save, error)) << text.substr(0, 20);
        EXPECT_FALSE(error.empty());
        // A text may break after a good field, as {"gain":2 does, and even that field must not
        // have reached the record.
        EXPECT_EQ(save, Save());
    }
}
