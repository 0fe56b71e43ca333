#pragma once

#include "Engine.h"
#include "effects/FxWeight.h"

namespace Marrowvane {

// Shakes and flashes that come too often tire: each weakens the next ones of its weight for a while.
class FxFatigue {
public:
    // tau: seconds in which it is slept off. gain: how much a request weakens the next. What would be weaker than floor is dropped.
    FxFatigue(float tau, float gain, float floor) : tau(tau), gain(gain), floor(floor) {}

    // What is left of a request; 0 when it is dropped.
    float Tire(float amplitude, FxWeight weight) {
        if (weight == FxWeight::Essential) return amplitude;
        Account& account = accounts[int(weight)];
        const double now = Time::Real();
        account.spent *= std::exp(-float(now - account.at) / std::max(tau, 0.1f));
        account.at = now;
        amplitude /= 1 + gain * account.spent;
        if (amplitude < floor) return 0;
        account.spent += amplitude;
        return amplitude;
    }

private:
    float tau, gain, floor;
    struct Account {
        float spent = 0;
        double at = Time::LongAgo;
    } accounts[2];
};

} // namespace Marrowvane
