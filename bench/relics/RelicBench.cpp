// The relic window: the first look at it takes at most 10 ms, a frame with all cards shimmering 0.1 ms more than one of the
// game that rests behind it.

#include "progression/RelicSystem.h"
#include "relics/GachaPullTimeline.h"
#include "relics/RelicCollectionWindow.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

RelicCollectionWindow& Fresh() {
    OpenGame();
    RelicSystem::Instance->AddTickets(2000);
    RelicSystem::Instance->Pull(2000);
    return *RelicCollectionWindow::Instance;
}

void FirstLook(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        RelicCollectionWindow& window = Fresh();
        state.ResumeTiming();
        window.Open(-1);
        Frame::Step(1 / 60.0);
    }
}
BENCHMARK(FirstLook)->Unit(benchmark::kMillisecond)->Iterations(5);

void Shimmer(benchmark::State& state) {
    RelicCollectionWindow& window = Fresh();
    if (state.range(0)) window.Open(-1);
    Play(60);
    for (auto _ : state) Frame::Step(1 / 60.0);
}
BENCHMARK(Shimmer)->ArgName("open")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void Script(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(GachaPullTimeline(60).CompleteAt());
}
BENCHMARK(Script)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
