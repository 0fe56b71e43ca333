#include "tests/platform/audio/Fixture.h"

#include "engine/core/Jobs.h"
#include "platform/IntensityDirector.h"

#include <set>

using namespace Marrowvane;
using Channel = AudioPool::Channel;

TEST_F(AudioTest, AChannelKeepsItsPace) {
    pool->Play(clip, 1, Channel::Kill);
    Wait(0.1);
    pool->Play(clip, 1, Channel::Kill);
    EXPECT_EQ(Sounding("Source").size(), 1u) << "too soon";
    pool->Play(clip, 1, Channel::Kill, {.force = true});
    EXPECT_EQ(Sounding("Source").size(), 2u) << "forced";
    Wait(0.1);
    pool->Play(clip, 1, Channel::Kill);
    EXPECT_EQ(Sounding("Source").size(), 2u) << "the forced one counts too";
}

TEST_F(AudioTest, LoudnessFollowsSettingsAndPlay) {
    const auto heard = [&](Channel channel, float volume) {
        Silence();
        pool->Play(clip, volume, channel, {.force = true});
        return Heard();
    };
    EXPECT_NEAR(heard(Channel::UI, 0.5f), 0.25f, 0.001f);
    EXPECT_NEAR(heard(Channel::Launch, 1), 0.5f * 0.562f, 0.001f);
    GameSettings::SetSfxVolume(0.5f);
    EXPECT_NEAR(heard(Channel::UI, 1), 0.25f, 0.001f);

    // A storm of landings.
    GameSettings::SetSfxVolume(1);
    Node::Create("intensity")->Add<IntensityDirector>();
    for (int i = 0; i < 400; ++i) {
        for (int j = 0; j < 4; ++j) IntensityDirector::ReportLanding();
        Frame::Step(0.01);
    }
    ASSERT_EQ(IntensityDirector::Density(), 1);
    EXPECT_NEAR(heard(Channel::Landing, 1), 0.5f * 0.6f, 0.001f);
    EXPECT_NEAR(heard(Channel::Launch, 1), 0.5f * 0.1124f, 0.001f);
    GameSettings::SetAsmrMode(true);
    EXPECT_EQ(heard(Channel::Launch, 1), 0) << "the quiet mode has no launches";
}

TEST_F(AudioTest, TheLastSourceBelongsToTheTicketMachine) {
    for (int i = 0; i < 40; ++i) pool->Play(clip, 0.01f, Channel::UI, {.force = true});
    EXPECT_EQ(Sounding("Source").size(), 15u);
    for (int i = 0; i < 4; ++i) {
        pool->PlayGachaTicketIn(1, 0.01 + i * 0.001, true);  // the first is heard, the others gather
        EXPECT_EQ(Sounding("Source").size(), 16u);
    }
    pool->StopGacha();
    EXPECT_EQ(Sounding("Source").size(), 15u);
}

TEST_F(AudioTest, ALadderClimbsWhileItsStepsAreClose) {
    const auto steps = [&](double gap, std::span<const int> scale = {}) {
        std::vector<int> semis;
        Wait(0.5);
        for (int i = 0; i < 10; ++i, Wait(gap)) {
            Silence();
            pool->PlayLadder(clip, 1, Channel::Pickup, scale);
            semis.push_back(RoundToInt(12 * std::log2(Sounding("Source").at(0)->pitch)));
        }
        return semis;
    };
    EXPECT_EQ(steps(0.3), (std::vector<int>{0, 1, 2, 3, 4, 5, 6, 7, 8, 8}));
    EXPECT_EQ(steps(0.45), std::vector<int>(10, 0));
    const int scale[] = {0, 4, 7};
    EXPECT_EQ(steps(0.1, scale), (std::vector<int>{0, 4, 7, 7, 7, 7, 7, 7, 7, 7}));
}

TEST_F(AudioTest, CoinsOfLandingsStayCountableAndPurchasesAreHeard) {
    int coins = 0;
    for (int i = 0; i < 100; ++i, Wait(0.01)) {
        Silence();
        pool->PlayCoin();
        coins += int(Sounding("Source").size());
    }
    EXPECT_GE(coins, 8);
    EXPECT_LE(coins, 10);
    const auto before = Sounding("Source").size();
    pool->PlayPurchase();
    EXPECT_EQ(Sounding("Source").size(), before + 1);
}

TEST_F(AudioTest, WhatComesOftenTakesTurns) {
    const struct { const char* name; int tooSoon; std::function<void()> play; } cues[] = {
        {"jam", 2, [&] { pool->PlayJar(); }}, {"fizz", 2, [&] { pool->PlayFizz(); }}, {"coin", 2, [&] { pool->PlayCoin(); }},
        {"hamster", 0, [&] { pool->PlayHamsterTalk(); }},
    };
    for (const auto& cue : cues) {
        std::vector<float> last;
        std::set<std::vector<float>> all;
        for (int i = 0; i < 20; ++i) {
            Wait(0.5);  // the ladder begins anew
            Silence();
            cue.play();
            Jobs::FinishAll();
            const std::vector<float> heard = Listener::Render(4800);
            EXPECT_NE(heard, last) << cue.name;
            all.insert(last = heard);
            for (int j = 0; j < cue.tooSoon; ++j) cue.play();  // nobody hears them
        }
        EXPECT_GE(all.size(), 4u) << cue.name;
    }
}

TEST_F(AudioTest, APressSoundsOnce) {
    struct Finger final : Component {
        std::function<void()> press;
        void Update() override { press(); }
    };
    auto* finger = Node::Create("finger")->Add<Finger>();
    const auto sounds = [&](std::function<void()> press) {
        Silence();
        finger->press = std::move(press);
        Frame::Step(0.01);
        return Sounding("Source").size();
    };
    EXPECT_EQ(sounds([&] { pool->RequestClick(); }), 1u);
    EXPECT_EQ(sounds([&] { pool->RequestClick(); pool->PlayToggle(true); }), 1u) << "the switch alone";
    GameSettings::SetAsmrMode(true);
    EXPECT_EQ(sounds([&] { pool->RequestClick(); pool->PlayHamsterTalk(); }), 0u) << "silent, and still the press's own sound";
}

TEST_F(AudioTest, FarSoundsAreDullAndSoft) {
    AudioPool::SetFar(2);
    EXPECT_EQ(AudioPool::Far(), 1);
    pool->Play(clip, 1, Channel::Pickup, {.force = true});
    SoundSource* field = Sounding("Source").at(0);
    pool->Play(clip, 1, Channel::UI, {.pitch = 1.5f, .force = true});
    for (SoundSource* source : Sounding("Source")) {
        const bool isField = source == field;
        EXPECT_EQ(source->lowPassOn, isField);
        EXPECT_EQ(source->reverbOn, isField);
        EXPECT_NEAR(source->volume, isField ? 0.3f : 1, 0.001f);
    }
    EXPECT_NEAR(field->lowPassCutoff, 650, 0.1f);
    Frame::Step(0.01);
    AudioPool::SetFar(0);
    Frame::Step(0.01);
    EXPECT_FALSE(field->lowPassOn);
}

TEST_F(AudioTest, TheSceneFadesOut) {
    pool->Play(clip, 1, Channel::Pickup, {.pitch = 0.5f, .force = true});
    pool->PlayKill(1, false);
    pool->FadeOutScene(0.12f);
    Wait(0.07);
    EXPECT_NEAR(Sounding("Source").at(0)->volume, 0.5f, 0.1f);
    Wait(0.1);
    EXPECT_TRUE(Sounding("").empty());
}

TEST_F(AudioTest, CuesPlayTheirNotes) {
    const struct { const char* name; std::function<void()> play; float semis; } cues[] = {
        {"flip", [&] { pool->PlayFlip(30); }, 24},
        {"tally", [&] { pool->PlayGardenTally(7); }, 16},
        {"card", [&] { pool->PlayBoonPickStep(13); }, 7},
        {"refusal", [&] { pool->PlayDeny(); }, -12},
        {"slab", [&] { pool->PlaySlam(AudioPool::SlamCue::Peel, -9, 1); }, 0},
        {"spark", [&] { pool->PlayLegend("thunder", "spark", 3, 5, 1); }, 3},
    };
    for (const auto& cue : cues) {
        Wait(0.2);
        Silence();
        cue.play();
        const auto sounding = Sounding("Source");
        ASSERT_EQ(sounding.size(), 1u) << cue.name;
        EXPECT_NEAR(12 * std::log2(sounding[0]->pitch), cue.semis, 0.001f) << cue.name;
    }
    pool->PlayLegend("nobody", "nothing", 0, 0, 1);  // silence, no fault
    EXPECT_EQ(AudioPool::LegendLead("giant", "slam"), 0.33f);
}
