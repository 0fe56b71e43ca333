#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

namespace Marrowvane {

// The small pictures of the garden's shelf and of its tickets. The interface's own art comes first where it has some; the
// rest is painted by rules on first use. 100 pixels a unit.
struct GardenSprites {
    static constexpr int FieldWidth = 120, FieldHeight = 159;

    static Sprite* White();
    static Sprite* Frame();
    static Sprite* Blob();

    static Sprite* SoilField();
    static Sprite* GrassField();
    static Sprite* PlankTop();
    static Sprite* Mound();
    static Sprite* Hole();
    static Sprite* Seed();
    static Sprite* Sprout(int stage);  // three, ever larger
    static Sprite* Leaves(int stage);
    static Sprite* Drop();             // white
    static Sprite* Gleam(int size);  // 3, 5 or 7 pixels

    static Sprite* Ticket();
    static Sprite* TicketCrop();    // enlarged in a square of 32 pixels
    static Sprite* GachaMachine();

    static Texture* BakeSickleCursor();  // a new one, which belongs to the caller

    static float Hash(int x, int y, int seed);  // the same number for the same place, 0 to 1
};

} // namespace Marrowvane
