#pragma once

#include "engine/canvas/Graphic.h"
#include "ascension/ceremony/AscendPose.h"

#include <vector>

namespace Marrowvane {

// The pot bursts: two rings of foam, and jars and drops of jam that fly up and rain down.
class AscendBurst {
public:
    AscendBurst(Node* stage, Vec2 screen);
    void Draw(const AscendPose& pose, float sinceBurst);

private:
    struct Bit {
        Ref<Node> node;
        Vec2 velocity;      // pixels a second on a screen of 1440 rows
        float delay;
        float turnSeconds;  // of a quarter turn; 0: a drop, which doesn't turn
        int turns;          // at first
        float size;         // in texels
    };
    void AddBits(Node* stage);
    void DrawRings(Vec2 middle, float texel, float t);
    bool DrawRing(Vec2 middle, float texel, float t, float wide, Color32 ink);

    float height, scale;  // of the screen in pixels; see AscendScale
    std::vector<Bit> bits;
    Owned<Sprite> jar;
    Owned<Texture> jarTexture, rings;
    Ref<RawImage> ringImage;
    int ringLeft = 0, ringTop = 0;  // the cell of the screen in its upper left corner
    float cell = 2;                 // pixels
};

} // namespace Marrowvane
