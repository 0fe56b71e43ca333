#include "engine/sound/Room.h"

#include "engine/core/Maths.h"
#include "engine/sound/Sound.h"

#include <cmath>

namespace Engine {
namespace {

constexpr float HighNotes = 5000;  // where the high levels are meant
// The paths of the tail in seconds, without a common measure, and of the first reflections after the first one.
constexpr float Paths[] = {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0533f, 0.0599f, 0.0671f, 0.0737f};
constexpr float Walls[] = {0, 0.0043f, 0.0097f, 0.0151f, 0.0213f, 0.0279f};

float Level(float hundredthsOfDecibel) { return std::pow(10.f, hundredthsOfDecibel / 2000); }

// How much a simple low-pass keeps of its last answer so that the high notes come out at this gain.
float Damping(float gain, int rate) {
    float g = Clamp(gain, 0.001f, 0.9999f);
    g *= g;
    float c = std::cos(2 * Pi * HighNotes / float(rate));
    return Clamp((1 - g * c - std::sqrt(std::max(2 * g * (1 - c) - g * g * (1 - c * c), 0.f))) / (1 - g), 0.f, 0.999f);
}

} // namespace

void Room::Set(const Reverb& reverb, int newRate) {
    auto samples = [&](float seconds) { return std::max(RoundToInt(seconds * float(newRate)), 1); };
    if (rate != newRate) {
        rate = newRate;
        past.assign(std::size_t(samples(0.5f)), 0.f);
        for (int i = 0; i < Lines; ++i) lines[std::size_t(i)].samples.assign(std::size_t(samples(Paths[i])), 0.f);
    }
    int longest = int(past.size()) - 1;
    for (std::size_t i = 0; i < reflections.size(); ++i) reflections[i] = std::min(samples(reverb.reflectionsDelay + Walls[i]), longest);
    late = std::min(samples(reverb.reflectionsDelay + reverb.delay), longest);

    float decay = std::max(reverb.decay, 0.1f), kept = 0;
    for (int i = 0; i < Lines; ++i) {
        Line& line = lines[std::size_t(i)];
        line.keep = std::pow(10.f, -3 * Paths[i] / decay);
        float high = std::pow(10.f, -3 * Paths[i] / (decay * Clamp(reverb.decayHf, 0.1f, 1.f)));
        line.damping = Damping(high / line.keep, rate);
        kept += line.keep * line.keep / Lines;
    }
    // The tail's energy is that of its level, however long it lasts.
    earlyLevel = Level(reverb.room + reverb.reflections) / std::sqrt(float(reflections.size()) / 2);
    lateLevel = Level(reverb.room + reverb.level) * std::sqrt(1 - kept);
    dulling = Damping(Level(reverb.roomHf), rate);
    tail = decay * 1.5f;
}

bool Room::Add(const float* send, bool sent, float* left, float* right, int frames) {
    if (rate == 0) return false;
    quiet = sent ? 0 : quiet + float(frames) / float(rate);
    if (quiet > tail) return false;
    int size = int(past.size());
    auto before = [&](int samples) { return past[std::size_t(now >= samples ? now - samples : now - samples + size)]; };

    for (int i = 0; i < frames; ++i) {
        dull = send[i] + (dull - send[i]) * dulling;
        past[std::size_t(now)] = dull;

        float l = 0, r = 0;
        for (std::size_t k = 0; k < reflections.size(); k += 2) {
            l += before(reflections[k]);
            r += before(reflections[k + 1]);
        }
        l *= earlyLevel;
        r *= earlyLevel;

        // Every path hears all the others, mixed without a loss.
        float in = before(late), heard[Lines], all = 0;
        for (int k = 0; k < Lines; ++k) {
            Line& line = lines[std::size_t(k)];
            float out = line.samples[std::size_t(line.at)] * line.keep;
            line.low = out + (line.low - out) * line.damping;
            heard[k] = line.low;
            all += line.low;
        }
        for (int k = 0; k < Lines; ++k) {
            Line& line = lines[std::size_t(k)];
            float sign = k & 2 ? -1.f : 1.f;
            line.samples[std::size_t(line.at)] = in * sign + heard[k] - all * (2.f / Lines);
            if (++line.at == int(line.samples.size())) line.at = 0;
            (k & 1 ? r : l) += heard[k] * sign * lateLevel * 0.5f;
        }
        left[i] = l;
        right[i] = r;
        if (++now == size) now = 0;
    }
    return true;
}

} // namespace Engine
