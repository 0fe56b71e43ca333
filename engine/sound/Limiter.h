#pragma once
// Holds all sound below a ceiling: it looks ahead, so that the gain has come down by the time a loud moment is heard, and rises
// slowly after it. What it gives back is as much later as it looks ahead.

#include <array>

namespace Engine {

class Limiter {
public:
    static constexpr float Ceiling = 0.84f;  // −1.5 dB; between its samples the wave may reach a little higher

    void Apply(float* left, float* right, int frames);

private:
    static constexpr int Ahead = 96;  // samples: 2 ms
    std::array<float, Ahead> left{}, right{}, gains = Ones();
    int at = 0;
    float gain = 1;    // what was needed last
    double sum = Ahead;  // of the gains; their mean glides
    int held = 0;      // samples until the gain may rise

    static constexpr std::array<float, Ahead> Ones() {
        std::array<float, Ahead> ones{};
        for (float& one : ones) one = 1;
        return ones;
    }
};

} // namespace Engine
