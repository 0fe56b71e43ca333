#include "engine/Program.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Options.h"
#include "engine/device/Physics.h"
#include "engine/picture/Drawing.h"
#include "engine/script/Script.h"
#include "engine/sound/Sound.h"

#include <cstdio>

namespace Engine {

void Install() {
    // Each part of the engine has its line here.
    Device::Install();
    Picture::Install();
    Physics::Install();
    Listener::Install();
}

int Run(int argc, char** argv, const Game& game) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    Application::SetArguments(arguments);
    Install();
    game.startup();
    if (const auto read = Options::Read(arguments); read.stop) {
        std::fputs(read.text.c_str(), read.status == 0 ? stdout : stderr);
        return read.status;
    }
    if (!Options::Script().empty()) return Script::Run(Options::Script());
    return 0;
}

} // namespace Engine
