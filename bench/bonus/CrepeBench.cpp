// The crepe dimension is painted by the processor: its door takes at most a quarter of a millisecond in a frame, and the whole
// slam, with a tower of twenty layers, at most one.

#include "bonus/CrepePortalArt.h"
#include "bonus/CrepeSlam.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

void Door(benchmark::State& state) {
    CrepePortalArt art;
    float depth = 0;
    for (auto _ : state) art.Render({.age = 9, .hover = true, .depth = depth += 0.01f});
}
BENCHMARK(Door)->Unit(benchmark::kMicrosecond);

// The longest of its frames, from the first slab to the last sheet.
void Slam(benchmark::State& state) {
    OpenGame();
    CrepeSlam& slam = *CrepeSlam::Instance;
    for (auto _ : state) {
        slam.BeginInside(1);
        slam.BeginReturn({0, -2}, 20, 0, 10, 1.25);
        double longest = 0, sum = 0;
        int frames = 0;
        for (; CrepeSlam::Running(); ++frames) {
            Frame::Step(1 / 60.0);
            const double start = Time::Stopwatch();
            slam.LateUpdate();  // once more
            const double took = Time::Stopwatch() - start;
            longest = std::max(longest, took);
            sum += took;
        }
        state.SetIterationTime(sum / frames);
        state.counters["longest_us"] = longest * 1e6;
    }
}
BENCHMARK(Slam)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(5);

} // namespace
} // namespace Marrowvane
