#pragma once

#include "effects/DebrisBits.h"
#include "effects/DebrisColors.h"

namespace Marrowvane {

struct SurfaceTier;

// What one landing throws up. Each surface has its recipe; the soft look has calmer ones.
class LandingDebris {
public:
    LandingDebris(DebrisBits& bits, const DebrisColors& colors, Vec2 at, float intensity);
    void Throw();

private:
    void Vivid();
    void Soft();
    void JuiceRing(float push, Vec2 size, Vec2 life);
    void Spray(float base, const BitThrow& how, std::initializer_list<Color> from) { bits.Throw(at, std::max(1, int(RoundHalfUp(more * base * amount))), how, from); }
    void One(const BitThrow& how, Color color) { bits.Throw(at, 1, how, {color}); }
    static bool Chance(float chance) { return Random::Value() < chance; }

    DebrisBits& bits;
    const DebrisColors& c;
    Vec2 at;
    float k;              // how hard it was, 0 to 1
    float density;        // of the play
    bool soft;
    float amount, more;   // of everything; with harder landings
    float white, fx, glints, gleam;  // what the look and the player allow of flashes
};

} // namespace Marrowvane
