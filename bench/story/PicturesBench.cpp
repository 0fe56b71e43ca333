// The story's living pictures are composed by the processor: what one costs to build, and what each of its frames costs.

#include "bench/Allocations.h"
#include "engine/Program.h"
#include "game/Startup.h"
#include "game/story/canvas/StoryScene.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

const StoryArtSet& Art() {
    static const bool installed = (Engine::Install(), Startup(), true);
    (void)installed;
    return StoryArtSet::Load();
}

void Build(benchmark::State& state) {
    const StoryArtSet& art = Art();
    for (auto _ : state) StoryScene::Create(int(state.range(0)))->Build(art);
}

// At thirty frames a second.
void Frame(benchmark::State& state) {
    const auto scene = StoryScene::Create(int(state.range(0)));
    scene->Build(Art());
    Px frame(StoryScene::OutW, StoryScene::OutH);
    double t = 0;
    scene->Render(frame, t);
    const std::int64_t before = allocations;
    for (auto _ : state) scene->Render(frame, t += 1 / 30.0);
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}

BENCHMARK(Build)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Frame)->DenseRange(0, 4)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Marrowvane
