#pragma once

#include "Engine.h"

namespace Marrowvane {

// While flashes are reduced, the ground grows darker below a crowd. Hundreds of dark pieces that hop over a bright one would make
// every spot of it flicker.
class CrowdShade {
public:
    float Step();         // 0: few hop, 1: a crowd
    float Now() const { return crowd; }
    float Dark() const;   // 1: as dark as "Dark fruit"
    Color Light() const;  // the same as a tint, for what lies flat on the ground
private:
    float crowd = 0;
};

} // namespace Marrowvane
