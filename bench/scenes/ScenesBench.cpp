// What a frame of each scene paints, on a phone and on a desktop: layers of the whole screen, drawing calls, and processor time.
// Without a graphics card the processor paints, which is a fair stand-in for a cheap phone: both are bound by the pixels they
// touch. Layers and calls are the same in every run. For times see bench/compare.

#include "engine/core/Jobs.h"
#include "engine/device/Device.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/Gl.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "persistence/SaveSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "relics/RelicCollectionWindow.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"
#include "settings/SettingsOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

void Wait(float seconds) { Play(int(seconds * 60)); }

void Title() {}
void Early() {}

// Everything is bought, and a boss with a new surface every few seconds.
void Late() {
    IdLevels all;
    for (const TreeNodeDef* node : SkillTreeSystem::Instance->Nodes()) all.push_back({node->id, node->maxLevel});
    SkillTreeSystem::Instance->LoadLevels(all);
    UpgradeSystem::Instance->FillAll();
    LevelController::Instance->SetLevel(34);
    Wait(6);
}

void Pause() {
    Late();
    SettingsOverlay::Instance->Open();
    Wait(1);
}

void Relics() {
    Late();
    RelicSystem::Instance->AddTickets(200);
    RelicSystem::Instance->Pull(200);
    RelicCollectionWindow::Instance->Open(-1);
    Wait(1);
}

void Tree() {
    Late();
    SkillTreeWindow::Instance->Open();
    Wait(1);
}

void StillTree() {
    Tree();
    Wait(16);
}

void Void() {
    Tree();
    TranscendSystem::State.count = 1;
    TranscendCeremony::OpenPeek();
    Wait(3);
}

void Suck() {
    Late();
    AscensionCeremony::Instance->Play([] {}, [] {});
    Wait(4.6f);
}

void Scene(benchmark::State& state, const char* scene, void (*arrange)()) {
    const Log::Capture quiet;
    Window::Close();  // a game that nobody can see asks nothing at its first start
    Device::EditProfile() = DeviceProfile::Of(state.range(0) ? DeviceForm::Desktop : DeviceForm::Phone);
    if (state.range(0)) Device::EditProfile().width = 1920, Device::EditProfile().height = 1080;
    Random::Seed(1);
    Jobs::SetTasksAtOnce(true);
    Frame::Restart();
    SaveSystem::Suspended = true;
    Scenes::Load(scene);
    Play(60);
    if (!Window::Open("", 0, 0, false, true).empty()) return state.SkipWithError("this machine can't draw");
    Picture::DrawOnlyCaptures(true);  // the way there is quick
    Wait(1);
    arrange();
    Picture::DrawOnlyCaptures(false);
    Play(8);  // what is drawn in turns, and programs for the driver

    Picture::CountPixels(true);
    double pixels = 0, calls = 0;
    for (auto _ : state) {
        Frame::Step(1 / 60.0);
        gl.Finish();
        pixels += Picture::LastFrame().pixels;
        calls += Picture::LastFrame().drawCalls;
    }
    Picture::CountPixels(false);
    const double frames = double(state.iterations());
    state.counters["layers"] = pixels / frames / (double(Screen::Width()) * double(Screen::Height()));
    state.counters["calls"] = calls / frames;
}
#define SCENE(name, scene) BENCHMARK_CAPTURE(Scene, name, scene, name)->ArgName("desktop")->Arg(0)->Arg(1)->Iterations(30)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)
SCENE(Title, "TitleScene");
SCENE(Early, "SampleScene");
SCENE(Late, "SampleScene");
SCENE(Pause, "SampleScene");
SCENE(Relics, "SampleScene");
SCENE(Tree, "SampleScene");
SCENE(StillTree, "SampleScene");
SCENE(Void, "SampleScene");
SCENE(Suck, "SampleScene");

} // namespace
} // namespace Marrowvane
