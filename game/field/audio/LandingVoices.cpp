#include "audio/LandingVoices.h"

#include "audio/AudioPool.h"
#include "audio/MusicDirector.h"
#include "cutlery/CutleryInstance.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr int MostAtOnce = 12;  // the other two voices let earlier ones fade
constexpr int Priority = 200;
constexpr float Volume = 0.5f, FadeSeconds = 0.03f;
constexpr float Budget = 0.7f, LeastShare = 0.1f;  // of all landings and kills together

// By hand: at most one in so many seconds, give or take.
constexpr double HandGap = 0.05;
constexpr float HandGapJitter = 0.3f, HandDb = 1, HandRate = 12;
// The others gather for about this long.
constexpr double TickSeconds = 1.0 / 30;
constexpr float GatheredDb = -3, SinglePan = 0.7f, ClusterPan = 0.45f;

constexpr float DbPerDouble = 1.5f, MostDb = 5, CalmRate = 3, RateSeconds = 1;
constexpr float DuckDb = -5, DuckFall = 0.01f / 3, DuckRise = 0.45f / 3;
constexpr double DuckHold = 0.12;

float Db(float db) { return MusicState::Db(db); }

} // namespace

float LandingVoices::FieldX(float worldX) {
    const Rect field = PlayfieldBounds::PlayfieldRect;
    const float u = field.width == 0 ? -1 : (worldX - field.x) / field.width;
    return u < 0 ? -1 : 2 * Clamp01(u) - 1;
}
float LandingVoices::GrowDb(float landingsPerSecond) {
    return std::min(DbPerDouble * std::log2(std::max(landingsPerSecond / CalmRate, 1.f)), MostDb);
}
float LandingVoices::Grow(float landingsPerSecond) { return Db(GrowDb(landingsPerSecond)); }

// To the right the notes climb; larger pieces sound lower.
int LandingVoices::NoteIndex(float x, int tier, int noteCount) {
    const int across = FloorToInt(double((x + 1) / 2) * noteCount * 0.999), lower = FloorToInt((tier - 1) / 2.0 + 0.5);
    return Clamp(across - lower, 0, noteCount - 1);
}
int LandingVoices::SizeIndex(int landings, const std::vector<int>& sizes) {
    int found = 0;
    for (int i = 0; i < int(sizes.size()); ++i) if (sizes[std::size_t(i)] <= landings) found = i;
    return found;
}

void LandingVoices::Create(AudioPool& owner) {
    pool = &owner;
    for (std::size_t i = 0; i < voices.size(); ++i) {
        voices[i].source = pool->AddSource(fmt::format("LandVoice {}", i));
        voices[i].source->priority = Priority;
    }
}

void LandingVoices::Land(LandKit* kit, float x, int tier, int weight, bool manual) {
    ++frameAll;
    if (!manual) ++frameAuto;
    if (!kit) return;
    const double now = Time::Real();
    if (manual && now - lastByHand >= handGap) {
        lastByHand = now;
        handGap = HandGap * double(1 - HandGapJitter + 2 * HandGapJitter * Random::Value());
        PlaySingle(*kit, x, tier, weight, Volume * Db(HandDb) * Grow(std::min(rateAll, HandRate)), SinglePan);
        return;
    }
    if (tick.count > 0 && (now >= tick.end || tick.kit != kit)) Flush();
    if (tick.count == 0) tick = {.kit = kit, .firstTier = tier, .firstWeight = weight, .end = now + TickSeconds * double(0.75f + 0.6f * Random::Value())};
    ++tick.count;
    tick.xSum += x;
    tick.tierSum += tier;
}

void LandingVoices::Flush() {
    const Tick t = std::exchange(tick, {});
    if (t.count == 0) return;
    const float n = float(t.count), x = t.xSum / n;
    const float gain = Volume * Db(GatheredDb) * Grow(rateAll) / std::sqrt(std::max(std::min(rateAuto + 0.01f, 30.f) / 4, 1.f));
    if (t.count < 2 || t.kit->clusters.empty()) return PlaySingle(*t.kit, x, t.firstTier, t.firstWeight, gain * std::min(std::sqrt(n), 2.f), SinglePan);

    const std::size_t size = std::size_t(SizeIndex(t.count, t.kit->clusterSizes));
    const auto& variants = t.kit->clusters[size];
    const LandKit::Sound& sound = variants[std::size_t(Random::Range(0, int(variants.size())))];
    const float pitch = t.kit->tonal ? 1 : CutleryInstance::TierPitch(FloorToInt(t.tierSum / double(t.count) + 0.5)) * (0.97f + 0.06f * Random::Value());
    Start(sound, t.kit->landGain * gain * std::sqrt(n / float(t.kit->clusterSizes[size])), pitch, x * ClusterPan);
}

void LandingVoices::PlaySingle(LandKit& kit, float x, int tier, int weight, float gain, float panWidth) {
    int clip = -1;
    float pitch;
    if (kit.tonal) {
        const int note = kit.notes[std::size_t(NoteIndex(x, tier, int(kit.notes.size())))];
        int root = kit.root;
        if (!kit.roots.empty()) {
            // Clips that sound close to the note already; of them any.
            int close = 0;
            for (int i = 0; i < int(kit.roots.size()); ++i) {
                const int at = kit.roots[std::size_t(i)];
                if (at >= 0 && std::abs(at - note) <= 2 && Random::Range(0, ++close) == 0) clip = i;
            }
            if (clip < 0) clip = kit.impactTurns.Next(int(kit.impacts.size()));
            if (kit.roots[std::size_t(clip)] >= 0) root = kit.roots[std::size_t(clip)];
        }
        constexpr float DetuneCents = 10;
        pitch = std::exp2((2 * Random::Value() - 1) * DetuneCents / 1200 + float(note - root) / 12);
    } else {
        pitch = CutleryInstance::TierPitch(tier) * (0.96f + 0.08f * Random::Value());
        if (weight > 1) pitch *= 1 - std::min(0.03f * std::log2(float(weight)), 0.12f);
    }
    if (clip < 0) clip = kit.impactTurns.Next(int(kit.impacts.size()));
    Start(kit.impacts[std::size_t(clip)], kit.landGain * gain, pitch, x * panWidth);
}

void LandingVoices::Start(const LandKit::Sound& sound, float gain, float pitch, float pan) {
    if (!(gain > 0) || !sound.clip) return;
    SoundVoice *free = nullptr, *quietest = nullptr, *faded = nullptr;
    float sum = 0, quietestLevel = 0;
    int active = 0;
    for (SoundVoice& voice : voices) {
        if (!voice.Playing()) {
            if (!free) free = &voice;
        } else if (voice.target <= 0) {
            if (!faded || voice.gain < faded->gain) faded = &voice;
        } else {
            const float level = voice.Level();
            sum += level;
            ++active;
            if (!quietest || level < quietestLevel) {
                quietest = &voice;
                quietestLevel = level;
            }
        }
    }
    for (const SoundVoice& voice : pool->kills.voices) if (voice.Playing()) sum += voice.Level();

    // What would be too loud with all the others sounds softer.
    const float onset = sound.envelope.levels[0] * gain;
    if (onset > 0 && sum + onset > Budget) gain *= std::max((Budget - sum) / onset, LeastShare);
    if (active >= MostAtOnce) quietest->target = 0;

    SoundVoice& voice = free ? *free : faded ? *faded : *quietest;
    AudioPool::ApplyFar(*voice.source, true);
    voice.Begin(sound.clip, sound.envelope, gain, pitch, Clamp(AudioPool::PanWidth() * pan, -1.f, 1.f), Loudness());
    MusicDirector::ReportSfx(AudioPool::Channel::Landing, gain * GameSettings::SfxVolume());
}

float LandingVoices::Loudness() const { return AudioPool::FarGain() * GameSettings::SfxVolume() * duck; }

void LandingVoices::Refresh() {
    for (SoundVoice& voice : voices) if (voice.Playing()) voice.source->volume = Loudness() * voice.gain;
}

void LandingVoices::DuckForKill() {
    duckUntil = Time::Real() + DuckHold;
    duck = std::min(duck, Db(DuckDb));
    Refresh();
}

void LandingVoices::Step(float dt) {
    if (dt > 0) {
        rateAll = Approach(rateAll, float(frameAll) / dt, dt, RateSeconds);
        rateAuto = Approach(rateAuto, float(frameAuto) / dt, dt, RateSeconds);
        frameAll = frameAuto = 0;
    }
    const double now = Time::Real();
    if (tick.count > 0 && now >= tick.end) Flush();
    const float target = now < duckUntil ? Db(DuckDb) : 1;
    duck = Approach(duck, target, dt, target < duck ? DuckFall : DuckRise);
    for (SoundVoice& voice : voices) if (voice.Playing() && voice.Fade(FadeSeconds, dt)) voice.source->volume = Loudness() * voice.gain;
}

} // namespace Marrowvane
