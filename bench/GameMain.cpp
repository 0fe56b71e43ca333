#include "bench/Bench.h"
#include "game/Startup.h"

int main(int argc, char** argv) { return RunBenches(argc, argv, Marrowvane::Startup); }
