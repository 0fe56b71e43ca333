#pragma once
#include "engine/canvas/Canvas.h"
#include "game/Engine.h"

namespace Marrowvane {

// The strip beside the field with the jam pot, the stove and the garden's shelf.
class KitchenStripController final : public Component {
public:
    static constexpr Color JamColor{1, 0.69f, 0.74f};  // of amounts of jam, everywhere

    // The canvas of the other status displays, wherever the strip itself hangs.
    Canvas* HostCanvas() const { return GetNode().GetCanvas(); }
};

} // namespace Marrowvane
