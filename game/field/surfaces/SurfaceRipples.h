#pragma once

#include "Engine.h"

#include <array>

namespace Marrowvane {

// The rings that run through a soft surface from where something hit it. There are only so many at a time.
class SurfaceRipples {
public:
    void Push(Vec2 at, float strength);
    void EnsureTokens(int count) { tokens = std::max(tokens, float(std::min(count, Slots))); }  // for the rest of this frame
    void Clear();
    bool Live() const;
    void Update();  // at the end of each frame

private:
    static constexpr int Slots = 8;
    static constexpr float MostTokens = 3, TokensPerSecond = 3, Seconds = 0.9f;
    struct Ring { Vec2 at; double start = 0; float strength = 0; };
    bool Lives(const Ring& ring) const;

    std::array<Ring, Slots> rings;
    int next = 0;
    float tokens = MostTokens;
    bool dirty = true;
};

} // namespace Marrowvane
