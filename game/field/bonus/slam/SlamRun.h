#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

// One slam, from the return out of the crepe dimension to its end. The broken layers pile up to a tower, a strawberry drops on
// top, the tower squats, leaps against the bar of hit points and bursts; then one slab after another peels off and hurts.
//
// All moments are seconds on its own clock; those that haven't come yet are Never.
struct SlamRun {
    static constexpr float Never = 1e9f;
    static constexpr float FirstLanding = 0.55f, SlideSeconds = 0.08f, ToppingFall = 0.08f, SquashSeconds = 0.12f, LaunchSeconds = 0.2f;

    struct Slab {
        int layer = 0;         // which of the dimension's
        double weight = 0;
        int texels = 0;        // thick
        float landsAt = 0;
    };
    std::vector<Slab> tower;   // from the ground up: the heaviest first

    SlamRun() = default;
    SlamRun(int full, double partial, double damage, double growth);  // whole layers, and the broken share of the next one

    // The clock.
    float now = 0;
    float topping = Never, ding = Never, charged = Never, launch = Never, burst = Never;
    float peeledAt = Never, finishedAt = Never;  // the last peel so far, and the very last one
    void Advance(float seconds) { before = std::exchange(now, now + seconds); }
    bool Past(float moment) const { return now >= moment; }
    bool Reached(float moment) const { return now >= moment && before < moment; }  // in this frame
    float Since(float moment) const { return now - moment; }                      // negative before it

    // What it does.
    double damage = 0, dealt = 0;  // in all, and of what has peeled off
    int peeled = 0;
    double PeelNext();             // from the top; its damage
    const Slab& LastPeeled() const { return tower[tower.size() - std::size_t(peeled)]; }

    float aimX = 0;                // where it hits the bar

private:
    float before = -1;
    double weight = 0;
};

} // namespace Marrowvane
