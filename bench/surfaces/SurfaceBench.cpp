// The fruit on a screen of 1920 × 1080 while 60 pieces land in a second: at rest in at most 5 ms a frame, in a wipe in at
// most 8 ms, on a machine whose processor also draws. The main thread's own part, measured with a driver that does nothing,
// takes at most 0.5 ms and no memory.

#include "engine/core/Assets.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/Gl.h"
#include "run/LevelController.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"
#include "bench/Bench.h"

#include <cstdio>
#include <cstdlib>

namespace Marrowvane {
namespace {

class Field {
public:
    explicit Field(int style) {
        if (!Window::IsOpen())
            if (const std::string missing = Window::Open("", 0, 0, false, true); !missing.empty()) std::fputs(missing.c_str(), stderr), std::exit(1);
        Frame::Restart();
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
        Device::EditProfile().width = 1920, Device::EditProfile().height = 1080;
        finished = Texture::CreateTarget(1, 1);

        const SurfaceDef& surface = LevelTable::Shared().Surfaces()[std::size_t(style)];
        const std::vector<FruitDef>& fruit = LevelTable::Shared().Fruits();
        table.levels.resize(2);
        for (std::size_t i = 0; i < 2; ++i) table.levels[i].surface = &surface, table.levels[i].fruit = &fruit[i * 3];

        auto* camera = Node::Create("Camera")->Add<Camera>();
        camera->main = true;
        Node* node = Node::Create("Fruit");
        node->SetActive(false);
        level = node->Add<LevelController>();
        level->levels = &table;
        this->surface = node->Add<SurfaceRenderer>();
        this->surface->fruit = level;
        this->surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
        mask = node->Add<ErosionMask>();
        mask->surface = this->surface;
        mask->fruit = level;
        mask->stampMaterial = Assets::Load<Material>("Materials/ErosionStamp");
        node->SetActive(true);
        Step(true);
        this->surface->StopAllRoutines();  // which get later surfaces ready
        for (int i = 0; i < 60; ++i) Step(true);
        Finish();
    }

    void Step(bool wiping) {
        if (wiping && !surface->IsWiping()) {
            surface->BeginKillWipe({}, 0);
            level->SetLevel(1 - level->LevelIndex());
        }
        mask->Stamp(Random::InUnitDisc() * 4, 0.002f);
        Frame::Step(1.0 / 60);
    }
    void EndWipe() { surface->CancelWipe(); }
    // Waits until everything is drawn.
    void Finish() {
        DirectDrawing(*finished).Clear(Color::Black());
        finished->ReadBack();
    }

private:
    LevelTable table;
    LevelController* level;
    SurfaceRenderer* surface;
    ErosionMask* mask;
    Owned<Texture> finished;
};

void Drawing(benchmark::State& state) {
    Field field(int(state.range(0)));
    const bool wiping = state.range(1);
    if (!wiping) field.EndWipe();
    for (auto _ : state) {
        field.Step(wiping);
        field.Finish();
    }
}
BENCHMARK(Drawing)->ArgNames({"style", "wipe"})->ArgsProduct({{1, 11}, {0, 1}})->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(200);

void Processor(benchmark::State& state) {
    Field field(1);
    const bool wiping = state.range(0);
    if (!wiping) field.EndWipe();
    const GlFunctions real = gl;
    gl = GlFunctions::Empty();
    Measure(state, [&] { field.Step(wiping); });
    gl = real;
}
BENCHMARK(Processor)->ArgName("wipe")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(10000);

} // namespace
} // namespace Marrowvane
