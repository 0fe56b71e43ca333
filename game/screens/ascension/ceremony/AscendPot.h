#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

class HamsterCompanion;
class HamsterSpoon;

// The jam pot as it stood there when the run ended, with its stove, its spoon and its hamster, and where in its picture the jam
// is. Unless said otherwise, lengths are texels of that picture from its upper left corner, y downwards; so are rectangles.
struct AscendPot {
    // On the screen, in pixels from its upper left corner.
    Vec2 corner;
    float texel = 1;

    int width = 37, height = 35;
    Ref<Sprite> picture;

    struct Part {
        Ref<Sprite> picture;
        Rect place;
    };
    Part stove, spoon, hamster;
    bool hamsterShown = false, hamsterFlipped = false;
    Ref<Material> hamsterMaterial;  // none: the usual one
    Vec2 spoonPivot, spoonPivotAt;  // as a share of the spoon; where that is
    float spoonFacing = 1, spoonPhase = 0;

    // Its jam.
    struct Cell { int x, y; };
    std::vector<Cell> jam;
    std::vector<int> jamTop;     // of each column; −1: none
    std::vector<int> bottomRow;  // of the pot itself
    int jamLeft = 3, jamRight = 33, jamTopRow = 4, jamBottomRow = 13;
    Vec2 surface{18.5f, 8.7f}, surfaceHalf{15.2f, 4.9f};  // an ellipse
    // For each texel of the picture: red where the pot is, green where its jam is, blue where the pot's body is below that.
    Owned<Texture> classes;

    // From the companion on the screen; without one a pot without a picture is somewhere at the left.
    void Read(Vec2 screen);

private:
    void ReadSpoon(const HamsterSpoon& stirring, float screenHeight);
    void ReadHamster(const HamsterCompanion& companion, float screenHeight);
    Part PartOf(Node* node, float screenHeight) const;
    void Classify();
};

} // namespace Marrowvane
