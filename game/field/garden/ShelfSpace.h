#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/picture/Camera.h"
#include "Engine.h"
#include "garden/Plant.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

// Where things are on the garden's shelf: canvas units from the lower left corner of the bed, which everything there shares.
struct ShelfSpace {
    static constexpr Vec2 Bed{237, 318};  // whole texels
    static constexpr float BedUp = 201;   // from the shelf's lower edge
    static constexpr float FruitUp = 6;   // from a plant's foot to its fruit

    Ref<Node> bed;

    static Vec2 OnTexel(Vec2 at) { return UiMotion::Snap(at); }
    static Vec2 FootOf(const Plant& plant) { return OnTexel(plant.place * Bed); }
    static Vec2 FruitOf(const Plant& plant) { return FootOf(plant) + Vec2{0, FruitUp + 16}; }

    static float UpOf(const Plant& plant) { return BedUp + FruitOf(plant).y; }  // on the shelf

    bool FromScreen(Vec2 screen, Vec2& at) const { return bed && ScreenToLocal(*bed, screen, at); }
    bool FromWorld(Vec2 world, Vec2& at) const { return Camera::Main() && FromScreen(Camera::Main()->WorldToScreen(world), at); }
    Vec2 ToScreen(Vec2 at) const { return bed ? bed->ToWorld(at) : Vec2{}; }
};

} // namespace Marrowvane
