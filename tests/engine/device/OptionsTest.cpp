/*
 * Checks how Options::Read turns arguments and the locale variables of the environment into
 * Device::Profile(), and how it answers what it can't use. Its outcome tells whether to stop, with
 * which status and with what text: usable arguments go on, help stops with status 0, a mistake
 * stops with another status and a reason. Profile, known switches and environment outlive a test,
 * so the fixture resets them.
 */
#include "engine/device/Device.h"
#include "engine/device/Options.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct OptionsTest : testing::Test {
    void TearDown() override {
        // The variables go first, because Read({}) takes the language from them and would
        // otherwise leave the last test's language in the profile.
        for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) unsetenv(variable);
        Options::KnowSwitches({});
        Options::Read({});
    }
};

} // namespace

TEST_F(OptionsTest, TheFormIsReadFirstWhereverItStands) {
    // The form stands behind the screen and the rates on purpose: taken from left to right, the
    // tablet's own values could replace the ones given. Values come both after a space and after
    // "=". No switches were made known here, so -maxhz passes.
    const auto outcome = Options::Read({"--screen", "1600x900", "--insets=80,0,40,10", "--rates", "90", "--vibrator", "--profile", "tablet", "--language", "zh-Hant", "-maxhz", "120"});
    EXPECT_FALSE(outcome.stop) << outcome.text;
    const DeviceProfile& profile = Device::Profile();
    EXPECT_EQ(profile.form, DeviceForm::Tablet);
    EXPECT_EQ(profile.width, 1600);
    // The insets take 80 and 40 from the width, 1600 - 120 = 1480, and 0 and 10 from the height,
    // 900 - 10 = 890.
    EXPECT_EQ(Screen::SafeArea(), Rect(80, 0, 1480, 890));
    ASSERT_EQ(profile.modes.size(), 1u);
    EXPECT_EQ(profile.modes[0].width, 1600);
    EXPECT_EQ(profile.modes[0].rate, 90);
    EXPECT_TRUE(profile.vibrator);
    EXPECT_EQ(profile.language, "zh-Hant");
}

TEST_F(OptionsTest, BrokenOnesAreRefusedWithAReason) {
    Options::KnowSwitches({{"-maxhz", "HZ", "the highest rate"}});
    // Each reason is a part of the expected text, not the whole. "nan" is refused though number
    // parsers commonly accept it, and insets of 60 and 60 use up more than a width of 100.
    const struct { std::vector<std::string> arguments; const char* reason; } cases[] = {
        {{"--profil", "phone"}, "no option --profil"},
        {{"--profile", "fridge"}, "phone, tablet or desktop"},
        {{"--profile"}, "phone, tablet or desktop"},
        {{"--screen", "0x1080"}, "--screen wants"},
        {{"--screen", "2400x1080x2"}, "--screen wants"},
        {{"--screen", "100x100", "--insets", "60,0,60,0"}, "leave some of the screen"},
        {{"--density", "nan"}, "--density wants"},
        {{"--rates", "60,0"}, "--rates wants"},
        {{"--language", "klingon"}, "--language wants"},
        {{"--low-memory=yes"}, "takes no value"},
        {{"phone"}, "\"phone\" is no option"},
        {{"-maxhertz", "60"}, "no switch -maxhertz"},
    };
    for (const auto& c : cases) {
        const auto outcome = Options::Read(c.arguments);
        EXPECT_TRUE(outcome.stop && outcome.status != 0) << c.arguments[0];
        EXPECT_NE(outcome.text.find(c.reason), std::string::npos) << outcome.text;
    }
    // A switch from the known list passes with its value; the help below must list it beside the
    // built-in options.
    EXPECT_FALSE(Options::Read({"-maxhz", "60"}).stop);
    for (const char* asked : {"--help", "-h"}) {
        const auto help = Options::Read({asked});
        EXPECT_TRUE(help.stop && help.status == 0);
        for (const char* listed : {"--profile", "--screen", "--script", "-maxhz"}) EXPECT_NE(help.text.find(listed), std::string::npos);
    }
}

TEST_F(OptionsTest, TheLanguageIsTheFirstThatTheSystemsUserAskedFor) {
    // LC_ALL goes before LANG, and the first entry of LANGUAGE before both, unless the locale is
    // "C": then "de" isn't used either. Regions are mapped where the script depends on them, zh_TW
    // to zh-Hant, and nn falls to nb.
    const struct { const char *languages, *all, *locale, *expected; } cases[] = {
        {"", "", "ko_KR.UTF-8", "ko"},
        {"", "fr_FR", "ko_KR.UTF-8", "fr"},
        {"de:en", "", "en_US.UTF-8", "de"},
        {"zh_TW:en", "", "en_US.UTF-8", "zh-Hant"}, {"", "", "nn_NO.UTF-8", "nb"},
        {"de", "C", "en_US.UTF-8", ""},
        {"de", "", "", ""},
    };
    for (const auto& c : cases) {
        setenv("LANGUAGE", c.languages, 1);
        setenv("LC_ALL", c.all, 1);
        // Overwritten so that a setting of the machine running the test can't decide the outcome.
        setenv("LC_MESSAGES", "", 1);
        setenv("LANG", c.locale, 1);
        Options::Read({});
        EXPECT_EQ(Device::Profile().language, c.expected) << c.languages << " " << c.all << " " << c.locale;
    }
}
