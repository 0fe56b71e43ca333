#include "engine/core/Frame.h"
#include "effects/ScreenFx.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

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
    ScreenFx* fx = nullptr;
};

TEST_F(Announcements, TheStrongestBannerComesFirst) {
    using enum BannerPriority;
    for (auto [title, priority] : {std::pair{"a", HotTime}, {"b", HotTime}, {"c", Legendary}, {"d", Legendary}, {"e", Unlock}, {"f", Unlock}, {"g", Mythic}, {"h", Mythic}, {"i", Ascension}})
        fx->QueueBanner(title, "", priority);
    std::string seen;
    for (int i = 0; i < 200 && fx->BannerBusy(); ++i) {
        Play(0.1);
        if (!Title().empty() && !seen.ends_with(Title())) seen += Title();
    }
    EXPECT_EQ(seen, "ighefcdb") << "the ninth pushed out the oldest of the weakest";
}

TEST_F(Announcements, ASecondBannerIsSmallerUnlessItMatters) {
    fx->ShowBanner("One", "");
    EXPECT_FALSE(fx->Banner().Lite());
    fx->ShowBanner("Two", "");
    EXPECT_TRUE(fx->Banner().Lite());
    fx->ShowBanner("Three", "", true);
    EXPECT_FALSE(fx->Banner().Lite());
    Play(3);
    EXPECT_FALSE(fx->BannerBusy());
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
