#pragma once

#include "engine/sound/Sound.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// Which of several sounds comes next: any, but none of the last two where there is a choice.
class Turns {
public:
    int Next(int count) {
        int next = 0;
        do next = Random::Range(0, count); while ((count > 1 && next == last) || (count > 2 && next == before));
        before = std::exchange(last, next);
        return next;
    }

private:
    int last = -1, before = -1;
};

// How loud a clip is at ten moments after its start; it never rises.
struct SoundEnvelope {
    static constexpr int Count = 10;
    using Times = std::array<float, Count>;
    static inline Times times{0, 0.005f, 0.01f, 0.02f, 0.04f, 0.08f, 0.16f, 0.32f, 0.64f, 1.28f};  // seconds
    std::array<float, Count> levels{0.5f, 0.45f, 0.4f, 0.3f, 0.2f, 0.1f, 0.05f, 0.02f, 0.01f, 0};

    float At(double seconds) const {  // what holds since the last moment
        int i = 0;
        while (i + 1 < Count && seconds >= double(times[std::size_t(i + 1)])) ++i;
        return levels[std::size_t(i)];
    }
};

// A voice of its own for landings and kills: it knows how loud it is right now, and makes way by fading.
struct SoundVoice {
    Ref<SoundSource> source;
    float gain = 0, target = 0;
    double start = 0;
    SoundEnvelope envelope{};

    bool Playing() const { return source && source->IsPlaying(); }
    bool Active() const { return target > 0 && Playing(); }
    float Level() const { return gain * envelope.At((Time::Real() - start) * double(source->pitch)); }

    // Takes a step towards the target; false when the voice has faded away.
    bool Fade(float seconds, float dt) {
        gain = MoveTowards(gain, target, dt / seconds);
        if (target > 0 || gain > 0.001f) return true;
        source->Stop();
        return false;
    }
    // `loudness` is that of all its kind. It is heard from the first sample on: these clips are nearly all attack.
    void Begin(Clip* clip, const SoundEnvelope& itsEnvelope, float itsGain, float pitch, float pan, float loudness) {
        source->Stop();
        source->clip = clip;
        source->pitch = pitch;
        source->pan = pan;
        source->volume = loudness * itsGain;
        envelope = itsEnvelope;
        gain = target = itsGain;
        start = Time::Real();
        source->Play();
    }
};

} // namespace Marrowvane
