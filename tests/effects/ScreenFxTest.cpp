#include "engine/core/Frame.h"
#include "effects/ScreenFx.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "run/AscensionSystem.h"

#include <gtest/gtest.h>

#include <set>

namespace Marrowvane {
namespace {

class Announcements : public testing::Test {
protected:
    void SetUp() override {
        fx = Node::Create("Fx")->Add<ScreenFx>();
        Play(0.1);
    }
    static void Play(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end;) Frame::Step(1 / 60.0);
    }
    std::string Title() const { return fx->Banner().Shown() ? fx->GetNode().Find("ScreenFxCanvas/Banner/Title")->Get<Label>()->GetText() : ""; }
    std::string Heard(double atMost) const {
        std::string heard;
        for (const double end = Time::Real() + atMost; Time::Real() < end && fx->BannerBusy(); Play(0.1))
            if (!heard.ends_with(Title())) heard += Title();
        return heard;
    }
    ScreenFx* fx = nullptr;
};

TEST_F(Announcements, TheStrongestBannerComesFirst) {
    using enum BannerPriority;
    for (auto [title, priority] : {std::pair{"a", HotTime}, {"b", HotTime}, {"c", Legendary}, {"d", Legendary}, {"e", Unlock}, {"f", Unlock}, {"g", Mythic}, {"h", Mythic}, {"i", Ascension}})
        fx->QueueBanner(title, "", priority);
    EXPECT_EQ(Heard(20), "ighefcdb") << "the ninth pushed out the oldest of the weakest";
}

TEST_F(Announcements, ASecondBannerIsSmallerUnlessItMatters) {
    fx->ShowBanner("One", "");
    EXPECT_FALSE(fx->Banner().Lite());
    fx->ShowBanner("Two", "");
    EXPECT_TRUE(fx->Banner().Lite());
    fx->ShowBanner("Three", "", BannerPriority::Unlock);
    EXPECT_FALSE(fx->Banner().Lite());
    Play(3);
    EXPECT_FALSE(fx->BannerBusy());
}

// What had to go before it could be read comes again. A ceremony speaks over the new tree, but not over a card.
TEST_F(Announcements, NothingIsSaidOverAWindow) {
    static std::set<Moment::What> open;
    Moment::Answer(Moment::Tree, [] { return open.contains(Moment::Tree); });
    Moment::Answer(Moment::Card, [] { return open.contains(Moment::Card); });
    Moment::Answer(Moment::Pause, [] { return open.contains(Moment::Pause); });
    const std::string news = "A soda fruit, and a ticket", ceremony = "Ascension 7";
    struct Step {
        std::set<Moment::What> open;
        double seconds;
        std::string shown;
        const char* why;
    };
    fx->QueueBanner(news, "", BannerPriority::Unlock);
    for (const Step& step : {Step{{}, 0.5, news, ""}, {{Moment::Pause}, 3, "", "a window"}, {{}, 1.5, news, "nobody could read it"}, {{}, 1.8, news, "a slow reader"},
                             {{Moment::Tree}, 0.1, "", "a window"}, {{}, 3, "", "it was read"}}) {
        open = step.open;
        Play(step.seconds);
        EXPECT_EQ(Title(), step.shown) << step.why;
    }
    open = {Moment::Tree};
    fx->QueueBanner(news, "", BannerPriority::Unlock);
    fx->ShowBanner(ceremony, "", BannerPriority::Ascension);
    for (const Step& step : {Step{{Moment::Tree}, 0.3, ceremony, "over the tree"}, {{Moment::Tree, Moment::Card}, 0.1, "", "a card"}, {{Moment::Tree}, 2, ceremony, "again"},
                             {{Moment::Tree}, 4, "", "the news wait"}, {{}, 1.5, news, "the tree is closed"}}) {
        open = step.open;
        Play(step.seconds);
        EXPECT_EQ(Title(), step.shown) << step.why;
    }
    AscensionSystem::OnRunReset();
    Play(2);
    EXPECT_EQ(Title(), news) << "the next run hears it";
}

// Standing, cut short or still waiting: what speaks of a moment goes with it. What stays true is heard all the same.
TEST_F(Announcements, GoWithTheirMoment) {
    static std::int64_t door;
    static bool window;
    Topic::Answer(Topic::Door, [] { return door; });
    Moment::Answer(Moment::Pause, [] { return window; });
    enum Then { Stands, CutShort, Waits };
    for (Then then : {Stands, CutShort, Waits}) {
        door = 1;
        window = then == Waits;
        fx->QueueBanner("Only forks", "", BannerPriority::Mythic, Topic::Door);
        fx->QueueBanner("A spoon is won", "", BannerPriority::Legendary);
        Play(1.2);
        EXPECT_EQ(Title(), window ? "" : "Only forks");
        window = then != Stands;
        Play(0.1);
        door = 2;
        Play(0.3);
        window = false;
        EXPECT_EQ(Heard(10), "A spoon is won") << then;
    }
}

TEST_F(Announcements, AreNotReadInAMinimisedWindow) {
    static bool minimised = false;
    Moment::Answer(Moment::Minimised, [] { return minimised; });
    fx->QueueBanner("A spoon is won", "", BannerPriority::Legendary);
    Play(0.3);
    minimised = true;
    Play(60);
    minimised = false;
    Play(1.5);
    EXPECT_EQ(Title(), "A spoon is won");
}

TEST_F(Announcements, AWeakerFlashNeverCoversAStrongerOne) {
    fx->Flash(Color::White(), 0.25f, 0, FxWeight::Big);
    EXPECT_NEAR(fx->FlashOpacity(), 0.25f, 1e-4f);
    fx->Flash(Color::White(), 0.25f, 0, FxWeight::Big);  // tired: 0.125
    EXPECT_NEAR(fx->FlashOpacity(), 0.25f, 1e-4f);
    fx->Flash(Color::White(), 0.5f, 0, FxWeight::Essential);
    EXPECT_NEAR(fx->FlashOpacity(), 0.5f, 1e-4f);
    Play(0.3);
    EXPECT_EQ(fx->FlashOpacity(), 0);
    GameSettings::SetReduceFlashing(true);
    fx->Flash(Color::White(), 1, 0, FxWeight::Essential);
    EXPECT_EQ(fx->FlashOpacity(), 0);
}

} // namespace
} // namespace Marrowvane
