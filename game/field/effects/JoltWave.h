#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

class CutleryInstance;

// A wave that runs from a kill through the field and jolts each standing piece of cutlery that it reaches.
class JoltWave {
public:
    JoltWave() { pieces.reserve(Capacity); }
    void Begin(Vec2 origin, float limit);
    void Step(float wipeRadius);  // the wave runs with the wipe; below 0: with none, at a speed of its own
    void Clear() { pieces.clear(); }

private:
    static constexpr std::size_t Capacity = 512;
    struct Reached {
        Ref<CutleryInstance> piece;
        float distance;
    };
    std::vector<Reached> pieces;  // the nearest is the last one
    float farthest = 0;
    double start = 0;
};

} // namespace Marrowvane
