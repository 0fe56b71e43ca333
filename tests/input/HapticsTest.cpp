/*
 * Sends events and hits to TouchHaptics at chosen times and counts the pulses that reach the
 * pretended phone. Events go through EventAt() and may pulse at once, while hits are gathered and
 * wait for Tick(). The list of pulses and the settings are shared by all tests, so the fixture
 * clears the one and a test that changes the other puts it back.
 */
#include "input/TouchHaptics.h"

#include "engine/device/Device.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

class Haptics : public testing::Test {
protected:
    void SetUp() override {
        Device::EditProfile().vibrator = true;
        TouchHaptics::FocusedOverride = true;
        Phone::Pulses().clear();
    }
    void TearDown() override {
        Phone::vibratorFails = false;
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    }
    static std::size_t Pulses() { return Phone::Pulses().size(); }
};

TEST_F(Haptics, EachMomentIsFeltOnceInAWhile) {
    using enum HapticEvent;
    // GachaPull shows the rule best: of the events at 0, 0.4 and 0.8 the middle one is swallowed,
    // and the last is felt because the wait runs from the pulse and not from the swallowed event.
    // AscendHold comes every 0.016 seconds for 5 seconds and is felt once.
    struct Case { HapticEvent kind; double every, until; std::size_t pulses; } cases[] = {
        {BoonPick, 0.3, 0.3, 1}, {BoonPick, 0.6, 0.6, 2},
        {AscendHold, 0.016, 5, 1}, {TreeBuy, 0.7, 1.4, 3}, {BossKill, 2, 8, 1}, {GachaPull, 0.4, 0.8, 2}};
    double start = 100;
    for (const Case& c : cases) {
        Phone::Pulses().clear();
        // The small extra keeps rounding in the sum from losing the last event.
        for (double at = 0; at <= c.until + 1e-9; at += c.every) TouchHaptics::EventAt(c.kind, start + at);
        EXPECT_EQ(Pulses(), c.pulses) << int(c.kind) << " every " << c.every;
        start += 100;
    }
}

TEST_F(Haptics, TheStrongestOfSeveralHitsIsFelt) {
    for (float strength : {0.3f, 0.95f, 0.5f}) TouchHaptics::Hit(strength);
    TouchHaptics::Tick(1, true);
    ASSERT_EQ(Pulses(), 1u);
    EXPECT_EQ(Phone::Pulses()[0].milliseconds, 30);
    // The strongest hit sets it: 0.95 of 255 is 242.
    EXPECT_EQ(Phone::Pulses()[0].amplitude, 242);
    TouchHaptics::Hit(0.4f);
    // The pulse was at 1, so 0.04 seconds later is too soon and 0.06 is enough. The hit is kept
    // meanwhile.
    TouchHaptics::Tick(1.04, true);
    EXPECT_EQ(Pulses(), 1u) << "it waits";
    TouchHaptics::Tick(1.06, true);
    EXPECT_EQ(Pulses(), 2u);
    TouchHaptics::Hit(1);
    TouchHaptics::Tick(2, false);
    TouchHaptics::Tick(3, true);
    EXPECT_EQ(Pulses(), 2u) << "hits outside touch play are dropped, not kept";
}

TEST_F(Haptics, TheSettingWeighsThem) {
    GameSettings::SetVibration(1);
    TouchHaptics::EventAt(HapticEvent::BossKill, 10);
    EXPECT_EQ(Phone::Pulses().back().amplitude, 115);
    GameSettings::SetVibration(0);
    TouchHaptics::EventAt(HapticEvent::BossKill, 20);
    EXPECT_EQ(Pulses(), 1u);
    GameSettings::SetVibration(2);
}

TEST_F(Haptics, AVibratorThatFailsIsLeftAlone) {
    Log::Capture log;
    Phone::vibratorFails = true;
    TouchHaptics::EventAt(HapticEvent::RiftPress, 10);
    TouchHaptics::EventAt(HapticEvent::RiftPress, 20);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
    Phone::vibratorFails = false;
    // The vibrator works again, but it was given up after the first failure, which is also why
    // there is only one warning.
    TouchHaptics::EventAt(HapticEvent::RiftPress, 30);
    TouchHaptics::Stop();
    EXPECT_EQ(Pulses(), 0u);
}

} // namespace
} // namespace Marrowvane
