#pragma once

#include "engine/picture/Material.h"
#include "Engine.h"
#include "kit/Mulberry.h"

#include <memory>
#include <optional>

namespace Marrowvane {

// The light that the hamster is made of once it has gone home: rows that shimmer, a band that rolls down the figure, and now
// and then a glitch. Its shader counts the rows of the 64 × 64 cell from the top.
class DiVirHologram {
public:
    static constexpr Color PoolColor{111 / 255.f, 192 / 255.f, 240 / 255.f, 0.3f};  // below it, in place of a shadow

    static std::unique_ptr<DiVirHologram> Create();  // none without its material

    Material* Body() const { return body; }  // of the hamster
    Material* Bits() const { return bits; }  // of what flies around it

    void Summon();  // it builds up row by row, once nothing covers the field
    bool Revealing() const { return revealPending || revealAt; }
    void Tick(bool covered);

private:
    explicit DiVirHologram(const Material& look);
    void Roll();
    void Glitch();
    void Reveal(bool covered);

    Owned<Material> body, bits;
    Mulberry chance{std::uint32_t(Random::RunSeed()) ^ 0x40100};
    double glitchUntil = Time::LongAgo;
    std::optional<double> rollFrom, glitchAt, revealAt;
    bool revealPending = false;
};

} // namespace Marrowvane
