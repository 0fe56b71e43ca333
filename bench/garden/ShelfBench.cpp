// What the shelf does in a frame with 120 plants, of which every second is ripe: at most 0.1 ms, and no allocation.

#include "bench/Allocations.h"
#include "engine/Program.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "game/Startup.h"
#include "game/garden/GardenView.h"
#include "game/persistence/SaveData.h"
#include "game/progression/SkillTreeSystem.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

void Shelf(benchmark::State& state) {
    static const bool opened = [] {
        Engine::Install();
        Startup();
        Frame::Restart();
        Scenes::Load("SampleScene");
        Frame::Step(1 / 60.0);
        SkillTreeSystem::Instance->LoadLevels({{"garden", 1}});
        for (int i = 0; i < 120; ++i) Frame::Step(1 / 60.0);
        return true;
    }();
    (void)opened;
    SaveData save;
    for (int slot = 0; slot < state.range(0); ++slot) save.gardenPlants.push_back({slot, 0, slot % 2 ? 1 : 0.35f, "grape", 0.08f * float(slot % 12), 0.08f * float(slot / 12)});
    Garden::Instance->Import(save);
    Garden::DebugTimeScale = 0;
    for (int i = 0; i < 60; ++i) Frame::Step(1 / 60.0);
    const std::int64_t before = allocations;
    for (auto _ : state) GardenView::Instance->Update();
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(Shelf)->Arg(1)->Arg(120)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
