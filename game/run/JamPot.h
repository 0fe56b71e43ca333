#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The pot on the stove that collects the jam. Not built yet: abstract, so jam goes straight to the wallet.
class JamPot : public Component {
public:
    static inline Ref<JamPot> Instance;
    virtual void Receive(std::int64_t jam, bool animate, bool countsForJars) = 0;
    virtual void MarkGoldenKill() = 0;
};

} // namespace Marrowvane
