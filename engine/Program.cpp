#include "engine/Program.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/AssetFolder.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Options.h"
#include "engine/device/Physics.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "engine/script/Script.h"
#include "engine/sound/Sound.h"

#include <csignal>
#include <cstdio>

#include <SDL.h>
#include <malloc.h>

namespace Engine {

void Install() {
    // Each part of the engine has its line here.
    Device::Install();
    Picture::Install();
    Canvas::Install();  // after the device: pointers follow its input
    Physics::Install();
    Listener::Install();
}

// Why the game doesn't start, also for those who started it without a terminal.
static int Refuse(const Game& game, const std::string& reason) {
    std::fputs((reason + "\n").c_str(), stderr);
    if (Options::Script().empty() && !Options::ToolChosen()) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, game.title.c_str(), reason.c_str(), nullptr);
    return 1;
}

// A terminal that closes ends the game as well as any other request: with a last save.
static void EndWellWithTheTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// In a window and by the clock, until the player has had enough.
static int Play(const Game& game) {
    if (!Options::Data().empty()) Files::SetDataFolder(Files::FullPath(Options::Data()));
    if (!Files::ClaimDataFolder()) return Refuse(game, game.title + " is open already. Close it before you start it again.");
    Preferences::Reload();  // the window's size stands there
    if (const std::string missing = Screen::Open(game.title, game.window); !missing.empty()) return Refuse(game, missing);
    EndWellWithTheTerminal();
    Listener::Open();
    Frame::Restart();
    Scenes::Load(0);
    for (double last = Time::Stopwatch(); !Application::HasFinished();) {
        const double now = Time::Stopwatch();
        Frame::Step(now - last);
        last = now;
    }
    Listener::Close();
    Window::Close();
    return 0;
}

int Run(int argc, char** argv, const Game& game) {
    // Pictures as large as the screen come and go; their memory goes back to the system and not onto a heap full of holes.
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow any more is a failed write like others, and not the end
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (argc > 0) Options::CallItself(argv[0]);
    Application::SetArguments(arguments);
    Install();
    game.startup();
    if (const auto read = Options::Read(arguments); read.stop) {
        std::fputs(read.text.c_str(), read.status == 0 ? stdout : stderr);
        return read.status;
    }
    if (const std::string missing = AssetFolder::Missing(); !missing.empty()) return Refuse(game, missing);
    if (const std::string damage = game.damage ? game.damage() : ""; !damage.empty())
        return Refuse(game, game.title + "'s own files are damaged (" + damage + "). Your saves are safe. Install the game again, then go on playing.");
    if (!Options::Data().empty())
        if (const Files::Result made = Files::MakeFolder(Files::FullPath(Options::Data())); !made)
            return Refuse(game, "The saves can't be kept there: " + made.error + ". Choose another folder for --data.");
    if (Options::ToolChosen()) return Options::RunTool();
    return Options::Script().empty() ? Play(game) : Script::Run(Options::Script(), Options::Data());
}

} // namespace Engine
