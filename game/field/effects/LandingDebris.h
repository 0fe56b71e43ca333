#pragma once

#include "effects/LandingThrows.h"

namespace Marrowvane {

// What one landing throws up: the rows of LandingThrows.cpp for its surface, in the look that the player chose.
class LandingDebris {
public:
    LandingDebris(DebrisBits& bits, const DebrisColors& colors, Vec2 at, float intensity);
    void Throw();

private:
    void Throw(const LandingThrow& row);
    void ThrowRing(const LandingThrow& row, Color color);

    DebrisBits& bits;
    const DebrisColors& colors;
    Vec2 at;
    float density;       // of the play
    LandingThrow::Look look;
    LandingThrow::Impact impact;
    float amount, more;  // of everything; with harder landings
};

} // namespace Marrowvane
