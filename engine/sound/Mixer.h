#pragma once
// Mixes voices into two channels. The main thread says what each voice should do, the sound card's thread does it;
// neither waits for the other.

#include "engine/sound/ClipData.h"
#include "engine/sound/Limiter.h"
#include "engine/sound/Room.h"

#include <array>
#include <atomic>
#include <mutex>

namespace Engine {

struct Voice {
    enum class State { Free, Playing, Done };  // the main thread frees and starts it, the mixer ends it
    std::atomic<State> state{State::Free};

    // The main thread's wishes, at any time.
    std::atomic<float> volume{1}, pitch{1}, pan{0};
    std::atomic<float> cutoff{0};  // of the low-pass; 0 is none
    std::atomic<bool> loop{false}, held{false}, ending{false}, reverb{false};
    std::atomic<double> seek{-1};  // samples

    // The mixer's answer.
    std::atomic<double> position{0};

    // The main thread's notes.
    std::shared_ptr<Clip::Data> clip;  // fixed while it plays
    int serial = 0, priority = 0;
    float ownVolume = 1;
    bool oneShot = false;
    const SoundSource* source = nullptr;  // none once that went silent

private:
    friend class Mixer;
    // The mixer's own.
    bool fresh = true;
    float left = 0, right = 0;  // what it was last heard at
    float filterCutoff = 0, b0 = 0, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
    struct Memory { float x1 = 0, x2 = 0, y1 = 0, y2 = 0; } memory[2];
};

class Mixer {
public:
    static constexpr int Rate = 48000;
    static constexpr int Heard = 64;  // voices at a time; the rest of the table lets ended ones fade
    std::array<Voice, 96> voices;
    std::atomic<float> volume{1};

    void SetReverb(const Reverb& reverb);

    // The next frames of sound, two channels interleaved.
    void Mix(float* out, int frames);
    // The same time in silence.
    void Skip(double seconds);
    // A voice in its first state, for the main thread. Its samples are let go.
    static void Free(Voice& voice);
    // As it began, without an echo of anything. Only while nothing mixes.
    void Restart();

private:
    static constexpr int Block = 256;
    struct Sound { float left[Block], right[Block]; };
    void MixBlock(float* out, int frames);
    bool Read(Voice& voice, int frames);
    int ReadStream(const Clip::Data& clip, bool loop, double& position, double step, int frames);
    void Filter(Voice& voice, int frames, int channels);
    bool AddVoice(Voice& voice, int frames);
    void AddEcho(bool sent, int frames);
    void WriteOut(float* out, int frames);

    Sound voice, sum, echo;
    float send[Block];
    float heardVolume = 1;
    Limiter limiter;
    Room room;
    std::mutex reverbLock;
    Reverb wished;
    std::atomic<bool> reverbChanged{false};
};

} // namespace Engine
