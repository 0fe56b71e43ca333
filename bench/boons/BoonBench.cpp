// Boon cards: lying there they cost next to nothing, dealing three takes at most 4 ms, and a frame of a legendary scene at most
// 2 ms of the processor.

#include "bench/Allocations.h"
#include "engine/Program.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "game/Startup.h"
#include "game/boons/BoonCardOverlay.h"
#include "game/boons/LegendBoonFx.h"
#include "game/persistence/SaveData.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

void Play(int frames) {
    while (frames-- > 0) Frame::Step(1 / 60.0);
}

// The game with this offer, about to be dealt.
void Fresh(std::vector<std::string> cards) {
    static const bool opened = [] {
        Engine::Install();
        Startup();
        Frame::Restart();
        Scenes::Load("SampleScene");
        Play(60);
        return true;
    }();
    (void)opened;
    SaveData save;
    save.boonOffer = std::move(cards);
    BoonSystem::Instance->Import(save);
}

void CardsLieThere(benchmark::State& state) {
    Fresh({"tip_jar", "both_hands", "giants_appetite"});
    Play(180);
    const std::int64_t before = allocations;
    for (auto _ : state) BoonCardOverlay::Instance->Update();
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CardsLieThere)->Unit(benchmark::kMicrosecond);

void Deal(benchmark::State& state) {
    for (auto _ : state) {
        Fresh({});
        Play(5);
        Fresh({"slow_simmer", "last_bite", "kitchen_thunder"});
        double took = 0;
        while (!BoonCardOverlay::Showing()) {
            const double start = Time::Stopwatch();
            Frame::Step(1 / 60.0);
            took = Time::Stopwatch() - start;
        }
        state.SetIterationTime(took);
    }
}
BENCHMARK(Deal)->UseManualTime()->Iterations(20)->Unit(benchmark::kMicrosecond);

void Scene(benchmark::State& state, const char* boon) {
    Fresh({boon});
    Play(90);
    BoonCardOverlay::Instance->TryPick(0, false);
    double worst = 0;
    for (auto _ : state) {
        Play(1);
        const double start = Time::Stopwatch();
        LegendBoonFx::Instance->LateUpdate();
        const double took = Time::Stopwatch() - start;
        state.SetIterationTime(took);
        worst = std::max(worst, took);
    }
    state.counters["worst ms"] = 1000 * worst;
}
#define SCENE(boon) BENCHMARK_CAPTURE(Scene, boon, #boon)->UseManualTime()->Iterations(38)->Unit(benchmark::kMicrosecond)
SCENE(feeding_frenzy);
SCENE(main_course);
SCENE(ticket_roll);
SCENE(all_hands);
SCENE(kitchen_thunder);

} // namespace
} // namespace Marrowvane
