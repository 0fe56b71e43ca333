#include "bench/Bench.h"

#include "engine/Program.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "tests/CountAllocations.h"

std::int64_t Allocations() { return allocations; }

int RunBenches(int argc, char** argv, void (*startup)()) {
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    const Engine::Files::OwnData data;
    Engine::Install();
    if (startup) startup();
    Engine::Frame::Restart();
    benchmark::RunSpecifiedBenchmarks();
    Engine::Jobs::FinishAll();
    return 0;
}
