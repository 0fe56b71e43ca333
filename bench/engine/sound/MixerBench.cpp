#include "engine/core/Maths.h"
#include "engine/sound/Sound.h"
#include "bench/Bench.h"

using namespace Engine;

namespace {

Clip* Noise(float seconds) {
    std::vector<float> samples(std::size_t(seconds * 44100));
    unsigned seed = 1;
    for (float& sample : samples) sample = float((seed = seed * 1664525 + 1013904223) >> 8) / float(1 << 24) - 0.5f;
    return Clip::Create("noise", samples, 44100);
}

// One second of 40 voices with pitch and filter: at most 50 ms, 5 % of a core.
void FortyVoices(benchmark::State& state) {
    Clip* clip = Noise(10);
    std::vector<Node*> nodes;
    for (int i = 0; i < 40; ++i) {
        auto* source = nodes.emplace_back(Node::Create("voice"))->Add<SoundSource>();
        source->clip = clip;
        source->loop = true;
        source->pitch = 0.7f + 0.03f * float(i);
        source->lowPassOn = true;
        source->lowPassCutoff = 5000;
        source->reverbOn = true;
        source->Play();
    }
    for (auto _ : state) benchmark::DoNotOptimize(Listener::Render(48000));
    for (Node* node : nodes) DestroyNow(node);
}
BENCHMARK(FortyVoices)->Unit(benchmark::kMillisecond);

// What the game pays for 32 sounds: at most 640 µs.
void StartSounds(benchmark::State& state) {
    Clip* clip = Noise(1);
    Node* node = Node::Create("voices");
    auto* source = node->Add<SoundSource>();
    for (auto _ : state) {
        for (int i = 0; i < 32; ++i) source->PlayOneShot(clip, 0.5f);
        state.PauseTiming();
        source->Stop();
        Listener::Render(2);
        state.ResumeTiming();
    }
    DestroyNow(node);
}
BENCHMARK(StartSounds)->Unit(benchmark::kMicrosecond);

} // namespace
