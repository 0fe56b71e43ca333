/*
 * Plays the sound effects of the game scene: single cues go through shared sources, while landings
 * and kills are handed to voices of their own. Play is the gate for the shared sources; it drops
 * what is hushed or too frequent, and PlayOneOf and PlayLadder only choose clip or pitch before
 * it. The ticket machine bypasses it with the last source, which FreeSource leaves out. LateUpdate
 * steps the voices, applies the distance effect and settles the click of the frame. Created has to
 * run first, since it makes the sources and reads the kits.
 */
#include "audio/AudioPool.h"

#include "engine/core/Assets.h"
#include "audio/MusicDirector.h"
#include "platform/IntensityDirector.h"
#include "platform/Moment.h"
#include "run/CutleryTable.h"
#include "run/LevelTable.h"

namespace Marrowvane {
namespace {

constexpr float OtherInterval = 0.05f;
constexpr float LaunchGain = 0.562f, LaunchInStorm = 0.2f;
constexpr float ClickVolume = 0.4f, KillPan = 0.6f;
constexpr float LeastPitch = 0.05f;  // for how long a sound keeps its source
// The low-pass and the room of far sounds.
constexpr float NearCutoff = 6000, FarCutoff = 650, NearRoom = -10000, FarRoom = -900;

} // namespace

Clip* AudioPool::Sfx(std::string_view name) {
    Clip* clip = Assets::Load<Clip>(fmt::format("Sfx/{}", name));
    if (clip) clip->LoadNow();
    return clip;
}

bool AudioPool::Hushed() const { return !hushBypass && Moment::Is(Moment::VoidHushesSounds); }

void AudioPool::Created() {
    Instance = this;
    UiSfx::Pool = this;
    GameSettings::OnChanged.Add(this, &AudioPool::ApplySfxVolume);
    // At least two: one to share and one for the ticket machine. FreeSource takes a remainder by
    // the size less one, which must not be zero.
    pool.resize(std::size_t(sourceCount < 3 ? 2 : sourceCount));
    for (std::size_t i = 0; i < pool.size(); ++i) pool[i].source = AddSource(fmt::format("Source {}", i));
    // Lies far enough back that the first play of a channel passes its interval even when the
    // clock is near zero.
    lastPlay.fill(-10);
    ladderLast.fill(-10);
    kills.Create(*this);
    landings.Create(*this);
    if (const auto table = Assets::LoadText("Sfx/V16/kit")) kits.Read(*table);
    LoadSounds();
}

void AudioPool::Destroyed() {
    // Another pool may have taken over already; its Instance and the shared distance are then left
    // alone.
    if (Instance != this) return;
    Instance = nullptr;
    far = 0;
}

SoundSource* AudioPool::AddSource(std::string name) { return Node::Create(std::move(name), &GetNode())->Add<SoundSource>(); }

// The source that is free next in turn; when none is, the one that will be first.
AudioPool::Pooled* AudioPool::FreeSource() {
    const int count = int(pool.size()) - 1;
    const double now = Time::Real();
    int found = -1;
    for (int i = 0; i < count; ++i) {
        const int at = (nextSource + i) % count;
        // Remembers the earliest to finish in case none is free: with ends at 5, 3 and 4 and the
        // clock at 2, the second is taken.
        if (found < 0 || pool[std::size_t(at)].busyUntil < pool[std::size_t(found)].busyUntil) found = at;
        if (pool[std::size_t(at)].busyUntil <= now) { found = at; break; }
    }
    nextSource = (found + 1) % count;
    return &pool[std::size_t(found)];
}

void AudioPool::Play(Clip* clip, float volume, Channel channel, Tone tone) {
    if (!clip || Hushed() || (channel == Channel::Launch && AsmrQuiet())) return;
    const std::size_t c = std::size_t(channel);
    float interval = c < channelMinInterval.size() ? channelMinInterval[c] : OtherInterval;
    const float density = Clamp01(IntensityDirector::Density());
    if (channel == Channel::Landing) {
        // Dividing by the calm value leaves the asked volume untouched in calm play; with 0.5 and
        // 0.3 a full storm brings it to 0.6 of that. The interval widens as well, from 0.05 to
        // 0.12 seconds.
        volume *= Lerp(landingVolumeByDensity.x, landingVolumeByDensity.y, density) / std::max(landingVolumeByDensity.x, 0.0001f);
        interval = Lerp(landingIntervalByDensity.x, landingIntervalByDensity.y, density);
    } else if (channel == Channel::Launch) {
        volume *= LaunchGain * Lerp(1, LaunchInStorm, density);
    }
    const double now = Time::Real();
    // The limit is for the channel, not the clip. A forced sound skips it but still sets lastPlay,
    // so it can hold back the next one.
    if (!tone.force && now - lastPlay[c] < double(interval)) {
        if (clip == offered.clip) offered.of->turns = offered.before;  // who isn't heard had no turn
        return;
    }
    lastPlay[c] = now;

    Pooled& pooled = *FreeSource();
    const float rate = tone.pitch * (tone.jitter ? Random::Range(1 - pitchJitter, 1 + pitchJitter) : 1), sfx = GameSettings::SfxVolume();
    // Kept with the source so that later changes of distance or volume still know whether they
    // apply to its sound.
    pooled.field = channel != Channel::UI;
    pooled.source->pitch = rate;
    pooled.source->volume = sfx * (pooled.field ? FarGain() : 1);
    ApplyFar(*pooled.source, pooled.field);
    pooled.source->PlayOneShot(clip, volume);
    MusicDirector::ReportSfx(channel, volume * sfx);
    // Pitch changes the duration: a clip of one second at pitch 2 holds the source for half a
    // second. The larger end wins because a source taken while busy may have a longer sound on it.
    pooled.busyUntil = std::max(pooled.busyUntil, now + double(clip->Length() / std::max(std::abs(rate), LeastPitch)));
}

void AudioPool::PlayOneOf(std::span<Clip* const> clips, float volume, Channel channel, float pitch) {
    if (!clips.empty()) Play(clips[std::size_t(Random::Range(0, int(clips.size())))], volume, channel, {.pitch = pitch, .jitter = true});
}

void AudioPool::PlayLadder(Clip* clip, float volume, Channel channel, std::span<const int> scale) {
    const std::size_t c = std::size_t(channel);
    const double now = Time::Real();
    // The step climbs even if Play then drops the sound. A play 0.3 seconds after the last one
    // goes up by one, a play after 0.5 seconds starts again at 0.
    ladderStep[c] = now - ladderLast[c] <= double(ladderWindow) ? std::min(ladderStep[c] + 1, ladderMaxSteps) : 0;
    ladderLast[c] = now;
    // Past its end a scale stays on its last note: with 0, 4, 7 the fourth play in a row still
    // gets 7. Without a scale each step is one semitone.
    const int semis = scale.empty() ? ladderStep[c] : scale[std::min(std::size_t(ladderStep[c]), scale.size() - 1)];
    Play(clip, volume, channel, {.pitch = std::exp2(float(semis) / 12)});
}

// Landings and kills -------------------------------------------------------------------------

void AudioPool::PlayLanding(const SurfaceDef* surface, const CutleryDef* def, Vec2 at, int weight, bool manual) {
    if (!Hushed()) landings.Land(kits.Find(surface, def), LandingVoices::FieldX(at.x), def ? def->tier : 1, weight, manual);
}

// Looks for a clip in three places: the surface's own, then the next in turn from its material's
// kit, then the common kill sound. Only the kit brings an envelope and a gain, and its turn
// advances only when it is used.
void AudioPool::PlayMaterialKill(const SurfaceDef* surface, Vec2 origin, bool chain) {
    if (Hushed()) return;
    LandKit* kit = kits.Material(surface);
    LandKit::Sound sound;
    float volume = 1;
    if (surface) sound.clip = surface->destroyClip.Get();
    if (!sound.clip && kit && !kit->kills.empty()) {
        sound = kit->kills[std::size_t(kit->killTurns.Next(int(kit->kills.size())))];
        volume = kit->killGain;
    }
    if (!sound.clip) sound.clip = Of(Sound::Kill);
    kills.Kill(sound.clip, sound.envelope, volume, chain, LandingVoices::FieldX(origin.x) * KillPan);
}

void AudioPool::PlayKill(float volume, bool chain) {
    if (!Hushed()) kills.Kill(Of(Sound::Kill), {}, volume, chain, 0);
}

// Takes the first kill of the kit without advancing its turns, so asking does not change what is
// heard next. Null means that the surface has no sound of its own.
Clip* AudioPool::KillClipOf(const SurfaceDef* surface) {
    if (!surface) return nullptr;
    if (Clip* own = surface->destroyClip) return own;
    const LandKit* kit = kits.Material(surface);
    return kit && !kit->kills.empty() ? kit->kills[0].clip.Get() : nullptr;
}

// How the field is heard -----------------------------------------------------------------------

void AudioPool::ApplyFar(SoundSource& source, bool field) {
    source.lowPassOn = source.reverbOn = field && far > 0.001f;
    source.lowPassCutoff = Lerp(NearCutoff, FarCutoff, far);
}

void AudioPool::ApplyFarToAll() {
    // appliedFar begins at -1, outside the range of far, so the first call does the work.
    if (Approximately(far, appliedFar)) return;
    appliedFar = far;
    Reverb room;
    room.room = Lerp(NearRoom, FarRoom, far);
    Listener::SetReverb(room);
    for (Pooled& pooled : pool) ApplyFar(*pooled.source, pooled.field);
    for (SoundVoice& voice : landings.voices) ApplyFar(*voice.source, true);
    for (SoundVoice& voice : kills.voices) ApplyFar(*voice.source, true);
}

void AudioPool::ApplySfxVolume() {
    for (Pooled& pooled : pool) pooled.source->volume = GameSettings::SfxVolume() * (pooled.field ? FarGain() : 1);
    kills.Refresh();
}

void AudioPool::FadeOutScene(float seconds) {
    struct Fading { Ref<SoundSource> source; float from; };
    std::vector<Fading> fading;
    // Each playing source is noted with its present volume, so that all reach zero together: one
    // at 0.8 is at 0.4 after half the time.
    const auto add = [&](SoundSource& source) { if (source.IsPlaying()) fading.push_back({&source, source.volume}); };
    for (SoundVoice& voice : kills.voices) voice.target = 0;
    for (SoundVoice& voice : landings.voices) {
        voice.target = 0;
        add(*voice.source);
    }
    for (Pooled& pooled : pool) add(*pooled.source);
    // The sounds are passed as parameters, which live in the coroutine's frame. Captures would be
    // gone with the lambda at the end of this statement, while the routine runs on for many
    // frames.
    StartRoutine([](std::vector<Fading> sounds, float length) -> Routine {
        for (double t = 0; t < double(length); ) {
            co_await NextFrame();
            t += double(Time::RealDelta());
            for (const Fading& one : sounds) if (one.source) one.source->volume = one.from * (1 - Clamp01(float(t) / std::max(length, 0.001f)));
        }
        // A length of zero skips the loop and comes straight here.
        for (const Fading& one : sounds) if (one.source) one.source->Stop();
    }(std::move(fading), seconds));
}

void AudioPool::LateUpdate() {
    const float dt = Time::RealDelta();
    landings.Step(dt);
    kills.Step(dt);
    ApplyFarToAll();
    // A frame without a click ends here, so whatever must run each frame belongs above.
    if (clickFrame != Time::Frame()) return;
    clickFrame = -1;
    // Waiting until now lets a result marked after the click in the same frame still replace it.
    if (resultFrame != Time::Frame()) PlayForced(Of(Sound::Click), ClickVolume, Channel::UI);
}

// The ticket machine -----------------------------------------------------------------------------

void AudioPool::PlayGachaCue(Clip* clip, float volume, int count) {
    if (count < 1 || !clip || pool.empty() || Hushed()) return;
    constexpr float LouderEach = 0.05f;
    constexpr int MostLouder = 5;
    Pooled& machine = pool.back();
    machine.field = false;
    machine.source->pitch = 1;
    machine.source->volume = GameSettings::SfxVolume();
    // Each further event adds a twentieth: three give 1.1 times the volume, six or more give 1.25.
    machine.source->PlayOneShot(clip, volume * (1 + LouderEach * float(std::min(count - 1, MostLouder))));
    machine.busyUntil = std::max(machine.busyUntil, Time::Real() + double(clip->Length()));
}

void AudioPool::PlayGachaBatch(Clip* clip, float volume, int count, double time, bool dense, double interval, Batch& batch) {
    if (count < 1) return;
    // With an interval of 0.1, two arrivals at 0 sound at once, three at 0.05 wait, and one at
    // 0.12 plays as four. What waits is played only by a later call.
    batch.pending += count;
    // Written as a negation so that a time that is not a number also counts as now.
    if (!(time >= 0)) time = Time::Real();
    // The tiny addition keeps rounding from rejecting events that are exactly one interval apart.
    if (dense && time - batch.last + 0.000001 < interval) return;
    batch.last = time;
    PlayGachaCue(clip, volume, std::exchange(batch.pending, 0));
}

void AudioPool::StopGacha() {
    if (pool.empty()) return;
    pool.back().source->Stop();
    pool.back().busyUntil = 0;
    // Drops the counts still waiting, or they would make the next batch louder.
    ticketsIn = capsules = {};
}

} // namespace Marrowvane
