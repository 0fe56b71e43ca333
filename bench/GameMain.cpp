#include "Startup.h"
#include "bench/Bench.h"

int main(int argc, char** argv) { return RunBenches(argc, argv, Marrowvane::Startup); }
