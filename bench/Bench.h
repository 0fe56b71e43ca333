#pragma once
// What all measurements share. Their program has installed the engine, and the game where they are about it, keeps its data in
// a fresh folder and draws nothing unless they open a window.

#include <benchmark/benchmark.h>

#include <cstdint>

int RunBenches(int argc, char** argv, void (*startup)());

std::int64_t Allocations();  // of this program so far

// The measured loop. It also tells how many allocations a round makes.
template <class Round> void Measure(benchmark::State& state, const Round& round) {
    const std::int64_t before = Allocations();
    for (auto _ : state) round();
    state.counters["allocations"] = benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
}
