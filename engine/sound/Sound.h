#pragma once
// Clips and the sources that play them. Without a sound card everything runs, and play positions advance.

#include "engine/core/Event.h"
#include "engine/core/Node.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Engine {

class Clip final : public Object {
public:
    static constexpr std::string_view AssetType = "clip";

    static Clip* Create(std::string name, std::span<const float> samples, int rate, int channels = 1);

    enum class State { NotLoaded, Loading, Ready, Failed };
    State LoadState() const;
    void LoadNow();  // begins without waiting
    int Samples() const;  // of one channel
    int Rate() const;
    float Length() const;  // seconds

    struct Data;
    std::shared_ptr<Data> data;
private:
    friend struct SoundDriver;
    Clip() = default;
    ~Clip() override = default;
};

// Plays one clip, and any number of one-shots beside it. A clip that still loads is heard as soon as it is there (Source.cpp).
class SoundSource final : public Component {
public:
    Ref<Clip> clip;
    bool loop = false;
    float volume = 1, pitch = 1, pan = 0;  // take effect while it sounds; but a one-shot keeps the pitch it began with
    int priority = 128;                    // 0 is the most important
    bool ignoresListenerPause = false, ignoresEffects = false;
    // Effects of this source.
    bool lowPassOn = false;
    float lowPassCutoff = 22000;
    bool reverbOn = false;

    void Play();  // from the position that was set, or the beginning; a paused one goes on
    void Stop();  // also all one-shots; the position is the beginning again
    void Pause();
    void Resume();
    bool IsPlaying() const;  // also while a one-shot sounds; not while paused
    void PlayOneShot(Clip* clip, float volume = 1);
    double Position() const;  // seconds
    void SetPosition(double seconds);
    int SamplePosition() const;
    void SetSamplePosition(int sample);

    void Disabled() override;
    void Destroyed() override;
private:
    friend struct SoundDriver;
    std::vector<int> voices;  // the first one plays the clip; 0 is none
    double startAt = 0;       // samples
    bool paused = false;
};

// The one reverb that all sources share: levels in hundredths of a decibel, times in seconds, the last two in percent.
struct Reverb {
    float room = -10000, roomHf = -2400;
    float decay = 2.6f, decayHf = 0.35f;
    float reflections = -1800, reflectionsDelay = 0.03f;
    float level = 200, delay = 0.05f;
    float diffusion = 100, density = 100;
};

namespace Listener {

void SetVolume(float volume);
float Volume();
void SetPaused(bool paused);
bool Paused();
void SetReverb(const Reverb& reverb);
extern Event<bool> OnOutputChanged;  // true: the device itself changed

struct Output { std::string speakers; int rate; int buffer; };
Output Facts();

// Opens the sound card. Without one, and before, everything runs in silence.
void Open();
void Close();
// Lets sound take part in every frame. Called once by the engine's start.
void Install();
// Tests: what would be heard, rendered to memory (two channels, 48,000 Hz). From the first call on, until the next fresh
// start, sound moves on by these calls alone and no longer by the frames.
std::vector<float> Render(int samples);

} // namespace Listener
} // namespace Engine
