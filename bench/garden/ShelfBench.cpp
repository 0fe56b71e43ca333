// What the shelf does in a frame with 120 plants, of which every second is ripe: at most 0.1 ms, and no allocation.

#include "garden/GardenView.h"
#include "persistence/SaveData.h"
#include "progression/SkillTreeSystem.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

void Shelf(benchmark::State& state) {
    OpenGame();
    SkillTreeSystem::Instance->LoadLevels({{"garden", 1}});
    Play(120);
    SaveData save;
    for (int slot = 0; slot < state.range(0); ++slot) save.gardenPlants.push_back({slot, 0, slot % 2 ? 1 : 0.35f, "grape", 0.08f * float(slot % 12), 0.08f * float(slot / 12)});
    Garden::Instance->Import(save);
    Garden::DebugTimeScale = 0;
    Play(60);
    Measure(state, [] { GardenView::Instance->Update(); });
}
BENCHMARK(Shelf)->Arg(1)->Arg(120)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
