#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The numbers that fly off the fruit. Not built yet: abstract, so there are none.
class NumberPopup : public Component {
public:
    static inline Ref<NumberPopup> Instance;
    enum class Mark { None, Emphasis, Crit, SuperCrit };
    virtual void Report(Vec2 at, double damage, Mark mark = Mark::None) = 0;
    virtual void ReportZero(Vec2 at) = 0;
};

} // namespace Marrowvane
