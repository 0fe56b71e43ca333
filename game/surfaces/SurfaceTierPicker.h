#pragma once
#include "game/Engine.h"

namespace Marrowvane {

// Asks at the first visit how vivid the fruit should look. So far it never asks.
class SurfaceTierPicker : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
