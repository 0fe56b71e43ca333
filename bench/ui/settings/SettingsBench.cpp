// The settings window, all six pages of it, in one call: at most 50 ms.

#include "engine/Program.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "game/Startup.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/settings/SettingsWindow.h"

#include <benchmark/benchmark.h>

namespace Marrowvane {
namespace {

void OpenSettings(benchmark::State& state) {
    static const bool started = [] {
        Engine::Install();
        Startup();
        return true;
    }();
    (void)started;
    Device::EditProfile() = DeviceProfile::Of(state.range(0) ? DeviceForm::Phone : DeviceForm::Desktop);
    Frame::Restart();
    Scenes::Load("SampleScene");
    for (int i = 0; i < 5; ++i) Frame::Step(1 / 60.0);
    for (auto _ : state) {
        SettingsWindow* window = SettingsWindow::Open(UiKit::FindMainCanvas());
        state.PauseTiming();
        int nodes = 0;
        const auto count = [&](auto& self, const Node& node) -> void {
            ++nodes;
            for (const Node* child : node.Children()) self(self, *child);
        };
        count(count, window->GetNode());
        state.counters["nodes"] = nodes;
        DestroyNow(&window->GetNode());
        state.ResumeTiming();
    }
}
BENCHMARK(OpenSettings)->ArgName("phone")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Marrowvane
