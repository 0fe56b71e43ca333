/*
 * Renders sound into memory and measures it, mostly without a device. Listener::Render mixes the
 * given number of samples for each side and moves the playing sources on by as much, so calls
 * whose result is dropped are there to let time pass: a fade, a filter or the limiter settles
 * before the next measurement. Heard boils a piece of sound down to a few numbers. Other tests
 * move sources by Frame::Step instead, or look into the data of a clip to see how it is loaded,
 * streamed and given up.
 */
#include "engine/core/Assets.h"
#include "engine/core/Frame.h"
#include "engine/core/Maths.h"
#include "engine/sound/ClipData.h"
#include "engine/sound/Limiter.h"
#include "engine/sound/Sound.h"
#include "engine/sound/Stream.h"

#include <SDL.h>
#include <fmt/format.h>
#include <unistd.h>

#include <filesystem>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

constexpr int Rate = 48000;

// One channel with volume as its loudest sample. It starts at phase 0, so tones of one frequency
// begun together add up exactly.
Clip* Tone(float frequency, float seconds, int rate = Rate, float volume = 0.5f) {
    std::vector<float> samples(std::size_t(seconds * float(rate)));
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = volume * std::sin(2 * Pi * frequency * float(i) / float(rate));
    return Clip::Create("tone", samples, rate);
}

// The sound is left and right in turn, two floats for each moment, and must hold at least one
// pair.
struct Heard {
    float frequency, left, right, steepest;  // cycles a second; loudest samples; the greatest step between two
    explicit Heard(const std::vector<float>& sound) : frequency(0), left(0), right(0), steepest(0) {
        int rises = 0;
        for (std::size_t i = 0; i < sound.size(); i += 2) {
            left = std::max(left, std::abs(sound[i]));
            right = std::max(right, std::abs(sound[i + 1]));
            if (i == 0) continue;
            // The sum of both sides is used so that a tone panned wholly to one side is still
            // counted. Each cycle rises through zero once.
            if (sound[i - 2] + sound[i - 1] <= 0 && sound[i] + sound[i + 1] > 0) ++rises;
            // A click shows as a step far larger than any the tone itself makes. Only the left
            // side is looked at.
            steepest = std::max(steepest, std::abs(sound[i] - sound[i - 2]));
        }
        // Half the size is the number of moments: 50 rises in 6000 of them are 50 * 48000 / 6000 =
        // 400. In a piece that short one rise more or less is 8 cycles, hence the loose bounds of
        // the tests.
        frequency = float(rises) * Rate / (float(sound.size()) / 2);
    }
};

// Each test gets a new source. The end of a test renders two seconds because the listener and its
// limiter outlive the test.
struct SoundTest : testing::Test {
    SoundSource* source = nullptr;
    void SetUp() override {
        Listener::Install();
        source = Node::Create("source")->Add<SoundSource>();
    }
    // Nothing sounds on, and the limiter forgets a loud moment only slowly.
    void TearDown() override {
        Frame::Restart();
        Listener::Render(2 * Rate);
    }
};

} // namespace

TEST_F(SoundTest, PitchVolumeAndPlaceAreHeard) {
    // The clip's own rate must not be heard, only the pitch: 400 * 6.73 = 2692. Pan turns down the
    // far side and leaves the near one as it is, so -0.5 halves the right.
    const struct { int rate; float pitch, volume, pan, frequency, left, right; } cases[] = {
        {48000, 1, 1, 0, 400, 0.5f, 0.5f},
        {22050, 1, 1, 0, 400, 0.5f, 0.5f},
        {44100, 0.5f, 0.5f, 0, 200, 0.25f, 0.25f},
        {22050, 6.73f, 1, 0, 2692, 0.5f, 0.5f},
        {48000, 1, 1, 1, 400, 0, 0.5f},
        {48000, 1, 1, -0.5f, 400, 0.5f, 0.25f},
    };
    for (const auto& c : cases) {
        source->clip = Tone(400, 2, c.rate);
        source->pitch = c.pitch;
        source->volume = c.volume;
        source->pan = c.pan;
        source->Play();
        // The beginning is skipped, so that only the settled tone is measured.
        Listener::Render(Rate / 100);
        const Heard heard(Listener::Render(Rate / 8));
        EXPECT_NEAR(heard.frequency, c.frequency, 10) << c.rate << " " << c.pitch;
        EXPECT_NEAR(heard.left, c.left, 0.01f);
        EXPECT_NEAR(heard.right, c.right, 0.01f);
        source->Stop();
        // What the last tone leaves behind is over before the next case.
        Listener::Render(Rate / 100);
    }
}

TEST_F(SoundTest, ALoopHasNoClick) {
    source->clip = Tone(400, 0.25f);  // a hundred whole cycles
    source->loop = true;
    source->Play();
    const Heard heard(Listener::Render(Rate));
    EXPECT_NEAR(heard.frequency, 400, 2);
    // The steepest step of a sine is its volume * 2 * Pi * frequency / Rate, here about 0.026.
    // Five in a hundred are allowed on top, far less than a jump at the seam would make.
    EXPECT_LT(heard.steepest, 0.5f * 2 * Pi * 400 / Rate * 1.05f);
    source->Stop();
    const std::vector<float> end = Listener::Render(Rate / 10);
    // Cut off at its height, the tone would drop by up to 0.5 at once; the stop has to fade.
    EXPECT_LT(Heard(end).steepest, 0.03f) << "nor has its end";
    EXPECT_NEAR(end.back(), 0, 1e-6f);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, OneShotsSoundBesideTheClip) {
    source->clip = Tone(400, 1, Rate, 0.2f);
    source->Play();
    source->PlayOneShot(Tone(400, 1, Rate, 0.2f), 0.5f);
    source->PlayOneShot(Tone(400, 1, Rate, 0.2f));
    // The three are in step, so 0.2 + 0.2 * 0.5 + 0.2 is heard.
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.5f, 0.01f);
    source->clip = nullptr;
    source->Stop();
    // The second one-shot was far from its end, so Stop ends one-shots as well.
    EXPECT_FALSE(source->IsPlaying());
    source->PlayOneShot(Tone(400, 0.05f));
    // A source without a clip counts as playing while a one-shot lasts.
    EXPECT_TRUE(source->IsPlaying());
    Listener::Render(Rate / 10);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, AOneShotKeepsThePitchItBeganWith) {
    source->PlayOneShot(Tone(400, 1));
    source->pitch = 2;
    Listener::Render(Rate / 100);
    // Following the new pitch it would be 800.
    EXPECT_NEAR(Heard(Listener::Render(Rate / 4)).frequency, 400, 10);
}

// Ten voices at once are far too loud. The gain is down before they are heard, without a step.
TEST_F(SoundTest, NothingIsLouderThanTheCeiling) {
    source->clip = Tone(100, 2, Rate, 0.1f);
    source->Play();
    Listener::Render(Rate / 10);
    // With the clip at 0.1 these add up to 5.1.
    for (int i = 0; i < 10; ++i) source->PlayOneShot(Tone(100, 0.2f));
    const Heard heard(Listener::Render(Rate / 2));
    EXPECT_NEAR(heard.left, Limiter::Ceiling, 0.02f);
    EXPECT_LE(heard.left, Limiter::Ceiling + 1e-4f);
    // Left alone, the sum would take steps of about 0.067, and a gain that fell all at once would
    // jump as well.
    EXPECT_LT(heard.steepest, 0.05f);
    // The one-shots last only 0.2 seconds; the rest of the time is for the gain to climb back to
    // where the clip is heard at its 0.1.
    Listener::Render(Rate / 2);
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.1f, 0.002f) << "and it comes back";
}

TEST_F(SoundTest, ThePauseOfTheListenerSparesMusic) {
    auto* music = Node::Create("music")->Add<SoundSource>();
    music->ignoresListenerPause = true;
    music->clip = source->clip = Tone(400, 2, Rate, 0.2f);
    music->Play();
    source->Play();
    Listener::Render(Rate / 10);
    Listener::SetPaused(true);
    // The fade into the pause is over before the positions are noted.
    Listener::Render(Rate / 10);
    const int stood = source->SamplePosition(), went = music->SamplePosition();
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.2f, 0.01f);
    EXPECT_EQ(source->SamplePosition(), stood);
    // At pitch 1 and a clip rate equal to Rate, the position grows by just what is rendered.
    EXPECT_EQ(music->SamplePosition(), went + Rate / 10);
    Listener::SetPaused(false);
    Listener::Render(Rate / 100);
    EXPECT_GT(Heard(Listener::Render(Rate / 10)).left, 0.3f);
    // It goes on from the sample where it stood, and nothing is skipped for the time of the pause.
    EXPECT_EQ(source->SamplePosition(), stood + Rate / 10 + Rate / 100);
}

TEST_F(SoundTest, TheLowPassAndTheReverbAreHeardWhereTheyAreOn) {
    source->clip = Tone(4000, 2);
    source->lowPassOn = true;
    source->lowPassCutoff = 650;
    source->Play();
    Listener::Render(Rate / 10);
    // The tone is at 4000, far above the cutoff of 650, so of 0.5 next to nothing may be left.
    EXPECT_LT(Heard(Listener::Render(Rate / 10)).left, 0.02f);
    // The low-pass stays switched on; this alone has to bypass it.
    source->ignoresEffects = true;
    Listener::Render(Rate / 10);
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.5f, 0.01f);
    source->Stop();
    Listener::Render(Rate / 10);

    Reverb reverb;
    reverb.room = -900;
    Listener::SetReverb(reverb);
    source->ignoresEffects = source->lowPassOn = false;
    source->reverbOn = true;
    source->clip = Tone(400, 0.1f);
    source->Play();
    // The tone ends after 0.1 seconds, so from here on only the reverb can be heard.
    Listener::Render(Rate / 4);
    const float soon = Heard(Listener::Render(Rate / 4)).left;
    Listener::Render(Rate * 2);
    const float late = Heard(Listener::Render(Rate / 4)).left;
    EXPECT_GT(soon, 0.002f);
    EXPECT_LT(soon, 0.3f);
    EXPECT_LT(late, soon / 50) << "the tail fades";
}

TEST_F(SoundTest, WithoutACardPositionsFollowTheFrames) {
    source->clip = Tone(400, 1, 22050);
    source->SetPosition(0.25);
    EXPECT_NEAR(source->Position(), 0.25, 1e-4);
    source->Play();
    // The first number is game time, the second real time. Sound follows the real one: 0.25 + 30 /
    // 60 = 0.75.
    for (int i = 0; i < 30; ++i) Frame::Step(0, 1.0 / 60);  // while game time stands still
    EXPECT_NEAR(source->Position(), 0.75, 0.001);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    Frame::Step(1);
    EXPECT_NEAR(source->Position(), 0.75, 0.001);
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    for (int i = 0; i < 30; ++i) Frame::Step(1.0 / 60);
    EXPECT_FALSE(source->IsPlaying());
    // Half a second from 0.75 passes the end at 1, and a source that has ended stands at the
    // beginning again.
    EXPECT_EQ(source->Position(), 0);

    source->loop = true;
    source->Play();
    for (int i = 0; i < 75; ++i) Frame::Step(1.0 / 60);
    // 75 frames are 1.25 seconds, once around and a quarter.
    EXPECT_NEAR(source->Position(), 0.25, 0.001);
}

TEST_F(SoundTest, TheLeastImportantVoiceMakesRoom) {
    auto add = [&](int priority) {
        auto* one = Node::Create("voice")->Add<SoundSource>();
        one->priority = priority;
        one->clip = source->clip;
        one->Play();
        return one;
    };
    source->clip = Tone(400, 5);
    std::vector<SoundSource*> landings;
    // These take all the voices there are. A higher number is less important, so 255 finds no
    // room, and 0 pushes out one of the 200s.
    for (int i = 0; i < 64; ++i) landings.push_back(add(200));
    EXPECT_FALSE(add(255)->IsPlaying());
    EXPECT_TRUE(add(0)->IsPlaying());
    EXPECT_EQ(std::count_if(landings.begin(), landings.end(), [](SoundSource* s) { return s->IsPlaying(); }), 63);
}

TEST_F(SoundTest, EveryClipOfTheGameIsWhole) {
    int clips = 0;
    for (const char* folder : {"Sfx", "Music"})
        for (const std::string& name : Assets::List(folder, ".ogg")) {
            auto* clip = Assets::Load<Clip>(std::string(folder) + "/" + name);
            ASSERT_TRUE(clip) << name;
            EXPECT_GT(clip->Length(), 0.01f) << name;
            clip->LoadNow();
            EXPECT_EQ(clip->LoadState(), Clip::State::Ready) << "a silent run waits for no disk";
            // Forgetting that it was decoded makes Decode do the work again, so that its answer
            // says something about the file.
            clip->data->decoded = false;
            EXPECT_TRUE(clip->data->Decode()) << name;
            ++clips;
        }
    // Were the folders not found, the loops would run over nothing and the test would pass.
    EXPECT_GT(clips, 40);
}

TEST_F(SoundTest, WhenMemoryIsShortOnlyWhatSoundsKeepsItsSamples) {
    auto *heard = Assets::Load<Clip>("Sfx/ascend_intro"), *unheard = Assets::Load<Clip>("Sfx/ascend_burst");
    for (Clip* clip : {heard, unheard}) ASSERT_TRUE(clip && clip->data->Decode());
    // Copied before the unloading, to compare with what is decoded afterwards.
    const std::vector<std::int16_t> samples = unheard->data->samples;
    source->clip = heard;
    source->Play();
    Assets::UnloadUnused();
    EXPECT_FALSE(heard->data->samples.empty());
    EXPECT_TRUE(unheard->data->samples.empty());
    EXPECT_EQ(unheard->LoadState(), Clip::State::NotLoaded);
    EXPECT_TRUE(unheard->data->Decode());
    EXPECT_EQ(unheard->data->samples, samples);
}

// Music is decoded where it plays. It sounds as if it stood there as a whole, also across its end, after a jump and when slowed.
TEST_F(SoundTest, ALongClipIsHeardPieceByPiece) {
    const auto hear = [&](bool whole) {
        auto* clip = Assets::Load<Clip>("Music/crepe");
        const auto stream = clip->data->stream;
        EXPECT_TRUE(stream);
        // Without its stream and marked as not decoded, the clip has to be decoded as a whole.
        // That gives the sound the pieces are compared with.
        if (whole) {
            clip->data->decoded = false;
            clip->data->stream = nullptr;
        }
        source->clip = clip;
        source->loop = true;
        source->pitch = 1;
        source->Play();
        std::vector<float> heard = Listener::Render(Rate / 3);
        const auto more = [&](float pitch, double second) {
            source->pitch = pitch;
            source->SetPosition(second);
            for (const float sample : Listener::Render(2 * Rate)) heard.push_back(sample);
        };
        // Begins a second before the end and renders two, so the loop's seam lies in the middle.
        more(1, double(clip->Length()) - 1);
        // Slowed to 0.75, the two seconds use up 1.5 of the clip, from a place that wasn't read
        // before.
        more(0.75f, 20.4);
        // However far it jumps, only a few pieces may stay in memory.
        EXPECT_LE(stream->PiecesHeld(), 5);
        source->Stop();
        Listener::Render(Rate / 10);
        // The clip is an asset, so it gets back what was taken from it.
        clip->data->stream = stream;
        return heard;
    };
    const std::vector<float> pieces = hear(false), whole = hear(true);
    ASSERT_EQ(pieces.size(), whole.size());
    float loudest = 0, difference = 0;
    for (std::size_t i = 0; i < whole.size(); ++i) loudest = std::max(loudest, std::abs(whole[i])), difference = std::max(difference, std::abs(whole[i] - pieces[i]));
    // Two silent pieces would be alike too.
    EXPECT_GT(loudest, 0.05f);
    EXPECT_LT(difference, 0.001f);
}

TEST_F(SoundTest, MusicThatCantBeReadAnyMoreEnds) {
    // The process number keeps two runs at the same time from cutting each other's file.
    const auto path = std::filesystem::temp_directory_path() / fmt::format("marrowvane-{}.ogg", ::getpid());
    std::filesystem::copy_file(Assets::Find("Music/crepe", {".ogg"}), path, std::filesystem::copy_options::overwrite_existing);
    auto* clip = Assets::Load<Clip>("Music/crepe");
    // The clip now streams from the copy, and the stream it had is kept to be put back at the end.
    const auto readable = std::exchange(clip->data->stream, std::make_shared<Stream>(path.string(), clip->Samples(), 2));
    source->clip = clip;
    source->loop = true;
    // Shortened only after the stream was made for the full number of samples, so the data runs
    // out in the middle of playing.
    std::filesystem::resize_file(path, 300'000);
    Log::Capture log;
    source->Play();
    Listener::Render(Rate);
    EXPECT_TRUE(source->IsPlaying());
    for (int second = 0; second < 60 && source->IsPlaying(); ++second) Listener::Render(Rate);
    // It loops, so only the failed reading can have ended it. The minute above is a limit in case
    // it never does.
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(clip->LoadState(), Clip::State::Failed);
    std::filesystem::remove(path);
    clip->data->stream = readable;
    // The failure is kept on the clip itself and would still be there for the next one who loads
    // it.
    clip->data->state = Clip::State::Ready;
}

// One wrong number on one source must not silence the others for good.
TEST_F(SoundTest, WhatIsNoNumberIsHeardNowhere) {
    source->clip = Tone(400, 1);
    source->reverbOn = source->lowPassOn = true;
    source->lowPassCutoff = std::numeric_limits<float>::quiet_NaN();
    source->Play();
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.5f, 0.03f) << "it counts as no low-pass";
    // With the reverb on, an infinite sample could stay in its memory and come round again and
    // again.
    source->volume = std::numeric_limits<float>::infinity();
    Listener::Render(Rate / 10);
    source->Stop();
    Listener::Render(Rate);
    source->volume = 1;
    source->Play();
    // The same source is heard as before, which shows that neither the filter nor the reverb kept
    // anything of it. The bound is wide because the reverb adds a little.
    EXPECT_NEAR(Heard(Listener::Render(Rate / 10)).left, 0.5f, 0.03f);
}

TEST_F(SoundTest, OddClipsAreHarmless) {
    source->clip = Clip::Create("nothing", {}, 22050);
    // A loop of no length has no end to reach, so it has to stop by itself.
    source->loop = true;
    source->Play();
    Listener::Render(Rate / 10);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(Assets::Load<Clip>("Sfx/no_such_sound"), nullptr);
}

// Whatever the device does, what sounds goes on where it was.
TEST_F(SoundTest, TheOutputMayGoAndComeBack) {
    // SDL's dummy driver takes the sound in real time without playing it. It is chosen when the
    // device is opened, so this comes before Open.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    int notices = 0;
    // Only notices that a device is there are counted; those with false add 0.
    Listener::OnOutputChanged.Add(source, [&](bool device) { notices += device; });
    Listener::Open();
    source->clip = Tone(400, 60);
    source->Play();
    SDL_Delay(100);
    Frame::Step(0.01);
    const double before = source->Position();
    // Well below the 100 milliseconds waited, to leave the device time to start.
    EXPECT_GT(before, 0.03);
    EXPECT_EQ(notices, 0) << "the start is no change";

    SDL_Event event{};
    event.type = SDL_AUDIODEVICEREMOVED;
    event.adevice.which = 2;  // the first one that is opened
    SDL_PushEvent(&event);
    Frame::Step(0.01);
    Frame::Step(0.01);
    // One notice with true: an output was opened again after the removal.
    EXPECT_EQ(notices, 1);
    SDL_Delay(100);
    EXPECT_TRUE(source->IsPlaying());
    // Had the source begun anew, it would hardly have passed its old place; it went on from there.
    EXPECT_GT(source->Position(), before + 0.03);
    // Later tests render by themselves, without a device that takes sound too.
    Listener::Close();
}
