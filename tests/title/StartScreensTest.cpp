/*
 * Checks the screens that come before play: the logo, the language picker and the notice. The
 * logo's rules are tried with plain numbers; the FirstStart tests put the screens into a loaded
 * scene and step frames. Confirming the picker leads on to the notice, the notice pauses the game
 * while it exists, and a logo above it keeps keys from it.
 */
#include "engine/core/Frame.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "engine/picture/Texture.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "text/Loc.h"
#include "title/startup/BootLogo.h"
#include "title/startup/FirstLanguagePicker.h"
#include "title/startup/PhotosensitivityNotice.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(BootLogo, ShowsOnAPhoneEverySixHours) {
    constexpr std::int64_t hour = 3600 * Time::TicksPerSecond, now = 1000 * hour;
    struct Case { std::int64_t last; bool recently; };
    // Exactly six hours is no longer recent. A time ahead of now, as after the clock was set back,
    // and 0 don't hide the logo either.
    for (const Case& c : {Case{now - 5 * hour, true}, Case{now - 6 * hour, false}, Case{now + hour, false}, Case{0, false}})
        EXPECT_EQ(BootLogo::RecentlyShown(c.last, now, BootLogo::MobileSkipHours), c.recently);
    BootLogo::MarkShown(false);
    EXPECT_FALSE(Preferences::Has(BootLogo::MobileLastShownKey));
    BootLogo::MarkShown(true);
    EXPECT_TRUE(BootLogo::ShouldSkip(true));
    EXPECT_FALSE(BootLogo::ShouldSkip(false));
    Preferences::SetText(BootLogo::MobileLastShownKey, "yesterday");
    EXPECT_FALSE(BootLogo::ShouldSkip(true));
}

TEST(BootLogo, FadesAndIsCutShortFromItsBrightness) {
    struct Case { float clock, logo, backdrop; };
    for (const Case& c : {Case{0, 0, 1}, Case{0.25f, 0.5f, 1}, Case{1, 1, 1}, Case{1.95f, 0.5f, 1}, Case{2.375f, 0, 0.5f}, Case{2.55f, 0, 0}}) {
        EXPECT_NEAR(BootLogo::LogoAlpha(c.clock), c.logo, 1e-4f);
        EXPECT_NEAR(BootLogo::BackdropAlpha(c.clock), c.backdrop, 1e-4f);
    }
    // From full brightness the clock jumps to 1.7, where the fading out begins. A dimmer logo
    // lands later and so has less fading left, instead of lighting up first.
    EXPECT_FLOAT_EQ(BootLogo::SkippedClock(1), 1.7f);
    EXPECT_NEAR(BootLogo::SkippedClock(0.3f), 1.876f, 0.001f);
}

struct FirstStart : testing::Test {
    void Load(const char* scene) {
        Scenes::Load(scene);
        Frame::Step(0.02);
    }
    void Step() { for (int i = 0; i < 3; ++i) Frame::Step(0.02); }
};

TEST_F(FirstStart, AChosenLanguageReloadsAndTheNoticeFollows) {
    Load("TitleScene");
    EXPECT_FALSE(PhotosensitivityNotice::Showing()) << "without a picture there is nobody to greet";
    // The language must differ from the present one, or the test couldn't see the change.
    const std::string before = Loc::Lang(), other = before == "ko" ? "en" : "ko";
    auto* picker = Node::CreateRect("Picker")->Add<FirstLanguagePicker>();
    Step();
    EXPECT_TRUE(PhotosensitivityNotice::Showing());
    EXPECT_EQ(picker->Chosen(), before);
    picker->Pick(other);
    picker->Confirm();
    Step();
    EXPECT_EQ(Loc::Lang(), other);
    EXPECT_FALSE(FirstLanguagePicker::Showing());
    EXPECT_TRUE(FindFirst<PhotosensitivityNotice>());
}

TEST_F(FirstStart, TheGameWaitsForTheNotice) {
    Load("SampleScene");
    PhotosensitivityNotice::ShowIfNeeded();
    PhotosensitivityNotice::ShowIfNeeded();
    Step();
    EXPECT_EQ(FindAll<PhotosensitivityNotice>().size(), 1u);
    EXPECT_TRUE(TimeDirector::IsPaused());
    // The pause hangs on the notice's life, so destroying it without an answer lets the game go on
    // too.
    Destroy(&FindFirst<PhotosensitivityNotice>()->GetNode());
    Step();
    EXPECT_FALSE(TimeDirector::IsPaused());
    GameSettings::SetPhotoNoticeSeen(true);
    PhotosensitivityNotice::ShowIfNeeded();
    EXPECT_FALSE(PhotosensitivityNotice::Showing());
}

// A key that cuts the logo short confirms nothing below it, nor does one that comes before anything could be read.
TEST_F(FirstStart, AKeyConfirmsOnlyWhatCouldBeRead) {
    const auto press = [](Key key) {
        for (const bool down : {true, false}) {
            Input::Feed::Press(key, down);
            Frame::Step(0.02);
        }
    };
    const auto wait = [](double seconds) { for (; seconds > 0; seconds -= 0.02) Frame::Step(0.02); };
    Load("TitleScene");
    GameSettings::SetPhotoNoticeSeen(false);
    PhotosensitivityNotice::ShowIfNeeded();
    Owned<Texture> picture = Texture::Create(4, 4);
    Node::CreateRect("BootLogo")->Add<BootLogo>()->Build(picture);
    wait(0.4);
    // Cuts the logo short. Up to 0.85 seconds of fading remain, from 1.7 to 2.55, so the logo is
    // still there when Return comes, and neither key reaches the notice.
    press(Key::Space);
    wait(0.4);
    press(Key::Return);
    EXPECT_TRUE(BootLogo::Showing());
    while (BootLogo::Showing()) Frame::Step(0.02);
    // The logo has only just gone. The notice takes a key once it has been in sight for a while,
    // for which the half second below is enough.
    press(Key::Space);
    EXPECT_TRUE(PhotosensitivityNotice::Showing());
    wait(0.5);
    press(Key::Space);
    EXPECT_FALSE(PhotosensitivityNotice::Showing());
}

} // namespace
} // namespace Marrowvane
