#pragma once

#include "audio/LandKits.h"

#include <array>

namespace Marrowvane {

class AudioPool;

// The sound of landings. One by hand is heard at once; those of a storm gather for a blink and sound as one, and all
// together stay below a fixed loudness.
class LandingVoices {
public:
    void Create(AudioPool& pool);
    void Land(LandKit* kit, float x, int tier, int weight, bool manual);
    void Step(float dt);
    float Rate() const { return rateAll; }

    // A kill is heard above the landings.
    void DuckForKill();
    void Refresh();  // the volumes, at once
    std::array<SoundVoice, 14> voices;

    // Fixed rules, open to see.
    static float FieldX(float worldX);  // −1 at the left of the field, 1 at its right
    static float GrowDb(float landingsPerSecond);
    static float Grow(float landingsPerSecond);
    static int NoteIndex(float x, int tier, int noteCount);
    static int SizeIndex(int landings, const std::vector<int>& sizes);  // of the cluster that stands for so many

private:
    void Flush();
    void PlaySingle(LandKit& kit, float x, int tier, int weight, float gain, float panWidth);
    void Start(const LandKit::Sound& sound, float gain, float pitch, float pan);
    float Loudness() const;  // of all landings

    AudioPool* pool = nullptr;
    double lastByHand = Time::LongAgo, handGap = 0.05;

    // The landings that are being gathered.
    struct Tick {
        LandKit* kit = nullptr;
        int count = 0, firstTier = 1, firstWeight = 1, tierSum = 0;
        float xSum = 0;
        double end = 0;
    } tick;

    int frameAll = 0, frameAuto = 0;
    float rateAll = 0, rateAuto = 0;  // landings a second, smoothed
    float duck = 1;
    double duckUntil = Time::LongAgo;
};

} // namespace Marrowvane
