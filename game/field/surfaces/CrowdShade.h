#pragma once

#include "Engine.h"

namespace Marrowvane {

// While flashes are reduced, the ground grows darker below a crowd. Hundreds of dark pieces that hop over a bright one would make
// every spot of it flicker.
class CrowdShade {
public:
    float Step();         // 0: none, 1: as dark as "Dark fruit"
    float Now() const { return shade; }
    Color Light() const;  // the same as a tint, for what lies flat on the ground
private:
    float shade = 0;
};

} // namespace Marrowvane
