// What the hamster, its chatter and the tutorial cost a frame in which nothing happens: at most 5 µs together, and hardly an
// allocation. A new line in the bubble: 0.1 ms.

#include "companion/DiVirChatter.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialDirector.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

void OpenKitchen() {
    OpenGame();
    Node::Create("Tutorial")->Add<TutorialDirector>();
    Play(60);
}

void AtRest(benchmark::State& state) {
    OpenKitchen();
    Measure(state, [] {
        Time::Advance(1 / 60.0, 1 / 60.0);
        HamsterCompanion::Instance->Update();
        TutorialDirector::Instance->Update();
        DiVirChatter::Instance->Update();
        HamsterCompanion::Instance->LateUpdate();
    });
}
BENCHMARK(AtRest)->Unit(benchmark::kMicrosecond);

void Line(benchmark::State& state) {
    OpenKitchen();
    bool other = false;
    for (auto _ : state) HamsterCompanion::Instance->Say((other = !other) ? "hamster.touch" : "divir.pet.many", 2);
}
BENCHMARK(Line)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
