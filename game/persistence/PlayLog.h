#pragma once

#include "game/Engine.h"
#include "game/cutlery/HopSource.h"

#include <string_view>

namespace Marrowvane {

// Keeps figures of how a slot is played. Not built yet: abstract, so nothing is counted.
class PlayLog : public Component {
public:
    static inline Ref<PlayLog> Instance;
    static inline bool AutoPurchasing = false;  // purchases made now are the auto-buyer's
    virtual void CountHop(HopSource source) = 0;
    virtual void CountFingerHop() = 0;
    virtual void RecordEvent(std::string_view key, float value) = 0;
};

} // namespace Marrowvane
