// The settings window, all six pages of it, in one call: at most 50 ms.

#include "engine/device/Device.h"
#include "kit/UiKit.h"
#include "settings/SettingsWindow.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

// Times the opening of the settings window on the main canvas, in the desktop and the phone form.
// The game is opened once ahead of the loop; counting the nodes and destroying the window happen
// off the clock.
void OpenSettings(benchmark::State& state) {
    Device::EditProfile() = DeviceProfile::Of(state.range(0) ? DeviceForm::Phone : DeviceForm::Desktop);
    OpenGame();
    for (auto _ : state) {
        SettingsWindow* window = SettingsWindow::Open(UiKit::FindMainCanvas());
        state.PauseTiming();
        int nodes = 0;
        // A lambda can't name itself, so it is handed itself as its first argument.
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
