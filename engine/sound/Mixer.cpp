#include "engine/sound/Mixer.h"

#include "engine/core/Maths.h"
#include "engine/sound/Stream.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// One channel of a clip between its samples: a smooth curve through the four nearest.
inline float Curve(float before, float a, float b, float after, float t) {
    float c1 = 0.5f * (b - before);
    float c2 = before - 2.5f * a + 2 * b - 0.5f * after;
    float c3 = 0.5f * (after - before) + 1.5f * (a - b);
    return ((c3 * t + c2) * t + c1) * t + a;
}

// Reads up to `frames` frames and moves the position on. Less than that means that the clip ended.
template <int Channels>
int ReadClip(const std::int16_t* samples, int length, bool loop, double& position, double step, int frames, float* left, float* right) {
    auto at = [&](int index, int channel) -> float {
        if (loop) index = Mod(index, length);
        return index < 0 || index >= length ? 0 : samples[index * Channels + channel];
    };
    int done = 0;
    while (done < frames) {
        if (position >= length) {
            if (!loop) break;
            position = std::fmod(position, double(length));
        }
        int index = int(position);
        // As many as have all their neighbours run without a look at the ends.
        int inner = index >= 1 && index + 2 < length ? ToInt(std::min((length - 2 - position) / std::max(step, 1e-9), double(frames - done))) : 0;
        if (inner < 1) {
            float t = float(position - index);
            left[done] = Curve(at(index - 1, 0), at(index, 0), at(index + 1, 0), at(index + 2, 0), t);
            if constexpr (Channels == 2) right[done] = Curve(at(index - 1, 1), at(index, 1), at(index + 1, 1), at(index + 2, 1), t);
            position += step;
            ++done;
            continue;
        }
        for (int i = 0; i < inner; ++i, position += step) {
            int k = int(position);
            float t = float(position - k);
            const std::int16_t* s = samples + (k - 1) * Channels;
            left[done + i] = Curve(s[0], s[Channels], s[2 * Channels], s[3 * Channels], t);
            if constexpr (Channels == 2) right[done + i] = Curve(s[1], s[3], s[5], s[7], t);
        }
        done += inner;
    }
    return done;
}

double Step(const Voice& voice, double rate) { return double(Clamp(voice.pitch.load(), 0.f, 64.f)) * voice.clip->rate / rate; }

} // namespace

void Mixer::Free(Voice& voice) {
    voice.clip = nullptr;
    voice.seek = -1;
    voice.position = 0;
    voice.held = voice.ending = false;
    voice.source = nullptr;
    voice.fresh = true;
    voice.left = voice.right = voice.filterCutoff = 0;
    voice.state = Voice::State::Free;
}

void Mixer::Restart() {
    std::ranges::for_each(voices, Free);
    limiter = {};
    room = {};
    wished = {};
    reverbChanged = false;
}

void Mixer::SetReverb(const Reverb& reverb) {
    std::lock_guard lock(reverbLock);
    wished = reverb;
    reverbChanged = true;
}

// The same from a long clip, by way of a few samples at a time. Where a piece is still missing it waits in silence; one that
// can't be read any more is the end.
int Mixer::ReadStream(const Clip::Data& clip, bool loop, double& position, double step, int frames) {
    constexpr int Window = 1024;
    std::int16_t window[2 * Window];
    auto read = clip.channels == 2 ? ReadClip<2> : ReadClip<1>;
    int done = 0;
    while (done < frames) {
        if (position >= clip.length) {
            if (!loop) break;
            position = std::fmod(position, double(clip.length));
        }
        const int before = int(position) - 1;
        int some = std::min(frames - done, std::max(ToInt((Window - 6) / std::max(step, 1e-9)), 1));
        if (!loop) some = std::min(some, std::max(ToInt(std::ceil((clip.length - position) / std::max(step, 1e-9))), 1));
        const double start = position - before;
        const int needed = std::min(int(start + (some - 1) * step) + 4, Window);
        float *left = voice.left + done, *right = voice.right + done;
        if (!clip.stream->Copy(before, needed, loop, window)) {
            std::fill(voice.left + done, voice.left + frames, 0.f);
            std::fill(voice.right + done, voice.right + frames, 0.f);
            return clip.stream->Broken() ? done : frames;
        }
        double local = start;
        read(window, needed, false, local, step, some, left, right);
        position += some * step;
        done += some;
    }
    return done;
}

// Fills the scratch sound with the voice's next frames. False when it has ended.
bool Mixer::Read(Voice& v, int frames) {
    const Clip::Data& clip = *v.clip;
    if (double seek = v.seek.exchange(-1); seek >= 0) v.position = seek;
    double position = v.position;
    bool loop = v.loop && clip.length > 0;
    auto read = clip.channels == 2 ? ReadClip<2> : ReadClip<1>;
    int got = clip.stream ? ReadStream(clip, loop, position, Step(v, Rate), frames)
                          : read(clip.samples.data(), clip.length, loop, position, Step(v, Rate), frames, voice.left, voice.right);
    v.position = position;
    std::fill(voice.left + got, voice.left + frames, 0.f);
    if (clip.channels == 2) std::fill(voice.right + got, voice.right + frames, 0.f);
    return got == frames;
}

// The usual second-order low-pass with a quality of 1.
void Mixer::Filter(Voice& v, int frames, int channels) {
    float cutoff = v.cutoff;
    if (cutoff <= 0 || cutoff >= Rate * 0.45f) { v.filterCutoff = 0; return; }
    if (cutoff != v.filterCutoff) {
        if (v.filterCutoff == 0) v.memory[0] = v.memory[1] = {};
        v.filterCutoff = cutoff;
        float w = 2 * Pi * cutoff / Rate, cosine = std::cos(w), alpha = std::sin(w) / 2, a0 = 1 + alpha;
        v.b1 = (1 - cosine) / a0;
        v.b0 = v.b2 = v.b1 / 2;
        v.a1 = -2 * cosine / a0;
        v.a2 = (1 - alpha) / a0;
    }
    for (int channel = 0; channel < channels; ++channel) {
        float* s = channel == 0 ? voice.left : voice.right;
        auto m = v.memory[channel];
        for (int i = 0; i < frames; ++i) {
            float x = s[i], y = v.b0 * x + v.b1 * m.x1 + v.b2 * m.x2 - v.a1 * m.y1 - v.a2 * m.y2;
            m = {x, m.x1, y, m.y1};
            s[i] = y;
        }
        v.memory[channel] = m;
    }
}

// Adds a voice to the sum, and to what the room hears. False when the room hears nothing of it.
bool Mixer::AddVoice(Voice& v, int frames) {
    const bool ending = v.ending, silent = ending || v.held;
    if (silent && (v.fresh || (v.left == 0 && v.right == 0))) {
        if (ending) v.state.store(Voice::State::Done, std::memory_order_release);
        return false;  // a held one stands still
    }
    if (!v.clip->decoded) {
        if (v.clip->state == Clip::State::Failed) v.state.store(Voice::State::Done, std::memory_order_release);
        return false;
    }
    const bool goesOn = Read(v, frames);
    const int channels = v.clip->channels;
    Filter(v, frames, channels);

    // From what it was heard at to what it should be: no step, no click.
    const float level = silent ? 0 : v.volume * v.clip->scale / 32767, pan = v.pan;
    const float left = level * std::min(1.f, 1 - pan), right = level * std::min(1.f, 1 + pan);
    if (v.fresh) { v.left = left; v.right = right; v.fresh = false; }
    const float dl = (left - v.left) / float(frames), dr = (right - v.right) / float(frames);
    float l = v.left, r = v.right;
    const float* second = channels == 2 ? voice.right : voice.left;
    const bool echoes = v.reverb;
    for (int i = 0; i < frames; ++i) {
        l += dl;
        r += dr;
        const float a = voice.left[i] * l, b = second[i] * r;
        sum.left[i] += a;
        sum.right[i] += b;
        if (echoes) send[i] += (a + b) * 0.5f;
    }
    v.left = left;
    v.right = right;
    if (!goesOn || ending) v.state.store(Voice::State::Done, std::memory_order_release);
    return echoes;
}

void Mixer::AddEcho(bool sent, int frames) {
    // The room would never forget a sample that is no number.
    for (int i = 0; i < frames; ++i)
        if (!std::isfinite(send[i])) send[i] = 0;
    if (reverbChanged && reverbLock.try_lock()) {
        room.Set(wished, Rate);
        reverbChanged = false;
        reverbLock.unlock();
    }
    if (room.Add(send, sent, echo.left, echo.right, frames))
        for (int i = 0; i < frames; ++i) { sum.left[i] += echo.left[i]; sum.right[i] += echo.right[i]; }
}

void Mixer::WriteOut(float* out, int frames) {
    const float target = volume, step = (target - heardVolume) / float(frames);
    for (int i = 0; i < frames; ++i) {
        heardVolume += step;
        sum.left[i] *= heardVolume;
        sum.right[i] *= heardVolume;
    }
    heardVolume = target;
    limiter.Apply(sum.left, sum.right, frames);
    for (int i = 0; i < frames; ++i) {
        out[2 * i] = sum.left[i];
        out[2 * i + 1] = sum.right[i];
    }
}

void Mixer::MixBlock(float* out, int frames) {
    for (float* samples : {sum.left, sum.right, send}) std::fill(samples, samples + frames, 0.f);
    bool sent = false;
    for (Voice& v : voices)
        if (v.state.load(std::memory_order_acquire) == Voice::State::Playing) sent |= AddVoice(v, frames);
    AddEcho(sent, frames);
    WriteOut(out, frames);
}

void Mixer::Mix(float* out, int frames) {
    for (int done = 0; done < frames; done += Block) MixBlock(out + 2 * done, std::min(Block, frames - done));
}

void Mixer::Skip(double seconds) {
    for (Voice& v : voices) {
        if (v.state != Voice::State::Playing) continue;
        if (v.ending) { v.state = Voice::State::Done; continue; }
        if (v.held) continue;
        if (double seek = v.seek.exchange(-1); seek >= 0) v.position = seek;
        double position = v.position + seconds * Step(v, 1);
        if (position >= v.clip->length) {
            if (!v.loop || v.clip->length == 0) { v.state = Voice::State::Done; continue; }
            position = std::fmod(position, double(v.clip->length));
        }
        v.position = position;
    }
}

} // namespace Engine
