#pragma once

#include "Engine.h"
#include "garden/Garden.h"
#include "garden/ShelfSpace.h"

#include <array>

namespace Marrowvane {

class SheetPictures;

// How the plants look: a sprout grows leaves, the leaves bear a fruit, the fruit swells by whole texels and ripens with a hop.
class PlantPictures {
public:
    static constexpr float SproutEnd = 0.3f;  // of the growth
    static constexpr float PopSeconds = 0.34f;

    // Who is on the shelf in this frame. `shown`: the garden is; new plants pop up from `popAt` on, one after another; after a
    // load they just stand there.
    void Update(const Garden* garden, bool shown, double ladderAt);
    void Draw(SheetPictures& pictures, double bobAt);

    bool Shown(int slot) const { return views[std::size_t(slot)].shown; }
    Vec2 FruitCentre(int slot) const;
    float FruitSize(int slot) const { return float(FruitTexels(garden->GetPlant(slot))) * UiMotion::Texel; }
    Sprite* FruitPicture(const Plant& plant) const;

    void Ripened(int slot);
    void Fertilized(int slot);
    void Punch(int slot) { views[std::size_t(slot)].punchAt = Time::Real(); }
    void CalmDown();  // nothing moves any more

private:
    struct View {
        bool shown = false, popping = false;
        int size = 0;
        double popAt = Time::LongAgo, squashAt = Time::LongAgo, punchAt = Time::LongAgo, sparkAt = Time::LongAgo;
        UiSpring wide{SpringPreset::Juice, 1}, high{SpringPreset::Juice, 1};
    };
    static int SizeStep(const Plant& plant);
    static int FruitTexels(const Plant& plant);
    static void Swell(View& view, float wide, float high);
    void DrawPlant(SheetPictures& pictures, int slot, double bobAt);
    void ChooseGleam();

    const Garden* garden = nullptr;  // of this frame
    std::array<View, Garden::MaxPlants> views;
    std::vector<int> order;          // those shown, from the back to the front
    int shownResync = -1;
    int gleaming = -1;
    double gleamAt = 0, nextGleamAt = 0;
};

} // namespace Marrowvane
