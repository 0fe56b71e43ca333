// A landing with all factors, without the effects it starts: at most 1 µs. 1,000 of them in one frame: at most 2 ms.

#include "engine/core/Frame.h"
#include "landing/LandingResolver.h"
#include "progression/SkillTreeSystem.h"
#include "run/LevelController.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

// A late run: the whole tree and a full shop.
const RunSystems& LateRun() {
    static const RunSystems run = [] {
        Frame::Restart();
        const RunSystems made = RunSystems::Create();
        IdLevels all;
        for (const TreeNodeDef* node : made.tree->Nodes()) all.push_back({node->id, node->maxLevel});
        made.tree->LoadLevels(all);
        made.upgrades->FillAll();
        made.level->LoadState(349, 0, 349);
        return made;
    }();
    return run;
}

void Landing(benchmark::State& state) {
    const CutleryTable& table = *LateRun().upgrades->Table();
    int i = 0;
    for (auto _ : state) LandingResolver::Resolve({.def = table.Get(++i % table.Count()), .weight = 8, .by = HopSource::Manual});
}
BENCHMARK(Landing);

void FrameOfThousandLandings(benchmark::State& state) {
    const CutleryTable& table = *LateRun().upgrades->Table();
    for (auto _ : state) {
        Time::Advance(1 / 60.0, 1 / 60.0);
        for (int i = 0; i < 1000; ++i) LandingResolver::Resolve({.def = table.Get(i % table.Count()), .weight = 8, .by = HopSource::Manual});
    }
}
BENCHMARK(FrameOfThousandLandings)->Unit(benchmark::kMillisecond);

void Getter(benchmark::State& state) {
    const SkillTreeSystem& tree = *LateRun().tree;
    const EffectTarget fork = CutleryTable::Shared().Get(0)->target;
    for (auto _ : state) benchmark::DoNotOptimize(tree.CritChanceFor(fork));
}
BENCHMARK(Getter);

} // namespace
} // namespace Marrowvane
