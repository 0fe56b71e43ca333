#pragma once

#include "Engine.h"
#include "landing/SpecialRules.h"

#include <functional>
#include <optional>
#include <vector>

namespace Marrowvane {

class CutleryInstance;

// What a fizzy fruit does: a wave runs over the field from left to right and lets the cutlery hop, and for some seconds every
// landing counts double.
class FizzWave : public FizzRules {
public:
    float waveSeconds = 0.6f, shakeAmplitude = 0.05f, shakeSeconds = 0.15f;

    FizzWave() { hops.reserve(MostHops); }
    int Fire(Vec2 origin);  // answers how many pieces will hop
    bool Surging() const { return Time::Now() < surgeUntil; }
    // `hop` lets a piece hop and answers whether it did; no more are tried once `mayHop` says no.
    void Step(const std::function<bool()>& mayHop, const std::function<bool(CutleryInstance&)>& hop);
    void Clear();

private:
    static constexpr std::size_t MostHops = 128;
    struct Hop {
        Ref<CutleryInstance> piece;
        double at;
        bool heard;
    };
    bool Waits(const CutleryInstance& piece) const;
    std::vector<CutleryInstance*> Pick(Vec2 origin) const;

    std::vector<Hop> hops;
    double surgeUntil = Time::LongAgo;
    std::optional<double> shakeAt;
};

} // namespace Marrowvane
