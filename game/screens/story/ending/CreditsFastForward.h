#pragma once
#include "Engine.h"

#include <span>
#include <vector>

namespace Marrowvane {

// Decides when a finger that is held makes the credits run. One that was already down when they began must be lifted first.
class CreditsFastForward {
public:
    static constexpr double HoldSeconds = 0.4;

    void Arm(std::span<const int> down);
    bool Step(double now, std::span<const int> down);  // once a frame, with the fingers that are down

private:
    struct Seen {
        int finger;
        double since;
    };
    std::vector<int> before;
    std::vector<Seen> seen;
    int latched = -1;  // the finger that drives it
};

} // namespace Marrowvane
