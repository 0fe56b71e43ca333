#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Where developers try the numbers of a run. So far it never opens.
class TestRoom : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
