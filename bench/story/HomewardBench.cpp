// The void on the way home is painted anew in every frame, on a phone's screen.

#include "story/homeward/HomewardField.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

template <class Frame> void MeasureField(benchmark::State& state, const Frame& frame) {
    HomewardField field({-8.33f, -3.75f, 16.67f, 7.5f}, {-6, -3.4f, 11, 6.8f}, {-0.5f, 0}, -990);
    frame(field);
    Measure(state, [&] { frame(field); });
}

void SeedFillsTheField(benchmark::State& state) {
    MeasureField(state, [](HomewardField& field) { field.Void({field.SeedPlace(), 40, 0.1f, 0.5f}, 0.2f); });
}
void SeedInTheVoid(benchmark::State& state) {
    MeasureField(state, [](HomewardField& field) { field.Void({field.SeedPlace(), 1, 0.4f, 0}, 1); });
}
void ShellDissolvesIn(benchmark::State& state) {
    MeasureField(state, [](HomewardField& field) { field.Shell(0.5f); });
}
void HoleWidens(benchmark::State& state) {
    MeasureField(state, [](HomewardField& field) { field.Push(9, 0.6f); });
}
BENCHMARK(SeedFillsTheField);
BENCHMARK(SeedInTheVoid);
BENCHMARK(ShellDissolvesIn);
BENCHMARK(HoleWidens);

} // namespace
} // namespace Marrowvane
