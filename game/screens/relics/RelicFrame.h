#pragma once

#include "Engine.h"
#include "progression/RelicCatalog.h"

#include <span>
#include <vector>

namespace Marrowvane {

// The square frame of a relic's card: a rim in the colours of its rarity around a dark bowl. Rare ones shimmer, epic ones
// twinkle, over legendary ones embers rise, and mythic ones run through the rainbow.
struct RelicFrame {
    // The colours of a rarity from dark to light, 0 to 3, and those of a relic that nobody owns.
    static Color32 Ramp(RelicRarity rarity, int shade);
    static Color32 Off(int shade);
    static Color32 Prism(int index);  // the rainbow, over and over

    // Pixels with the bottom row first, `size` in a row.
    static const std::vector<Color32>& Still(int size, RelicRarity rarity, bool owned);
    static void Animate(std::span<Color32> pixels, int size, RelicRarity rarity, int seed, double now);
    static void Flash(std::span<Color32> pixels, int size, float strength);
};

} // namespace Marrowvane
