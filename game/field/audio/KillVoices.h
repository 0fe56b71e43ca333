#pragma once

#include "audio/SoundVoice.h"

#include <array>

namespace Marrowvane {

class AudioPool;

// The sound of kills. Those that follow each other in a chain climb step by step and keep a distance that the ear can count.
class KillVoices {
public:
    void Create(AudioPool& pool);
    void Kill(Clip* clip, const SoundEnvelope& envelope, float volume, bool chain, float pan);
    void Step(float dt);
    void Refresh();  // the volumes, at once
    std::array<SoundVoice, 4> voices;

private:
    struct Sound {
        Ref<Clip> clip;
        SoundEnvelope envelope{};
        float volume = 0, pan = 0;
    };
    void Start(const Sound& sound, int step);
    void StartInChain(const Sound& sound);
    SoundVoice& MakeRoom();

    AudioPool* pool = nullptr;
    double lastChained = Time::LongAgo, lastHeard = Time::LongAgo;
    int chainStep = 0;
    Sound pending;  // the newest of those that came too soon
};

} // namespace Marrowvane
