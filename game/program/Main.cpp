#include "engine/Program.h"
#include "Startup.h"
#include "platform/GameSettings.h"

int main(int argc, char** argv) {
    return Engine::Run(argc, argv, {.title = "Marrowvane", .startup = Marrowvane::Startup, .window = Marrowvane::GameSettings::ChosenWindow,
                                   .damage = Marrowvane::DamagedFile});
}
