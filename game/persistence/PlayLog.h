#pragma once

#include "game/Engine.h"
#include "game/cutlery/HopSource.h"

namespace Marrowvane {

// Keeps figures of how a slot is played. Not built yet: abstract, so nothing is counted.
class PlayLog : public Component {
public:
    static inline Ref<PlayLog> Instance;
    static inline bool AutoPurchasing = false;  // purchases made now are the auto-buyer's
    virtual void CountHop(HopSource source) = 0;
    virtual void CountFingerHop() = 0;
};

} // namespace Marrowvane
