#include "engine/core/Preferences.h"
#include "platform/GameSettings.h"
#include "settings/FpsCounter.h"
#include "settings/LanguageSwitch.h"
#include "text/Loc.h"
#include "tests/ui/settings/MenuScreen.h"

namespace Marrowvane {
namespace {

class SettingsPages : public MenuScreen {
protected:
    static Node* Row(const char* key) { return Find("Row_" + Loc::T(key)); }
    static std::string ValueOf(const char* key) { return Row(key)->AllInChildren<Label>().back()->GetText(); }
};
INSTANTIATE_TEST_SUITE_P(, SettingsPages, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(SettingsPages, ASliderFollowsTheHandInSteps) {
    OpenSettings();
    const Rect bar = Row("settings.volume")->Find("Bar")->WorldRect();
    const float scale = Row("settings.volume")->WorldScale().x;
    const auto at = [&](float share) { return Vec2{bar.x + 6 * scale + (bar.width - 12 * scale) * share, bar.Centre().y}; };
    Input::Feed::MoveMouse(at(0.5f));
    Frame::Step(1 / 60.0);
    Input::Feed::Button(0, true);
    const struct { Vec2 hand; float volume; const char* text; } cases[] = {
        {at(0.33f), 0.3f, "30%"}, {at(0.36f), 0.4f, "40%"}, {{bar.x + scale, bar.y}, 0, "0%"}, {{bar.Right() + 500, bar.y - 80}, 1, "100%"}};
    for (const auto& c : cases) {
        Input::Feed::MoveMouse(c.hand);
        Play(0.05);
        EXPECT_FLOAT_EQ(GameSettings::MasterVolume(), c.volume);
        EXPECT_EQ(ValueOf("settings.volume"), c.text);
    }
    Input::Feed::Button(0, false);
    Play(0.05);
}

TEST_P(SettingsPages, ARowChangesItsSettingAndTheRowsThatHangOnIt) {
    SettingsWindow& window = OpenSettings();
    EXPECT_EQ(ValueOf("settings.music_volume"), "50%");
    Click(Row("settings.asmr"));
    EXPECT_TRUE(GameSettings::AsmrMode());
    EXPECT_EQ(ValueOf("settings.music_volume"), "0%") << "the quiet mode has a volume of its own";

    window.Show(SettingsWindow::Tab::Comfort);
    Play(0.1);
    if (GetParam() == DeviceForm::Phone) Click(Find(*Row("settings.shake"), "Button_" + Loc::T("settings.shake.off")));
    else Click(Row("settings.shake")->Find("Button_Next"));
    EXPECT_EQ(GameSettings::Shake(), 0) << "behind the last choice comes the first";

    Click(Find("Button_" + Loc::T("settings.reset")));
    Play(0.5);
    Click(Find("Button_" + Loc::T("settings.reset")));
    EXPECT_EQ(GameSettings::Shake(), 2);
    EXPECT_FALSE(GameSettings::AsmrMode());
}

TEST_P(SettingsPages, AFingerMaySlideASwitch) {
    OpenSettings();
    constexpr float WayOfTheKnobMm = 7;
    const Node* row = Row("settings.asmr");
    Rest(row->Find("Texts")->WorldRect().Centre(), 0.2, WayOfTheKnobMm);
    EXPECT_FALSE(GameSettings::AsmrMode()) << "a stroke over the words";
    Rest(row->Find("Control/Switch/Knob")->WorldRect().Centre(), 0.2, WayOfTheKnobMm);
    EXPECT_TRUE(GameSettings::AsmrMode());
}

TEST_P(SettingsPages, TheWindowFollowsThePhonesScreen) {
    if (GetParam() != DeviceForm::Phone) return;
    SettingsWindow& window = OpenSettings();
    window.Show(SettingsWindow::Tab::Comfort);
    DeviceProfile& profile = Device::EditProfile();
    profile.modes.clear();
    profile.width = 1280, profile.height = 720;
    Play(0.1);
    EXPECT_EQ(window.Shown(), SettingsWindow::Tab::Comfort);
    EXPECT_LT(Find("Panel")->WorldRect().Top(), 720);
    EXPECT_TRUE(Row("settings.motion"));
    profile.safeArea = {100, 0, 1180, 720};
    Play(0.1);
    EXPECT_GT(Find("Panel")->WorldRect().Left(), 100);
}

TEST_P(SettingsPages, TheListOfLanguagesGoesRound) {
    const auto& all = Loc::Languages();
    EXPECT_EQ(LanguageSwitch::Next(all.front()), all[1]);
    EXPECT_EQ(LanguageSwitch::Next(all.back()), all.front());
    EXPECT_EQ(LanguageSwitch::Next("tlh"), all.front());
}

TEST_P(SettingsPages, TheFrameRateIsThatOfEachHalfSecond) {
    FpsCounter::Bootstrap();
    GameSettings::SetShowFps(true);
    Frame::Step(0.01);
    const Node* view = FindFirst<FpsCounter>()->GetNode().Find("FpsView");
    const struct { std::vector<double> frames; int average, low; } cases[] = {
        {std::vector<double>(9, 0.06), 17, 17}, {{0.1, 0.1, 0.1, 0.25}, 7, 4}, {{0.8}, 1, 1}, {{2}, 0, 0}};
    for (const auto& c : cases) {
        for (double seconds : c.frames) Frame::Step(seconds);
        EXPECT_EQ(view->InChildren<Label>()->GetText(), Loc::F("settings.fps.counter", c.average, c.low));
    }
    GameSettings::SetShowFps(false);
    Frame::Step(0.01);
    EXPECT_FALSE(view->Active());
}

} // namespace
} // namespace Marrowvane
