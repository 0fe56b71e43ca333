// What the picture does in a frame, at a fresh start, and in a scripted run.

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/picture/Rig.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/FrameDrawing.h"
#include "engine/picture/driver/PictureDriver.h"
#include "engine/script/Script.h"

#include <memory>

namespace Engine {
namespace {

void Forget() {
    GlobalShaderValues().Clear();
    Camera::worldDivisor = 1;
    Texture::failTargets = false;
}

// A scripted run can always draw, so that its states don't depend on whether somebody looks.
void OpenForScript() {
    if (!Script::Running() || Window::IsOpen()) return;
    if (const std::string missing = Window::Open("", 0, 0, false, true); !missing.empty()) Log::Warning("[Picture] {}", missing);
    Picture::DrawOnlyCaptures(true);
}

void Shoot(const Script::Arguments& arguments) {
    if (!Picture::Available()) throw Script::Failure("this machine can't draw");
    const auto saved = std::make_shared<bool>(false);
    Picture::Capture([saved, file = arguments.Text(0)](int width, int height, std::span<const Color32> pixels) {
        *saved = Picture::SavePng(file, width, height, pixels);
    });
    Script::Wait(0);
    if (!*saved) throw Script::Failure("the picture couldn't be saved");
}

} // namespace

void Picture::Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    PictureDriver::RegisterAssets();
    Frame::Animate.Add(Rig::AdvanceAll);
    Frame::Draw.Add(FrameDrawing::Draw);
    Frame::Drawn.Add(FrameDrawing::Take);
    Frame::Show.Add(FrameDrawing::Show);
    Application::OnFreshStart(Forget);
    Application::BeforeFirstScene(OpenForScript);
    Script::Add("shot", "NAME.png", Script::When::Running, Shoot);
}

} // namespace Engine
