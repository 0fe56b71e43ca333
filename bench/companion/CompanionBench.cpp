// What the hamster, its chatter and the tutorial cost a frame in which nothing happens: at most 5 µs together, and hardly an
// allocation. A new line in the bubble: 0.1 ms.

#include "bench/Allocations.h"
#include "engine/Program.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "game/Startup.h"
#include "game/companion/DiVirChatter.h"
#include "game/companion/DiVirDialog.h"
#include "game/companion/HamsterCompanion.h"
#include "game/companion/TutorialDirector.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

void OpenGame() {
    static const bool opened = [] {
        Engine::Install();
        Startup();
        Frame::Restart();
        Scenes::Load("SampleScene");
        Frame::Step(1 / 60.0);
        Node::Create("Tutorial")->Add<TutorialDirector>();
        for (int i = 0; i < 60; ++i) Frame::Step(1 / 60.0);
        return true;
    }();
    (void)opened;
}

void AtRest(benchmark::State& state) {
    OpenGame();
    const std::int64_t before = allocations;
    for (auto _ : state) {
        Time::Advance(1 / 60.0, 1 / 60.0);
        HamsterCompanion::Instance->Update();
        TutorialDirector::Instance->Update();
        DiVirChatter::Instance->Update();
        HamsterCompanion::Instance->LateUpdate();
    }
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AtRest)->Unit(benchmark::kMicrosecond);

void Line(benchmark::State& state) {
    OpenGame();
    bool other = false;
    for (auto _ : state) HamsterCompanion::Instance->Say((other = !other) ? "hamster.touch" : "divir.pet.many", 2);
}
BENCHMARK(Line)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
