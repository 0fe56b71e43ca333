#pragma once
#include "engine/canvas/Canvas.h"
#include "Engine.h"

namespace Marrowvane {

class SaveSystem;
struct RunSystems;

// What stands around the fruit: the strip at the left, the shop at the right, the bar at the top.
struct HudScene {
    Canvas* canvas;
    Node *strip, *shop;
    Node *goldText, *jamPot;  // where coins and jam fly to
    Node* jamCounter;         // hops when jam arrives

    static HudScene Build(const RunSystems& run, SaveSystem* save);
};

} // namespace Marrowvane
