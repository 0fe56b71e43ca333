#pragma once
// The room that the shared reverb stands for: a few early reflections, then a tail that fades, the high notes first.

#include <array>
#include <vector>

namespace Engine {

struct Reverb;

class Room {
public:
    void Set(const Reverb& reverb, int rate);
    // The room's answer to what is sent into it. False when there is none: nothing was sent, and the tail has faded.
    bool Add(const float* send, bool sent, float* left, float* right, int frames);

private:
    static constexpr int Lines = 8;
    struct Line { std::vector<float> samples; int at = 0; float keep = 0, damping = 0, low = 0; };
    std::vector<float> past;  // what was sent
    int now = 0;
    std::array<int, 6> reflections{};
    int late = 0;
    std::array<Line, Lines> lines;
    float earlyLevel = 0, lateLevel = 0, dulling = 0, dull = 0, tail = 0;
    float quiet = 1e9f;  // seconds since something was sent
    int rate = 0;
};

} // namespace Engine
