// What a frame of each scene paints, on a phone and on a desktop: layers of the whole screen, drawing calls, and processor time.
// Without a graphics card the processor paints, which is a fair stand-in for a cheap phone: both are bound by the pixels they
// touch. Layers and calls are the same in every run. For times see bench/compare. With PICTURES=FOLDER in the environment the last
// frame of each scene is saved there: the same scene looks the same in every run.

#include "engine/core/Files.h"
#include "engine/core/Jobs.h"
#include "engine/core/Preferences.h"
#include "engine/core/Records.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/Gl.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "devtools/ScriptedMoments.h"
#include "devtools/sweep/Sweep.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "relics/RelicCollectionWindow.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/UpgradeSystem.h"
#include "settings/SettingsOverlay.h"
#include "title/startup/SurfaceTierPicker.h"
#include "transcend/TranscendCeremony.h"
#include "bench/Game.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

namespace Marrowvane {
namespace {

void Wait(float seconds) { Play(int(seconds * 60)); }
void Settle() { Wait(4); }  // sparks on the field burn out, though the game stands still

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

// The save of somebody who owns all there is.
void Fullest() {
    std::string text;
    WriteRecord(text, Sweep::Everything());
    SaveStore::Set(SaveSlots::CurrentKey(), text);
    Preferences::SetText("settings.language", "en");  // the first start asks for all of this
    GameSettings::SetPhotoNoticeSeen(true);
    GameSettings::SetTierPickerSeen(true);
    Random::Seed(1);
    Scenes::Load("SampleScene");
    Wait(8);
}

// Once to and fro over the field in a second and a half.
void MoveFinger() {
    const auto swing = [](double turns) { return float(std::abs(2 * (turns - std::floor(turns)) - 1)); };
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const double now = Time::Now();
    Input::Feed::MoveMouse(Camera::Main()->WorldToScreen({Lerp(field.Left(), field.Right(), swing(now / 1.5)), Lerp(field.Bottom(), field.Top(), swing(now / 4))}));
    Input::Feed::Button(0, true);
}

void Pause() {
    Late();
    SettingsOverlay::Instance->Open();
    Settle();
}

void Relics() {
    Late();
    RelicSystem::Instance->AddTickets(200);
    RelicSystem::Instance->Pull(200);
    RelicCollectionWindow::Instance->Open(-1);
    Settle();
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

// First the pieces are drawn into the pot, then the fruit like a cloth.
void Suck(float seconds) {
    Late();
    AscensionCeremony::Instance->Play([] {}, [] {});
    Wait(seconds);
}
void SuckPieces() { Suck(3.6f); }
void SuckCloth() { Suck(4.6f); }

// Something runs along all edges of the field.
void Edges(const char* moment) {
    Late();
    ScriptedMoments::Bring(moment);
    Wait(3);
}
void Honey() { Edges("honey"); }
void Crepe() { Edges("crepe"); }

void Credits() {
    ScriptedMoments::Bring("ending");
    Wait(45);
}

// The first choice of looks, with its seven live pictures.
void Choice() {
    Application::SetArguments({"-tierpicker"});
    DevArgs::Reload();
    SurfaceTierPicker::TryCreate(Scenes::Active());
    Application::SetArguments({});
    DevArgs::Reload();
    Wait(3);
}

struct SceneToPaint {
    const char *name, *scene;
    void (*arrange)() = nullptr;
    void (*eachFrame)() = nullptr;
} const scenes[] = {
    {"play early", "SampleScene", Early}, {"play late", "SampleScene", Late}, {"play fullest", "SampleScene", Fullest, MoveFinger},
    {"honey time", "SampleScene", Honey}, {"crepe", "SampleScene", Crepe}, {"pause", "SampleScene", Pause},
    {"relics", "SampleScene", Relics}, {"tree moving", "SampleScene", Tree}, {"tree still", "SampleScene", StillTree},
    {"void", "SampleScene", Void}, {"suck, pieces", "SampleScene", SuckPieces},
    {"suck, cloth", "SampleScene", SuckCloth}, {"credits", "SampleScene", Credits}, {"title", "TitleScene", Title}, {"first choice", "SampleScene", Choice},
};

void Open(const SceneToPaint& scene, DeviceForm form) {
    Window::Close();  // a game that nobody can see asks nothing at its first start
    Device::EditProfile() = DeviceProfile::Of(form);
    if (form == DeviceForm::Desktop) Device::EditProfile().width = 1920, Device::EditProfile().height = 1080;
    Random::Seed(1);
    Jobs::SetTasksAtOnce(true);
    Frame::Restart();
    SaveSystem::Suspended = true;
    Scenes::Load(scene.scene);
    Play(60);
}

// All threads together: the driver paints on some of its own.
double ProcessorSeconds() {
    timespec worked;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &worked);
    return double(worked.tv_sec) + double(worked.tv_nsec) * 1e-9;
}

// What is drawn in turns, and programs for the driver: on a still screen those of the whole game are made, one after another.
void Warm(void (*eachFrame)()) {
    for (int frame = 0, calm = 0; calm < 24 && frame < 300; ++frame) {
        if (eachFrame) eachFrame();
        Play(1);
        calm = Picture::LastFrame().programs ? 0 : calm + 1;
    }
}

std::string NameOf(const SceneToPaint& scene, DeviceForm form) { return fmt::format("{}, {}", form == DeviceForm::Phone ? "phone" : "desktop", scene.name); }

void SavePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    Picture::Capture([&](int width, int height, std::span<const Color32> pixels) {
        Picture::SavePng(fmt::format("{}/{}.png", folder, name), width, height, pixels);
    });
    Play(1);
}

// The time is that of the frame in the middle, so that a single slow one doesn't count.
void Paint(benchmark::State& state, const SceneToPaint& scene, DeviceForm form) {
    const Log::Capture quiet;
    const Files::OwnData data;  // no scene finds what another one has saved
    Open(scene, form);
    if (!Window::Open("", 0, 0, false, true).empty()) return state.SkipWithError("this machine can't draw");
    Picture::DrawOnlyCaptures(true);  // the way there is quick
    Wait(1);
    scene.arrange();
    Picture::DrawOnlyCaptures(false);
    Warm(scene.eachFrame);

    constexpr int frames = 12;
    double pixels = 0, calls = 0, seconds[frames];
    Picture::CountPixels(true);
    for (auto _ : state) {
        for (double& taken : seconds) {
            if (scene.eachFrame) scene.eachFrame();
            const double start = ProcessorSeconds();
            Frame::Step(1 / 60.0);
            gl.Finish();
            taken = ProcessorSeconds() - start;
            pixels += Picture::LastFrame().pixels / frames;
            calls += Picture::LastFrame().drawCalls / double(frames);
        }
        std::nth_element(seconds, seconds + frames / 2, seconds + frames);
        state.SetIterationTime(seconds[frames / 2]);
    }
    Picture::CountPixels(false);
    SavePicture(NameOf(scene, form));
    state.counters["layers"] = pixels / (double(Screen::Width()) * double(Screen::Height()));
    state.counters["calls"] = calls;
}

// The longest frames of the game: a late run's screen is taken apart. The time is that of all four.
void EndRun(benchmark::State& state, DeviceForm form) {
    const Log::Capture quiet;
    const Files::OwnData data;
    Open({"", "SampleScene"}, form);
    if (!Window::Open("", 0, 0, false, true).empty()) return state.SkipWithError("this machine can't draw");
    Late();
    Warm(nullptr);
    for (auto _ : state) {
        AscensionCeremony::Instance->Play([] {}, [] {});
        const double start = ProcessorSeconds();
        double before = start;
        for (const char* frame : {"first", "second", "third", "fourth"}) {
            Frame::Step(1 / 60.0);
            gl.Finish();
            const double now = ProcessorSeconds();
            state.counters[frame] = 1000 * (now - std::exchange(before, now));
        }
        state.SetIterationTime(before - start);
    }
}

const bool listed = [] {
    for (const DeviceForm form : {DeviceForm::Phone, DeviceForm::Desktop})
        for (const SceneToPaint& scene : scenes)
            benchmark::RegisterBenchmark(NameOf(scene, form).c_str(), Paint, std::cref(scene), form)
                ->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
    for (const DeviceForm form : {DeviceForm::Phone, DeviceForm::Desktop})
        benchmark::RegisterBenchmark(NameOf({"end of a run"}, form).c_str(), EndRun, form)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
    return true;
}();

} // namespace
} // namespace Marrowvane
