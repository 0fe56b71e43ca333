/*
 * Landings reported since the last update go into a ring of twenty 50 ms buckets. Their sum,
 * roughly the last second's count, is smoothed over time and then mapped onto 0 to 1. The results
 * are static, so readers don't need the component.
 */
#include "platform/IntensityDirector.h"

#include "platform/TimeDirector.h"

#include <array>
#include <cmath>
#include <numeric>

namespace Marrowvane {
namespace {

// The landings of the last second, in a ring.
constexpr double BucketSeconds = 0.05;
std::array<int, 20> counts;
std::size_t currentBucket = 0;
double bucketStart = 0;
double ema = 0;

void MoveOn(double now) {
    const int passed = FloorToInt((now - bucketStart) / BucketSeconds);
    if (passed <= 0) return;
    // Moves by whole buckets, so the rest carries over: 0.12 s passes two and leaves 0.02 s.
    bucketStart += passed * BucketSeconds;
    // After a long stall one round clears them all.
    for (int i = 0; i < std::min(passed, int(counts.size())); ++i) {
        currentBucket = (currentBucket + 1) % counts.size();
        counts[currentBucket] = 0;
    }
}

} // namespace

void IntensityDirector::Created() {
    counts = {};
    currentBucket = 0;
    bucketStart = Time::Real();
    pendingLandings = 0;
    ema = density = 0;
}

void IntensityDirector::Update() {
    const double dt = double(Time::RealDelta());
    TimeDirector::Tick(dt);

    counts[currentBucket] += std::exchange(pendingLandings, 0);
    MoveOn(Time::Real());
    const double sum = std::accumulate(counts.begin(), counts.end(), 0);
    // The step follows dt, so smoothing hardly depends on the frame rate: with tau 0.35, 0.35 s
    // closes 63% of the gap.
    ema += Clamp01(1 - std::exp(-dt / std::max(double(tau), 0.01))) * (sum - ema);
    landingsPerSecond = float(ema);

    // Equal ratios count as equal steps: between 2 and 150, about 17 landings a second give 0.5.
    const double low = std::log(std::max(double(heatMinLps), 0.01));
    const double high = std::log(std::max(double(heatMinLps) + 0.01, double(heatMaxLps)));
    density = low == high ? 0 : float(Clamp01((std::log(std::max(ema, 0.01)) - low) / (high - low)));
}

void IntensityDirector::ResetStatics() {
    density = landingsPerSecond = 0;
    pendingLandings = 0;
    lastKillTime = Time::LongAgo;
}

} // namespace Marrowvane
