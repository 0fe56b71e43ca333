#pragma once
#include "game/Engine.h"

namespace Marrowvane {

// The three save slots to choose from. So far it never opens.
class SaveSlotPanel : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
