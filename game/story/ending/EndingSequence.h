#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The ending and its credits. So far it never runs.
class EndingSequence : public Component {
public:
    static bool Playing() { return false; }
    static bool PlaysMusic() { return false; }
};

} // namespace Marrowvane
