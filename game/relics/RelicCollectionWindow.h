#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The relics and their ticket machine. So far the window never opens.
class RelicCollectionWindow : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
