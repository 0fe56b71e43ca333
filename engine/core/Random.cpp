/*
 * Produces random numbers from a seeded generator of two 64-bit halves. Ranges, directions and
 * points all draw through Value, which uses up a script of fixed values before it turns to the
 * generator.
 */
#include "engine/core/Random.h"

#include "engine/core/Maths.h"

#include <bit>
#include <random>

namespace Engine {
namespace {

std::uint64_t runSeed = 0;
Random::State state{};
std::vector<float> script;
std::size_t scriptAt = 0;

// Spreads a seed over the whole state.
std::uint64_t Mix(std::uint64_t& seed) {
    std::uint64_t z = seed += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
}

std::uint64_t Next() {
    // Two zero halves mean not seeded yet; from them the generator would give nothing but zeros.
    if (!state.a && !state.b) Random::Seed(std::random_device{}());
    const std::uint64_t a = state.a, result = std::rotl(a + state.b, 17) + a, b = state.b ^ a;
    state = {std::rotl(a, 49) ^ b ^ b << 21, std::rotl(b, 28)};
    return result;
}

} // namespace

float Random::Value() {
    if (scriptAt < script.size()) return script[scriptAt++];
    // 24 bits fit a float exactly, so the result stays below 1.
    return float(Next() >> 40) * 0x1p-24f;
}

float Random::Range(float low, float high) { return LerpUnclamped(low, high, Value()); }

int Random::Range(int low, int high) {
    if (high <= low) return low;
    const std::int64_t room = std::int64_t(high) - low;
    // From 3 to 7, a value of 0.6 gives 3 + 2 = 5. The limit matters for a scripted 1, which gives
    // 6 instead of 7.
    return int(low + std::min(std::int64_t(double(Value()) * double(room)), room - 1));
}

Vec2 Random::Direction() {
    const float angle = Value() * 2 * Pi;
    return {std::cos(angle), std::sin(angle)};
}

Vec2 Random::InUnitDisc() {
    const Vec2 direction = Direction();
    // The root spreads points evenly over the area: a quarter of them fall within radius 0.5.
    return direction * std::sqrt(Value());
}

void Random::Seed(std::uint64_t seed) {
    // Kept first, because Mix changes the seed.
    runSeed = seed;
    state.a = Mix(seed);
    state.b = Mix(seed);
    Script({});
}

std::uint64_t Random::RunSeed() {
    if (!state.a && !state.b) Seed(std::random_device{}());
    return runSeed;
}

Random::State Random::Save() { return state; }
void Random::Restore(State saved) { state = saved; }

void Random::Script(std::vector<float> values) {
    script = std::move(values);
    scriptAt = 0;
}

} // namespace Engine
