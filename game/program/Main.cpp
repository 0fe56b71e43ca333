#include "engine/Program.h"
#include "Startup.h"

int main(int argc, char** argv) {
    return Engine::Run(argc, argv, {.title = "Marrowvane", .startup = Marrowvane::Startup, .damage = Marrowvane::DamagedFile});
}
