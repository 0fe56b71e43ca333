#pragma once

#include "Engine.h"

namespace Marrowvane {

class CutleryInstance;

// The piece from which all others are cloned: a root that stands on the ground, its shadow, and the body above it.
// It lies under an inactive node and never runs.
CutleryInstance* BuildCutleryTemplate();

} // namespace Marrowvane
