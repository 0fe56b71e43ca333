#pragma once
// For the parts of the engine that load assets.

#include "engine/core/Event.h"

namespace Engine::Assets {

// Memory is short: whoever keeps what can be read or sent again, and isn't in use, lets go of it. The assets themselves stay.
extern Event<> OnUnload;

} // namespace Engine::Assets
