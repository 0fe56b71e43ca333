#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The end of a run as a spectacle. Not built yet: abstract, so it never plays.
class AscensionCeremony : public Component {
public:
    static inline Ref<AscensionCeremony> Instance;
    bool Playing = false;
    virtual bool BlocksWindow() const = 0;  // it plays, and the new run isn't revealed
};

} // namespace Marrowvane
