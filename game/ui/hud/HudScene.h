#pragma once
#include "engine/canvas/Canvas.h"
#include "game/Engine.h"

namespace Marrowvane {

class SaveSystem;
struct RunSystems;

// What stands around the fruit: the strip at the left, the shop at the right, the bar at the top.
struct HudScene {
    Canvas* canvas;
    Node *strip, *shop, *goldText;  // the last is where coins fly to

    static HudScene Build(const RunSystems& run, SaveSystem* save);
};

} // namespace Marrowvane
