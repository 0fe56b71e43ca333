/*
 * Builds sounds sample by sample: a method hands Fill a formula, Fill calls it for each index and
 * Make turns the floats into a clip. Most formulas multiply a sine or noise by an envelope that
 * rises briefly, to avoid a click, and then dies away. The mutable lambdas carry phases, filters
 * or noise from one sample to the next, so they need Fill's single pass in rising order. Seeds are
 * fixed, so the same arguments give the same samples.
 */
#include "platform/ProceduralClips.h"

#include "engine/sound/Sound.h"

#include <numbers>
#include <random>
#include <string>

namespace Marrowvane {
namespace {

constexpr double Rate = ProceduralClips::Rate, Turn = 2 * std::numbers::pi;

// A negative length becomes 0, since Fill turns the count into an unsigned size.
int Count(float seconds) { return std::max(ToInt(double(seconds * float(ProceduralClips::Rate))), 0); }

// Calls `sample` with the index and the second of every sample.
template <class Sample> Clip* Fill(const char* name, int count, Sample sample) {
    std::vector<float> samples(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) samples[std::size_t(i)] = float(sample(i, i / Rate));
    return ProceduralClips::Make(name, samples);
}

double Sine(double frequency, double t) { return std::sin(Turn * frequency * t); }
// Climbs in a straight line from 0 to 1: 40 samples take about 1.8 ms.
double Attack(double i, double samples) { return std::min(i / samples, 1.0); }
double Clip1(double x) { return Clamp(x, -1.0, 1.0); }

// A sine whose frequency may glide.
struct Phase {
    // The angle so far, in radians. Adding a step per sample keeps the wave continuous while the
    // frequency changes; each Phase must therefore be stepped just once a sample.
    double at = 0;
    double Step(double frequency) { return at += Turn * frequency / Rate; }
    double operator()(double frequency) { return std::sin(Step(frequency)); }
};

// White noise from −1 to 1, the same for the same seed.
struct Noise {
    std::mt19937 random;
    explicit Noise(unsigned seed) : random(seed) {}
    // The generator gives 32 bits; dividing by 2^32 keeps the result just below 1.
    double operator()() { return random() / 4294967296.0 * 2 - 1; }
};

// Noise that two low-passes dull, less its slowest part: sand, and feet on it.
struct Rustle {
    Noise noise;
    double fast = 0, soft = 0, slow = 0;
    double operator()(double dulling, double slowing) {
        // Each filter moves a share of the way to its input, so a larger dulling factor lets more
        // treble through. Subtracting slow takes the rumble out.
        fast += dulling * (noise() - fast);
        soft += dulling * (fast - soft);
        slow += (soft - slow) * slowing;
        return soft - slow;
    }
};

} // namespace

Clip* ProceduralClips::Make(const char* name, std::span<const float> samples) {
    return Clip::Create(std::string("Proc_") + name, samples, ProceduralClips::Rate);
}

Clip* ProceduralClips::Blip(float frequency, float seconds) {
    return Fill("Blip", Count(seconds), [=](int i, double t) { return Sine(frequency, t) * std::exp(-22 * t) * Attack(i, 40) * 0.7; });
}

Clip* ProceduralClips::Coin(float frequency, float seconds) {
    return Fill("Coin", Count(seconds), [=](int i, double t) {
        return (Sine(frequency, t) + 0.4 * Sine(1.5 * frequency, t)) * std::exp(-30 * t) * Attack(i, 20) * 0.45;
    });
}

Clip* ProceduralClips::Thump(float seconds) {
    return Fill("Thump", Count(seconds), [noise = Noise(99)](int, double t) mutable {
        // Tone and noise may together reach 1.4 near the start, hence the clipping.
        return Clip1(0.9 * std::exp(-7 * t) * Sine(140 - 98 * Clamp01(6 * t), t) + 0.5 * std::exp(-40 * t) * noise());
    });
}

Clip* ProceduralClips::Ascend(float seconds) {
    return Fill("Ascend", Count(seconds), [](int, double t) {
        constexpr double Notes[] = {523.25, 659.25, 783.99, 1046.5}, Gap = 0.12;
        double sum = 0.28 * Sine(130.81, t) * std::exp(-1.2 * t) * std::min(8 * t, 1.0);
        for (int j = 0; j < 4; ++j) {
            const double since = t - Gap * j;
            // Notes enter 0.12 s apart, the last at 0.36 s. Each has a twin 0.4% higher, and the
            // two beat against each other, about twice a second on the lowest.
            if (since >= 0) sum += 0.22 * std::exp(-1.6 * since) * std::min(60 * since, 1.0) * (Sine(Notes[j], since) + 0.6 * Sine(1.004 * Notes[j], since));
        }
        return Clip1(sum);
    });
}

Clip* ProceduralClips::Bell(float frequency, float seconds) {
    return Fill("Bell", Count(seconds), [=](int i, double t) {
        // The upper partials aren't whole multiples of the base, which sounds metallic, and they
        // die away sooner, leaving the base to ring.
        return Attack(i, 30) * 0.42 * (Sine(frequency, t) * std::exp(-3.2 * t) + 0.45 * Sine(2.76 * frequency, t) * std::exp(-7 * t)
                                       + 0.22 * Sine(5.4 * frequency, t) * std::exp(-14 * t));
    });
}

Clip* ProceduralClips::Chime(float frequency1, float frequency2, float seconds) {
    // Silent before its own start, so passing t − 0.07 is enough to delay the second bell.
    const auto bell = [](double t, double frequency, double decay) { return t < 0 ? 0 : Sine(frequency, t) * std::exp(-decay * t) * Attack(t * Rate, 20); };
    return Fill("Chime", Count(seconds), [=](int, double t) { return 0.38 * (bell(t, frequency1, 11) + bell(t - 0.07, frequency2, 9)); });
}

Clip* ProceduralClips::Pop(float startFrequency, float endFrequency, float seconds) {
    // Even a length of zero gives one sample, so the clip isn't empty.
    const int n = std::max(Count(seconds), 1);
    return Fill("Pop", n, [=, phase = Phase()](int i, double) mutable {
        const double left = 1 - double(i) / n;
        // The pitch moves fastest at the start: halfway through, left is 0.5 and three quarters of
        // the glide are done, so 720 to 260 Hz stands at 375.
        return left * left * Attack(i, 15) * phase(startFrequency + (endFrequency - startFrequency) * Clamp01(1 - left * left)) * 0.8;
    });
}
Clip* ProceduralClips::HamsterPet() { return Pop(720, 260, 0.16f); }

Clip* ProceduralClips::Fizz(float seconds) {
    const int n = std::max(Count(seconds), 1);
    return Fill("Fizz", n, [=, phase = Phase(), noise = Noise(4242), last = 0.0](int i, double) mutable {
        // The difference between neighbouring noise samples weakens the low tones and leaves a
        // hiss.
        const double e = double(i) / n, w = noise(), hiss = w - std::exchange(last, w);
        // The pitch climbs slowly at first: 1125 Hz halfway, nearing 2400 at the end.
        return (1 - e) * Attack(i, 10) * (0.7 * phase(700 + 1700 * std::min(e * e, 1.0)) + 0.25 * hiss) * 0.6;
    });
}

Clip* ProceduralClips::NoiseLoop(float seconds) {
    // At least 5512 samples, a quarter of a second, however short the request.
    std::vector<float> samples(std::size_t(std::max(Count(seconds), 5512)));
    Noise noise(1234);
    double low = 0;
    for (float& sample : samples) {
        const double w = noise();
        low += (w - low) * 0.18;
        sample = float((0.35 * w + 0.65 * low) * 0.6);
    }
    // The end fades into the beginning.
    const std::size_t seam = samples.size() / 8;
    for (std::size_t i = 0; i < seam; ++i) {
        float& tail = samples[samples.size() - seam + i];
        tail = Lerp(tail, samples[i], float(i) / float(seam));
    }
    return Make("NoiseLoop", samples);
}

Clip* ProceduralClips::Heartbeat(float seconds) {
    struct Beat {
        double at, from, to, length, peak;
        Phase phase{};
        double operator()(double t) {
            const double c = t - at;
            // Returning here leaves the phase untouched, so each beat starts its wave from zero.
            // The first ends at 0.28 s, before the second begins at 0.3.
            if (c < 0 || c > length) return 0;
            // Glides by equal ratios and reaches the lower pitch at 70% of the beat, then holds
            // it.
            const double tone = phase(from * std::pow(to / from, std::min(c / (0.7 * length), 1.0)));
            // Rises within 6 ms, then falls exponentially to a ten-thousandth, −80 dB, at the
            // beat's end.
            return tone * peak * (c < 0.006 ? c / 0.006 : std::pow(0.0001, (c - 0.006) / (length - 0.006)));
        }
    };
    return Fill("Heartbeat", Count(seconds), [first = Beat{0, 72, 44, 0.28, 0.9}, second = Beat{0.3, 66, 42, 0.26, 0.56}](int, double t) mutable {
        return first(t) + second(t);
    });
}

Clip* ProceduralClips::EraseSand(float seconds) {
    return Fill("EraseSand", Count(seconds), [=, sand = Rustle{Noise(905)}](int, double t) mutable {
        const double p = t / seconds;
        // Swells over 0.2 s and fades to nothing by the end, while the growing dulling factor
        // slowly brightens the sand.
        return std::pow(1 - p, 1.6) * SmoothStep(0, 1, t / 0.2) * sand(0.2 + 0.1 * Clamp01(p), 0.04) * 1.5;
    });
}

Clip* ProceduralClips::FarewellScatter(float seconds) {
    return Fill("FarewellScatter", Count(seconds), [=, feet = Rustle{Noise(733)}](int, double t) mutable {
        const double p = t / seconds;
        // Smaller filter factors than in EraseSand make this duller and keep more of its low part.
        return (1 - p) * (1 - p) * SmoothStep(0, 1, t / 0.14) * feet(0.16 + 0.08 * Clamp01(p), 0.02) * 1.6;
    });
}

Clip* ProceduralClips::FarewellLift(float seconds) {
    // From −80 dB up and down again.
    const auto envelope = [](double t, double rise, double end) {
        // Even steps in decibels: halfway up the value is 0.01, or −40 dB.
        if (t < rise) return std::pow(10000, t / rise - 1);
        return t < end ? std::pow(0.0001, (t - rise) / (end - rise)) : 0;
    };
    return Fill("FarewellLift", Count(seconds), [=, a = Phase(), b = Phase(), noise = Noise(311), low = 0.0, band = 0.0](int, double t) mutable {
        const double tones = a(196) * envelope(t, 0.2, 1.3) + 0.28 * b(293.66) * envelope(t, 0.24, 1.0);
        // Tunes the filter below, whose centre climbs from 300 Hz to 900 Hz in the first second
        // and stays there.
        const double f = 2 * std::sin(std::numbers::pi * 300 * std::pow(3, Clamp01(t)) / Rate);
        // low takes the band of the previous sample, and band then takes the new low; the two feed
        // each other, so their order matters. The factor 1.3 damps the resonance.
        low += f * band;
        band += f * (noise() - low - 1.3 * band);
        return Clip1(0.5 * tones + (t < 1.1 ? 0.22 * std::sin(std::numbers::pi * t / 1.1) * band : 0));
    });
}

Clip* ProceduralClips::BoonPick(float seconds) {
    // In samples: the sparkle enters after 25 ms and lasts 50 ms.
    constexpr int SparkleAt = 551, SparkleLength = 1102;
    const int n = std::max(Count(seconds), 1);
    return Fill("BoonPick", n, [=, main = Phase(), sparkle = Phase()](int i, double) mutable {
        const double e = 1 - double(i) / n;
        double sum = e * e * Attack(i, 12) * main(1250 - 730 * Clamp01(1 - e * e)) * 0.75;
        const int l = i - SparkleAt;
        if (l >= 0 && l < SparkleLength) {
            const double m = double(l) / SparkleLength;
            sum += (1 - m) * Attack(l, 8) * sparkle(1800 + 800 * m) * 0.35;
        }
        return Clip1(sum);
    });
}

Clip* ProceduralClips::BoonLand(int tier) {
    // The better the card, the longer it rings, and the more sounds with it.
    const struct { const char* name; int count; double decay; } kinds[] = {{"BoonLand0", 7056, 10}, {"BoonLand1", 11025, 7}, {"BoonLand3", 19845, 5}};
    // Tiers below 1 take the first row, 1 and 2 share the second, and 3 upwards take the last.
    // They last 0.32, 0.5 and 0.9 s.
    const auto& kind = kinds[tier < 1 ? 0 : tier < 3 ? 1 : 2];
    return Fill(kind.name, kind.count, [=, main = Phase(), below = Phase()](int i, double t) mutable {
        // From tier 1 the note starts four semitones low, at about 622 Hz, and slides up to 784 Hz
        // within 40 ms.
        const double glide = tier < 1 ? 1 : 0.7937005 + 0.20629948 * Clamp01(t / 0.04);
        // Stepped once and shared, so the overtones glide along with the main note.
        const double phase = main.Step(783.99 * glide);
        double h = std::exp(-kind.decay * t) * std::sin(phase) + 0.35 * std::exp(-30 * t) * std::sin(5.1 * phase);
        if (tier >= 1) h += 0.22 * std::exp(-12 * t) * std::sin(4 * phase);
        if (tier >= 3) h += 0.45 * std::exp(-3 * t) * below(392) * std::min(40 * t, 1.0);
        return Clip1(Attack(i, 18) * h * 0.5);
    });
}

Clip* ProceduralClips::Ting(float frequency, float seconds) {
    const int n = std::max(Count(seconds), 1);
    return Fill("Ting", n, [=](int i, double t) {
        // The second Attack counts down from the end, fading the last 60 samples so that a short
        // clip doesn't break off with a click.
        return Attack(i, 12) * Attack(n - i, 60) * 0.35 * (Sine(frequency, t) * std::exp(-20 * t) + 0.25 * Sine(2.4 * frequency, t) * std::exp(-45 * t));
    });
}

} // namespace Marrowvane
