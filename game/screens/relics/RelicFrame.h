#pragma once

#include "kit/TexelGrid.h"
#include "progression/RelicCatalog.h"

namespace Marrowvane {

// The square frame of a relic's card: a rim in the colours of its rarity around a dark bowl. Rare ones shimmer, epic ones
// twinkle, over legendary ones embers rise, and mythic ones run through the rainbow.
struct RelicFrame {
    // The colours of a rarity from dark to light, 0 to 3, and those of a relic that nobody owns.
    static Color32 Ramp(RelicRarity rarity, int shade);
    static Color32 Off(int shade);
    static Color32 Prism(int index);  // the rainbow, over and over

    static const TexelGrid& Still(int size, RelicRarity rarity, bool owned);
    static void Animate(TexelGrid& texels, RelicRarity rarity, int seed, double now);
    static void Flash(TexelGrid& texels, float strength);
};

} // namespace Marrowvane
