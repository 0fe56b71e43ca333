#pragma once

#include "game/Engine.h"
#include "game/progression/TranscendBoard.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {

// The screen of the void. So far nobody gets there.
struct TranscendVoid {
    static std::string DoorName(const TranscendBoard::DoorDef& door) { return Loc::T(fmt::format("void.door.{}.name", door.Id)); }
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
