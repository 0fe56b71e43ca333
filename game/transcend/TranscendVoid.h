#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The screen of the void. So far nobody gets there.
struct TranscendVoid {
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
