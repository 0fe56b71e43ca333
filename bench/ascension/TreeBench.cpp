// The game's whole tree on its screen. It is refreshed within every change of jam; at rest it costs next to nothing.

#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/RunSystems.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

// Between two runs, with all rings up to the seventh bought.
SkillTreeWindow* OpenTree() {
    Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
    Frame::Restart();
    const RunSystems run = RunSystems::Create();
    SkillTreeWindow* window = SkillTreeWindow::AddToScene(run, nullptr);
    IdLevels owned;
    for (const TreeNodeDef* node : run.tree->Nodes())
        if (node->tier < 8) owned.push_back({node->id, node->maxLevel});
    run.tree->LoadLevels(owned);
    run.ascension->LoadState(1'000'000, true, 9);
    for (int i = 0; i < 900; ++i) Frame::Step(1.0 / 60);  // until all has settled
    return window;
}

void Build(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        OpenTree();
        Frame::Restart();
        const RunSystems run = RunSystems::Create();
        state.ResumeTiming();
        SkillTreeWindow::AddToScene(run, nullptr);
        Frame::Step(1.0 / 60);
    }
}
BENCHMARK(Build)->Iterations(5)->Unit(benchmark::kMillisecond);

void Refresh(benchmark::State& state) {
    SkillTreeWindow* window = OpenTree();
    Measure(state, [&] { window->RefreshAll(); });
}
BENCHMARK(Refresh)->Unit(benchmark::kMicrosecond);

void Rest(benchmark::State& state) {
    OpenTree();
    Measure(state, [] { Frame::Step(1.0 / 60); });
}
BENCHMARK(Rest)->Unit(benchmark::kMicrosecond);

void Dragged(benchmark::State& state) {
    OpenTree();
    Input::Feed::MoveMouse({100, 300});
    Frame::Step(1.0 / 60);
    Input::Feed::Button(0, true);
    int frame = 0;
    for (auto _ : state) {
        Input::Feed::MoveMouse({float(200 + 3 * (++frame % 200)), 400});
        Frame::Step(1.0 / 60);
    }
    Input::Feed::Button(0, false);
    Frame::Step(1.0 / 60);
}
BENCHMARK(Dragged)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
