#pragma once

#include "Engine.h"
#include "garden/FruitKind.h"
#include "garden/SeedSource.h"

#include <optional>

namespace Marrowvane {

struct FruitDef;

// One slot of the garden's bed, with the plant in it if there is one.
struct Plant {
    static constexpr float GoldenShowsAt = 0.7f;

    bool alive = false;
    bool incoming = false;            // a seed is on its way here
    SeedSource source = SeedSource::Kill;
    FruitKind kind = FruitKind::Normal;
    const FruitDef* fruit = nullptr;  // whose picture it bears
    float progress = 0;               // ripe at 1
    Vec2 place;                       // in the bed, each 0 to 1, from the bottom left
    bool placed = false;              // it has one; it keeps it when it is gone
    double plantedAt = 0;             // on the garden's clock
    std::optional<double> waveAt;  // when a bumper's wave ripens it; until then it waits
    std::int64_t jam = 0;             // of a kill when it was planted
    float fertilizer = 0;             // on its way here
    SeedSource fertilizerSource = SeedSource::Kill;
    int freed = 0;                    // the number of the removal that emptied the slot

    bool Free() const { return !alive && !incoming; }
    bool Ripe() const { return alive && progress >= 1; }
    bool Growing() const { return alive && progress < 1 && !waveAt; }
    // Whether the player can tell that it is something better.
    bool Revealed() const { return kind == FruitKind::Ticket || (kind == FruitKind::Golden && progress >= GoldenShowsAt); }
};

} // namespace Marrowvane
