/*
 * Starts, steers and ends the voices in the mixer's table on behalf of sound sources. A source
 * keeps only number handles; Find turns one into a voice, or into null once that voice has ended,
 * is fading or has lost its place to another sound. Start fills a free place, and DirectAll copies
 * the sources' settings into their voices and then feeds the streams of long clips. In a source's
 * list the first handle belongs to its own clip, the later ones to one-shots.
 */
#include "engine/core/Maths.h"
#include "engine/sound/Driver.h"
#include "engine/sound/Stream.h"

#include <algorithm>

namespace Engine {

Mixer SoundDriver::mixer;

namespace {

constexpr int Slots = 128;  // a handle is the voice's number in the table and how often that place was used

// Serial 3 in place 5 gives 3 * 128 + 5 + 1 = 390, and Find takes it apart again: 389 % 128 = 5,
// 389 / 128 = 3. The 1 keeps 0 free for "no voice".
int Handle(const Voice& voice) { return voice.serial * Slots + int(&voice - SoundDriver::mixer.voices.data()) + 1; }

// Not told to end: those that fade away count no longer.
bool Sounds(const Voice& voice) { return voice.state == Voice::State::Playing && !voice.ending; }

// NaN isn't greater than 0 either, so it becomes 0 too.
float Positive(float value) { return value > 0 ? value : 0; }

// When too many sound at once, the least important one makes room, or the new one isn't heard.
bool MakeRoom(int priority) {
    int sounding = 0;
    Voice* least = nullptr;
    for (Voice& voice : SoundDriver::mixer.voices) {
        if (!Sounds(voice)) continue;
        ++sounding;
        // A greater number means less important; among equals the quieter voice goes first.
        if (!least || voice.priority > least->priority || (voice.priority == least->priority && voice.volume < least->volume)) least = &voice;
    }
    if (sounding < Mixer::Heard) return true;
    // With equal priority the old voice yields: only a new one with a greater number is turned
    // away.
    if (least->priority < priority) return false;
    // It keeps its place in the table while it fades, so Start has to find another one.
    least->ending = true;
    return true;
}

} // namespace

int SoundDriver::Start(SoundSource& source, Clip& clip, bool oneShot, double position, float volume) {
    if (!MakeRoom(source.priority)) return 0;
    for (Voice& voice : mixer.voices) {
        if (voice.state == Voice::State::Playing) continue;
        clip.LoadNow();
        Mixer::Free(voice);
        voice.clip = clip.data;
        // Handles of the sound that had this place before no longer match.
        voice.serial = (voice.serial + 1) & 0xffffff;
        voice.source = &source;
        voice.oneShot = oneShot;
        voice.ownVolume = Positive(volume);
        voice.position = position;
        // Needs source, oneShot and ownVolume, set above. It leaves a one-shot's pitch alone, so
        // that is set once below and stays as it was at the start.
        Direct(voice);
        voice.pitch = Positive(source.pitch);
        // Last, with release: a thread that reads Playing with acquire also sees all the fields
        // above.
        voice.state.store(Voice::State::Playing, std::memory_order_release);
        return Handle(voice);
    }
    return 0;
}

Voice* SoundDriver::Find(int handle) {
    if (handle <= 0) return nullptr;
    Voice& voice = mixer.voices[std::size_t((handle - 1) % Slots)];
    return voice.serial == (handle - 1) / Slots && Sounds(voice) ? &voice : nullptr;
}

void SoundDriver::End(int handle) {
    if (Voice* voice = Find(handle)) {
        // The source may be gone before the fade is over.
        voice->source = nullptr;
        voice->ending = true;
    }
}

void SoundDriver::Direct(Voice& voice) {
    const SoundSource& source = *voice.source;
    voice.volume = Positive(source.volume) * voice.ownVolume;
    if (!voice.oneShot) voice.pitch = Positive(source.pitch);
    // Only NaN differs from itself; it counts as 0 here.
    voice.pan = source.pan == source.pan ? Clamp(source.pan, -1.f, 1.f) : 0;
    voice.priority = source.priority;
    voice.loop = source.loop && !voice.oneShot;
    const bool dulled = source.lowPassOn && !source.ignoresEffects && source.lowPassCutoff == source.lowPassCutoff;
    // At least 10 while the filter is on, which keeps 0 free for off.
    voice.cutoff = dulled ? std::max(source.lowPassCutoff, 10.f) : 0;
    voice.reverb = source.reverbOn && !source.ignoresEffects;
    voice.held = source.paused || (Listener::Paused() && !source.ignoresListenerPause);
}

void SoundDriver::DirectAll() {
    for (Voice& voice : mixer.voices) {
        if (voice.state == Voice::State::Done) Mixer::Free(voice);  // its samples may go
        if (!Sounds(voice) || !voice.source) continue;
        Direct(voice);
        if (!Silent() && !voice.clip->decoded && voice.clip->state == Clip::State::Ready) Clip::Data::DecodeLater(voice.clip);
    }
    if (!Silent()) FeedStreams(false);
}

// Long clips are decoded where they play, or will after a jump.
void SoundDriver::FeedStreams(bool now) {
    Stream* streams[std::tuple_size_v<decltype(mixer.voices)>];
    int count = 0;
    for (const Voice& voice : mixer.voices) {
        // Fading voices are still Playing and need samples too; Sounds would leave them out.
        if (voice.state != Voice::State::Playing || !voice.clip->stream) continue;
        Stream* stream = voice.clip->stream.get();
        if (const double seek = voice.seek; seek >= 0) stream->Want(seek);
        stream->Want(voice.position);
        // Each stream once: Settle clears the wanted pieces, so a second call would let go of
        // everything the first had kept.
        if (std::find(streams, streams + count, stream) == streams + count) streams[count++] = stream;
    }
    for (int i = 0; i < count; ++i) now ? streams[i]->SettleNow() : streams[i]->Settle();
}

void SoundSource::Play() {
    if (!ActiveAndEnabled() || !clip) return;
    if (voices.empty()) voices.push_back(0);
    if (paused && SoundDriver::Find(voices[0])) return Resume();
    paused = false;
    SoundDriver::End(voices[0]);
    voices[0] = SoundDriver::Start(*this, *clip, false, startAt, 1);
    startAt = 0;
}

void SoundSource::PlayOneShot(Clip* shot, float shotVolume) {
    if (!ActiveAndEnabled() || !shot) return;
    // One-shots are looked for from the second place on, so the first must exist.
    if (voices.empty()) voices.push_back(0);
    // Places of ended one-shots are used again.
    auto free = std::find_if(voices.begin() + 1, voices.end(), [](int handle) { return !SoundDriver::Find(handle); });
    if (free == voices.end()) free = voices.insert(free, 0);
    *free = SoundDriver::Start(*this, *shot, true, 0, shotVolume);
}

void SoundSource::Stop() {
    for (int& handle : voices) {
        SoundDriver::End(handle);
        handle = 0;
    }
    startAt = 0;
    paused = false;
}

void SoundSource::Pause() {
    paused = true;
    for (int handle : voices) if (Voice* voice = SoundDriver::Find(handle)) SoundDriver::Direct(*voice);
}
void SoundSource::Resume() {
    paused = false;
    for (int handle : voices) if (Voice* voice = SoundDriver::Find(handle)) SoundDriver::Direct(*voice);
}

bool SoundSource::IsPlaying() const {
    return !paused && std::any_of(voices.begin(), voices.end(), [](int handle) { return SoundDriver::Find(handle) != nullptr; });
}

int SoundSource::SamplePosition() const {
    const Voice* voice = voices.empty() ? nullptr : SoundDriver::Find(voices[0]);
    if (!voice) return ToInt(startAt);
    // While a jump is pending, the place sought is told. A clip of 1000 samples gives at most 999,
    // an empty one 0.
    double sought = voice->seek;
    return std::min(ToInt(sought >= 0 ? sought : voice->position.load()), std::max(voice->clip->length - 1, 0));
}
void SoundSource::SetSamplePosition(int sample) {
    sample = std::max(sample, 0);
    if (Voice* voice = voices.empty() ? nullptr : SoundDriver::Find(voices[0])) voice->seek = sample;
    else startAt = sample;
}
double SoundSource::Position() const { return clip ? double(SamplePosition()) / clip->Rate() : 0; }
void SoundSource::SetPosition(double seconds) { if (clip) SetSamplePosition(RoundToInt(seconds * clip->Rate())); }

void SoundSource::Disabled() { Stop(); }
void SoundSource::Destroyed() { Stop(); }

} // namespace Engine
