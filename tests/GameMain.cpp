#include "Startup.h"
#include "tests/Main.h"

int main(int argc, char** argv) { return RunTests(argc, argv, Marrowvane::Startup); }
