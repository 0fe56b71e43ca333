#pragma once
#include "game/Engine.h"

namespace Marrowvane {

// The tip beside a boon, and the question that the whole interface asks: does a window cover the field?
class BoonTip final : public Component {
public:
    static bool IsCovered();
};

} // namespace Marrowvane
