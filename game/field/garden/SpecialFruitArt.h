#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

namespace Marrowvane {

// The small pictures of the garden's special fruit, on the garden's sheet: what flies to the field, what its patches and waves
// throw up there, the badges on the plants, and the icons of their chips. An index beyond the ends is the last one.
struct SpecialFruitArt {
    static constexpr Color32 SugarChip{244, 182, 204}, FrostChip{143, 208, 255}, FizzChip{110, 232, 212};
    static constexpr Color32 BumperRing{222, 244, 120}, BumperInk{40, 72, 16};

    static Sprite* Coin();
    static Sprite* Ice(int frame);        // three
    static Sprite* Bubble(int size);      // three
    static Sprite* BubblePop();
    static Sprite* Lump(int kind);        // sugar, frost, fizz
    static Sprite* Crystal(bool frost);   // else of sugar
    static Sprite* Badge(int special);    // by SpecialIndex
    static Sprite* ChipIcon(int kind);    // sugar, frost, fizz
    static Vec2 ChipIconSize(int kind);   // in pixels
};

} // namespace Marrowvane
