#include "tests/platform/audio/Fixture.h"

#include "audio/MusicDirector.h"
#include "platform/AudioMute.h"

using namespace Marrowvane;

TEST_F(AudioTest, PulledHeadphonesSilenceTheGameUntilThePlayerSaysSo) {
    int changes = 0;
    AudioMute::Changed.Add(nullptr, [&] { ++changes; });
    if (!MusicDirector::Instance) MusicDirector::Boot();
    GameSettings::SetMasterVolume(0.8f);
    Listener::OnOutputChanged(true);
    EXPECT_TRUE(AudioMute::IsMuted());
    Wait(0.15);
    EXPECT_NEAR(Listener::Volume(), 0.4f, 0.03f);
    Wait(0.2);
    EXPECT_EQ(Listener::Volume(), 0);
    Listener::OnOutputChanged(true);
    EXPECT_EQ(changes, 1);

    AudioMute::Toggle();
    EXPECT_FALSE(AudioMute::IsMuted() || GameSettings::Muted());
    EXPECT_EQ(Listener::Volume(), 0.8f);
    EXPECT_EQ(changes, 2);
}
