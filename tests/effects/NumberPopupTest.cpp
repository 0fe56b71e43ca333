#include "tests/run/SmallRun.h"

#include "engine/picture/Camera.h"
#include "effects/NumberGlyphs.h"
#include "effects/NumberPopup.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

using Mark = NumberPopup::Mark;

// Over a fruit of 100 hit points.
class Numbers : public SmallRun {
protected:
    void SetUp() override {
        SmallRun::SetUp();
        node = Node::Create("Numbers");
        Node::Create("Camera", node)->Add<Camera>()->main = true;
        numbers = node->Add<NumberPopup>();
    }
    void TearDown() override {
        GameSettings::SetDamageNumbers(0);
        DestroyNow(node);
        SmallRun::TearDown();
    }
    std::string Newest() const {
        std::string text;
        const NumberPopup::Popup& popup = numbers->Newest();
        for (int i = 0; i < popup.glyphCount; ++i) text += NumberGlyphs::Charset[popup.glyphs[std::size_t(i)]];
        return text;
    }
    // This many hits a second for a while, far away from everything.
    void Rain(int perSecond) {
        for (int i = 0; i < perSecond * 3; ++i) {
            Wait(1.0 / perSecond);
            numbers->Report({float(1000 + i * 10), 0}, 0.1);
        }
    }

    Node* node = nullptr;
    NumberPopup* numbers = nullptr;
};

TEST_F(Numbers, ShowWhatWasReported) {
    numbers->Report({}, 0);
    numbers->Report({}, -1);
    numbers->Report({}, std::numeric_limits<double>::infinity());
    numbers->Report({}, std::numeric_limits<double>::quiet_NaN());
    numbers->ReportGold(std::numeric_limits<double>::infinity());
    numbers->ReportSpend(0);
    EXPECT_EQ(numbers->ActiveCount(), 0);
    numbers->ReportZero({});
    EXPECT_EQ(Newest(), "0");
    numbers->ReportGold(1234);
    EXPECT_EQ(Newest(), "+1.23K");
    numbers->ReportSpend(999.5);
    EXPECT_EQ(Newest(), "-1000");
    for (const char* text : {"1UDc", "1e66", "1.23e70"}) {
        numbers->Report({}, std::strtod(text[1] == 'U' ? "1e36" : text, nullptr));
        EXPECT_EQ(Newest(), text);
    }
}

TEST_F(Numbers, LargerSharesOfTheFruitAreLarger) {
    struct Case { double damage; Mark mark; int minTier, tier; } cases[] = {
        {0.99, Mark::None, 0, 0}, {1, Mark::None, 0, 1}, {4.99, Mark::Crit, 0, 1}, {5, Mark::None, 0, 2}, {20, Mark::None, 0, 3},
        {20, Mark::Emphasis, 0, 3}, {5, Mark::Emphasis, 0, 3}, {0.1, Mark::Emphasis, 2, 3}, {0.1, Mark::None, 2, 2},
    };
    for (const Case& c : cases) {
        numbers->Report({}, c.damage, c.mark, c.minTier);
        EXPECT_EQ(numbers->Newest().tier, c.tier) << c.damage;
    }
    numbers->ClearNow();
    GameSettings::SetDamageNumbers(1);
    numbers->Report({}, 4);
    EXPECT_EQ(numbers->ActiveCount(), 0);
    numbers->Report({}, 5);
    EXPECT_EQ(numbers->ActiveCount(), 1);
    GameSettings::SetDamageNumbers(2);
    numbers->Report({}, 50);
    EXPECT_EQ(numbers->ActiveCount(), 1);
}

TEST_F(Numbers, AddUpWhenHitsRainDown) {
    numbers->Report({}, 1);
    numbers->Report({}, 1);
    EXPECT_EQ(numbers->ActiveCount(), 2);
    Rain(30);
    EXPECT_EQ(numbers->MergeStage(), 1);
    numbers->Report({}, 1);
    numbers->Report({0.9f, 0}, 2);
    EXPECT_EQ(Newest(), "3");
    numbers->Report({0.9f, 0}, 2, Mark::Crit);  // never into one without a badge
    EXPECT_EQ(Newest(), "2");
    numbers->Report({1.1f, 0}, 4);              // too far
    EXPECT_EQ(Newest(), "4");
    numbers->Report({1.1f, 0}, 8, Mark::None, 1);
    EXPECT_EQ(Newest(), "8");
}

TEST_F(Numbers, LiveShorterTheMoreThereAre) {
    for (int i = 0; i < 128; ++i) numbers->ReportZero({float(i * 10), 0});
    numbers->ReportSpend(1);
    EXPECT_NEAR(numbers->Newest().lifetime, 0.368f, 0.001f);
    for (int i = 0; i < 300; ++i) numbers->ReportZero({float(i * 10), 0});
    EXPECT_EQ(numbers->ActiveCount(), 256);
    for (int frame = 0; frame < 60; ++frame) Frame::Step(1 / 60.0);
    EXPECT_EQ(numbers->ActiveCount(), 0);
}

TEST_F(Numbers, GoldAddsUpWhereThereIsNoRoom) {
    // A rain of coins: every one counts, and no number covers another.
    const auto gold = [&] {
        std::vector<const NumberPopup::Popup*> shown;
        for (const NumberPopup::Popup& popup : numbers->Popups())
            if (popup.alive) shown.push_back(&popup);
        return shown;
    };
    for (int i = 0; i < 40; ++i) Wait(0.01), numbers->ReportGold(10);
    double sum = 0;
    for (const auto* popup : gold()) sum += popup->amount;
    EXPECT_EQ(sum, 400);

    EXPECT_LE(gold().size(), 3u);

    numbers->ReportSpend(1);
    Wait(0.2);
    numbers->ReportSpend(2);
    EXPECT_EQ(Newest(), "-3");
    Wait(0.2);
    numbers->ReportSpend(4);
    EXPECT_EQ(Newest(), "-4");
}

TEST_F(Numbers, EarnedGoldWaitsForARowBesideWhatWasSpent) {
    for (const double gap : {0.0, 0.05, 0.1, 0.3}) {
        numbers->ClearNow();
        numbers->ReportSpend(100);
        Wait(gap);
        numbers->ReportGold(7);
        bool shown = false;
        for (int frame = 0; frame < 60 && !shown; ++frame) {
            shown = Newest() == "+7";
            Frame::Step(1 / 60.0);
        }
        EXPECT_TRUE(shown) << gap;
    }
}

} // namespace
} // namespace Marrowvane
