// Whole frames of a full field, without a picture, while a finger sweeps through it in every one of them: 300 pieces in at
// most 1 ms, 2,000 in at most 4 ms, and no allocation.

#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "cutlery/CutleryTemplate.h"
#include "input/ClickRadiusController.h"
#include "input/TouchBrushes.h"
#include "progression/SkillTreeSystem.h"
#include "run/PlayfieldBounds.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

void BuildField(int pieces) {
    Frame::Restart();
    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->main = true;
    const RunSystems run = RunSystems::Create();
    Node::Create("Playfield")->Add<PlayfieldBounds>();
    TouchBrushes::Boot();
    auto* hand = Node::Create("Hand")->Add<ClickRadiusController>();
    hand->skillTree = run.tree;
    auto* spawner = Node::Create("Cutlery")->Add<CutlerySpawner>();
    spawner->cutlery = run.upgrades->Table();
    spawner->cutleryPrefab = BuildCutleryTemplate();
    spawner->DebugSpawn(pieces);
    const Rect field = PlayfieldBounds::PlayfieldRect;
    for (CutleryInstance* piece : CutleryInstance::Active)
        piece->GetNode().SetPosition(field.Min() + field.Size() * Vec2{Random::Value(), Random::Value()});
}

void SweptField(benchmark::State& state) {
    BuildField(int(state.range(0)));
    const float width = float(Screen::Width()), height = float(Screen::Height());
    const int finger = Input::Feed::TouchBegin({0, height / 2});
    // Up and down the screen, from side to side.
    int frame = 0;
    const auto step = [&] {
        ++frame;
        Input::Feed::TouchMove(finger, {width * PingPong(float(frame) / 40, 1), frame % 2 ? height * 0.2f : height * 0.8f});
        Frame::Step(1.0 / 60);
    };
    for (int i = 0; i < 300; ++i) step();
    const std::int64_t hops = CutleryInstance::ManualHops;
    Measure(state, step);
    state.counters["hops"] = benchmark::Counter(double(CutleryInstance::ManualHops - hops), benchmark::Counter::kAvgIterations);
}
BENCHMARK(SweptField)->Arg(1)->Arg(300)->Arg(2000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Marrowvane
