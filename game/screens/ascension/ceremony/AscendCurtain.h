#pragma once

#include "engine/canvas/Graphic.h"
#include "ascension/ceremony/AscendPose.h"

#include <vector>

namespace Marrowvane {

struct Mulberry;

// Jars of jam fall before a dark shade. When it is at its darkest, what comes next can be put up behind it.
class AscendCurtain {
public:
    AscendCurtain(Node* stage, Vec2 screen);
    void Draw(float t, const CurtainTiming& timing);
    static float ShadeAt(float progress);

private:
    struct Jar {
        Ref<Node> node;
        float x, width, height;  // pixels; x is the left edge
        float start, seconds;    // of its fall, in the curtain's progress
        float from;              // its upper edge at the start, above the screen
        float sway, tilt;
    };
    // The jars of one layer: the larger ones are in front.
    struct Layer {
        int count, columns;  // those beyond the columns hang between them, and later
        float size, wander;
        float start, startSpread, seconds, secondsSpread;
    };
    void AddLayer(Node* stage, const Layer& layer, Sprite* picture, Mulberry& chance);

    Vec2 screen;
    float scale;  // see AscendScale
    Ref<Image> shade;
    std::vector<Jar> jars;
};

} // namespace Marrowvane
