#include "engine/Program.h"

#include "engine/core/Scene.h"
#include "engine/script/Script.h"

namespace Engine {

void Install() {
    // Each part of the engine adds its line here: Device::Install(); Physics::Install(); Listener::Install(); …
}

int Run(int argc, char** argv, const Game& game) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    Application::SetArguments(arguments);
    Install();
    game.startup();
    if (arguments.size() == 2 && arguments[0] == "--script") return Script::Run(arguments[1]);
    return 0;
}

} // namespace Engine
