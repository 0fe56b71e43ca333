// Boon cards: lying there they cost next to nothing, dealing three takes at most 4 ms, and a frame of a legendary scene at most
// 2 ms of the processor.

#include "boons/BoonCardOverlay.h"
#include "boons/LegendBoonFx.h"
#include "persistence/SaveData.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

// These cards are about to be dealt.
void Offer(std::vector<std::string> cards) {
    SaveData save;
    save.boonOffer = std::move(cards);
    BoonSystem::Instance->Import(save);
}

void CardsLieThere(benchmark::State& state) {
    OpenGame();
    Offer({"tip_jar", "both_hands", "giants_appetite"});
    Play(180);
    Measure(state, [] { BoonCardOverlay::Instance->Update(); });
}
BENCHMARK(CardsLieThere)->Unit(benchmark::kMicrosecond);

void Deal(benchmark::State& state) {
    OpenGame();
    for (auto _ : state) {
        Offer({});
        Play(5);
        Offer({"slow_simmer", "last_bite", "kitchen_thunder"});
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
    OpenGame();
    Offer({boon});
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
