/*
 * Hooks the device's input into the frame and the application, once, however often Install is
 * called.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Steps.h"

namespace Engine {
namespace {

void Tell(Steps::Notice notice, bool on) {
    switch (notice) {
    case Steps::Notice::Focus: Application::TellFocused(on); break;
    case Steps::Notice::Pause: Application::TellPaused(on); break;
    case Steps::Notice::LowMemory: Application::TellLowMemory(); break;
    }
}

// TakeNotices has to run before TakeInput, because it fetches the waiting reports that TakeInput
// then applies to the frame.
void Poll() {
    Steps::PumpEvents();
    Steps::TakeScreen();
    Steps::TakeNotices(Tell);
    Steps::TakeInput();
}

} // namespace

void Device::Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    Frame::PollInput.Add(Poll);
    Application::OnFreshStart(Input::Reset);
    Steps::AddCommands();
}

} // namespace Engine
