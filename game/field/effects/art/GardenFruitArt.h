#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

namespace Marrowvane {

// How the garden shows a fruit: made from its icon once, when it is first asked for.
struct GardenFruitArt {
    struct Variants {
        Ref<Sprite> ripe, unripe, gold, goldUnripe;
        Ref<Sprite> rim, rimGold;  // only the outline, one pixel around it
        Ref<Sprite> white;         // its silhouette
        Color juice{0.72f, 0.92f, 0.5f};
    };
    static const Variants* Get(Sprite* icon);  // none without an icon
    // The same picture on a small scale, so many pixels high or wide, with an outline of its own around them.
    static Sprite* Small(Sprite* icon, int pixels);
};

} // namespace Marrowvane
