/*
 * Plays kills on a few voices and thins them out when they come fast. A lone kill starts at once;
 * one in a chain either starts a step higher or waits in pending until Step finds the gap has
 * passed. Start quietens the voices still sounding, takes one from MakeRoom and ducks the
 * landings. Create must come first, and Step has to run regularly for fades and the waiting kill.
 */
#include "audio/KillVoices.h"

#include "audio/AudioPool.h"
#include "audio/MusicDirector.h"

namespace Marrowvane {
namespace {

constexpr int MostAtOnce = 3;
constexpr double ChainGap = 0.14, ChainReset = 0.4;  // seconds
constexpr float StepGain = 0.8f, LeastGain = 0.5f, FadeSeconds = 0.03f;
constexpr int HighestStep = 7;  // in semitones

float Loudness() { return GameSettings::SfxVolume() * AudioPool::FarGain(); }

} // namespace

void KillVoices::Create(AudioPool& owner) {
    pool = &owner;
    for (std::size_t i = 0; i < voices.size(); ++i) voices[i].source = pool->AddSource(fmt::format("KillVoice {}", i));
}

void KillVoices::Kill(Clip* clip, const SoundEnvelope& envelope, float volume, bool chain, float pan) {
    if (!clip) return;
    const Sound sound{clip, envelope, volume, pan};
    if (!chain) return Start(sound, 0);
    const double now = Time::Real();
    if (now - lastChained > ChainReset) {
        chainStep = 0;
        pending = {};
    }
    lastChained = now;
    // Only the newest waits: of kills at 0, 0.05 and 0.1 seconds the second is dropped, and the
    // third sounds from 0.14 on, a semitone up.
    if (chainStep > 0 && now - lastHeard < ChainGap) pending = sound;
    else StartInChain(sound);
}

void KillVoices::StartInChain(const Sound& sound) {
    lastHeard = Time::Real();
    Start(sound, chainStep++);
}

void KillVoices::Start(const Sound& sound, int step) {
    // Earlier kills make way.
    SoundVoice* oldest = nullptr;
    int active = 0;
    for (SoundVoice& voice : voices) {
        if (!voice.Active()) continue;
        voice.target /= 2;
        ++active;
        if (!oldest || voice.start < oldest->start) oldest = &voice;
    }
    // With three already active the oldest fades out entirely, so the new one makes three again.
    if (active >= MostAtOnce) oldest->target = 0;

    // Successive steps give 1, 0.8, 0.64, 0.512 and then stay at 0.5. The pitch climbs on to seven
    // semitones, about 1.5 times.
    const float gain = std::max(std::pow(StepGain, float(step)), LeastGain) * sound.volume;
    SoundVoice& voice = MakeRoom();
    AudioPool::ApplyFar(*voice.source, true);
    voice.Begin(sound.clip, sound.envelope, gain, std::exp2(float(std::min(step, HighestStep)) / 12),
                Clamp(AudioPool::PanWidth() * sound.pan, -1.f, 1.f), Loudness());
    pool->landings.DuckForKill();
    pool->lastPlay[std::size_t(AudioPool::Channel::Kill)] = Time::Real();
    MusicDirector::ReportSfx(AudioPool::Channel::Kill, gain * GameSettings::SfxVolume());
}

// A free voice, else the oldest that fades, else the oldest.
SoundVoice& KillVoices::MakeRoom() {
    SoundVoice *faded = nullptr, *oldest = nullptr;
    for (SoundVoice& voice : voices) {
        if (!voice.Playing()) return voice;
        if (!oldest || voice.start < oldest->start) oldest = &voice;
        // A voice already on its way to silence is less missed when cut off than one still meant
        // to be heard.
        if (voice.target <= 0 && (!faded || voice.start < faded->start)) faded = &voice;
    }
    return faded ? *faded : *oldest;
}

void KillVoices::Refresh() {
    for (SoundVoice& voice : voices) if (voice.Playing()) voice.source->volume = Loudness() * voice.gain;
}

void KillVoices::Step(float dt) {
    // Emptying pending as it is taken makes sure it sounds only once.
    if (pending.clip && Time::Real() - lastHeard >= ChainGap) StartInChain(std::exchange(pending, {}));
    for (SoundVoice& voice : voices) if (voice.Playing() && voice.Fade(FadeSeconds, dt)) voice.source->volume = Loudness() * voice.gain;
}

} // namespace Marrowvane
